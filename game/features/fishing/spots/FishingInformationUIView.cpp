#include "game/features/fishing/spots/FishingInformationUIView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

using View = ViewConfiguration;
using Canvases = SceneCanvas::FishingInformationUI;

static int OrderOf(Canvases canvas) {
  return SceneCanvasManager::Instance().GetSortingOrder("FishingInformationUI", int(canvas));
}

void FishingInformationUIView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _closeButton->SetPosition(_closeButton->X() - View::SafeAreaFeelingRight(), _closeButton->Y());
  _areaListView->Initialize(UITextureLoader());
  _listView->Initialize(UITextureLoader());
  _listView->FishListView().Initialize(UITextureLoader());
  _listView->RewardListView().Initialize(UITextureLoader());
  _fishingItemDetailView->Initialize(UITextureLoader());
  _timerX = _timerDisplay->X();
  _timerDisplay->OnClick([this] { ShowAbundanceWindow(); });
  _multipleTimeWindow->Initialize(UITextureLoader());
  _multipleTimeWindow->Hide();
  _roderaView->Initialize(OrderOf(Canvases::Base), true, "raza");  // below the layer that dims the spots
  _roderaView->SetAvatarSize(120);
  _roderaView->SetBalloonNameLabelColor("green");
  HideParts();
}

void FishingInformationUIView::OnCloseScene() {
  if (_effectBubble) _effectBubble->Stop();
  HideCanvas();
}

void FishingInformationUIView::StopEffect() {
  if (_effectBubble) _effectBubble->Stop(true);
  _effectBubble = {};
}

// ---- Pages

void FishingInformationUIView::ShowUIMotion() {
  _backgroundBlueImage->Show();
  _closeButton->Show();
  if (_effectBubble) _effectBubble->Stop();
  _effectBubble = YREffectManager::Instance().Play(EffectType::CommonBubbleloop, SortingLayerDefine::BaseUI,
                                                   OrderOf(Canvases::Lock), _backgroundBlueImage->Host().Parent(),
                                                   Vec3{0, -View::CanvasHeight() / 2, -1},
                                                   Vec2{View::EffectCanvasScale, View::EffectCanvasScale});
}

void FishingInformationUIView::ShowSpots(float balloonDelay) {
  _listView->Hide();
  _backButton->Hide();
  SetRewardListPopup(false);
  PlaceTimer(_timerX);
  _areaListView->Show();
  _areaListView->ShowUnlockConditionBalloon(balloonDelay);
}

void FishingInformationUIView::ShowNotebook(bool isFish) {
  constexpr float CORNER = 3;
  isFish ? _listView->ShowFishList() : _listView->ShowRewardList();
  _listView->Show();
  PlaceTimer(CORNER);
  isFish ? ShowFishListRodera() : HideRodera();
  SetRewardListPopup(!isFish);
  _backButton->Show();
  _areaListView->Hide();
  _backgroundBlueImage->Show();
  _closeButton->Show();
}

Task<> FishingInformationUIView::HideUIMotion() {
  HideParts();
  HidePopup();
  StopEffect();
  co_await Seconds(0.24);
}

void FishingInformationUIView::HideParts() {
  for (BaseUIComponent* part :
       std::initializer_list<BaseUIComponent*>{_backButton.Get(), _closeButton.Get(), _areaListView.Get(),
                                               _listView.Get(), _backgroundBlueImage.Get(), _roderaView.Get()}) {
    part->Hide();
  }
  SetRewardListPopup(false);
}

void FishingInformationUIView::SetRewardListPopup(bool on) {
  SetVisible(*_rewardListPopup, on);
  SetVisible(*_rewardListGuide, on);
}

void FishingInformationUIView::HidePopup() {
  _popupLayer->Hide();
  _fishingItemDetailView->Hide();
  _chumAlertView->Hide();
}

// ---- Bonus time

void FishingInformationUIView::PlaceTimer(float x) { _timerDisplay->SetPosition(x, _timerDisplay->Y()); }

void FishingInformationUIView::UpdateAbundanceTimer(std::string text) {
  _timerDisplay->Show();
  _timerText->SetText(std::move(text));
}

void FishingInformationUIView::HideAbundanceTimer() {
  _timerDisplay->Hide();
  _timerText->SetText("");
}

// ---- Guide

Task<> FishingInformationUIView::SetRoderaAvatarData(std::shared_ptr<AvatarData> data) {
  co_await _roderaView->SetAvatar(std::move(data));
  _roderaView->ChangeDirection(1);
}

void FishingInformationUIView::ShowLimitedAreaRodera() {
  if (_popupLayer->IsActive() || _multipleTimeWindow->IsActive()) return;
  PlaceRodera({1, 0}, {-100 - View::SafeAreaRight(), 47 + View::SafeAreaBottom()}, 0);
  _roderaView->Talk("期間限定のつり場があるっパ", "normal_l", 0);
  _roderaObserver = After(*this, 5, [this] { HideRodera(); });
}

void FishingInformationUIView::EndLimitedAreaRodera() {
  if (!_roderaObserver.Active()) return;
  _roderaObserver.Cancel();
  HideRodera();
}

void FishingInformationUIView::ShowFishListRodera() {
  _roderaObserver.Cancel();
  PlaceRodera({0, 0}, {View::SafeAreaLeft() + 75, 45 + View::SafeAreaBottom()}, 1);
  _roderaView->HideBalloon();
}

void FishingInformationUIView::PlaceRodera(Vec2 anchor, Vec2 position, int direction) {
  _roderaView->SetAnchor(anchor, anchor).SetPivot({0, 0}).SetPosition(position);
  _roderaView->ChangeDirection(direction);
  _roderaView->Show();
}

REGISTER_COMPONENT(FishingInformationUIView);

}  // namespace Halvo
