#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/ranking/RankingPictures.h"
#include "game/protocol/commands/Ranking.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Row of a player near the own player in the overall ranking.
class RankingOverallOtherInfoView : public BaseUIComponent {
 public:
  virtual void UpdateData(const RankingGetRankData& rank, const RankingGetNextGroupData* next,
                          const RankingPicturesRef& pictures);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _userThumbnail, _rankText, _pointText);
  }

 protected:
  WeakRef<YRImage> _userThumbnail;
  WeakRef<YRText> _rankText, _pointText;
};

/// Row of the own player: a card in the colour of the rank, with the rewards and the points missing to the next colour.
class RankingOverallSelfInfoView final : public RankingOverallOtherInfoView {
 public:
  void UpdateData(const RankingGetRankData& rank, const RankingGetNextGroupData* next,
                  const RankingPicturesRef& pictures) override;

  void Describe(auto& field) {
    RankingOverallOtherInfoView::Describe(field);
    FIELDS(field, _background, _rankTextBackground, _rank, _upMessage, _rewards);
  }

 private:
  WeakRef<YRImage> _background, _rankTextBackground, _rank;
  WeakRef<YRText> _upMessage;
  WeakRef<RankingRewards> _rewards;
};

/// Overall ranking while it runs, drawn as a hill with a band for each colour. An arrow marks the player's height on
/// the hill.
class RankingOverallRunningView final : public BaseUIComponent {
 public:
  YRThickButton& RewardListButton() const { return *_rewardListButton; }
  void Initialize(RankingPicturesRef pictures) { _pictures = std::move(pictures); }
  void UpdateOverallData(const RankingGetData& data, const std::string& selfCode);
  void Show() override;
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _rankMapArrow, _nextRankRewardLabel, _upMessage, _victoryMessage, _rewards, _userListContainer,
           _rewardListButton);
    field("otherInfo", _otherInfo);
    field("selfInfo", _selfInfo);
  }

 private:
  void UpdateNextRankView(const RankingGetNextGroupData* next);
  void PlaceArrow(const std::string& color, const RankingGetCurrentGroupData* group);
  void PlayArrow();

  WeakRef<YRImage> _rankMapArrow, _upMessage, _victoryMessage;
  WeakRef<YRText> _nextRankRewardLabel;
  WeakRef<RankingRewards> _rewards;
  WeakRef<BaseUIComponent> _userListContainer;
  WeakRef<YRThickButton> _rewardListButton;
  std::shared_ptr<Template> _otherInfo, _selfInfo;
  RankingPicturesRef _pictures;
};

/// Rewards by rank colour.
class RankingOverallRewardListView final : public BaseUIComponent {
 public:
  YRThickButton& BackButton() const { return *_backButton; }
  void Initialize(RankingPicturesRef pictures) { _pictures = std::move(pictures); }
  void UpdateData(const RankingRewardListData& data, bool showBackButton);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _goldContainer, _silverContainer, _bronzeContainer, _futabaContainer, _backButton);
  }

 private:
  WeakRef<RankingRewards> _goldContainer, _silverContainer, _bronzeContainer, _futabaContainer;
  WeakRef<YRThickButton> _backButton;
  RankingPicturesRef _pictures;
};

/// Rank colour. Unknown keys count as the lowest colour.
struct RankColor {
  const char *Key, *Name;
  float Top, Height;  // upper edge and height of the colour's band on the hill

  static const RankColor& Of(std::string_view key);
  bool IsLowest() const { return Key == std::string_view("futaba"); }
  /// Returns the sprite `what` in this colour: "ranking-card" or "medal".
  SpriteRef GetSprite(std::string_view what) const;
};

}  // namespace Halvo
