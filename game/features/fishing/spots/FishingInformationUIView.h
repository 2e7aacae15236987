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

/// The spots, and the notebook of one of them, with the guide beside it.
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

  /// The water, with nothing in it yet.
  void ShowUIMotion();
  Task<> HideUIMotion();
  void ShowSpots(float balloonDelay);
  /// Its fish or its rewards.
  void ShowNotebook(bool isFish);

  void UpdateAbundanceTimer(std::string text);
  void HideAbundanceTimer();

  /// The first time somebody has to tell who the guide is and what he looks like.
  Task<> SetRoderaAvatarData(std::shared_ptr<AvatarData> data);
  /// For some seconds. His words would lie over windows: he keeps silent while one is open.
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
  WeakRef<YRImage> _rewardListPopup, _rewardListGuide;  // his words about rewards, and he himself
  WeakRef<YRThickButton> _closeButton;
  WeakRef<FishingAreaListView> _areaListView;
  WeakRef<FishingListView> _listView;
  WeakRef<YRBaseButton> _backButton, _timerDisplay;
  WeakRef<FishingItemDetailView> _fishingItemDetailView;
  WeakRef<FishingChumAlertView> _chumAlertView;
  WeakRef<Halvo::MultipleTimeWindow> _multipleTimeWindow;
  WeakRef<YRUIAvatarView> _roderaView;
  WeakRef<YRText> _timerText;
  float _timerX = 0;  // beside the title of the spots
  WeakRef<EffectBase> _effectBubble;
  ScopedSubscription _roderaObserver;  // he goes after a while
};

}  // namespace Halvo
