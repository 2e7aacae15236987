#include "game/features/main/PushRouter.h"

#include "game/core/services/AppLogger.h"
#include "game/features/main/MainPresenter.h"
#include "game/platform/QNBase.h"
#include "game/protocol/commands/Abundance.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Notices.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/commands/Shop.h"
#include "game/protocol/commands/Visitors.h"

namespace Halvo {
namespace {

using Receivers = std::unordered_map<std::string_view, PipeCommandList>;

template <class T> PipeCommandList To(const ProjectScene& scene, MethodName method) {
  return PipeCommandList::Of<T>({{scene, std::move(method)}});
}
/// Passes a push about other players to the area scene.
template <class T> PipeCommandList ToArea(MethodName method) { return To<T>(ProjectScene::Area(), std::move(method)); }

const Receivers& Table() {
  static const Receivers table{
      {"information.news", To<InformationNewsData>(ProjectScene::InformationUI(), "OnInformationNews")},
      {"pcmigrate.complete", To<PcMigrateCompleteData>(ProjectScene::CommonUI(), "SetPcMigrateCompleteData")},
      {"maintenance.update", To<MaintenanceUpdateData>(ProjectScene::CommonUI(), "ShowMaintenanceCountDown")},
      {"abundance.event", To<AbundanceDetailEventData>(ProjectScene::Abundance(), "OnAbundanceEvent")},
      {"abundance.eventMagnification",
       To<AbundanceEventMagnificationData>(ProjectScene::AreaUI(), "StartMultipleTime")},
      {"shop.spot.activate", To<SpotShopActivateData>(ProjectScene::GlobalUI(), "OnSpotShopActivate")},
      {"area.user.join", ToArea<AreaUserJoinData>("OnBroadcastAreaUserJoin")},
      {"area.user.leave", ToArea<AreaUserLeaveData>("OnBroadcastAreaUserLeave")},
      {"area.user.kick", PipeCommandList::Of<AreaUserLeaveData>({
                             {ProjectScene::Area(), "OnBroadcastAreaUserKick"},
                             {ProjectScene::GlobalUI(), "OnBroadcastAreaUserKick"},
                         })},
      {"area.user.move", ToArea<AreaUserMoveData>("OnBroadcastAreaUserMove")},
      {"area.user.moveend", ToArea<AreaUserMoveData>("OnBroadcastAreaUserMoveEnd")},
      {"area.user.warp", ToArea<AreaUserMoveData>("OnBroadcastAreaUserWarp")},
      {"area.user.talk", ToArea<AreaUserTalkData>("OnBroadcastAreaUserTalk")},
      {"area.user.typing", ToArea<AreaUserTypingData>("OnBroadcastAreaUserTyping")},
      {"area.user.action", ToArea<AreaUserActionData>("OnBroadcastAreaUserAction")},
      {"area.talk.delete", To<AreaTalkDeleteData>(ProjectScene::GlobalUI(), "OnBroadcastAreaTalkDelete")},
      {"soil.plant", ToArea<SoilPlantData>("OnBroadcastSoilPlant")},
      {"grids.water", ToArea<GridsWaterData>("OnBroadcastGridsWater")},
      {"grids.harvest", ToArea<GridsHarvestData>("OnBroadcastGridsHarvest")},
      {"grids.help", ToArea<GridsHelpData>("OnBroadcastGridsHelp")},
      {"grids.item.use", ToArea<GridsItemUseData>("OnBroadcastGridsItemUse")},
      {"recipe.make", ToArea<AreaMakeData>("OnBroadcastAreaMake")},
      {"area.user.state", ToArea<AreaUserStateData>("OnBroadcastAreaUserState")},
      {"area.owner.setting.update", ToArea<AreaOwnerSettingUpdateData>("OnBroadcastAreaUserSettingUpdate")},
      {"user.item.use", ToArea<UserItemUseData>("OnBroadcastAreaUserItemUse")},
      {"area.user.update", ToArea<AreaUpdateUserData>("OnBroadcastAreaUpdateUser")},
      {"area.save", ToArea<AreaUpdateData>("OnBroadcastAreaSave")},
      {"area.update", ToArea<AreaUpdateData>("OnBroadcastAreaSave")},
  };
  return table;
}

/// Errors to which a scene reacts.
struct ErrorReceiver {
  std::string_view Key;
  const ProjectScene& Scene;
  Halvo::MethodName Method;
};
const std::array<ErrorReceiver, 2>& ErrorTable() {
  static const std::array<ErrorReceiver, 2> table{{
      {"point.noStamina", ProjectScene::Area(), "OnErrorPointNoStamina"},
      {"tobu.notFound", ProjectScene::Main(), "FailureLogin"},
  }};
  return table;
}

CallValue ToArgument(const Json& json) {
  switch (json.GetKind()) {
    case Json::Kind::None: return {};
    case Json::Kind::Bool: return json.Bool();
    case Json::Kind::Integer: return json.Integer();
    case Json::Kind::Real: return json.Number();
    case Json::Kind::Text: return json.Text();
    case Json::Kind::List: {
      std::vector<CallValue> list;
      for (auto& value : json.List()) list.push_back(ToArgument(value));
      return list;
    }
    case Json::Kind::Map: {
      OrderedMap<CallValue> map;
      for (auto& [key, value] : json.Map()) map[std::string(key)] = ToArgument(value);
      return map;
    }
  }
  return {};
}

}  // namespace

const PipeCommandList* PushRouter::GetResponseDataName(std::string_view push) {
  const auto found = Table().find(push);
  return found == Table().end() ? nullptr : &found->second;
}

void PushRouter::Receive(const std::string& push, const Json& content) {
  if (push == "server.stop") {
    _root.CloseSocketClient();
    _root.HideCountDowns();
  } else if (const auto* const known = GetResponseDataName(push)) {
    const auto data = known->ReadResponse(content);
    for (PipeCommand command : known->List) {
      command.Args.emplace_back(data);
      _root.PipeScene(std::move(command), true);
    }
    if (push == "pcmigrate.complete") _root.RequestUserInformationGet();  // the transfer includes money
  } else if (push == "error") {
    ReceiveError(content);
  } else if (push == "area.updateCoin") {
    const auto& coin = content["coin"];
    if (coin.GetKind() != Json::Kind::Integer && coin.GetKind() != Json::Kind::Real) return;
    const auto status = _root.Model.UserStatus;
    status->Coin = int32_t(std::clamp(coin.Number(), 0., double(INT32_MAX)));
    _root.Model.SetUserStatusData(status);
  } else if (push == "fishing.abundance.event") {
    _root.Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, nullptr);
  } else if (push == "call.request") {
    ReceiveRequest(content);
  } else {
    Log::Info("無視していいpushですか？ (", push, ")");
  }
}

void PushRouter::ReceiveError(const Json& content) {
  VeskClientException error{
      .Key = "サーバーエラー", .Exception = nullptr, .ShowDetailMessage = true, .IsTemporary = true};
  if (const auto& name = content["name"]; !name.IsNull()) error.Key = name.Text();
  else AppLogger::Instance().Debug("[VeskClient] Push Error without a name");
  for (auto& receiver : ErrorTable()) {
    if (receiver.Key == error.Key) _root.PipeScene({receiver.Scene, receiver.Method, {error}}, false);
  }
  // The refused command may have been a chat message; this puts it back into the field.
  _root.Pipe(ProjectScene::GlobalUI(), "GiveBackTalk");
  _root.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", error.Message());
}

void PushRouter::ReceiveRequest(const Json& content) {
  const std::string command(content["command"].Text());
  const CallValue param = ToArgument(content["param"]);
  const auto& news = ProjectScene::InformationUI();
  if (command == "gacha.list") {
    _root.PipeWakeIfNotRunning(ProjectScene::Gacha(), "SetWaitCommand", command, param);
  } else if (command == "information.get" || command == "information.spot.get") {
    _root.PipeWakeIfNotRunning(news, "SetWaitCommand", command, param);
    _root.PipeWakeIfNotRunning(news, "WaitToRequest");
  } else if (command == "fishing.area.status") {
    _root.Pipe(ProjectScene::Fishing(), "RequestFishingAreaStatus", false);
  } else if (command == "user.tutorial.end") {
    _root.StartUp().RequestUserTutorialEnd();
  } else if (command == "user.login") {
    LogInAgain();
  }
}

/// Logs in and reloads the player's data at the start of a new day. Scenes stay as they are.
void PushRouter::LogInAgain() {
  const auto fails = [this](std::string step) {
    return Callback<void(const VeskClientException&)>(_root, [step](const VeskClientException& error) {
      Log::Error("Failed call.request user.login", step, ": ", error.Message());
    });
  };
  const auto checkStamina = [this, fails] {
    _root.RequestUserInformationGet();
    _root.ExecuteCommand(Request(
        UserStaminaCheckCommand(), [] {}, fails(" user.stamina.check")));
  };
  const auto checkUser = [this, fails, checkStamina] {
    _root.ExecuteCommand(Request(UserTobuCheckCommand(), {_root, checkStamina}, fails(" user.tobu.check")));
  };
  _root.ExecuteCommand(Request(UserLoginCommand::Current(QNB::QNBase::UserToken(), QNB::QNBase::DeviceId()),
                               {_root, checkUser}, fails("")));
}

}  // namespace Halvo
