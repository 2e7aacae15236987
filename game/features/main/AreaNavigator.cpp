#include "game/features/main/AreaNavigator.h"

#include "game/core/names/TipsType.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/features/main/MainPresenter.h"
#include "game/framework/Refetch.h"
#include "game/framework/UIMotionUtility.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/PushMessageManager.h"
#include "game/platform/ReviewManager.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/UserSetting.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {
namespace {

constexpr double BEFORE_REQUEST_SECONDS = 0.3;
constexpr int HELP_HOUR = 17;
constexpr const char *LAND = "land-", *OPENING_AREA = "grandpaforest";

bool IsLowMemory() {
  return LocalPreferences::LowMemoryMode.Get() || LocalDebugPreferences::TemporaryLowMemoryMode.Get();
}

}  // namespace

void AreaNavigator::RequestAreaEnter(const std::string& code, bool isLand) {
  const auto& area = ProjectScene::Area();
  if (!_root.ReciprocateScene({area, "IsEndAreaEnterProcess"}).Or(true)) return;
  _root.Pipe(area, "SetAreaEnterProcess");
  const std::string areaCode = isLand ? LAND + code : code;
  if (IsIn(areaCode)) {
    _root.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", "いま いる ところです");
    return _root.Pipe(area, "EndAreaEnterProcess");
  }
  const bool isSelf = code == _root.GetSelfCode();
  _loadingLock = LoadingScreenLock(_root, isSelf ? TipsType::MoveAreaToSelf : TipsType::MoveAreaToOther);
  UIMotionUtility::WillEnterArea(isSelf);
  _root.Pipe(area, "PlayAreaBgm", areaCode);
  Engine::Log::Breadcrumb("Enter Area", {{"code", areaCode}});

  const auto enter = [this, code, areaCode](const std::shared_ptr<AreaEnterData>& reply) {
    CloseScenesFor(code, areaCode);
    OnAreaEnter(reply);
  };
  const auto fail = [this](const VeskClientException& error) { OnAreaEnterError(error); };
  _entering = After(_root, BEFORE_REQUEST_SECONDS, [this, areaCode, enter, fail] {
    _root.ExecuteCommand(Request(AreaEnterCommand{.Code = areaCode}, {_root, enter}, {_root, fail}));
  });
}

void AreaNavigator::EnterAfterLogin(const std::string& code) {
  _root.Pipe(ProjectScene::Area(), "EndAreaEnterProcess");
  _isAuthenticated = true;
  const bool isBack = std::exchange(_hasLoggedIn, true);
  if (HasNoArea() && _root.IsTutorial() && LocalPreferences::MissedOpening.Get()) _root.SetNewFlag(true);
  const bool isNew = _root.IsNew();
  if (IsIn(isNew ? OPENING_AREA : LAND + code)) {
    ResumeArea();
  } else {
    const bool wasAway = !HasNoArea() || IsFishing();
    _root.ClearSuperShortcut();  // the shortcut of an interrupted journey would take the player away from home again
    _root.Pipe(ProjectScene::Area(), "ForgetConfirmedWork");  // the server would refuse it now
    RequestAreaEnter(isNew ? OPENING_AREA : code, !isNew);
    _root.Pipe(ProjectScene::CommonUI(), "HideReloadView");  // the loading screen covers the old area now
    if (isBack) {
      _root.Pipe(ProjectScene::Fishing(), "OnSentHome");
      if (wasAway) _root.SetVisitInterrupted();
    }
  }
  if (isBack) ReloadScenes();
}

/// Entering again is needed after a reconnect, because the server has no player in the area then. It also brings back
/// what a lost answer may have changed.
void AreaNavigator::ResumeArea() {
  const auto resume = [this, code = CurrentArea()](const std::shared_ptr<AreaEnterData>& reply) {
    UpdateStatus(*reply);
    FinishReconnect();
    if (CurrentArea() != code) return;  // the player went to another area meanwhile
    _root.Pipe(ProjectScene::Area(), "OnReconnect", reply);
    UpdateOwnLook(*reply);  // a new one may have been saved, though the answer was lost
  };
  const auto fail = [this](const VeskClientException& error) {
    if (error.IsOutcomeUnknown()) return;  // the area is requested again, if necessary after the next login
    Log::Error("the area can't be resumed: ", error.Key);
    _root.HandleEnterError(error);
  };
  _root.ExecuteCommand(Request(AreaEnterCommand{.Code = CurrentArea()}, {_root, resume}, {_root, fail}));
}

/// Requests gems and time sand, which the answer about the area lacks. The server answers in order, so lists requested
/// before have arrived as well, and the player can't buy something twice. After two timeouts the game continues without
/// an answer.
void AreaNavigator::FinishReconnect(bool isAgain) {
  const auto onReply = [this](auto& reply) {
    _root.Stamina().OnUserInformationGet(*reply);
    _root.OnReconnected();
  };
  const auto fail = [=, this](const VeskClientException& error) {
    if (error.Key == "disconnected") return;  // the request is repeated after the next login
    if (error.IsOutcomeUnknown() && !isAgain) FinishReconnect(true);
    else _root.OnReconnected();
  };
  _root.ExecuteCommand(Request(UserInformationGetCommand(), {_root, onReply}, {_root, fail}));
}

void AreaNavigator::ReloadScenes() {
  _root.PipeToAll("AskAnew");
  Halvo::Refetch();
}

void AreaNavigator::Refetch() {
  constexpr double SOON = 0.1, LATER = 5, MAX_LENGTH = 30, IN_A_ROW = 20;  // pauses in seconds
  if (!_isAuthenticated || _refetching.Active()) return;
  const double now = World::Now(Clock::Real);
  _pause = now > _lastRefetch + IN_A_ROW ? SOON : std::clamp(2 * _pause, LATER, MAX_LENGTH);
  const auto ask = [this] {
    if (_root.Client().IsDisconnected()) return;  // repeated after the next login
    _lastRefetch = World::Now(Clock::Real);
    const bool isThere = _root.ReciprocateScene({ProjectScene::Area(), "IsEndAreaEnterProcess"}).Or(true);
    if (isThere && !HasNoArea()) ResumeArea();
    ReloadScenes();
    _root.StartUp().OnLoggedIn();
  };
  _refetching = After(_root, _pause, ask, Clock::Real);
}

std::string AreaNavigator::CurrentArea() const {
  return _root.ReciprocateScene({ProjectScene::Area(), "GetAreaId"}).Or(std::string());
}

bool AreaNavigator::IsIn(const std::string& area) const {
  const auto& entered = _root.Model.AreaEnterData;
  const std::string last = entered && entered->Area ? entered->Area->AreaId : std::string();
  return CurrentArea() == area && (last.empty() || last == area);
}

/// Returns whether no area is loaded, as before the first area and while fishing.
bool AreaNavigator::HasNoArea() const {
  const std::string here = CurrentArea();
  return here.empty() || here == "mock";
}

bool AreaNavigator::IsFishing() const { return _root.ReciprocateScene({ProjectScene::Fishing(), "IsOpen"}).Or(false); }

void AreaNavigator::ResetLogin() {
  _isAuthenticated = false;
  _refetching.Cancel();
  if (!_entering.Active()) return;  // a change of areas is cancelled, as its request would be sent before the login
  _entering.Cancel();
  OnAreaEnterError({"disconnected"});
}

void AreaNavigator::Reset() {
  _entering.Cancel();
  _loadingLock.Release();
  ResetLogin();
  _hasLoggedIn = false;
}

void AreaNavigator::CloseScenesFor(const std::string& code, const std::string& areaCode) {
  _root.Pipe(ProjectScene::Area(), "OnRequestAreaEnter", true);
  _root.Pipe(ProjectScene::GlobalUI(), "HideConfirmAreaUpdateWindow");
  YREffectManager::Instance().Shrink();
  _root.Pipe(ProjectScene::Quest(), "MemCleanWindow");
  _root.Pipe(ProjectScene::AreaList(), "CloseAreaListScene");
  _root.Pipe(ProjectScene::Apprise(), "CloseAppriseScene");

  const auto closeShops = [this] {
    _root.Pipe(ProjectScene::Delivery(), "CloseDeliveryScene");
    _root.Pipe(ProjectScene::Exchange(), "CloseExchangeScene");
    _root.Pipe(ProjectScene::DedazavShop(), "CloseScene");
    _root.Pipe(ProjectScene::DivurShop(), "CloseScene");
  };
  const auto closeBooks = [this] {
    _root.Pipe(ProjectScene::CookingBook(), "CloseIdeaBookScene");
    _root.Pipe(ProjectScene::CraftBook(), "CloseIdeaBookScene");
  };
  const auto open = [this](std::initializer_list<const ProjectScene*> scenes) {
    for (auto* scene : scenes) {
      if (!IsLowMemory()) _root.OpenScene(*scene);
    }
  };
  if (IsLowMemory()) {
    closeShops();
    closeBooks();
  }
  if (code == _root.GetSelfCode()) {
    closeShops();
    _root.Pipe(ProjectScene::Friends(), "CloseFriendsScene");
    open({&ProjectScene::CookingBook(), &ProjectScene::CraftBook()});
  } else if (code.find("fishing_") != code.npos) {
    closeBooks();
    _root.Pipe(ProjectScene::Friends(), "CloseFriendsScene");
  } else if (areaCode.find(LAND) != areaCode.npos) {
    closeShops();
    closeBooks();
  } else {
    closeBooks();
    _root.Pipe(ProjectScene::Friends(), "CloseFriendsScene");
    open({&ProjectScene::Delivery(), &ProjectScene::Exchange(), &ProjectScene::DivurShop()});
  }
}

void AreaNavigator::OnAreaEnterError(const VeskClientException& error) {
  _loadingLock.Release();
  _root.Pipe(ProjectScene::Area(), "EndAreaEnterProcess");
  const auto& here = _root.Model.AreaEnterData;
  if (here && here->Area) _root.Pipe(ProjectScene::Area(), "PlayAreaBgm", here->Area->AreaId);
  _root.Pipe(ProjectScene::AreaUI(), "DidEnterArea");
  _root.Pipe(ProjectScene::GlobalUI(), "RecoveryEnterArea");
  _root.Pipe(ProjectScene::InformationUI(), "DidEnterArea");
  if (!error.IsOutcomeUnknown()) {
    _root.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", ErrorMessages::getMessage(error.Key));
  }
  if (error.Key == "area.fullPeople") _root.Pipe(ProjectScene::GlobalUI(), "ShowAreaFullPeople");
  _root.Pipe(ProjectScene::Area(), "OnRequestAreaEnter", false);
  _root.ClearSuperShortcut();  // otherwise the next visit would still follow this shortcut
  // If the answer was lost, the server may have moved the player already.
  const bool isStillFishing = IsFishing() && !error.IsOutcomeUnknown();
  if (_root.IsReconnecting() || (HasNoArea() && !isStillFishing)) _root.HandleEnterError(error);
}

void AreaNavigator::OnAreaEnter(const std::shared_ptr<AreaEnterData>& reply) {
  LocalNotificationManager::CancelPlantsGrewup();
  LocalNotificationManager::CancelStaminaRecovery();

  MainModel& model = _root.Model;
  const AreaEnterAreaData nowhere;
  const AreaEnterAreaData& area = reply->Area ? *reply->Area : nowhere;
  _hasLoggedIn = _isAuthenticated = true;  // for a new player, this is the first answer after the login
  model.AreaEnterData = reply;
  model.IsSelfArea = !area.UserCode.empty() && area.UserCode == _root.GetSelfCode();
  model.IsUserArea = area.AreaId.starts_with(LAND);
  model.AreaName = area.Name;
  if (model.IsSelfArea) {
    Common::PushMessageManager::Instance().Init(
        {_root, [this](CommandRef command) { _root.ExecuteCommand(std::move(command)); }});
  }

  const std::string self = _root.GetSelfCode();
  const auto own = std::ranges::find(reply->Users, self, [](auto& user) { return user->Code; });
  if (own != reply->Users.end()) {
    (*own)->IsSelf = true;
    _root.SetSelfAvatarData(*own, false);
  }
  UpdateStatus(*reply);
  _root.OnReconnected();  // the data about the player was requested before this answer
  _root.Pipe(ProjectScene::CommonUI(), "ShowAM5CountDown");  // the day may change before the player has read the news
  _loadingLock.Detach();
  if (area.Type == "fishing") _root.PipeWakeIfNotRunning(ProjectScene::Fishing(), "OpenScene", reply);
  else _root.PipeWakeIfNotRunning(ProjectScene::Area(), "OnAreaEnter", reply);
  if (!UserSettings::NotificationSetting) RequestNotificationSetting();
}

void AreaNavigator::UpdateOwnLook(const AreaEnterData& reply) {
  const auto own = std::ranges::find(reply.Users, _root.GetSelfCode(), [](auto& user) { return user->Code; });
  if (own == reply.Users.end() || !(*own)->Body) return;
  const auto self = std::make_shared<AvatarData>(*_root.GetSelfAvatarData());
  self->Body = (*own)->Body;
  _root.SetSelfAvatarData(self, false);
}

void AreaNavigator::UpdateStatus(const AreaEnterData& reply) {
  if (const auto status = reply.Point) {
    const auto before = _root.Model.UserStatus;
    status->TesselCoin = before->TesselCoin;  // the answer lacks gems and time sand
    status->TimeSand = before->TimeSand;
    _root.Model.SetUserStatusData(status);
    if (status->Stamina) _root.Stamina().SetUserStaminaDataAndCheckTimer(status->Stamina);
  }
  if (reply.Help) {
    // If the scene is still loading, the call waits until it has loaded.
    _root.PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "OnHelpLeft", reply.Help->Left);
    StartHelpStaminaTimer();
  }
}

void AreaNavigator::RequestNotificationSetting() {
  _root.ExecuteCommand(
      Request(UserSettingMessageGetCommand(), {_root, [](auto& reply) {
                                                 UserSettings::NotificationSetting = reply->Allow;
                                                 const bool isSubscribed = reply->Allow && reply->Allow->Announce;
                                                 AnalyticsManager::Instance().SetUserProfile(
                                                     "設定_運営からの通知", std::string(isSubscribed ? "ON" : "OFF"));
                                               }}));
}

// ---- Helping

std::shared_ptr<HelpLeftData> AreaNavigator::HelpLeft() const {
  return _root.ReciprocateScene({ProjectScene::GlobalUI(), "GetHelpLeftData"}).Or(std::shared_ptr<HelpLeftData>());
}

void AreaNavigator::StartHelpStaminaTimer() {
  _helpStaminaTimer.Cancel();
  const auto left = HelpLeft();
  if (left && !left->IsFirstHalf()) return;
  const auto now = Time::Split(DateTimeUtility::JSTNow());
  _helpTimerHour = now.Hour;
  const bool isSoon = now.Hour == HELP_HOUR - 1 && now.Minute > 54;
  _helpStaminaTimer = After(
      _root, isSoon ? 1 : 300, [this] { CheckHelpStamina(); }, Clock::Real);
}

void AreaNavigator::CheckHelpStamina() {
  const auto left = HelpLeft();
  const int hour = Time::Split(DateTimeUtility::JSTNow()).Hour;
  if (!left || !left->IsFirstHalf()) return;
  // The device may have been asleep in between, even beyond midnight.
  const bool hasTurned = _helpTimerHour < HELP_HOUR && (hour >= HELP_HOUR || hour < _helpTimerHour);
  if (!hasTurned) return StartHelpStaminaTimer();
  if (_root.IsSelfArea()) {
    left->Halfkey = 1;
    left->Today = left->Max;
    return _root.Pipe(ProjectScene::GlobalUI(), "OnHelpLeft", left);
  }
  _root.ExecuteCommand(
      Request(AreaHelpCheckCommand(),
              {_root, [this](auto& reply) { _root.Pipe(ProjectScene::GlobalUI(), "OnHelpLeft", reply->Left); }}));
}

// ---- Settings of the server

void AreaNavigator::RequestFrontSetting(const std::vector<std::string>& keys) {
  const auto use = [this](const std::shared_ptr<FrontSettingData>& setting) {
    _root.Model.FrontSetting = setting;
    ReviewManager::Instance().SetUseReview(setting->UseAndroidReview && setting->UseAndroidReview->Enable);
    if (const auto& talk = setting->UseCommunication) {
      _root.PipeWakeIfNotRunning(ProjectScene::Area(), "SetCommunicationEnable", talk->Enable);
      _root.PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "SetCommunicationEnable", talk->Enable);
    }
    _root.Pipe(ProjectScene::Area(), "LoadedFrontSetting");
  };
  const auto fail = [this](const VeskClientException& error) {
    Log::Error(error.Message());
    ReviewManager::Instance().SetUseReview(false);
    _root.Pipe(ProjectScene::Area(), "LoadedFrontSetting");
  };
  _root.ExecuteCommand(Request(FrontSettingCommand{.Params = keys}, {_root, use}, {_root, fail}));
}

}  // namespace Halvo
