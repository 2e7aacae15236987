#include "game/features/area/OwnAvatar.h"

#include "game/avatar/AvatarView.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/area/AreaPresenter.h"
#include "game/protocol/BindingCommand.h"

namespace Halvo {
namespace {

constexpr const char *AVATAR_BINDING = "area.UpdateSelfAvatarData", *STAMINA_BINDING = "area.UpdateStaminaData";

std::optional<AreaAvatarStatus> GardeningStatus(SelectMode mode) {
  switch (mode) {
    case SelectMode::Plant: return AreaAvatarStatus::Plant;
    case SelectMode::Water: return AreaAvatarStatus::Water;
    case SelectMode::Harvest:
      return ModeUtility::IsAbundance ? AreaAvatarStatus::AbundanceHarvest : AreaAvatarStatus::Harvest;
    case SelectMode::Item: return AreaAvatarStatus::Item;
    case SelectMode::Help: return AreaAvatarStatus::Help;
    default: return std::nullopt;
  }
}

}  // namespace

void OwnAvatar::Bind() {
  Main().Binding(AvatarBindingCommand(AVATAR_BINDING, {_area, [this](const auto& data) { OnUpdateSelfAvatar(data); }}));
  Main().Binding(
      StaminaBindingCommand(STAMINA_BINDING, {_area, [this](const auto&) { _area.Selection.UpdateStaminaLimit(); }}));
}

void OwnAvatar::Unbind() {
  Main().Unbinding(AVATAR_BINDING);
  Main().Unbinding(STAMINA_BINDING);
}

// ---- Status

AreaAvatarStatus OwnAvatar::StatusOfModes() const {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  if (IsFurnishing(mode)) {
    return AreaAvatarStatus::EditArea;
  }
  if (const auto forced = GardeningStatus(ModeUtility::ForceAreaMotionMode)) return *forced;
  return GardeningStatus(mode).value_or(AreaAvatarStatus::Normal);
}

void OwnAvatar::ChackSelfAreaAvatarStatus() { SetSelfAreaAvatarStatus(StatusOfModes()); }

void OwnAvatar::SetForceSelfAreaAvatarStatus(AreaAvatarStatus status) {
  _forceAreaAvatarStatus = status == AreaAvatarStatus::Normal ? std::nullopt : std::optional(status);
  ChackSelfAreaAvatarStatus();
}

/// Informs the other users only about changes.
void OwnAvatar::SetSelfAreaAvatarStatus(AreaAvatarStatus status) {
  if (!Self() || _area.UserAvatarId().empty()) return;
  if (_forceAreaAvatarStatus) status = *_forceAreaAvatarStatus;
  else if (status == AreaAvatarStatus::Normal && LocalPreferences::HideOtherUser.Get())
    status = AreaAvatarStatus::Quiet;
  if (Director().GetAreaAvatarStatus(_area.UserAvatarId()) == status) return;
  Director().SetAreaAvatarStatus(_area.UserAvatarId(), status);
  _area.Visitors.RequestAreaUserState(status);
}

// ---- Clothes

void OwnAvatar::OnUpdateSelfAvatar(const std::shared_ptr<AvatarData>& data) {
  if (!data || data->Code.empty()) return;
  if (!_area.IsEndAreaEnterProcess()) {  // the clothes are applied when the area is built
    _pendingLook = data;
    return;
  }
  Log::Debug("data.Code=", data->Code);
  if (_replacement.Active()) _pendingLook = data;
  else if (Self() && Self()->Avatar().IsPrepared()) _replacement = Start(_area, ReplaceAvatar(data));
}

void OwnAvatar::CancelDressing() { _replacement.Cancel(); }

void OwnAvatar::ApplyPendingLook() {
  if (!_replacement.Active()) OnUpdateSelfAvatar(std::exchange(_pendingLook, nullptr));
}

Task<> OwnAvatar::ReplaceAvatar(std::shared_ptr<AvatarData> data) {
  const WeakRef<AreaAvatarView> before = Self();
  const std::string id = before->Code(), key = ToUserKey(data->Code);
  before->StopMove(false);
  const Vec3 cell = before->Coord();
  const Direction direction = before->Direction();
  if (SyncAreaAvatarData* const record = Sync().GetSyncData(key))
    record->Status = before->Avatar().GetAreaAvatarStatus();
  Director().RemoveAvatar(id, true);
  Sync().SetAreaAvataView(key, nullptr);
  Outcome<WeakRef<AreaAvatarView>> avatar;
  for (; data; data = std::exchange(_pendingLook, nullptr)) {
    if (avatar) Director().RemoveAvatar(id, true);
    data->IsSelf = true;
    auto coming = Director().AddAvatar(data, cell, true, true);
    avatar = co_await Try(std::move(coming));
  }
  if (avatar) {
    Sync().SetAreaAvataView(key, *avatar.Value);
    Sync().UpdateSyncStatus(key);
    (*avatar.Value)->ChangeDirection(direction);
    _area.Visitors.RequestAreaUserMoveEnd(cell, direction);
  } else if (avatar.Error) {
    Log::Exception(avatar.Error);
  }
}

// ---- Actions

void OwnAvatar::PlayIdle() {
  if (Self()) Director().PlayIdle(*Self());
}

void OwnAvatar::StopAndPlayIdle() {
  if (!Self()) return;
  Self()->StopMove(false);
  PlayIdle();
}

void OwnAvatar::ApplyPosture(AreaAvatarView& avatar) {
  Director().ApplyPostureForCoord(avatar, avatar.Coord(), {}, true);
}

void OwnAvatar::ApplyPostureAndTurn(AreaAvatarView& avatar) {
  Director().ApplyPostureForCoord(avatar, avatar.Coord(), {}, false);
}

void OwnAvatar::SendMoveEnd(const std::string& actionCode) {
  if (Self()) _area.Visitors.RequestAreaUserMoveEnd(Self()->Coord(), Self()->Direction(), actionCode);
}

void OwnAvatar::RequestAreaUserAction(std::string code) {
  Main().ExecuteCommand(Request(AreaUserActionCommand{.ActionCode = std::move(code)}));
}

void OwnAvatar::SelfAvatarPlayAction(const std::string& code) {
  const auto self = Self();
  if (!self) return;
  self->Avatar().PlayActionAndThen(code, [this, self] { ApplyPosture(*self); });
  RequestAreaUserAction(code);
}

void OwnAvatar::StopAndDirectionResetSelfAvatar() {
  if (!Self()) return;
  if (Self()->Moving().IsMoving()) Self()->StopMove(true);
  Self()->ChangeDirection(Direction::FrontLeft);
  SendMoveEnd();
}

void OwnAvatar::ChangeSelfAvatarDirectionToward(Vec3 target, const std::string& actionCode) {
  if (!Self()) return;
  Self()->ChangeDirection(AreaUtility::DirectionToward(Coordinate::From(Self()->Coord()), Coordinate::From(target)));
  SendMoveEnd(actionCode);
}

void OwnAvatar::PlayAvatarAction(WeakRef<AreaAvatarView> avatar, const std::string& itemCode,
                                 const std::string& motionCode) {
  if (!avatar) return;
  const bool isAbundance = motionCode == "instant_abundance";
  if (isAbundance && avatar->Avatar().IsSelf()) {
    avatar->StopMove(true);
    avatar->ChangeDirection(Direction::FrontLeft);
  }
  if (!isAbundance && !itemCode.empty()) {
    Start(*avatar, PlayWithItem(avatar, itemCode, motionCode));
  } else {
    avatar->Avatar().PlayActionAndThen(motionCode, [this, avatar] { ApplyPostureAndTurn(*avatar); });
  }
}

Task<> OwnAvatar::PlayWithItem(WeakRef<AreaAvatarView> avatar, std::string itemCode, std::string motionCode) {
  constexpr double EFFECT_DELAY_SECONDS = 3;
  auto loading = _area.ContentLoader()->LoadItemContent(itemCode);
  const auto picture = co_await Try(std::move(loading));
  if (!picture || !avatar) co_return;
  After(*avatar, EFFECT_DELAY_SECONDS, [avatar] { avatar->Avatar().PlayRemainEffect(EffectType::CommonQuestclear); });
  avatar->Avatar().AddTemporaryItem(motionCode, *picture.Value);
  avatar->Avatar().PlayActionAndThen(motionCode, [this, avatar] { ApplyPostureAndTurn(*avatar); });
}

void OwnAvatar::OnUseItem(const std::shared_ptr<UserItemUseData>& used) {
  if (!used) return;
  const std::string key = ToUserKey(used->Code);
  const WeakRef<AreaAvatarView> avatar = FindAvatar(key);
  if (!avatar) return;
  if (!avatar->Avatar().IsSelf()) Sync().UpdateSyncWarp(key);
  After(*avatar, 0.2, [this, avatar, used] { PlayAvatarAction(avatar, used->Item, used->Motion); });
}

// ---- Chat and actions of all users

AreaAvatarView* OwnAvatar::FindAvatar(const std::string& key) const {
  const SyncAreaAvatarData* const record = Sync().GetSyncData(key);
  return record ? record->AvatarView.Get() : nullptr;
}

void OwnAvatar::OnTalk(const std::shared_ptr<AreaUserTalkData>& talk) {
  if (!talk || _area.Visitors.IsSelfKickOut()) return;
  talk->Code = ToUserKey(talk->Code);
  Pipe(ProjectScene::GlobalUI(), "UpdateChatTalkList", talk);
  if (SyncAreaAvatarData* const record = Sync().GetSyncData(talk->Code)) {
    record->ChatList.push_back(talk->Message);
    Sync().UpdateSyncChat(talk->Code);
  }
}

void OwnAvatar::OnTyping(const std::shared_ptr<AreaUserTypingData>& typing) {
  if (!typing) return;
  typing->Code = ToUserKey(typing->Code);
  AreaAvatarView* const avatar = FindAvatar(typing->Code);
  if (!avatar || avatar->Avatar().IsSelf()) return;
  typing->IsTyping ? avatar->Avatar().ShowChatTypingBalloon() : avatar->Avatar().HideChatTypingBalloon();
}

void OwnAvatar::OnAction(const std::shared_ptr<AreaUserActionData>& action) {
  if (!action) return;
  action->Code = ToUserKey(action->Code);
  const WeakRef<AreaAvatarView> avatar = FindAvatar(action->Code);
  if (!avatar || avatar->Avatar().IsSelf() || action->ActionCode.empty()) return;
  avatar->Avatar().PlayActionAndThen(action->ActionCode, [this, avatar] {
    if (!avatar->Moving().IsMoving()) ApplyPosture(*avatar);
  });
}

void OwnAvatar::SetTyping(bool isTyping) {
  if (Self()) isTyping ? Self()->Avatar().ShowChatTypingBalloon() : Self()->Avatar().HideChatTypingBalloon();
  Main().ExecuteCommand(Request(AreaUserTypingCommand{.IsTyping = isTyping}));
}

void OwnAvatar::Publish(MethodTable& methods) {
  methods.Add("OnBroadcastAreaUserTalk", *this, &OwnAvatar::OnTalk);
  methods.Add("OnBroadcastAreaUserTyping", *this, &OwnAvatar::OnTyping);
  methods.Add("OnBroadcastAreaUserAction", *this, &OwnAvatar::OnAction);
  methods.Add("OnBroadcastAreaUserItemUse", *this, &OwnAvatar::OnUseItem);
  methods.Add("OnUseItem", *this, &OwnAvatar::OnUseItem);
  methods.Add("SetForceSelfAreaAvatarStatus", *this, &OwnAvatar::SetForceSelfAreaAvatarStatus);
  methods.Add("ChackSelfAreaAvatarStatus", [this] {  // called after the setting that hides other users has changed
    ChackSelfAreaAvatarStatus();
    _area.Visitors.FollowSetting();
  });
  methods.Add("SelfAvatarPlayAction", *this, &OwnAvatar::SelfAvatarPlayAction);
  methods.Add("PlaySelfAvatarAction", [this](const std::string& itemCode, const std::string& motionCode) {
    PlayAvatarAction(Self(), itemCode, motionCode);
  });
  methods.Add("StopAndDirectionResetSelfAvatar", *this, &OwnAvatar::StopAndDirectionResetSelfAvatar);
  methods.Add("ChangeSelfAvatarDirectionToward", *this, &OwnAvatar::ChangeSelfAvatarDirectionToward);
  methods.Add("ShowSelfChatTypingBalloon", [this] { SetTyping(true); });
  methods.Add("HideSelfChatTypingBalloon", [this] { SetTyping(false); });
  const auto coords = [this] { return Director().GetSelfAvatarCoords(); };
  methods.Add("SelfAvatarCoord", coords);
  methods.Add("GetSelfAvatarCoords", coords);
  methods.Add("SelfAvatarUIPosition", [this, coords] { return View().CameraWork.CoordToUIPosition(coords()); });
  methods.Add("HasSelfAvatarView", [this] { return bool(Self()); });
  methods.Add("OwnerAvatarPlayAction", [](const std::string&) {});
  methods.Add("GatherOwner", [] {});
}

}  // namespace Halvo
