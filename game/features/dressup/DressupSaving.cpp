// Saving a look, sending its pictures, and leaving the scene.
#include "game/content/Download.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/dressup/DressupPresenter.h"
#include "game/framework/EnsureSuccess.h"
#include "game/protocol/commands/Profile.h"

namespace Halvo {

using Canvas = SceneCanvas::Dressup;

// ---- saving

void DressupPresenter::Save(bool isAgain) {
  if (_isSaving) return;
  _saveAgain = {};
  _view->List().EndTap();
  const bool hidesClothes = _isNaked && !Outfit::IsEmpty(Body());
  if (!_isEdited && !hidesClothes && !LocalPreferences::ArePortraitsOld.Get()) {
    if (_keepScene) _openScene();
    else CloseScene();
    return;
  }
  _isSaving = true;
  if (!_keepScene) _away = ScreenLock(Canvas::Front);
  Start(*this, RequestSave(isAgain));
}

Task<> DressupPresenter::RequestSave(bool isAgain) {
  const auto body = Body().Clone();
  UserBodySaveCommand look{.Part = body->Part,
                           .Color = body->Color,
                           .Position = body->Position,
                           .Item = body->Item,
                           .Faceparts = body->Faceparts};
  LocalPreferences::ArePortraitsOld.Set(true);  // the game may be closed right after the look was saved
  auto saved = co_await Try(EnsureSuccess(Send(std::move(look)), Main()));
  if (!saved) {
    const auto saveAgain = [this, keeps = _keepScene, open = _openScene] {
      if (keeps) _away = ScreenLock(Canvas::Middle);
      _keepScene = keeps;
      _openScene = open;
      Save(true);
    };
    GiveUpSaving();
    if (IsOutcomeUnknown(saved.Error) && !isAgain)
      _saveAgain = saveAgain;  // retried only once, since the screen stays locked during the retry
    saved.Take();              // throws, so that the player reads the reason
  }
  co_await ShowToOthers();
}

/// Ends a failed saving. The look stays in the mirror.
void DressupPresenter::GiveUpSaving() {
  _isSaving = _keepScene = false;
  _openScene = nullptr;
  _away.Release();
}

Task<> DressupPresenter::ShowToOthers() {
  constexpr double TIMEOUT = 15;  // in seconds
  LoadingScreenLock(Main(), TipsType::None, false).Detach();
  const auto isFree = [this] { return !_view->Preview().NowLoading(); };
  co_await Until(isFree);
  if (std::exchange(_isNaked, false) || LocalPreferences::LowMemoryMode.Get() || _applyingStyleBook) {
    _view->UpdateChangeClothesButton(false);
    const AsyncResult<bool> updated;
    UpdatePreview([updated] { updated.TrySet(true); });
    co_await updated;
  }
  Pipe(ProjectScene::CommonUI(), "SetLoadingText", "画像更新中");
  co_await SaveThumbnails();
  if (!_keepScene) _view->HideAll();

  const std::string code = Ask(ProjectScene::Main(), "GetSelfCode", std::string());
  // An old portrait would show other clothes.
  if (_view->ShareCheckBox().IsSelected() && !_keepScene && !LocalPreferences::ArePortraitsOld.Get()) {
    PipeWakeIfNotRunning(ProjectScene::Profile(), "OpenShareViewOnly", code, "Dressup");
  }
  Pipe(ProjectScene::GlobalUI(), "LoadUserThumbnail", code, 0);
  Pipe(ProjectScene::CommonUI(), "SetLoadingText", "お庭のトブ更新中");
  bool isTimedOut = false;
  ScopedSubscription timeout;
  timeout = After(
      *this, TIMEOUT, [&isTimedOut] { isTimedOut = true; }, Clock::Real);
  const auto isDressed = [this, &isTimedOut] {
    return isTimedOut || Ask(ProjectScene::Area(), "HasSelfAvatarView", false) ||
           !Main().IsLoadedOrLoadingScene(ProjectScene::Area());
  };
  co_await Until(isDressed);
  Pipe(ProjectScene::CommonUI(), "SetLoadingText", "");
  HideLoading();
  EndSaving();
}

/// Loads the look again if some part of it is missing, since pictures without that part would stay in all lists. Throws
/// if a download fails again. Parts that the content host doesn't have are accepted: nobody else sees them either.
Task<> DressupPresenter::CompletePreview() {
  if (_view->Preview().IsWhole()) co_return;
  const int lost = FailedDownloadCount();
  const AsyncResult<bool> updated;
  UpdatePreview([updated] { updated.TrySet(true); });
  co_await updated;
  if (!_view->Preview().IsWhole() && lost != FailedDownloadCount())
    throw std::runtime_error("a part of the look is missing");
}

/// Sends the pictures of the saved look. If that fails, lists show the old ones until the mirror opens again.
Task<> DressupPresenter::SaveThumbnails() {
  const auto send = [this]() -> Task<> {
    co_await CompletePreview();
    UserThumbnailSaveCommand pictures;
    pictures.ThumbnailL = co_await _view->Preview().Capture(0);
    pictures.ThumbnailR = co_await _view->Preview().Capture(1);
    co_await Send(std::move(pictures));
  };
  const auto sent = co_await Try(send());
  LocalPreferences::ArePortraitsOld.Set(bool(sent.Error));
  if (sent.Error) {
    LogError(sent.Error, this);
    ShowErrorToast(std::string(_isEdited ? "見ためは保存しましたが、\n" : "") + "画像を更新できませんでした");
  }
  const auto self = std::make_shared<AvatarData>(*Main().GetSelfAvatarData());
  self->Body = Body().Clone();
  Main().SetSelfAvatarData(self, true);
}

void DressupPresenter::EndSaving() {
  _isSaving = _isEdited = false;
  if (!_keepScene) return CloseScene();
  ShowCreateTab("face");
  ShowDressupView();
  _openScene();
  if (const auto closes = std::exchange(_backFromBook, {})) BackFromStyleBookScene(*closes);
  if (std::exchange(_applyingStyleBook, false)) Pipe(ProjectScene::StyleBook(), "EnableConfirmButtons");
}

// ---- leaving

void DressupPresenter::CloseScene() {
  if (!std::exchange(_isOpen, false)) return;
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  LocalPreferences::TurnOffDressupShare.Set(!_view->ShareCheckBox().IsSelected());
  _clothes.Reset();
  _view->List().ResetScrollView();
  _view->HideAll();
  Main().CloseScene(ProjectScene::Dressup());
  Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
  Pipe(ProjectScene::Area(), "CheckSelfKickOut");
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
}

bool DressupPresenter::AskBeforeBack() {
  if (!_isEdited || _alert.IsOpen() || _question.IsOpen()) return false;
  YRConfirmWindow& window = _view->ShowSceneConfirmWindow();
  window.SetText("見ためを保存しないで\nもどります。\nよろしいですか？");
  window.OnExcute = [this] {
    _question.Close();
    CloseScene();
  };
  window.OnCancel = [this] { _question.Close(); };
  _question.Open(window, Canvas::Middle);
  return true;
}

void DressupPresenter::OnLeaveFor(const char* question, Callback<void()> open) {
  _view->List().EndTap();
  const auto leave = [this, open] {
    _question.Close();
    _away = ScreenLock(Canvas::Middle);
    _keepScene = true;
    _openScene = open;
    Save();
  };
  if (!_isEdited && !_isNaked) return leave();
  YRConfirmWindow& window = _view->ShowSceneConfirmWindow();
  window.SetText(question);
  window.OnExcute = leave;
  window.OnCancel = [this] { _question.Close(); };
  _question.Open(window, Canvas::Middle);
}

/// Opens another scene. If that fails, the mirror can be used again.
void DressupPresenter::OpenStorage() {
  OpenBehindLoading({ProjectScene::Storage(), "Open", {"closet"}}, TipsType::None,
                    {*this, [this] { BackFromStorageScene(); }});
}

void DressupPresenter::OpenStyleBook() {
  OpenBehindLoading({ProjectScene::StyleBook(), "Open"}, TipsType::None,
                    {*this, [this] { BackFromStyleBookScene(false); }});
}

void DressupPresenter::BackFromStorageScene() {
  _openScene = nullptr;
  _keepScene = false;
  _away.Release();
}

void DressupPresenter::BackFromStyleBookScene(bool isClose) {
  _openScene = nullptr;
  if (_isSaving) {
    _backFromBook = isClose;
    return;
  }
  _keepScene = false;
  _away.Release();
  if (isClose) CloseScene();
}

/// Takes over the look that the player has chosen in the style book.
void DressupPresenter::UpdateDressup() {
  _data = ToTryOn(*Main().GetSelfAvatarData());
  _shown = nullptr;
  _applyingStyleBook = _isSaving = true;
  _isEdited = false;
  _openScene = nullptr;
  Start(*this, ShowToOthers());
  _view->List().ShowName({});  // the named piece may not be worn any more
  OnSelectCategoryTab("all", "");
}

}  // namespace Halvo
