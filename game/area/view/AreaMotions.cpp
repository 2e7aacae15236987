#include "game/area/view/AreaMotions.h"

#include "game/area/view/AreaBehaviour.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {
namespace {

constexpr const char *CLEAR = "questclear", *GOAL = "neta_event_goal1";

}  // namespace

void AreaMotions::StartAbundance() {
  Show({.Action = CLEAR, .Effect = EffectType::CommonAvatarparticle, .ActionDelay = 0.4f, .Height = 180, .Size = 260});
}
void AreaMotions::QuestArchiveOpen() {
  Show({.Action = CLEAR, .Effect = EffectType::CommonAvatarparticle, .Delay = 0.8f});
}
void AreaMotions::QuestStepClear(bool isAll) {
  if (isAll) Show({.Action = GOAL, .Effect = EffectType::CommonQuestclear, .IsBroadcast = true});
  else Show({.Action = CLEAR, .Effect = EffectType::CommonAvatarparticle, .Delay = 0.8f, .IsBroadcast = true});
}
void AreaMotions::QuestAllClear() { Show({.Action = GOAL, .Effect = EffectType::CommonQuestclear, .Aside = 0.5f}); }

void AreaMotions::Show(CloseUp what) {
  _area.CameraWork.StopFling();
  _area.CameraWork.SaveFraming();
  if (what.Delay > 0) _closeUp = After(_area, what.Delay, [this, what] { MoveCamera(what); });
  else MoveCamera(what);
}

void AreaMotions::MoveCamera(const CloseUp& what) {
  if (!_area.SelfAvatarView) return;
  const Vec3 place = _area.Grid().CoordToPosition(_area.SelfAvatarView->Coord() - Vec3(what.Aside, what.Aside));
  _area.CameraWork.Jump(place + Vec3(0, what.Height), what.Size);
  _area.SelfAvatarView->ChangeDirection(Direction::FrontLeft);
  if (what.ActionDelay > 0) _closeUp = After(_area, what.ActionDelay, [this, what] { Celebrate(what); });
  else Celebrate(what);
}

void AreaMotions::Celebrate(const CloseUp& what) {
  const WeakRef<AreaAvatarView> self = _area.SelfAvatarView;
  if (!self) return;
  auto& director = _area.GardenAvatarDirector;
  self->Avatar().PlayRemainEffect(what.Effect);
  self->Avatar().PlayActionAndThen(what.Action,
                                   [&director, self, seen = self->Direction(), isBroadcast = what.IsBroadcast] {
                                     director.ApplyPostureForCoord(*self, self->Coord(), {}, false);
                                     if (!isBroadcast || self->Direction() == seen)
                                       return;  // ApplyPostureForCoord() turns avatars on chairs
                                     director.StopMoveAvatar(self->Code(), self->Coord(), self->Direction());
                                   });
  if (!what.IsBroadcast) return;
  director.StopMoveAvatar(self->Code(), self->Coord(), self->Direction());
  _area.RequestAvatarAction(GOAL);
}

// ---- Films

void AreaMotions::AddCinemaAvatarInfo(const std::string& id, AreaAvatarView& avatar, bool isRemoveTarget) {
  if (_cinemaAvatarPositionInfoDic.Has(id)) return;
  _cinemaAvatarPositionInfoDic[id] = {avatar, avatar.Coord(), avatar.Direction(), isRemoveTarget};
}

void AreaMotions::ResetAllCinemaAvatarInfo() {
  if (_area.SelfAvatarView) _area.SelfAvatarView->StopMove(true);
  for (auto& [id, info] : std::exchange(_cinemaAvatarPositionInfoDic, {})) {
    if (info.IsRemoveTarget) {
      _area.GardenAvatarDirector.RemoveAvatar(id, false);
    } else if (info.Avatar) {
      if (!info.Avatar->IsPlayer()) info.Avatar->HideBalloon();
      info.Avatar->StopMove(true);
      _area.GardenAvatarDirector.WarpAvatar(*info.Avatar, info.Position, info.Direction);
    }
  }
}

}  // namespace Halvo
