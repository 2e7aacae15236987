#include "game/framework/PlaceDownload.h"

#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "game/content/ContentLoader.h"

namespace Halvo {

namespace {

struct OpenQuestion {
  WeakRef<IMainPresenter> Main;
  ~OpenQuestion() {
    if (Main) Main->PipeScene({ProjectScene::CommonUI(), "HideResourceDownLoadConfirmWindow"}, false);
  }
};

}  // namespace

Task<bool> PlaceDownload::Ask(IMainPresenter& main, std::string size, std::string way) {
  _main = main;
  _answer = {};
  const AsyncResult<bool> answer = _answer;
  Pipe(ProjectScene::CommonUI(), "ShowResourceDownLoadConfirmWindow", std::move(size), std::move(way));
  const OpenQuestion question{main};
  co_return co_await answer;
}

void PlaceDownload::Show(IMainPresenter& main, int64_t bytes) {
  _main = main;
  Halvo::ContentLoader& loader = *Main().ContentLoader();
  loader.SetupDownloadState(bytes, {_owner, [this] { Hide(); }});
  Pipe(ProjectScene::CommonUI(), "SetupDownloadState");
  Device::Current().StayAwake(true);
  _loaded = loader.DownLoadingFileSize.SubscribeToChanges(_owner, [this] { ShowProgress(); });
  _size = loader.DownLoadMaxFileSize.Subscribe(_owner, [this] { ShowProgress(); });
}

void PlaceDownload::ShowProgress() const {
  const Halvo::ContentLoader& loader = *Main().ContentLoader();
  const auto megabytes = [](auto bytes) { return Format::N2(float(double(bytes) / MEGABYTE)) + " MB"; };
  const int64_t size = loader.DownLoadMaxFileSize.Get();
  std::string text;
  if (size > 0) text = " " + megabytes(loader.DownLoadingFileSize.Get()) + " / " + megabytes(size);
  Pipe(ProjectScene::CommonUI(), "UpdataDownloadState", std::move(text));
}

void PlaceDownload::Hide() {
  if (!_size.Active()) return;
  Device::Current().StayAwake(false);
  _loaded.Cancel();
  _size.Cancel();
  Pipe(ProjectScene::CommonUI(), "HideDownloadState");
  Main().ContentLoader()->ResetDownloadFileSize();
}

}  // namespace Halvo
