#include "game/features/main/start/AvatarCreation.h"

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"
#include "game/features/main/start/PresetAvatars.h"
#include "game/features/main/start/StartUIPresenter.h"
#include "game/framework/WayOut.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/AttributionManager.h"
#include "game/protocol/commands/UserSetting.h"

namespace Halvo {

constexpr const char *OWN = "tessel", *COMPUTER = "zamu";

AvatarCreateView& AvatarCreation::View() {
  if (AvatarCreateView* const view = _presenter.View().AvatarCreate()) return *view;
  AvatarCreateView& view = _presenter.View().CreateAvatarCreateView();
  view.OnTappedAvatar = [&view](const std::string& code) {
    for (auto* avatar : view.Avatars()) {
      if (avatar->AvatarCode() != code) avatar->Unselect();
    }
  };
  view.SubmitButton().OnClick([this, &view] {
    if (!view.SelectedAvatar()) return;
    const auto avatar = PresetAvatars::ReadSelfUserData(view.SelectedAvatar()->AvatarCode());
    Start(_presenter, RequestUserStart(avatar, view.Nickname(), OWN));
  });
  view.StartButton().OnClick([this, &view] {
    if (!_zamuAvatarData) return;
    Start(_presenter, RequestUserStart(_zamuAvatarData, AvatarCreateView::TruncateName(view.ZamuNickname()), COMPUTER));
  });
  return view;
}

Task<> AvatarCreation::LoadPresets() {
  AvatarCreateView& view = View();
  if (_loaded != &view) {
    _loaded = view;
    _loading = Start(_presenter, [this, &view]() -> Task<> {
      for (const char* code : {"avatar1", "avatar2", "avatar3"}) {
        const auto loaded = co_await Try(view.LoadAvatarViewButton(PresetAvatars::ReadSelfUserData(code)));
        if (loaded.Error) Log::Exception(loaded.Error, &_presenter);  // the other avatars are still available
      }
    });
  }
  co_await _loading;
}

void AvatarCreation::ShowAvatarCreateView() {
  if (!_showing.Active()) _showing = Start(_presenter, ShowLoaded());
}

Task<> AvatarCreation::ShowLoaded() {
  co_await LoadPresets();
  AvatarCreateView& view = View();
  SetButtonsEnabled(true);
  if (!view.IsActive()) view.Show();
  if (_zamuAvatarData) view.ShowZamuStep();
  _presenter.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "HideLoading", true);
}

void AvatarCreation::ShowZamuStep(std::shared_ptr<UserTobuCheckData> data) {
  const auto avatar = std::make_shared<AvatarData>();
  avatar->Code = data->Code;
  avatar->Name = data->Name;
  avatar->ZovivuriId = data->ZovivuriId;
  avatar->ZamuId = data->ZamuId;
  avatar->IsGod = data->IsGod();
  avatar->IsSelf = true;
  avatar->Body = data->Body ? data->Body->Clone() : PresetAvatars::GetBodyParts("avatar1");
  if (const auto& part = avatar->Body->Part) part->Beard = ConvertBeard(part->Beard);
  avatar->Body->Item = FIRST_CLOTHES;
  _zamuAvatarData = avatar;
  Start(_presenter, View().SetZamuData(avatar));
  ShowAvatarCreateView();
}

int AvatarCreation::ConvertBeard(int beard) { return beard < 15 ? beard : beard < 27 ? beard + 1 : 0; }

// ---- Registration

/// Prevents a second registration by another tap.
void AvatarCreation::SetButtonsEnabled(bool isEnabled) {
  AvatarCreateView& view = View();
  for (auto* button : {&view.SubmitButton(), &view.StartButton()}) isEnabled ? button->Enable() : button->Disable();
  if (isEnabled) view.CheckZamuName();
}

/// Sends the pictures for other players in the same command. Otherwise they would be missing for good if the game ended
/// in between.
Task<> AvatarCreation::RequestUserStart(std::shared_ptr<AvatarData> avatar, std::string name, std::string platform) {
  SetButtonsEnabled(false);
  const BodyData& body = *avatar->Body;
  UserStartCommand command{
      .Name = name, .Body = {body.Color, body.Position, body.Part}, .ThumbnailL = {}, .ThumbnailR = {}};
  const auto drawn = co_await Try(WithWayOut(_presenter.Root(), DrawThumbnails(command, platform == COMPUTER)));
  if (PlayerLeft::Is(drawn.Error)) co_return SetButtonsEnabled(true);
  // Other players see a default picture until the next change of clothes.
  if (drawn.Error) Log::Exception(drawn.Error, &_presenter);

  const auto start = [this, platform](const std::shared_ptr<UserStartData>& reply) { OnUserStart(*reply, platform); };
  const auto fail = [this](const VeskClientException& error) {
    if (error.IsOutcomeUnknown()) {  // a new login tells whether the player was registered
      return _presenter.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowReloadView", false);
    }
    _presenter.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", ErrorMessages::getMessage(error.Key));
    SetButtonsEnabled(true);
  };
  _presenter.Execute(Request(std::move(command), {_presenter, start}, {_presenter, fail}));
}

void AvatarCreation::Resume(const std::shared_ptr<UserTobuCheckData>& player) {
  const bool isRegistered = !LocalPreferences::StoryQuestCode.Get().empty();  // this is deleted when the player changes
  if (!isRegistered) Register(*player, OWN);
}

Task<> AvatarCreation::DrawThumbnails(UserStartCommand& command, bool isFromComputer) {
  AvatarCreateView& view = View();
  const WeakRef avatar = isFromComputer ? &view.ZamuAvatar() : view.SelectedAvatar();
  co_await avatar->CompleteAvatar();
  const std::string left = co_await avatar->CaptureToBase64(0);
  const std::string right = co_await avatar->CaptureToBase64(1);
  command.ThumbnailL = Base64Image{Base64::Decode(left).value()};
  command.ThumbnailR = Base64Image{Base64::Decode(right).value()};
}

void AvatarCreation::SetInitialNotificationSetting() {
  UserSettingMessageSaveCommand save;
  save.Setting = {.Announce = true,
                  .Stamina = true,
                  .PlantGrowth = true,
                  .EventStart = true,
                  .FriendRequestApproved = true,
                  .FriendRequestReceive = true};
  _presenter.Execute(Request(std::move(save), [] {}));
}

void AvatarCreation::OnUserStart(const UserTobuCheckData& udata, const std::string& platform) {
  Register(udata, platform);
  _presenter.Root().SetNewFlag(true);  // a late reply to the login would say that the player isn't
  _presenter.Pipe(ProjectScene::Area(), "EndAreaEnterProcess");
  _presenter.Root().RequestAreaEnter("grandpaforest", false);
  _presenter.Pipe(ProjectScene::Main(), "OnLoggedIn");
}

/// Prepares this device for the new player, and closes the creation of the avatar.
void AvatarCreation::Register(const UserTobuCheckData& udata, const std::string& platform) {
  SetInitialNotificationSetting();
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Tutorial_Create);
  const std::string own = PersistentDataPathUtility::GetPersistentDataPath() + "/tex/self_";
  for (const char* file : {"front.meta", "front.png", "back.meta", "back.png"}) Files::Remove(own + file);
  LocalPreferences::SavedInitialGarden.Set(false);
  UserSettings::UserStatus = platform;
  UserSettings::UserCode = udata.Code;
  AttributionManager::TrackRegister();
  _presenter.Pipe(ProjectScene::Main(), "SetZovivuriId", udata.ZovivuriId);
  _presenter.PipeWakeIfNotRunning(ProjectScene::Area(), "SetUserId", udata.Code);

  IMainPresenter& root = _presenter.Root();
  const auto self = std::make_shared<AvatarData>(*root.GetSelfAvatarData());
  self->Code = udata.Code;
  self->ZamuId = udata.ZamuId;
  self->ZovivuriId = udata.ZovivuriId;
  self->Name = udata.Name;
  self->IsGod = udata.IsGod();
  self->Body = udata.Body;
  root.SetSelfAvatarData(self, false);
  _presenter.Pipe(ProjectScene::GlobalUI(), "LoadUserThumbnail", udata.Code, 0);

  AvatarCreateView& view = View();
  view.Hide();
  view.Host().Destroy();
  _zamuAvatarData = nullptr;
  _presenter.UnlockLocalScreen(int(SceneCanvas::StartUI::TitleFront));
  LocalPreferences::StoryQuestCode.Set("tutorial00_00");
}

}  // namespace Halvo
