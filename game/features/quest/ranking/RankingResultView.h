#pragma once
#include "engine/render/Texture.h"
#include "game/features/quest/ranking/RankingPictures.h"
#include "game/protocol/commands/Ranking.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Certificate with the player's final rank and rewards.
class RankingResultView final : public BaseUIComponent {
 public:
  YRThickButton& ShareButton() const { return *_shareButton; }
  void Initialize(RankingPicturesRef pictures) { _pictures = std::move(pictures); }
  void UpdateOverallResultData(const RankingGetRankData& rank);
  void UpdateGroupResultData(const RankingGetRankData& rank);
  /// Renders the certificate for sharing, with a background and the title of the event.
  TextureRef TakePicture(const std::string& event);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _title, _vizBalloon, _non, _rovuvuTop, _rovuvuBottom, _userThumbnail, _rankLabel,
           _rankContainer, _rankIcon, _rankText, _pointContainer, _pointText, _rewardsContainer, _rewardsLabel,
           _shareButton, _shareBackground, _eventTitleForShare, _eventSignForShare);
  }

 private:
  /// Returns false if there are no rewards.
  bool UpdateData(const RankingGetRankData& rank, int fontSize);
  void UpdateRank(int32_t rank);
  void SetShareMode(bool on);

  WeakRef<YRImage> _background, _title, _vizBalloon, _non, _rovuvuTop, _rovuvuBottom, _userThumbnail, _rankLabel,
      _rankIcon, _pointContainer, _eventSignForShare;
  WeakRef<BaseUIComponent> _rankContainer, _shareBackground;
  WeakRef<YRText> _rankText, _pointText, _rewardsLabel, _eventTitleForShare;
  WeakRef<RankingRewards> _rewardsContainer;
  WeakRef<YRThickButton> _shareButton;
  RankingPicturesRef _pictures;
  bool _showVizBalloon = false;
};

/// Preview of the certificate's picture, with buttons to save and to share it.
class RankingShareView final : public BaseUIComponent {
 public:
  YRThickButton& ShareButton() const { return *_shareButton; }
  YRThickButton& SaveButton() const { return *_saveButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRBaseButton& FaqButton() const { return *_faqButton; }
  const TextureRef& Picture() const { return _areaTex; }

  void UpdateImage(TextureRef picture);
  /// Disables the buttons while the picture is being saved or shared.
  void SetBusy(bool isBusy);
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _photoImage, _shareButton, _saveButton, _closeButton, _faqButton);
  }

 private:
  WeakRef<YRImage> _photoImage;
  WeakRef<YRThickButton> _shareButton, _saveButton, _closeButton;
  WeakRef<YRBaseButton> _faqButton;
  TextureRef _areaTex;
};

}  // namespace Halvo
