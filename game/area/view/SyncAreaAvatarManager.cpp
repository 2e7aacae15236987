#include "game/area/view/SyncAreaAvatarManager.h"

#include "game/avatar/AvatarView.h"

namespace Halvo {

SyncAreaAvatarData& SyncAreaAvatarManager::AddSyncData(const std::string& code, std::shared_ptr<AvatarData> data) {
  if (const auto* const before = GetSyncData(code)) {
    std::erase_if(_waitPut, [&](auto& waiting) { return waiting.get() == before; });
  }
  const auto record = std::make_shared<SyncAreaAvatarData>();
  record->AvatarData = std::move(data);
  _records[code] = record;
  _waitPut.push_back(record);
  return *record;
}

SyncAreaAvatarData* SyncAreaAvatarManager::GetSyncData(const std::string& code) {
  const auto* const record = _records.Find(code);
  return record ? record->get() : nullptr;
}

void SyncAreaAvatarManager::RemoveSyncData(const std::string& code) {
  const auto* const record = _records.Find(code);
  if (!record) return;
  std::erase(_waitPut, *record);
  if ((*record)->AvatarView) _director.RemoveAvatar(code, true);
  _records.Remove(code);
}

void SyncAreaAvatarManager::ResetAllSyncData() {
  _records = {};
  _waitPut.clear();
}

bool SyncAreaAvatarManager::IsTaken(Vec3 cell, std::string_view who) const {
  return std::ranges::any_of(_records, [&](auto& one) {
    const SyncAreaAvatarData& user = *one.second;
    if (one.first == who) return false;
    return user.AvatarView ? user.AvatarView->Moving().CurrentTo().value_or(user.AvatarView->Coord()) == cell
                           : user.Position == cell;
  });
}

std::shared_ptr<SyncAreaAvatarData> SyncAreaAvatarManager::GetWaitPutAvatar() {
  if (_waitPut.empty()) return nullptr;
  auto next = _waitPut.front();
  _waitPut.erase(_waitPut.begin());
  return next;
}

void SyncAreaAvatarManager::RequeueWaitPut(const std::shared_ptr<SyncAreaAvatarData>& data) {
  if (GetSyncData(data->AvatarData->Code) != data.get() || data->AvatarData->IsSelf) return;
  if (std::ranges::find(_waitPut, data) == _waitPut.end()) _waitPut.push_back(data);
}

void SyncAreaAvatarManager::SetAreaAvataView(const std::string& code, WeakRef<AreaAvatarView> avatar) {
  const auto* const found = _records.Find(code);
  if (!found) return;
  const auto data = *found;
  data->AvatarView = avatar;
  std::erase(_waitPut, data);
  if (!avatar) RequeueWaitPut(data);
}

// ---- Applying stored updates

SyncAreaAvatarData* SyncAreaAvatarManager::FindMovable(const std::string& code) {
  SyncAreaAvatarData* const data = GetSyncData(code);
  return data && data->AvatarView && !_areMovesSuspended ? data : nullptr;
}

void SyncAreaAvatarManager::Warp(AreaAvatarView& view, Vec3 position) {
  _director.WarpAvatar(view, position, view.Direction());
}

void SyncAreaAvatarManager::ApplyPosture(AreaAvatarView& view) {
  _director.ApplyPostureForCoord(view, view.Coord(), {}, true);
}

bool SyncAreaAvatarManager::Turn(SyncAreaAvatarData& data) {
  const auto direction = std::exchange(data.Direction, {});
  if (!direction || *direction == data.AvatarView->Direction()) return false;
  data.AvatarView->ChangeDirection(*direction);
  return true;
}

void SyncAreaAvatarManager::UpdateSyncPosition(const std::string& code) {
  SyncAreaAvatarData* const data = FindMovable(code);
  if (!data) return;
  const auto to = std::exchange(data->Position, {});
  if (to && to != data->AvatarView->Moving().CurrentTo()) _director.MoveAvatar(data->AvatarView->Code(), *to);
}

void SyncAreaAvatarManager::UpdateSyncMoveEnd(const std::string& code) {
  SyncAreaAvatarData* const data = FindMovable(code);
  if (!data) return;
  AreaAvatarView& view = *data->AvatarView;
  const auto to = std::exchange(data->Position, {});
  const bool isWalking = view.Moving().IsMoving();
  const bool arrivesByItself = !to || (to == view.Moving().CurrentTo() && view.Host().ActiveInTree());
  if (isWalking && arrivesByItself) return;  // the avatar turns on arrival
  view.StopMove(false);
  const bool moves = to && *to != view.Coord();
  if (moves) Warp(view, *to);
  const bool turns = Turn(*data);
  if (isWalking || moves || turns) ApplyPosture(view);
}

void SyncAreaAvatarManager::UpdateSyncWarp(const std::string& code) {
  SyncAreaAvatarData* const data = FindMovable(code);
  if (!data) return;
  AreaAvatarView& view = *data->AvatarView;
  auto to = std::exchange(data->Position, {});
  if (!to) to = view.Moving().CurrentTo();  // the avatar has arrived there
  if (to) view.StopMove(false);
  const bool moves = to && *to != view.Coord();
  if (moves) Warp(view, *to);
  const bool turns = Turn(*data);
  if (moves || turns) ApplyPosture(view);
}

void SyncAreaAvatarManager::UpdateSyncDirection(const std::string& code) {
  if (SyncAreaAvatarData* const data = FindMovable(code)) Turn(*data);
}

void SyncAreaAvatarManager::UpdateSyncStatus(const std::string& code) {
  SyncAreaAvatarData* const data = GetSyncData(code);
  if (!data || !data->AvatarView || !data->Status) return;
  AreaAvatarView& view = *data->AvatarView;
  view.Avatar().SetAreaAvatarStatus(*std::exchange(data->Status, {}));
  // An action that plays once returns to the idle animation by itself.
  const auto* const avatar = view.Host().Get<AvatarView>();
  const bool isActing = avatar && avatar->IsPlayingOneShot();
  if (!view.Moving().IsMoving() && !view.Avatar().IsSit() && !isActing) _director.PlayIdle(view);
}

void SyncAreaAvatarManager::UpdateSyncChat(const std::string& code) {
  constexpr size_t SHOWN = 3;
  SyncAreaAvatarData* const data = GetSyncData(code);
  auto* const view = data && data->AvatarView ? data->AvatarView->Host().Get<AvatarView>() : nullptr;
  if (!view) return;
  auto lines = std::exchange(data->ChatList, {});
  if (lines.size() > SHOWN) lines.resize(SHOWN);
  for (auto& line : lines) view->ChatTalk(line);
}

void SyncAreaAvatarManager::UpdateSyncBodyData(const std::string& code) {
  SyncAreaAvatarData* const data = GetSyncData(code);
  if (data && data->BodyData) data->AvatarData->Body = std::exchange(data->BodyData, {});
}

void SyncAreaAvatarManager::CancelAllAvatarMove() {
  for (auto& [code, data] : OrderedMap(_records)) {
    if (!data->AvatarView) continue;
    data->AvatarView->StopMove(false);
    _director.PlayIdle(*data->AvatarView);
  }
}

}  // namespace Halvo
