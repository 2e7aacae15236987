#include "game/features/overlay/YRLoading.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr Colour CLEAR{0, 0, 0, 0};
static constexpr int OVER_ALL = 3;  // sorting order of the animal in the system layer

void YRLoading::OnWake() {
  InteractiveUIComponent::OnWake();
  TakesDoubleClicks = true;
  OnTappedHandler = [this] { _tipsView->OnTapped(); };
}

void YRLoading::Show() {
  InteractiveUIComponent::Show();
  HideDownloadState();
  _background->SetEnabled(false);
  _skel->DOKill();
  Motion::Cancel(*_background);
}

void YRLoading::Hide() {
  _tipsView->Hide();
  InteractiveUIComponent::Hide();
}

void YRLoading::SetAnimal(std::string_view key, int scale, int posX, int posY, bool flipX) {
  _skel->Initialize(key, float(scale), posX, posY, flipX);
  HideResourceDownloadWindow();
  _skel->SetZeroScale();
  _skel->ClearTrack(0);
  _skel->SetAnimation(0, "loading_1", true);
}

void YRLoading::StartAnimation(TipsType tipsType, bool doMotion, float alpha) {
  Motion::Cancel(*_background);
  _background->Tint = CLEAR;
  _background->SetEnabled(true);
  _skel->SetScale({0.78f, 0.78f});
  _workingText->SetText("");
  _workingText->Show();
  PlaceTexts(tipsType);
  if (doMotion) Motion::Tint(*_background, CLEAR.WithAlpha(alpha), 0.3f);
  else _background->Tint = CLEAR.WithAlpha(alpha);
}

void YRLoading::PlaceTexts(TipsType tipsType) {
  const float bottom = ViewConfiguration::SafeAreaBottom() * 0.25f;
  if (_isAppAwakeMode) {
    _workingText->SetPosition(0, bottom + 40);
    _inquiryButton->SetPosition(205, bottom + 15);
    _inquiryButton->Show();
    _skel->Hide();
    _attentionText->Hide();
    return;
  }
  const bool hasTips = _tipsView->ShowTipsIfNeeded(tipsType);
  const float middle = _skel->Host().Parent()->Rectangle().Size().y /
                       2;  // half the parent's height, which excludes the bar below the screen
  _skel->SetPosition(0, hasTips ? bottom + 82 - middle : 0);
  _workingText->SetPosition(0, hasTips ? bottom + 62 : 136);
  _downloadText->SetPosition(0, hasTips ? bottom + 60 : 134);
  _inquiryButton->Hide();
  _skel->Show();
  _attentionText->SetPosition(0, bottom + 19);
  _attentionText->Show();
}

void YRLoading::StartHideAnimation(bool doMotion) {
  _attentionText->Hide();
  _workingText->Hide();
  _skel->DOKill();
  Motion::Cancel(*_background);
  _tipsView->Hide();
  _skel->SetZeroScale();
  const auto hide = [this] {
    StopAnimal();
    Hide();
  };
  if (doMotion) {
    Motion::Tint(*_background, CLEAR, 0.5f).Delay(0.04f).With(Ease::InOutSine).OnEnd(hide);
  } else {
    _background->Tint = CLEAR;
    hide();
  }
}

void YRLoading::SetupDownloadState() {
  _downloadText->SetText("");
  _downloadText->Show();
}

void YRLoading::HideDownloadState() {
  _downloadText->SetText("");
  _downloadText->Hide();
}

void YRLoading::ShowResourceDownloadWindow() {
  _skel->SetForceLayerName(SortingLayerDefine::BaseUI);
  _skel->SetSortingOrder(ProjectScene::CommonUI(), int(SceneCanvas::CommonUI::Loading));
}

void YRLoading::HideResourceDownloadWindow() {
  _skel->SetForceLayerName(SortingLayerDefine::SystemUI);
  _skel->SetForceSortingOrder(OVER_ALL);
}

REGISTER_COMPONENT(YRLoading);

}  // namespace Halvo
