// The part of AreaDesignPresenter that saves, applies and removes designs and buys slots.
#include "engine/async/Background.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/names/TipsType.h"
#include "game/features/designs/AreaDesignPresenter.h"
#include "game/framework/EnsureSuccess.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneKeepAlive.h"
#include "game/framework/UIMotionUtility.h"

namespace Halvo {

// ---- Saving

void AreaDesignPresenter::SaveAreaDesign(Action completed, std::string storageCode, std::string title,
                                         Action cancelled) {
  auto& popup = _view->AreaDesignPopup();
  if (storageCode.empty()) storageCode = _model.GetSavableAreaDesignCode();
  if (storageCode.empty()) {
    popup.SetFillSlot(HidePopupThen());
    return ShowPopup();
  }
  const bool isLast = title.empty();  // with a title, saving is only the first step before another design is applied
  const auto request = [this, storageCode, isLast, completed = std::move(completed)](const std::string& name) {
    Start(*this, RequestSaveAreaDesign(storageCode, name, completed, isLast));
  };
  if (!title.empty()) return request(title);
  const auto save = [this, request](const std::string& date) {
    HidePopup();
    request(date);
  };
  popup.SetSaveConfirm({*this, save}, HidePopupThen(std::move(cancelled)));
  ShowPopup();
}

/// Encoding the PNG takes several frames, so it runs in another thread. The scene stays open until that is done.
Task<> AreaDesignPresenter::RequestSaveAreaDesign(std::string storageCode, std::string title, Action completed,
                                                  bool isLast) {
  DesignSaveCommand command{.StorageCode = storageCode, .Title = title};
  if (_garden) {
    const SceneKeepAlive untilItIsPacked(*this);
    auto packing = Background([garden = _garden] { return garden->Pixels().ToPng(); });
    auto png = co_await Try(std::move(packing));
    if (png) command.Image = Base64Image{std::move(*png.Value)};
  }
  co_await EnsureSuccess(Send(std::move(command)), Main());
  _view->AreaDesignPopup().SetSaveComplete(HidePopupThen(std::move(completed)), isLast);
  ShowPopup();
}

// ---- Applying a design

void AreaDesignPresenter::ShowItemsConfirmAreaDesignWindow(const std::string& type, const std::string& code) {
  RequestPreviewAreaDesign(type, code,
                           [this, type, code](const Preview& preview) { ShowNotices(type, code, preview); });
}

void AreaDesignPresenter::ShowNotices(const std::string& type, const std::string& code, const Preview& preview) {
  auto& popup = _view->AreaDesignPopup();
  if (!preview->Notice || !preview->Notice->AnyNotice()) {
    popup.OnBackButton = HidePopupThen();
    return ShowSaveConfirmAreaDesignWindow(type, code);
  }
  popup.OnBackButton = HidePopupThen([this, type, code, preview] { ShowNotices(type, code, preview); });
  popup.SetItemsConfirmBeforeReplace(HidePopupThen([this, type, code] { ShowSaveConfirmAreaDesignWindow(type, code); }),
                                     HidePopupThen(), *preview->Notice);
  ShowPopup();
}

void AreaDesignPresenter::ShowSaveConfirmAreaDesignWindow(const std::string& type, const std::string& code) {
  const auto save = [this, type, code](const std::string& title) {
    HidePopup();
    const auto saved = [this, type, code] {
      // Shows the saved garden in case the player cancels the download and stays here.
      if (_model.CurrentType == "user") Reload("user", false);
      ReplaceAreaDesign(type, code, true);
    };
    SaveAreaDesign(saved, "", title, {});
  };
  _view->AreaDesignPopup().SetSaveConfirmBeforeReplace(
      {*this, save}, HidePopupThen([this, type, code] { ReplaceAreaDesign(type, code, false); }));
  ShowPopup();
}

/// Stays in this scene if the player declines to download missing furniture.
void AreaDesignPresenter::ReplaceAreaDesign(const std::string& type, const std::string& code, bool isSaved) {
  const Action apply{*this, [this, type, code, isSaved] { ApplyDesign(type, code, isSaved); }};
  RequestPreviewAreaDesign(type, code, [this, apply](const Preview& preview) {
    Pipe(ProjectScene::Area(), "AskForDownload", preview, apply);
  });
}

/// Closes the scene, then the Area scene applies the design.
void AreaDesignPresenter::ApplyDesign(const std::string& type, const std::string& code, bool isSaved) {
  const auto waiting = std::make_shared<LoadingScreenLock>(Main(), TipsType::ReplaceAreaDesign);
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  _view->HideUIMotion(true);
  Pipe(ProjectScene::AreaUI(), "EndAreaDesign", true);
  UnlockLocalScreen(int(SceneCanvas::AreaDesign::BaseLock));
  UIMotionUtility::WillEnterArea(true);

  const WeakRef<IMainPresenter> root(Main());
  After(*this, MotionParameter::Instance().UIAreaDesignShowDuration * 0.6f, [this, root, type, code, isSaved, waiting] {
    const auto until = waiting;  // keeps the loading screen visible until the Area scene shows its own
    CloseAreaDesignScene();
    if (root) root->PipeScene({ProjectScene::Area(), "ReplaceDesign", {type, code, isSaved}}, false);
  });
}

// ---- Removing a design

void AreaDesignPresenter::ShowConfirmRemoveAreaDesignWindow(const std::string& storageCode, const std::string& title) {
  _view->AreaDesignPopup().SetRemoveConfirm(
      HidePopupThen([this, storageCode] { Start(*this, RemoveAreaDesign(storageCode)); }), HidePopupThen(), storageCode,
      UserCode(), title);
  ShowPopup();
}

Task<> AreaDesignPresenter::RemoveAreaDesign(std::string storageCode) {
  co_await EnsureSuccess(Send(DesignRemoveCommand{.StorageCode = storageCode}), Main());
  _model.UserDesignDataDic.clear();
  _view->Reset();
  Reload("user", true);
  _view->AreaDesignPopup().SetRemoveComplete(HidePopupThen());
  ShowPopup();
}

// ---- Buying a slot

Task<> AreaDesignPresenter::RequestDesignStorageExpand(std::string storageCode) {
  auto bought = co_await Try(EnsureSuccess(Send(DesignStorageExpandCommand{.StorageCode = storageCode}), Main()));
  // If the outcome is unknown, the reloaded list shows whether the slot was bought.
  if (bought || IsOutcomeUnknown(bought.Error)) HideAddSlot();
  bought.Take();
  Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  _view->AreaDesignListView().Reset();
  Reload("user", true);
}

void AreaDesignPresenter::ShowGemShop() { OpenBehindLoading(ProjectScene::GemShop(), "Open"); }

}  // namespace Halvo
