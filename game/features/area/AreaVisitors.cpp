#include "game/features/area/AreaVisitors.h"

#include "engine/render/text/Markup.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {
namespace {

constexpr std::array STATES{"Normal",  "Kick",     "Plant",   "Water", "AbundanceHarvest", "Harvest", "Item",
                            "Help",    "EditArea", "Dressup", "Map",   "Loading",          "Shop",    "Gacha",
                            "OtherUI", "Quiet"};

const ProjectScene& Hud() { return ProjectScene::GlobalUI(); }

}  // namespace

AreaAvatarStatus AreaVisitors::StatusOf(std::string_view name) {
  const auto found = std::ranges::find(STATES, name);
  return found == STATES.end() ? AreaAvatarStatus::Normal : AreaAvatarStatus(found - STATES.begin());
}

std::optional<Vec3> AreaVisitors::CoordOf(const AreaAvatarData& user) {
  return user.X ? AreaUtility::PlaceAt(*user.X, user.Y.value_or(0), user.Z.value_or(0)) : std::nullopt;
}

Portal AreaVisitors::PortalFor(const std::string& key) const {
  return key != Model().OwnerCode && View().OtherPortal ? *View().OtherPortal : View().Portal;
}

std::vector<Vec3> AreaVisitors::CellsAround(Vec3 cell) const {
  std::vector<Vec3> cells{cell};
  // Cells in the same row of the screen come first.
  for (const Vec2 step : {Vec2{1, -1}, {-1, 1}, {1, 0}, {0, 1}, {1, 1}, {-1, 0}, {0, -1}, {2, -1}, {-1, 2}}) {
    const auto path = View().Garden().FindAvaterMovablePath(cell, cell + step);
    if (path && !path->empty()) cells.push_back(cell + step);
  }
  return cells;
}

Vec3 AreaVisitors::FreeCellNear(Vec3 cell, const std::string& who) const {
  for (const Vec3 one : CellsAround(cell)) {
    if (!Sync().IsTaken(one, who)) return one;
  }
  return cell;
}

void AreaVisitors::LeaveSharedCell() const {
  const WeakRef<AreaAvatarView> self = Self();
  if (!self || self->Moving().IsMoving() || !_area.IsEndAreaEnterProcess()) return;
  const std::string key = ToUserKey(_area.UserAvatarId());
  const Vec3 cell = self->Coord();
  const auto isFirst = [&](auto& one) {
    const auto& avatar = one.second->AvatarView;
    return one.first < key && avatar && avatar->Coord() == cell;
  };
  if (std::ranges::any_of(Sync().All(), isFirst)) Director().MoveAvatar(self->Code(), FreeCellNear(cell, key));
}

Vec3 AreaVisitors::CellAfterSave(Vec3 entry, const std::string& who) const {
  const auto cells = CellsAround(entry);
  const auto before = std::ranges::count_if(Sync().All(), [&](auto& one) { return one.first < who; });
  return cells[size_t(before) % cells.size()];
}

void AreaVisitors::PublishUserCount() const { Pipe(Hud(), "SetAreaUserCount", Sync().UserCount()); }

void AreaVisitors::ResumeMoves() {
  Sync().SetStopSyncUpdateMove(false);
  std::vector<std::string> keys;
  for (auto& [key, user] : Sync().All()) keys.push_back(key);
  for (auto& key : keys) Sync().UpdateSyncMoveEnd(key);
}

SyncAreaAvatarData* AreaVisitors::FindOther(const std::string& key) const {
  SyncAreaAvatarData* const record = Sync().GetSyncData(key);
  return record && !record->AvatarData->IsSelf ? record : nullptr;
}

// ---- Adding avatars

/// Guards the creation of an avatar: memory must not be purged meanwhile. If the creation is cancelled, the user
/// returns to the queue.
class AreaVisitors::AvatarCreationScope {
 public:
  AvatarCreationScope(AreaVisitors& visitors, std::shared_ptr<SyncAreaAvatarData> user)
      : _visitors(visitors), _user(std::move(user)) {
    _visitors.Pipe(ProjectScene::Main(), "StartCreateAvatar");
  }
  AvatarCreationScope(const AvatarCreationScope&) = delete;
  ~AvatarCreationScope() {
    _visitors.Pipe(ProjectScene::Main(), "EndCreateAvatar");
    if (!_isOver) _visitors.Sync().RequeueWaitPut(_user);
  }
  void IsOver() { _isOver = true; }

 private:
  AreaVisitors& _visitors;
  std::shared_ptr<SyncAreaAvatarData> _user;
  bool _isOver = false;
};

void AreaVisitors::StartOtherUserPutAvatar() {
  if (LocalPreferences::HideOtherUser.Get() || !_isCommunicationEnable) return _putting.Cancel();
  if (!_area.IsEndAreaEnterProcess() || _putting.Active() || !Sync().HasWaitPutAvatar()) return;
  _putting = Start(_area, PutAvatars());
}

Task<> AreaVisitors::PutAvatars() {
  co_await NextFrame();
  Vec3 cell;
  const auto mayPut = [this] { return _area.IsEndAreaEnterProcess() && !Main().IsExecutingMemCachePurge(); };
  while (Sync().HasWaitPutAvatar()) {
    co_await Until(mayPut);
    const auto user = Sync().GetWaitPutAvatar();
    if (!user) break;
    const std::string key = user->AvatarData->Code;
    if (Sync().GetSyncData(key) != user.get()) continue;
    if (user->Status == AreaAvatarStatus::Kick) {
      Sync().RemoveSyncData(key);
      PublishUserCount();
      continue;
    }
    AvatarCreationScope creation(*this, user);
    Sync().UpdateSyncBodyData(key);
    if (user->Position) cell = *user->Position;
    auto coming = Director().AddAvatar(user->AvatarData, cell, false, false);
    const auto avatar = co_await Try(std::move(coming));
    creation.IsOver();
    if (avatar) OnAvatarAdded(*user, *avatar.Value);
    else if (avatar.Error) Log::Exception(avatar.Error);  // continues with the next user
  }
}

void AreaVisitors::OnAvatarAdded(const SyncAreaAvatarData& user, WeakRef<AreaAvatarView> avatar) {
  const std::string key = user.AvatarData->Code;
  const bool isThere = Sync().GetSyncData(key) == &user;  // false if the player has entered another area meanwhile
  const bool isWanted = isThere && user.Status != AreaAvatarStatus::Kick && !LocalPreferences::HideOtherUser.Get();
  if (!isWanted) return Director().RemoveAvatar(key, true);
  Sync().SetAreaAvataView(key, avatar);
  Sync().UpdateSyncStatus(key);
  Sync().UpdateSyncMoveEnd(key);
  Sync().UpdateSyncChat(key);
  if (_area.Gardening.AreChangesDeferred() || _area.Films.IsPlaying()) avatar->Avatar().Hide();
  if (user.BodyData) OnUpdateOtherUser(key);
}

void AreaVisitors::OnUpdateOtherUser(const std::string& key) {
  SyncAreaAvatarData* const record = Sync().GetSyncData(key);
  if (!record || !record->AvatarView) return;
  AreaAvatarView& avatar = *record->AvatarView;
  avatar.StopMove(true);
  record->Position = avatar.Coord();
  record->Direction = Director().IsOnSeat(avatar) ? avatar.Direction() : Direction::FrontRight;
  record->Status = avatar.Avatar().GetAreaAvatarStatus();
  Sync().UpdateSyncBodyData(key);
  Director().RemoveAvatar(key, true);
  Sync().SetAreaAvataView(key, nullptr);
  StartOtherUserPutAvatar();
}

void AreaVisitors::FollowSetting() {
  for (auto& [key, user] : Sync().All()) {
    if (LocalPreferences::HideOtherUser.Get() && !user->AvatarData->IsSelf) OnUpdateOtherUser(key);
    user->ChatList.clear();  // messages from before this change are out of date
  }
  StartOtherUserPutAvatar();
}

void AreaVisitors::ShowOthers(bool areSeen) {
  for (auto& [key, user] : Sync().All()) {
    if (!user->AvatarView || user->AvatarData->IsSelf) continue;
    areSeen ? user->AvatarView->Avatar().Show() : user->AvatarView->Avatar().Hide();
  }
}

// ---- Updates from the server

void AreaVisitors::Join(const std::shared_ptr<AreaUserJoinData>& joined) {
  if (!joined || !joined->User) return;
  const auto& user = joined->User;
  user->Code = ToUserKey(user->Code);
  SyncAreaAvatarData* record = Sync().GetSyncData(user->Code);
  if (!record) record = &Sync().AddSyncData(user->Code, user);
  PublishUserCount();
  if (_area.IsEndAreaEnterProcess()) Pipe(Hud(), "ShowAreaEnterText", EscapeMarkup(user->Name) + "さんが来ました");
  const Portal portal = PortalFor(user->Code);
  record->Position = FreeCellNear(portal.ToVector3(), user->Code);
  record->Direction = portal.Direction;
  StartOtherUserPutAvatar();
}

void AreaVisitors::Leave(const std::string& key) {
  if (const auto* const record = Sync().GetSyncData(key)) {
    Pipe(Hud(), "ShowAreaEnterText", EscapeMarkup(record->AvatarData->Name) + "さんがお庭をでました");
  }
  Sync().RemoveSyncData(key);
  PublishUserCount();
}

void AreaVisitors::OnReconnect(const std::shared_ptr<AreaEnterData>& now) {
  const auto isThere = [&](const std::string& key) {
    return std::ranges::any_of(now->Users, [&](auto& user) { return ToUserKey(user->Code) == key; });
  };
  std::vector<std::string> removed;
  for (auto& [key, user] : Sync().All()) {
    if (!isThere(key)) removed.push_back(key);
  }
  for (auto& key : removed) Leave(key);
  for (auto& user : now->Users) {
    const std::string key = ToUserKey(user->Code);
    if (!Sync().GetSyncData(key)) {
      const auto joined = std::make_shared<AreaUserJoinData>();
      joined->User = user;
      Join(joined);
    }
    SyncUser(key, *user);
  }
  _area.Own.SendMoveEnd();
  RequestAreaUserState(Director().GetAreaAvatarStatus(_area.UserAvatarId()));
  _area.Save.OnReconnect(*now);
}

/// Applies position, status and clothes from the server. Hides the typing dots, since `user` lacks who is typing.
void AreaVisitors::SyncUser(const std::string& key, const AreaAvatarData& user) {
  SyncAreaAvatarData* const record = FindOther(key);
  if (!record) return;
  if (record->AvatarView) record->AvatarView->Avatar().HideChatTypingBalloon();
  if (const auto place = CoordOf(user)) {
    record->Position = place;
    record->Direction = user.Direction;
    Sync().UpdateSyncMoveEnd(key);  // does not interrupt an avatar that is already walking there
  }
  const AreaAvatarStatus status = StatusOf(user.State);
  if (status != Director().GetAreaAvatarStatus(key)) {
    record->Status = status;
    Sync().UpdateSyncStatus(key);
  }
  const auto& worn = record->BodyData ? record->BodyData : record->AvatarData->Body;
  if (!user.Body || (worn && ToJson(*worn) == ToJson(*user.Body))) return;
  record->BodyData = user.Body;
  OnUpdateOtherUser(key);
}

void AreaVisitors::Kick(const std::shared_ptr<AreaUserLeaveData>& kicked) {
  if (!kicked) return;
  if (kicked->Code != Main().GetSelfAvatarData()->Code) return Leave(ToUserKey(kicked->Code));
  if (!_isSelfKickOut) StartSelfKickOut();
}

void AreaVisitors::Move(const std::shared_ptr<AreaUserMoveData>& move, Motion motion) {
  if (!move) return;
  move->Code = ToUserKey(move->Code);
  SyncAreaAvatarData* const record = FindOther(move->Code);
  if (!record) return;
  const WeakRef<AreaAvatarView> avatar = record->AvatarView;
  if (move->X && move->Y && move->Z) {
    if (const auto place = AreaUtility::PlaceAt(*move->X, *move->Y, *move->Z)) record->Position = place;
  }
  if (motion == Motion::Walk) record->Direction.reset();
  else if (move->Direction) record->Direction = move->Direction;
  if (motion == Motion::Walk) Sync().UpdateSyncPosition(move->Code);
  else if (motion == Motion::Stop) Sync().UpdateSyncMoveEnd(move->Code);
  else Sync().UpdateSyncWarp(move->Code);
  if (motion != Motion::Walk && !move->ActionCode.empty() && avatar) {
    avatar->Avatar().PlayAction(move->ActionCode, false);
  }
}

void AreaVisitors::SetState(const std::shared_ptr<AreaUserStateData>& state) {
  if (!state) return;
  state->Code = ToUserKey(state->Code);
  if (SyncAreaAvatarData* const record = FindOther(state->Code)) {
    record->Status = StatusOf(state->State);
    Sync().UpdateSyncStatus(state->Code);
  }
}

void AreaVisitors::UpdateClothes(const std::shared_ptr<AreaUpdateUserData>& user) {
  if (!user) return;
  user->Code = ToUserKey(user->Code);
  if (SyncAreaAvatarData* const record = FindOther(user->Code); record && user->Body) {
    record->BodyData = user->Body;
    OnUpdateOtherUser(user->Code);
  }
}

void AreaVisitors::UpdateChat(const std::shared_ptr<AreaOwnerSettingUpdateData>& setting) {
  const auto& owner = Model().OwnerData;
  if (!setting || !owner || !owner->Setting) return;
  owner->Setting->Chat = setting->Chat;
  Pipe(Hud(), "ChangeChatUI", setting->Chat);
  Pipe(Hud(), "ShowChatUIBalloon", 0.f);
}

// ---- Own avatar

void AreaVisitors::RequestAreaUserMove(std::optional<Vec3> to, std::optional<Direction> direction) {
  AreaUserMoveCommand command;
  if (direction) command.Direction = int(*direction);
  if (to) {
    const Coordinate coord = Coordinate::From(*to);
    command.X = coord.X;
    command.Y = coord.Y;
    command.Z = coord.Z;
  }
  Main().ExecuteCommand(Request(std::move(command)));
}

void AreaVisitors::RequestAreaUserMoveEnd(Vec3 to, Direction direction, std::string actionCode) {
  const Coordinate coord = Coordinate::From(to);
  Main().ExecuteCommand(Request(AreaUserMoveEndCommand{
      .X = coord.X, .Y = coord.Y, .Z = coord.Z, .Direction = int(direction), .ActionCode = std::move(actionCode)}));
}

void AreaVisitors::RequestAreaUserState(AreaAvatarStatus status) {
  Main().ExecuteCommand(Request(AreaUserStateCommand{.State = STATES[size_t(status)]}));
}

// ---- Kicked by the owner

bool AreaVisitors::CheckSelfKickOut() {
  if (Main().IsSelfArea()) _isSelfKickOut = false;
  const bool mustGo = _isSelfKickOut;
  if (mustGo) StartSelfKickOut();
  return mustGo;
}

void AreaVisitors::ClearKickOut() {
  if (std::exchange(_isSelfKickOut, false)) _area.Own.SetForceSelfAreaAvatarStatus(AreaAvatarStatus::Normal);
}

bool AreaVisitors::ApplyPendingChanges() {
  const auto saved = std::exchange(_pendingSave, nullptr);
  if (CheckSelfKickOut()) return false;
  if (saved) OnBroadcastAreaSave(saved);
  StartOtherUserPutAvatar();
  return true;
}

void AreaVisitors::StartSelfKickOut() {
  _isSelfKickOut = true;
  Sync().SetStopSyncUpdateMove(true);
  _area.Own.SetForceSelfAreaAvatarStatus(AreaAvatarStatus::Kick);
  for (auto* busy : {&ProjectScene::Dressup(), &ProjectScene::Gacha(), &ProjectScene::DedazavShop()}) {
    if (Ask(*busy, "IsOpen", false)) return;  // these scenes call CheckSelfKickOut() when they close
  }
  if (Ask(Hud(), "HideConfirmAreaUpdateWindow", false)) _area.EndAreaEnterProcess();
  if (!_area.IsEndAreaEnterProcess()) return;
  Sync().CancelAllAvatarMove();
  Sync().ResetAllSyncData();
  _area.Gardening.RemoveAllAreaJob();
  _area.Own.StopAndPlayIdle();
  const LoadingScreenLock waiting(Main());  // loading screen until RequestAreaEnter() shows its own
  Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
  ShowErrorToast("お庭に戻されました");
  _isSelfKickOut = false;
}

// ---- Garden changed by its owner

void AreaVisitors::OnBroadcastAreaSave(std::shared_ptr<AreaUpdateData> saved) {
  if (!saved || !saved->Area) return;
  const std::string& code = saved->Area->UserCode;
  if (code != Model().OwnerCode && ToUserKey(code) != Model().OwnerCode) {
    if (Ask(Hud(), "HideConfirmAreaUpdateWindow", false)) _area.Entry.CancelLeaving();
    return;
  }
  if (_isSelfKickOut) return;
  // The area is still loading, or the player is being asked about an earlier change.
  if (!_area.IsEndAreaEnterProcess()) {
    _pendingSave = std::move(saved);
    return;
  }
  if (IsWritingProfile()) {
    _pendingSave = std::move(saved);
    _profileWait = Start(_area, ApplyAfterWriting());
    return;
  }
  Sync().CancelAllAvatarMove();
  AreaSaveUserSyncPositionReset();
  _area.SetAreaEnterProcess();
  const bool isAsked = std::exchange(_pendingSave, std::move(saved)) != nullptr;
  if (isAsked && Ask(Hud(), "IsShowConfirmAreaUpdateWindow", false)) return;

  _area.Gardening.SendConfirmedWork();
  _area.Gardening.RemoveAllAreaJob();
  _area.Own.StopAndPlayIdle();
  Pipe(ProjectScene::Profile(), "CheckOpenToClose");
  _area.Modes.CloseAll();
  View().Gestures.WaitingMotionUnLockScreen(0);
  View().Taps.DisposeSelfAvatarMove();
  _area.SelectForceMode.Set(SelectMode::Normal);
  _area.Arrival.CancelOwnerMemo();
  Pipe(Hud(), "CollectAllDrops");
  View().PauseAreaEffect();
  View().PauseOuterAreaSkel();
  _area.Scenery.CancelLoads();
  Pipe(ProjectScene::AreaUI(), "WillEnterArea");
  Pipe(ProjectScene::InformationUI(), "WillEnterArea");
  Pipe(Hud(), "WillEnterArea", false);
  if (Main().IsLoadedScene(Hud())) Pipe(Hud(), "ShowConfirmAreaUpdateWindow");
  else OtherUserAreaUpdate();
}

/// Returns whether closing the profile would lose what the player is writing there.
bool AreaVisitors::IsWritingProfile() const { return Ask(ProjectScene::Profile(), "IsUnfinished", false); }

Task<> AreaVisitors::ApplyAfterWriting() {
  co_await Until([this] { return !IsWritingProfile(); });
  if (_area.IsEndAreaEnterProcess()) ApplyPendingChanges();  // otherwise applied when the area has loaded
}

void AreaVisitors::OtherUserAreaUpdate() {
  if (const auto saved = std::exchange(_pendingSave, nullptr)) _update = Start(_area, UpdateArea(saved));
}

/// Much may have been planted and harvested since the owner has saved, so the server is asked for the current garden.
/// If that fails, the saved one is shown.
Task<> AreaVisitors::UpdateArea(std::shared_ptr<AreaUpdateData> saved) {
  LoadingScreenLock loadingScreen(Main(), TipsType::None, false);
  const std::string areaId = View().AreaId;
  const auto current = co_await Try(Send(AreaEnterCommand{.Code = areaId}));
  if (View().AreaId != areaId) co_return;  // the player has entered another area meanwhile
  if (current && (*current.Value)->Area) {
    saved->Area = (*current.Value)->Area;
    saved->PcFarmAnimal = (*current.Value)->PcFarmAnimal;
  }
  loadingScreen.Detach();  // AreaLoading closes it
  OnAreaSave(saved, true, false, {});
}

void AreaVisitors::PrepareOnAreaSave() {
  AreaSaveUserSyncPositionReset();
  _area.SetAreaEnterProcess();
}

void AreaVisitors::AreaSaveUserSyncPositionReset() {
  for (auto& [key, user] : Sync().All()) {
    user->Position.reset();
    user->Direction.reset();
    if (user->AvatarView) user->AvatarView->StopMove(false);
  }
}

void AreaVisitors::OnAreaSave(const std::shared_ptr<AreaUpdateData>& saved, bool isReplaceAreaDesign,
                              bool isSaveAndReplaceAreaDesign, Callback<void()> complete) {
  _area.Loading.UpdateArea({.Area = saved ? saved->Area : nullptr,
                            .Animal = saved ? saved->PcFarmAnimal : nullptr,
                            .Skin = SkinUIFactory::Instance().GetSkinId(),
                            .End = std::move(complete),
                            .IsReplaceAreaDesign = isReplaceAreaDesign,
                            .IsSaveAndReplaceAreaDesign = isSaveAndReplaceAreaDesign});
}

void AreaVisitors::OnAreaSaveUserPositionUpdate() {
  std::vector<std::string> keys;
  for (auto& [key, user] : Sync().All()) keys.push_back(key);
  for (auto& key : keys) {
    SyncAreaAvatarData* const record = Sync().GetSyncData(key);
    if (!record) continue;
    const Portal portal = PortalFor(record->AvatarData->IsSelf ? record->AvatarData->Code : key);
    if (!record->Position) record->Position = CellAfterSave(portal.ToVector3(), key);
    if (!record->Direction) record->Direction = portal.Direction;
    Sync().UpdateSyncWarp(key);
    if (record->AvatarView) record->AvatarView->Avatar().Show();
  }
}

void AreaVisitors::Publish(MethodTable& methods) {
  using Moved = std::shared_ptr<AreaUserMoveData>;
  methods.Add("OnBroadcastAreaUserJoin", *this, &AreaVisitors::Join);
  methods.Add("OnBroadcastAreaUserLeave", [this](const std::shared_ptr<AreaUserLeaveData>& left) {
    if (left) Leave(ToUserKey(left->Code));
  });
  methods.Add("OnBroadcastAreaUserKick", *this, &AreaVisitors::Kick);
  methods.Add("OnReconnect", *this, &AreaVisitors::OnReconnect);
  methods.Add("OnBroadcastAreaUserMove", [this](Moved move) { Move(move, Motion::Walk); });
  methods.Add("OnBroadcastAreaUserMoveEnd", [this](Moved move) { Move(move, Motion::Stop); });
  methods.Add("OnBroadcastAreaUserWarp", [this](Moved move) { Move(move, Motion::Warp); });
  methods.Add("OnBroadcastAreaUserState", *this, &AreaVisitors::SetState);
  methods.Add("OnBroadcastAreaUpdateUser", *this, &AreaVisitors::UpdateClothes);
  methods.Add("OnBroadcastAreaUserSettingUpdate", *this, &AreaVisitors::UpdateChat);
  methods.Add("CheckSelfKickOut", *this, &AreaVisitors::CheckSelfKickOut);
  methods.Add("SetCommunicationEnable", [this](bool isEnable) {
    _isCommunicationEnable = isEnable;
    StartOtherUserPutAvatar();
  });
  methods.Add("GetSyncAreaAvatarDic", [this] { return Sync().All(); });

  methods.Add("OnBroadcastAreaSave", *this, &AreaVisitors::OnBroadcastAreaSave);
  methods.Add("HasAreaReloadData", [this] { return _pendingSave != nullptr; });
  methods.Add("ResetOtherUserAraSaveData", [this] { _pendingSave = nullptr; });
  methods.Add("OtherUserAreaUpdate", *this, &AreaVisitors::OtherUserAreaUpdate);
  methods.Add("PrepareOnAreaSave", *this, &AreaVisitors::PrepareOnAreaSave);
  methods.Add("OnAreaSave", *this, &AreaVisitors::OnAreaSave);
}

}  // namespace Halvo
