#include "game/features/main/start/InitialDownload.h"

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/AppLogger.h"
#include "game/features/main/start/StartUIPresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/WayOut.h"

namespace Halvo {
namespace {

constexpr float MEGABYTE = 1 << 20;

std::string InMegabytes(double bytes) { return Format::N2(bytes / MEGABYTE) + "MB"; }
void Note(const char* line) { AppLogger::Instance().Debug(line); }

/// Returns whether a file couldn't be written. The ContentLoader has already informed the player about the full disk
/// then.
bool IsFileError(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const FileError&) {
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace

void InitialDownload::Begin(bool doCheck, bool isNew) {
  _running.Cancel();
  _running = Start(_presenter, Run(doCheck, isNew));
}

Task<> InitialDownload::Run(bool doCheck, bool isNew) {
  Note("Start Init Download");
  _continueDownload.reset();
  StartUIView& view = _presenter.View();
  auto asked = co_await Try(Ask(doCheck));
  auto done = Outcome<>();
  if (asked && *asked) {
    const int64_t size = _presenter.Content().GetInitDownLoadSize();
    _presenter.Title().Content().HideFooterButton();
    Task<> download = isNew ? DownloadWithPrologue(size) : DownloadAgain(size);
    done = co_await Try(std::move(download));
  }
  const std::exception_ptr error = asked.Error ? asked.Error : done.Error;
  if (error) {
    const bool isLeft = PlayerLeft::Is(error);
    if (!isLeft) Log::Exception(error, &_presenter);
    if (!isLeft && !IsFileError(error)) {
      _presenter.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", "通信環境の良い場所で再度お試しください");
    }
    _continueDownload = false;  // the next touch at the title starts the download again
    view.Prologue().Stop();
    if (LocalPreferences::CurrentStartUpStatus.Get() == StartUpStatus::NetworkError) {
      _presenter.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", "通信環境の良い場所で再度お試しください");
    }
  }
  view.InitDownload().Hide();
  _presenter.ReShowTitle();
}

Task<> InitialDownload::CheckLists() {
  ContentLoader& content = _presenter.Content();
  Note("InitDownloadCoroutine : アセット更新確認中・・・");
  co_await content.AssetListResourceCheck();
  Note("InitDownloadCoroutine : コンテンツ更新確認中・・・");
  co_await content.ContentListResourceCheck();
  Note("InitDownloadCoroutine : アセット更新,コンテンツ更新、リソースチェック完了");
}

Task<bool> InitialDownload::Ask(bool doCheck) {
  ContentLoader& content = _presenter.Content();
  if (doCheck) {
    const ScreenLock lock(SceneCanvas::StartUI::Front);
    co_await WithWayOut(_presenter.Root(), CheckLists());
    if (content.InitDownLoadIsEnd()) co_return false;
  }
  const double size = double(content.GetInitDownLoadSize());
  if (size <= MEGABYTE) {
    _continueDownload = true;
  } else {
    _presenter.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowResourceDownLoadConfirmWindow", InMegabytes(size),
                                    "Init");
  }
  const auto isAnswered = [this] { return _continueDownload.has_value(); };
  co_await Until(isAnswered);
  co_return *_continueDownload;
}

Task<> InitialDownload::DownloadWithPrologue(int64_t size) {
  StartUIView& view = _presenter.View();
  view.InitDownload().Initialize();
  view.InitDownload().Show();
  view.PlayPrologue();
  co_await Download(size);
  view.Prologue().InitDownloadEnd();
  view.Prologue().End(false);
  // Loads while the player reads on. The creation of the avatar waits for it.
  Start(_presenter, _presenter.Creation().LoadPresets());
}

Task<> InitialDownload::DownloadAgain(int64_t size) {
  const ScreenLock lock(SceneCanvas::StartUI::TitleFront);
  StartUIView& view = _presenter.View();
  _presenter.Title().Content().HideUIStartButton(true);
  view.InitDownload().Initialize();
  view.InitDownload().SetExtendDownload();
  view.ShowInitDownload();
  co_await Download(size);
  Note("Complete Init Download");
}

Task<> InitialDownload::Download(int64_t size) {
  /// Keeps the screen on and counts the progress as long as it exists.
  struct ProgressScope {
    ContentLoader& Content;
    Owner Subscriptions;
    ~ProgressScope() {
      Device::Current().StayAwake(false);
      Subscriptions.CancelOwned();
      Content.ResetDownloadFileSize();
    }
  };
  ProgressScope scope{_presenter.Content(), {}};
  ContentLoader& content = scope.Content;
  content.SetupDownloadState(size);
  Device::Current().StayAwake(true);
  content.DownLoadingFileSize.Subscribe(scope.Subscriptions, [this] { ShowProgress(); });
  content.DownLoadMaxFileSize.Subscribe(scope.Subscriptions, [this] { ShowProgress(); });
  co_await content.InitDownLoad();
  _presenter.View().InitDownload().Complete();
}

void InitialDownload::ShowProgress() {
  InitDownloadView& view = _presenter.View().InitDownload();
  const double received = double(_presenter.Content().DownLoadingFileSize.Get());
  const double expected = double(_presenter.Content().DownLoadMaxFileSize.Get());
  if (expected == 0) return view.UpdateProgressText({});
  view.UpdateProgress(float(received / expected));
  view.UpdateProgressText(InMegabytes(received) + " / " + InMegabytes(expected) + " ダウンロード中...");
}

}  // namespace Halvo
