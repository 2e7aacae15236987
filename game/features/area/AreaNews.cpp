#include "game/features/area/AreaNews.h"

#include "game/features/area/AreaPresenter.h"

namespace Halvo {

void AreaNews::Request(const LoadRequest& request) const {
  if (request.IsEnter) {
    if (!Main().IsTutorial()) {
      PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestDedazavCheck");
      PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestTargetGachaCheck");
    }
    PipeWakeIfNotRunning(ProjectScene::Abundance(), "RequestAbundanceDetail");
  }
  if (!_isLoadedInformationAndQuest) PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
}

Task<> AreaNews::Show(const LoadRequest& request) {
  co_await WaitForAbundance();
  if (request.IsEnter) co_await LoadOwnersFrame(request);
  bool hasShownNews = false;
  if (_isFirstAccessOnTheDay && !Main().IsTutorial()) hasShownNews = co_await ShowNewsOfTheDay();
  if (!hasShownNews && request.IsEnter && !Main().IsTutorial()) co_await CheckNotifications();
  co_await ShowPaidDraws();
  co_await ShowTransferredItems();
}

Task<> AreaNews::OpenArea(const LoadRequest& request, bool isOwn) {
  std::string shop;
  if (request.IsEnter && !Main().IsTutorial()) shop = co_await FindShop();
  co_await WaitForQuests();
  if (isOwn && _area.Hooks.IsEventLock() && !Main().IsShowedInformationArrow()) {
    Main().SetShowedInformationArrow(true);
    Pipe(ProjectScene::InformationUI(), "SetupBaseIconArrow");
  }
  if (!shop.empty()) co_return co_await ShowShop(shop);
  Pipe(ProjectScene::GlobalUI(), "SetClosedFirstSpotShop");
  Report("準備完了！", StartUpProgress::Complete);
  Pipe(ProjectScene::StartUI(), "HideTitleView");
  _area.Entry.HideDownloadState();
  HideLoading();
}

// ---- News

Task<> AreaNews::WaitForAbundance() {
  Report("ほうさく情報確認中", StartUpProgress::CheckAbundance);
  const auto isKnown = [this] {
    return _isLoadedAbundance || !Main().IsLoadedOrLoadingScene(ProjectScene::Abundance());
  };
  auto waiting = WaitWithTimeout(isKnown);
  co_await std::move(waiting);
}

Task<> AreaNews::LoadOwnersFrame(const LoadRequest& request) {
  Report("Myフレーム準備中", StartUpProgress::SetMyFrame);
  Pipe(ProjectScene::GlobalUI(), "LoadUserThumbnailAndSkin", request.Area, request.Skin);
  co_await WaitUntilTrue(ProjectScene::GlobalUI(), "IsLoadedThumbnailAndSkin");
}

Task<bool> AreaNews::ShowNewsOfTheDay() {
  Report("更新情報確認中", StartUpProgress::GetFirstAccessPanelData);
  co_await WaitUntilTrue(ProjectScene::InformationUI(), "HasNewsData");
  _isFirstAccessOnTheDay = Ask(ProjectScene::InformationUI(), "IsFirstAccess", false);
  if (!_isFirstAccessOnTheDay) co_return false;
  Report("ポスト確認中", StartUpProgress::ShowFirstAccessPanel);
  PipeWakeIfNotRunning(ProjectScene::Apprise(), "ShowFirstAccessPanel");
  const auto isClosed = [this] {
    return !_isFirstAccessOnTheDay || !Main().IsLoadedOrLoadingScene(ProjectScene::Apprise());
  };
  co_await Until(isClosed);
  co_return true;
}

Task<> AreaNews::CheckNotifications() {
  Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", false, nullptr);
  co_await WaitUntilTrue(ProjectScene::GlobalUI(), "IsCheckedNotification");
}

// ---- Purchases

Task<> AreaNews::ShowPaidDraws() {
  if (!Ask(ProjectScene::Gacha(), "HasWaitRequest", false)) co_return;
  Report("ガチャ確認中", StartUpProgress::CheckGacha);
  PipeWakeIfNotRunning(ProjectScene::Gacha(), "WaitToRequest");
  co_await WaitForAnswer(ProjectScene::Gacha(), "HasWaitRequest", false);
}

Task<> AreaNews::ShowTransferredItems() {
  if (!Ask(ProjectScene::CommonUI(), "CheckHasPcTransferData", false)) co_return;
  Report("引き継ぎアイテム確認中", StartUpProgress::ShowPcTransferView);
  HideLoading();
  Pipe(ProjectScene::CommonUI(), "ShowPcTransferView");
  co_await WaitForAnswer(ProjectScene::CommonUI(), "CheckHasPcTransferData", false);
}

// ---- Closing the loading screen

Task<std::string> AreaNews::FindShop() {
  Report("お店情報確認中", StartUpProgress::CheckSpotShop);
  Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", true);
  Pipe(ProjectScene::GlobalUI(), "RequestSpotShopCheck");
  auto waiting = WaitWithTimeout([this] {
    return !Reciprocate(ProjectScene::GlobalUI(), "GetFirstSpotShopCode").IsNull() ||
           !Main().IsLoadedOrLoadingScene(ProjectScene::GlobalUI());
  });
  co_await std::move(waiting);
  std::string code = Ask(ProjectScene::GlobalUI(), "GetFirstSpotShopCode", std::string());
  if (code.empty()) Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", false);
  co_return code;
}

Task<> AreaNews::WaitForQuests() {
  const auto areKnown = [this] {
    return _isLoadedInformationAndQuest || !Main().IsLoadedOrLoadingScene(ProjectScene::InformationUI()) ||
           !Main().IsLoadedOrLoadingScene(ProjectScene::Quest());
  };
  if (areKnown()) co_return;
  Report("クエスト情報準備中", StartUpProgress::LoadInformationAndQuest);
  auto waiting = WaitWithTimeout(areKnown);
  co_await std::move(waiting);
}

Task<> AreaNews::ShowShop(std::string code) {
  Report("お店準備中", StartUpProgress::PrepareSpotShop);
  Pipe(ProjectScene::StartUI(), "HideTitleView");
  _area.Entry.HideDownloadState();
  Pipe(ProjectScene::GlobalUI(), "ShowSpotShop", std::move(code));
  co_await WaitForAnswer(ProjectScene::GlobalUI(), "IsClosedFirstSpotShop", true);
  Pipe(ProjectScene::GlobalUI(), "ResetFirstSpotShopCode");
  Report("準備完了！", StartUpProgress::Complete);
}

void AreaNews::Publish(MethodTable& methods) {
  methods.Add("LoadedQuest", [this] { _isLoadedInformationAndQuest = true; });
  methods.Add("LoadedAbundance", [this] { _isLoadedAbundance = true; });
  methods.Add("IsLoadedAbundance", [this] { return _isLoadedAbundance; });
  methods.Add("FirstAccessOnTheDay", [this] { _isFirstAccessOnTheDay = false; });
}

}  // namespace Halvo
