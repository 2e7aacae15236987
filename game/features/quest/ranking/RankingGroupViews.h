#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/ranking/RankingPictures.h"
#include "game/protocol/commands/Ranking.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Row of a player in a group. The player's own row is larger.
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

/// Scrollable standings of the player's group. Rows exist only for visible players, so a group may be large.
class RankingGroupRunningView final : public BaseUIComponent {
 public:
  void Initialize(RankingPicturesRef pictures);
  /// Fills the list and scrolls to the player.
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
    float Top, Bottom;  // distances of the row's edges from the top of the list
    WeakRef<RankingGroupInfoView> Row;
  };
  void ShowSeen();
  WeakRef<RankingGroupInfoView> Known(const Place& place);
  WeakRef<RankingGroupInfoView> Any(const Place& place);

  WeakRef<YRScroll> _userListScroll;
  WeakRef<BaseUIComponent> _scrollContainer;
  std::shared_ptr<Template> _otherInfo, _selfInfo;
  std::vector<Place> _places;
  std::vector<WeakRef<RankingGroupInfoView>> _idle;  // hidden rows of other players, for reuse
  RankingPicturesRef _pictures;
};

/// Rewards for a range of ranks.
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
  /// Merges neighbouring ranks with equal rewards into ranges such as "4〜10位".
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
