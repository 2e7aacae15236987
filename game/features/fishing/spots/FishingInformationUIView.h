#pragma once
#include "game/features/fishing/dialogs/FishingAlertViews.h"
#include "game/features/fishing/dialogs/FishingItemDetailView.h"
#include "game/features/fishing/spots/FishingAreaListView.h"
#include "game/features/fishing/spots/FishingListView.h"
#include "game/framework/BaseView.h"
#include "game/ui/windows/MultipleTimeWindow.h"
#include "game/ui/windows/YRUIAvatarView.h"

namespace Halvo {

class EffectBase;

/// Views of the spots and of one spot's notebook, with a guide beside them.
class FishingInformationUIView final : public BaseView {
 public:
  Callback<void()> ShowAbundanceWindow;

  YRThickButton& CloseButton() const { return *_closeButton; }
  YRBaseButton& BackButton() const { return *_backButton; }
  FishingAreaListView& AreaListView() const { return *_areaListView; }
  FishingListView& ListView() const { return *_listView; }
  YRImage& PopupLayer() const { return *_popupLayer; }
  FishingItemDetailView& FishingItemDetail() const { return *_fishingItemDetailView; }
  FishingChumAlertView& ChumAlertView() const { return *_chumAlertView; }
  Halvo::MultipleTimeWindow& MultipleTimeWindow() const { return *_multipleTimeWindow; }

  void Initialize(const std::string& sceneName) override;
  void OnCloseScene();
  void StopEffect();

  /// Shows the background without any contents.
  void ShowUIMotion();
  Task<> HideUIMotion();
  void ShowSpots(float balloonDelay);
  /// Shows the notebook with its fish or its rewards.
  void ShowNotebook(bool isFish);

  void UpdateAbundanceTimer(std::string text);
  void HideAbundanceTimer();

  /// Loads the guide's avatar.
  Task<> SetRoderaAvatarData(std::shared_ptr<AvatarData> data);
  /// Lets the guide announce a limited spot for five seconds. Does nothing while a window is open, which the speech
  /// balloon would cover.
  void ShowLimitedAreaRodera();
  void EndLimitedAreaRodera();
  void ShowFishListRodera();
  void HideRodera() { _roderaView->Hide(); }

  template <class T> void ShowDetail(const T& thing) {
    _popupLayer->Show();
    _fishingItemDetailView->UpdateData(thing);
    _fishingItemDetailView->Show();
  }
  void HidePopup();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _backgroundBlueImage, _closeButton, _areaListView, _listView, _backButton, _rewardListPopup,
           _rewardListGuide, _popupLayer, _fishingItemDetailView, _chumAlertView, _multipleTimeWindow, _roderaView,
           _timerDisplay, _timerText);
  }

 private:
  void HideParts();
  void SetRewardListPopup(bool on);
  void PlaceTimer(float x);
  void PlaceRodera(Vec2 anchor, Vec2 position, int direction);

  WeakRef<YRImage> _backgroundBlueImage, _popupLayer;
  WeakRef<YRImage> _rewardListPopup, _rewardListGuide;  // guide's speech balloon about rewards, and the guide's picture
  WeakRef<YRThickButton> _closeButton;
  WeakRef<FishingAreaListView> _areaListView;
  WeakRef<FishingListView> _listView;
  WeakRef<YRBaseButton> _backButton, _timerDisplay;
  WeakRef<FishingItemDetailView> _fishingItemDetailView;
  WeakRef<FishingChumAlertView> _chumAlertView;
  WeakRef<Halvo::MultipleTimeWindow> _multipleTimeWindow;
  WeakRef<YRUIAvatarView> _roderaView;
  WeakRef<YRText> _timerText;
  float _timerX = 0;  // x position of the countdown beside the title of the spots
  WeakRef<EffectBase> _effectBubble;
  ScopedSubscription _roderaObserver;  // hides the guide after five seconds
};

}  // namespace Halvo
