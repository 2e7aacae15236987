#include "game/features/hud/PhotoMode.h"

#include "engine/async/Background.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/Refetch.h"
#include "game/framework/UIMotionUtility.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/commands/FrontSetting.h"

namespace Halvo {

void PhotoMode::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, loader);
  _areaCameraView->Initialize(loader);
  _areaCameraView->Hide();
  _areaCameraView->OnShutter = [this] { Start(*this, OnAreaCameraShutter()); };
  _areaCameraView->OnClose = [this] { OnClose(); };
  _areaCameraView->OnAction = [this](std::string code) {
    Pipe(ProjectScene::Area(), "SelfAvatarPlayAction", std::move(code));
  };
  // The open list covers the place of the buttons for visitors and chat.
  _areaCameraView->OnActionList = [this](bool isOpen) {
    isOpen ? HideAreaPlayingModeButton() : ShowAreaPlayingModeButton();
  };
  Refetch.Subscribe(*this, [this] {
    if (IsPerforming(ModeUtility::CurrentAreaMode)) RequestUserActionList();
  });
  BindPopup();
}

void PhotoMode::Publish(MethodTable& methods) {
  AreaCameraView& view = *_areaCameraView;
  methods.Add("SetEventClearCapture", view, &AreaCameraView::SetEventClearText);
  methods.Add("IsSouvenirShown", [&view] { return view.IsOpen() && view.IsEventClearShare(); });
  methods.Add("ResetEventClearCapture", [this, &view] {
    view.ResetEventClearCapture();
    OnEventOver();
  });
  methods.Add("IsUnfinished", [this] { return _areaCameraPopup->IsActive(); });  // a photo that isn't saved yet
  methods.Add("CancelCameraModeFromOtherUserAreaSave", [this] {
    WillEnterArea();
    Pipe(ProjectScene::Area(), "SetNormalMode");
  });
}

// ---- Opening and closing

void PhotoMode::OnClickCameraButton() {
  Pipe(ProjectScene::Area(), "SetCameraMode");
  OnBeforeOpen();
  RequestUserActionList();
  if (_areaShareData) return;
  ShareGetCommand command;
  command.Type = "area";
  Send(command, {*this, [this](auto& reply) { _areaShareData = reply; }});
}

void PhotoMode::OnClose() {
  Pipe(ProjectScene::Area(), "SetNormalMode");  // returns to playing mode if photo mode has covered that
  Pipe(ProjectScene::Area(), "SelfAvatarPlayAction", "joy");
}

void PhotoMode::FollowMode() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  const bool isOpen = mode == SelectMode::Camera;
  if (isOpen != _areaCameraView->IsOpen()) isOpen ? _areaCameraView->Show() : _areaCameraView->Hide();
  if (!isOpen && mode != SelectMode::Playing) return HideActionList(true);
  if (_areaCameraView->ActionListBackground().IsActive()) _areaCameraView->CloseActionList();
  _areaCameraView->ShowActionListButton();
}

void PhotoMode::WillEnterArea() {
  _areaCameraView->Hide();
  HideActionList(false);
}

void PhotoMode::HideActionList(bool doMotion) {
  _areaCameraView->HideActionListButton(doMotion);
  _areaCameraView->ActionListBackground().Hide();
}

/// Loads the avatar's gestures once per run.
void PhotoMode::RequestUserActionList() {
  if (_actionListData) return;
  Send(UserActionListCommand(), {*this, [this](auto& reply) {
                                   _actionListData = reply;
                                   _areaCameraView->UpdateActionList(*reply);
                                 }});
}

// ---- Taking a picture

/// Cuts the largest 16:9 area out of the middle of the screen.
static Picture CropToPhoto(const Picture& screen) {
  int width = screen.Height * 16 / 9, height = screen.Height;
  if (screen.Width < width) {
    width = screen.Width;
    height = width * 9 / 16;
  }
  return screen.Crop((screen.Width - width) / 2, (screen.Height - height) / 2, width, height);
}

static Task<TextureRef> TakePicture() {
  constexpr double TIMEOUT = 20;
  Picture screen = co_await WithTimeout(TIMEOUT, CaptureScreen());
  if (screen.Empty()) throw std::runtime_error("the screen shows nothing");
  auto crop = [screen = std::move(screen)] { return CropToPhoto(screen); };
  co_return Texture::From(co_await Background(std::move(crop)));
}

Task<> PhotoMode::OnAreaCameraShutter() {
  ScreenLock lock(BASE_CANVAS);
  BaseUIComponent& list = _areaCameraView->ActionListBackground();
  const bool isListOpen = list.IsActive();
  _areaCameraView->HideUI();
  HideActionList(false);
  OnBeforeCapture();
  Pipe(ProjectScene::CommonUI(), "HideErrorToast");
  Pipe(ProjectScene::CommonUI(), "SetHeaderAlertSeen", false);
  Pipe(ProjectScene::Main(), "UpdateResolution", true);
  co_await NextFrame(2);
  const auto picture = co_await Try(TakePicture());
  lock.Release();
  Pipe(ProjectScene::CommonUI(), "SetHeaderAlertSeen", true);
  if (_areaCameraView->IsOpen()) {  // closed if the player had to leave the area meanwhile
    _areaCameraView->ShowUI();
    _areaCameraView->ShowActionListButton();
    if (isListOpen) list.Show();
  }
  Pipe(ProjectScene::Main(), "UpdateResolution", false);
  if (!picture) {
    ShowErrorToast("撮影に失敗しました");
    co_return;
  }
  lock = ScreenLock(BASE_CANVAS, ModalOpener::DIM);
  co_await NextFrame(3);  // the screen returns to its normal size within these frames
  _areaCameraPopup->UpdateAreaImage(*picture.Value);
  _print.Open(*_areaCameraPopup, BASE_CANVAS);
  RotateUtility::AllowPortrait();
}

// ---- Saving and sharing

void PhotoMode::BindPopup() {
  _areaCameraPopup->SaveButton->OnClick([this] { Start(*this, Save()); });
  _areaCameraPopup->ShareButton->OnClick([this] { Start(*this, Share()); });
  for (auto& button : {_areaCameraPopup->BackButton, _areaCameraPopup->CloseButton}) {
    button->OnClick([this] {
      RotateUtility::DenyPortrait();
      _print.Close();
    });
  }
  _areaCameraPopup->FaqButton->OnClick([this] {
    PlayGlitter(*_areaCameraPopup->FaqButton);
    PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenQAPage", "option_sp", false, 0.24f);
  });
}

Task<> PhotoMode::Save() {
  _areaCameraPopup->SaveButton->Disable();
  co_await SavePicture(_areaCameraPopup->AreaPicture());
  _areaCameraPopup->SaveButton->Enable();
}

Task<> PhotoMode::Share() {
  _areaCameraPopup->ShareButton->Disable();
  const std::string message = _areaShareData ? _areaShareData->Message : "";
  const bool isShared = co_await NativePlatformManager::Instance().Share(_areaCameraPopup->AreaPicture(),
                                                                         Main().GetZovivuriId(), message);
  if (!isShared) ShowErrorToast("シェアに失敗しました");
  _areaCameraPopup->ShareButton->Enable();
  FrontLogCommand log;
  log.Type = _areaCameraView->IsEventClearShare() ? "share_event_clear" : "share_garden";
  Send(log, [] {});
}

REGISTER_COMPONENT(PhotoMode);

}  // namespace Halvo
