#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/ranking/RankingPictures.h"
#include "game/protocol/commands/Ranking.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Somebody of the group. The player's own one is larger.
class RankingGroupInfoView final : public BaseUIComponent {
 public:
  const std::string& Player() const { return _player; }
  void UpdateData(const RankingGetRankData& rank, const RankingPicturesRef& pictures);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _userThumbnail, _rankText, _pointText, _rewards);
  }

 private:
  WeakRef<YRImage> _userThumbnail;
  WeakRef<YRText> _rankText, _pointText;
  WeakRef<RankingRewards> _rewards;
  std::string _player;
};

/// The player's group, to scroll through. Only those live who are seen, so it may be a large one.
class RankingGroupRunningView final : public BaseUIComponent {
 public:
  void Initialize(RankingPicturesRef pictures);
  /// Goes to the player.
  void UpdateGroupData(const RankingGetData& data, const std::string& selfCode);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _userListScroll, _scrollContainer);
    field("otherInfo", _otherInfo);
    field("selfInfo", _selfInfo);
  }

 private:
  struct Place {
    std::shared_ptr<RankingGetRankData> Rank;
    bool IsSelf;
    float Top, Bottom;  // below the upper edge
    WeakRef<RankingGroupInfoView> Row;
  };
  void ShowSeen();
  WeakRef<RankingGroupInfoView> Known(const Place& place);
  WeakRef<RankingGroupInfoView> Any(const Place& place);

  WeakRef<YRScroll> _userListScroll;
  WeakRef<BaseUIComponent> _scrollContainer;
  std::shared_ptr<Template> _otherInfo, _selfInfo;
  std::vector<Place> _places;
  std::vector<WeakRef<RankingGroupInfoView>> _idle;  // rows of others that nobody sees
  RankingPicturesRef _pictures;
};

/// What some neighbouring ranks bring.
class RankingGroupRewardView final : public BaseUIComponent {
 public:
  void UpdateData(const RankingRewardListDetailData& data, const RankingPicturesRef& pictures);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _rankText, _rewards);
  }

 private:
  WeakRef<YRText> _rankText;
  WeakRef<RankingRewards> _rewards;
};

class RankingGroupRewardListView final : public BaseUIComponent {
 public:
  void Initialize(RankingPicturesRef pictures) { _pictures = std::move(pictures); }
  void UpdateData(const RankingRewardListData& data);
  /// From one entry for each rank, one for all neighbours that get the same: "4〜10位".
  static DataList<RankingRewardListDetailData> ArrangeData(const DataList<RankingRewardListDetailData>& ranks);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContent);
    field("reward", _rewardViewTmp);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent;
  std::shared_ptr<Template> _rewardViewTmp;
  RankingPicturesRef _pictures;
};

}  // namespace Halvo
