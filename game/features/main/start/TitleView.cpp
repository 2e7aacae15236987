#include "game/features/main/start/TitleView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/UserSettings.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/NativePlatformManager.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

constexpr float FADE_SECONDS = 0.2f, LABEL_SECONDS = 0.15f, BEFORE_BUTTONS_SECONDS = 0.8f;
constexpr float START_LABEL_Y = 52, FOOTER_Y = 15;

/// Returns by how much the buttons are raised because of the safe area.
static float SafeAreaOffset() { return 0.75f * ViewConfiguration::SafeAreaBottom(); }

// ---- Buttons at the bottom

std::vector<TitleViewFrontContent::Footer> TitleViewFrontContent::Footers() const {
  return {{*_termsButton, *_termsGroup},
          {*_systemRequirementsAlertButton, *_systemRequirementsAlertGroup},
          {*_migrationButton, *_migrationGroup},
          {*_inquiryButton, *_inquiryGroup},
          {*_failGameStartButton, *_failGameStartGroup}};
}

void TitleViewFrontContent::PlaceFooter() {
  const float y = FOOTER_Y - SafeAreaOffset();
  const bool isEnough = UserSettings::IsEnoughSystemRequirements();
  _termsButton->SetPosition(isEnough ? -125 : -205, y);
  if (!isEnough) _systemRequirementsAlertButton->SetPosition(-80, y);
  _migrationButton->SetPosition(isEnough ? 0 : 80, y);
  _inquiryButton->SetPosition(isEnough ? 125 : 205, y);
}

void TitleViewFrontContent::HideFooterButton() {
  PlaceFooter();
  for (const Footer& footer : Footers()) {
    if (&footer.Button == _failGameStartButton.Get()) continue;
    Motion::Cancel(footer.Group);
    footer.Button.Hide();
  }
}

// ---- Showing and hiding

void TitleViewFrontContent::ShowUIMotion(const std::string& type) {
  _showing.Cancel();
  Show();
  if (type == "restart") HideUIMotion(false, [] {});  // a failed start may have left the buttons visible
  _appVersionText->Show();
  if (type == "error" || type == "reShow" || type == "restartSelfAreaDownload") return ShowUIMotionExe();
  if (type == "firstDownload" || type == "updateDownload" || type == "restart") return;
  _showing = After(*this, BEFORE_BUTTONS_SECONDS, [this] { ShowUIMotionExe(); });
}

void TitleViewFrontContent::ShowUIMotionExe() {
  ShowUIStartButton();
  for (const Footer& footer : Footers()) {
    Motion::Cancel(footer.Group);
    footer.Group.Alpha = 0;
    footer.Button.Show();
    Motion::Fade(footer.Group, 1, FADE_SECONDS);
  }
  if (UserSettings::IsEnoughSystemRequirements()) _systemRequirementsAlertButton->Hide();
}

void TitleViewFrontContent::HideUIMotion(bool doMotion, Callback<void()> onComplete) {
  _showing.Cancel();
  const auto hide = [this, onComplete] {
    for (const Footer& footer : Footers()) footer.Button.Hide();
    onComplete();
  };
  for (const Footer& footer : Footers()) Motion::Cancel(footer.Group);
  HideUIStartButton(doMotion);
  if (doMotion) {
    for (const Footer& footer : Footers()) {
      Tween fade = Motion::Fade(footer.Group, 0, FADE_SECONDS);
      if (&footer.Group == _termsGroup.Get()) fade.BindTo(*this).OnEnd(hide);
    }
    return;
  }
  _startBackgroundImage->SetPosition(0, START_LABEL_Y - SafeAreaOffset());
  PlaceFooter();
  _appVersionText->Hide();
  hide();
}

// ---- Start label

GraphicGroup& TitleViewFrontContent::StartBackground() const {
  return *_startBackgroundImage->Host().Get<GraphicGroup>();
}

void TitleViewFrontContent::ShowUIStartButton() {
  GraphicGroup& background = StartBackground();
  _startButton->Show();
  Motion::Cancel(background);
  background.Alpha = 0;
  _startBackgroundImage->Show();
  Motion::Fade(background, 1, FADE_SECONDS).BindTo(*this).OnEnd([this] { StartButtonLoopMotion(); });
}

void TitleViewFrontContent::HideUIStartButton(bool doMotion) {
  GraphicGroup& background = StartBackground();
  _failGameStartButton->Hide();
  _startButton->Hide();
  Motion::Cancel(background);
  const auto hideLabel = [this] { _startLabelText->HideGradually({}, LABEL_SECONDS); };
  if (doMotion) {
    Motion::Fade(background, 0, FADE_SECONDS).BindTo(*this).OnEnd([this, hideLabel] {
      _startBackgroundImage->Hide();
      hideLabel();
    });
    return;
  }
  hideLabel();
  background.Alpha = 0;
  _startBackgroundImage->Hide();
}

void TitleViewFrontContent::StartButtonLoopMotion() {
  const auto fadeOut = [this] {
    const auto again = [this] { StartButtonLoopMotion(); };
    _startLabelText->HideGradually({*this, again}, _hideDuration, Ease::InOutQuad, _hideDelay, 0.5f);
  };
  _startLabelText->ShowGradually(1, {*this, fadeOut}, _showDuration);
}

// ---- Background

void TitleView::Initialize() {
  _title->Initialize("title", 1.5f, 0, 0, false);
  _title->SetForceLayerName(SortingLayerDefine::BaseUI);
  SetTitleSkelSortingOrder();
  SceneCanvasManager::Instance().OrderChanged.Subscribe(*this, [this] { SetTitleSkelSortingOrder(); });
  _petals->Play();
  _title->ClearTrack(0);
  _title->SetAnimation("ready", false);
  _title->AddEvent("land", [] { SoundManager::Instance().PlaySe(SoundConstant::SoundSorceTapObject); });
  _title->AddEvent("grow", [] { SoundManager::Instance().PlaySe(SoundConstant::SoundSorceEndDrop); });

  _content->SetVersion(NativePlatformManager::Instance().GetAppVersion());
  _content->TermsButton().OnClick([this] { ShowTerms(); });
  _content->SystemRequirementsAlertButton().OnClick([this] { ShowSystemRequirements(); });
  _content->MigrationButton().OnClick([this] { ShowMigration(); });
  _content->InquiryButton().OnClick([this] { ShowInquiry(); });
  SkinUIFactory::Instance().Initialize("skin_default");
  HideUIMotion(false);
}

void TitleView::SetTitleSkelSortingOrder() {
  _title->SetSortingOrder(ProjectScene::StartUI(), int(SceneCanvas::StartUI::TitleSkel));
  _petals->Order = _title->SortingOrder();
}

void TitleView::ShowUIMotion(const std::string& type) {
  _titleBackground->Show();
  _content->ShowUIMotion(type);
  if (type == "reShow") return;
  if (type == "restart") _title->SetAnimation("waiting_0", true);
  else _title->SetAnimation("start0", false, "waiting_0");
}

void TitleView::OnLateUpdate(float) {
  constexpr float WIDTH = 718, MIN = 1.03f, MAX = 1.16f;  // in this range the title's letters reach the upper edge
  const float scale = std::clamp(Host().Parent()->Rectangle().Size().x / WIDTH, MIN, MAX);
  if (scale != Host().Scale().x) Host().SetScale({scale, scale});
}

/// `_content` has been moved to another canvas, so it isn't destroyed with this node.
void TitleView::OnDestroy() {
  if (_content) _content->Host().Destroy();
}

REGISTER_COMPONENT(TitleViewFrontContent);
REGISTER_COMPONENT(TitleView);

}  // namespace Halvo
