#include "game/features/overlay/CommonUIView.h"

#include "engine/async/AsyncResult.h"
#include "engine/base/Strings.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/content/Download.h"
#include "game/core/services/Logger.h"
#include "game/core/services/Settings.h"
#include "game/framework/SceneCanvas.h"
#include "game/platform/NativePlatformManager.h"
#include "game/platform/QNBase.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using Canvases = SceneCanvas::CommonUI;

void CommonUIView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  ItemWindow->Initialize(UITextureLoader());
  PcItemTransferView->Initialize();
  ReviewConfirmWindow->Initialize();
  LeaveConfirm->Initialize();
  Silence->CancelButton->OnClick([this] {
    if (CanLeave()) Callback<void()>(_waysOut.back())();
  });
  Silence->RepeatButton->OnClick([this] {
    constexpr double A_TRY = 3;  // seconds
    YRThickButton& button = *Silence->RepeatButton;
    button.Disable();
    _repeatPause = After(
        *this, A_TRY, [&button] { button.Enable(); }, Clock::Real);
    RepeatDownloads();
  });
}

// ---- Loading screen

bool CommonUIView::StandbyAppAwakeLoading() {
  Loading->SetAppAwakeMode();
  return Standby();
}

bool CommonUIView::StandbyLoading() {
  Loading->SetNormalMode();
  return Standby();
}

bool CommonUIView::Standby() {
  if (_loading) return false;
  _loadingTime = World::Now(Clock::Real);
  Loading->SetAnimal("loading_mini", 1, 0, 0, false);
  Loading->Show();
  return true;
}

void CommonUIView::StartLoading(TipsType tipsType, bool doMotion, float alpha) {
  if (!_loading) _loading.emplace();
  _miniLoading->SetCovered(true);
  Loading->StartAnimation(tipsType, doMotion, alpha);
  constexpr double OFTEN = 0.25;  // seconds
  _silenceCheck = Every(
      *this, OFTEN, [this] { ShowSilence(); }, Clock::Real);
  OnProgress();
}

void CommonUIView::HideLoading(bool doMotion) {
  if (!_loading) return;
  _loading.reset();
  _miniLoading->SetCovered(false);
  _progressTimeout.Cancel();
  _silenceCheck.Cancel();
  Silence->Hide();
  if (std::exchange(_isReloadOffered, false)) ReloadView->Hide();
  Loading->StartHideAnimation(doMotion);
  LogLoadingTime();
}

void CommonUIView::HoldLoading(TipsType tipsType, bool doMotion) {
  ++_loadingHolds;
  if (StandbyLoading()) StartLoading(tipsType, doMotion, 0.6f);
}

void CommonUIView::ReleaseLoading(bool doMotion) {
  if (_loadingHolds > 0 && --_loadingHolds == 0) HideLoading(doMotion);
}

void CommonUIView::SetWorkingText(const std::string& text) {
  Loading->SetWorkingText(text);
  if (std::exchange(_progress, text) != text) OnProgress();
}

void CommonUIView::UpdateDownloadState(const std::string& state) {
  Loading->UpdateDownloadState(state);
  if (std::exchange(_progress, state) != state) OnProgress();
}

/// Restarts the 40 seconds after which a reload is offered. Time in standby doesn't count.
void CommonUIView::OnProgress() {
  constexpr double TIMEOUT = 40;
  if (!_loading) return;
  if (std::exchange(_isReloadOffered, false)) {
    ReloadView->Hide();
    Loading->HideResourceDownloadWindow();
  }
  _progressTimeout = After(*this, TIMEOUT, [this] { OfferReload(); });
}

bool CommonUIView::CanLeave() {
  std::erase_if(_waysOut, [](auto& leave) { return leave.Deaf(); });
  return !_waysOut.empty();
}

/// Offers to ask the content host again while it is silent, and to leave if the waiting scene allows that.
void CommonUIView::ShowSilence() {
  if (!IsContentHostSilent()) return Silence->Hide();
  CanLeave() ? Silence->CancelButton->Show() : Silence->CancelButton->Hide();
  Silence->Show();
}

/// Offers to reload the game because loading makes no progress. Loading continues meanwhile.
void CommonUIView::OfferReload() {
  const bool isAsked = ResourceDownLoadConfirmWindow->IsActive() || SystemRequirementsAlertWindow->IsActive() ||
                       ForceUpdate->IsActive() || Maintenance->IsActive() || AccountStoppedError->IsActive();
  if (isAsked || ReloadView->IsActive()) return OnProgress();
  _isReloadOffered = true;
  Loading->ShowResourceDownloadWindow();  // hides the loading animal, which would be drawn above the window
  ReloadView->Show();
}

void CommonUIView::StandbyMiniLoading() {
  _miniLoading->SetAnimal("loading_mini", 140, 130, false);
  _miniLoading->Show();
  _loadingTime = World::Now(Clock::Real);
}

void CommonUIView::HideMiniLoading() {
  _miniLoading->StartHideAnimation();
  LogLoadingTime();
}

void CommonUIView::LogLoadingTime() const { Log::Debug("loadTime: ", World::Now(Clock::Real) - _loadingTime); }

// ---- Short messages

/// Places the message at `y`, or below the tip of the loading screen.
void CommonUIView::PlaceToast(float y) {
  constexpr float BELOW_HINT = -52;
  _toast->SetPosition(0, Loading->TipsView().IsActive() ? BELOW_HINT : y);
}

void CommonUIView::ShowErrorToast(std::string message) {
  PlaceToast(24);
  _toast->SetErrorMassage(std::move(message));
}

void CommonUIView::ShowToast(std::string message) {
  PlaceToast(0);
  _toast->SetMassage(std::move(message));
}

void CommonUIView::SetAndroidReviewConfirmWindow() {
  ReviewConfirmWindow->SetText(
      "<size=10>\n\n\nトブヴェスクをプレイしていただき\nありがとうございます。\n\nぜひ、Google Play "
      "ストアでの評価に\nご協力をお願いします！</size>");
}

// ---- Web pages

void CommonUIView::OpenLink(const std::string& url) {
  if (url.empty()) return;
  if (!YRWebView::IsPage(url)) return Log::Error("this is no web page: ", url.substr(0, url.find_first_of("?#")));
  auto& page = UIComponentFactory::Make<YRWebView>("ui/WebView");
  AddCanvas(int(Canvases::Webview), page, false);
  page.ShowPage(url);
}

void CommonUIView::CreateZamuAuthPage() {
  if (AuthWebView) return;
  auto& page = UIComponentFactory::Make<YRWebView>("ui/WebView");
  AuthWebView = page;
  page.AddCustomHeader("X-App-Version", NativePlatformManager::Instance().GetAppVersion());
  page.AddCustomHeader("X-Platform", "Android");
  page.AddCustomHeader("Authorization",
                       "Basic " + Base64::Encode(Settings::Text("apiUser") + ":" + Settings::Text("apiPassword")));
  page.AddCustomHeader("X-Native-Token", QNB::QNBase::UserToken());
  page.SetUserAgent(
      "Mozilla/5.0 (Linux; Android 9; Pixel 3a) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/77.0.3865.92 Mobile "
      "Safari/537.36");
  AddCanvas(int(Canvases::Base), page, false);
}

void CommonUIView::HideZamuLoginPage() {
  if (AuthWebView) AuthWebView->Host().Destroy();
}

// ---- Pictures

TextureRef CommonUIView::CreateSaveImageToLocal(BaseUIComponent& target, int w, int h) {
  constexpr int DENSITY = 3;
  constexpr Vec2 MIDDLE{0.5f, 0.5f};
  target.SetForceAnchor(MIDDLE, MIDDLE);
  target.SetForcePivot(MIDDLE);
  target.SetPosition(0, 0);
  AddCanvas(int(Canvases::Share), target, false);

  Node& eye = Node::Create("share camera");
  eye.SetWorldPosition(target.Host().WorldPosition());
  auto& camera = eye.Add<Camera>();
  camera.HalfHeight = float(h) / 2 * GetCanvas(int(Canvases::Share)).Canvas().Host().Scale().y;
  camera.ClearColour = Colour(1, 1, 1, 0);
  const TextureRef picture = Texture::From(camera.Render(w * DENSITY, h * DENSITY, &target.Host()));
  eye.DestroyNow();
  return picture;
}

Task<> CommonUIView::CaptureRawForLocalSave(TextureRef texture) {
  constexpr double TIMEOUT = 20;
  const Picture picture = co_await WithTimeout(TIMEOUT, CaptureScreen());
  if (picture.Empty()) throw std::runtime_error("the screen shows nothing");
  texture->Set(picture);
}

REGISTER_COMPONENT(CommonUIView);

}  // namespace Halvo
