// SettingPresenter: pages that show and change data on the server.
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/MailerSupport.h"
#include "game/core/services/UserSettings.h"
#include "game/features/settings/SettingPresenter.h"
#include "game/framework/EnsureSuccess.h"
#include "game/platform/AnalyticsManager.h"

namespace Halvo {

using Local = LocalPreferences;

// ---- Opening

void SettingPresenter::OpenPage(SettingType page) { _request = Start(*this, Fill(page)); }

void SettingPresenter::ShowPage(SettingType page) {
  _request.Cancel();
  _view->ShowPage(page);
}

Task<> SettingPresenter::Fill(SettingType page) {
  switch (page) {
    case SettingType::GameSetting: _view->GameSettingView().UpdateData(*co_await Send(UserSettingGetCommand())); break;
    case SettingType::QuestHistory:
      _view->SettingHistoryView().UpdateData(*co_await Send(QuestHistoryListCommand()));
      break;
    case SettingType::PaymentHistory:
      _view->SettingHistoryView().UpdateData(*co_await Send(PaymentHistoryListCommand{.Size = 30, .Page = 1}));
      break;
    case SettingType::Bbs:
      _view->BbsSettingView().UpdateData(*co_await Send(BbsTopicSettingGetCommand{.TopicId = TopicId()}));
      break;
    case SettingType::Notification: co_await FillNotifications(); break;
    case SettingType::ChatSetting: {
      const ScreenLock lock(MIDDLE);
      _view->ChatSettingView().UpdateData(*co_await Send(UserSettingChatGetCommand()));
      break;
    }
    case SettingType::BlockList: {
      const ScreenLock lock(MIDDLE);
      _view->BlockListView().UpdateData(*co_await Send(UserBlockListCommand()));
      break;
    }
    case SettingType::UserInformation:
      if (!co_await NativePlatformManager::Instance().CheckUserToken()) co_return;
      _view->UserInformationView().UpdateData(*co_await Send(UserInformationGetCommand()));
      break;
    default: break;  // the page has no data from the server
  }
  _view->ShowPage(page);
}

// ---- Saving changes

void SettingPresenter::ConnectPages() {
  _view->GameSettingView().UserSettingSave = [this](bool friendRequest, bool favorite, bool recommend, int land) {
    UserSettingSaveCommand command;
    command.Land = land;
    command.FriendRequest = friendRequest;
    command.Favorite = favorite;
    command.Recommend = recommend;
    Save(SettingType::GameSetting, command);
  };
  _view->ChatSettingView().ChatSettingSave = [this](const std::string& online, const std::string& chat) {
    UserSettingChatSaveCommand command;
    command.Online = std::stoi(online);
    command.Chat = std::stoi(chat);
    Save(SettingType::ChatSetting, command);
  };
  _view->BbsSettingView().BbsSettingSave = [this](const std::string& read, const std::string& write) {
    BbsTopicSettingSaveCommand command;
    command.TopicId = TopicId();
    command.Read = std::stoi(read);
    command.Write = std::stoi(write);
    Save(SettingType::Bbs, command);
  };
  _view->NotificationSettingView().OnClickNotificationSettingSwitch = [this](const std::string& key, bool enable) {
    SwitchNotification(key, enable);
  };
}

template <class T> void SettingPresenter::Save(SettingType page, T command) {
  _request.Cancel();  // a reply that is still to come would show the old state
  _saveRequest = Start(*this, SaveOrRevert(page, std::move(command)));
}

template <class T> Task<> SettingPresenter::SaveOrRevert(SettingType page, T command) {
  const auto send = [&] {
    if constexpr (std::derived_from<typename T::ReplyData, SuccessData>)
      return EnsureSuccess(Send(std::move(command)), Main());
    else return Send(std::move(command));
  };
  const auto saved = co_await Try(send());
  if (!saved.Error) co_return;
  if (_view->Page() == page) OpenPage(page);
  std::rethrow_exception(saved.Error);
}

// ---- Notifications

Task<> SettingPresenter::FillNotifications() {
  const auto reply = co_await Send(UserSettingMessageGetCommand());
  if (!reply->Allow) co_return;
  UserSettings::NotificationSetting = reply->Allow;
  _view->NotificationSettingView().UpdateData(*reply->Allow, Local::EnableLocalNotificationStaminaNight.Get(),
                                              Local::EnableLocalNotificationPlantGrowthNight.Get());
  AnalyticsManager::Instance().SetUserProfile("設定_運営からの通知", reply->Allow->Announce ? "ON" : "OFF");
}

/// Applies a change once the server has saved it. The page may have closed by then, but the device's notifications
/// follow the change anyway.
static Task<> ApplyWhenSaved(Task<std::shared_ptr<UserSettingMessageSaveData>> agreed,
                             WeakRef<NotificationSettingView> page, std::string key, bool enable) {
  co_await std::move(agreed);
  if (page) page->UpdateSwitch(key, enable);
  const auto previous = UserSettings::NotificationSetting;
  const auto choose = [&](std::string_view name, bool& value) {
    if (name == key) value = enable;
  };
  if (previous) previous->Describe(choose);
}

/// Switches a kind of notification. Those for the night are stored on the device, all others on the server.
void SettingPresenter::SwitchNotification(const std::string& key, bool enable) {
  NotificationSettingView& page = _view->NotificationSettingView();
  if (key == "staminaNight" || key == "plantGrowthNight") {
    (key == "staminaNight" ? Local::EnableLocalNotificationStaminaNight
                           : Local::EnableLocalNotificationPlantGrowthNight)
        .Set(enable);
    return page.UpdateSwitch(key, enable);
  }
  UserSettingMessageSaveStatusCommand command;
  command.Type = key;
  command.Status = enable;
  Start(World::GlobalOwner(), ApplyWhenSaved(EnsureSuccess(Send(command), Main()), page, key, enable));
}

// ---- Blocked players

void SettingPresenter::ConnectBlockList() {
  _view->BlockListView().OnUnblock = [this](const std::string& code, const std::string& name) {
    ProfileBlockConfirmView& confirm = _view->UnblockConfirmView();
    confirm.UpdateData(code, name);
    confirm.SubmitButton().OnClick([this, code] {
      _question.Close();
      _request = Start(*this, Unblock(code));
    });
    _question.Open(confirm, MIDDLE, 0);
  };
  _view->UnblockConfirmView().CancelButton().OnClick([this] { _question.Close(); });
}

Task<> SettingPresenter::Unblock(std::string code) {
  {
    const ScreenLock lock(MIDDLE);
    UserBlockCommand command;
    command.Code = code;
    co_await Send(command);
  }
  Pipe(ProjectScene::Bbs(), "OnUserBlock", code);  // the board may be open below the settings
  Pipe(ProjectScene::Friends(), "UpdateFriendList");
  co_await Fill(SettingType::BlockList);
}

// ---- Support

Task<> SettingPresenter::OpenMailer() {
  if (_zovivuriId.empty()) _zovivuriId = (co_await Send(UserInformationGetCommand()))->ZovivuriId;
  MailerSupport::Instance().Open(
      MailerSupport::ReqId::Setting, _zovivuriId, {*this, [this](const std::string& fault) { ShowErrorToast(fault); }},
      {*this, [this](const std::string& news) { Pipe(ProjectScene::CommonUI(), "ShowToast", news); }});
}

}  // namespace Halvo
