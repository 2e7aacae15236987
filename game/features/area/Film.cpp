#include "game/features/area/Film.h"

#include "game/features/area/AreaPresenter.h"

namespace Halvo {
namespace {

std::string KeyOf(const ScenarioStep& step) { return step.Skin.empty() ? step.Code : step.Code + "_" + step.Skin; }
Vec3 CellOf(const ScenarioStep& step) { return {float(step.X), float(step.Y), float(step.Z)}; }

/// Returns the characters that the film leaves in the area, with their last position.
std::map<std::string, ScenarioStep> CharactersAfter(const ScenarioGambitData& script) {
  std::map<std::string, ScenarioStep> staying;
  for (auto& scene : script.Scenes) {
    for (auto& step : scene) {
      if (!step || step->IsSelf) continue;
      const std::string key = KeyOf(*step);
      if (step->Behavior == "join") staying[key] = *step;
      else if (step->Behavior == "leave") staying.erase(key);
      const bool isMove = step->Behavior == "move" || step->Behavior == "walk" || step->Behavior == "warp";
      const auto one = isMove ? staying.find(key) : staying.end();
      if (one == staying.end()) continue;
      ScenarioStep& last = one->second;
      std::tie(last.X, last.Y, last.Z, last.Direction) = std::tie(step->X, step->Y, step->Z, step->Direction);
    }
  }
  return staying;
}

}  // namespace

Film::Film(AreaPresenter& area, std::string code) : AreaSubPresenter(area), _code(std::move(code)) {
  Pipe(ProjectScene::CommonUI(), "LockScreen", 0.f);
}

void Film::Begin(std::shared_ptr<const ScenarioGambitData> script, bool isCinemaMode) {
  _script = std::move(script);
  _isCinemaMode = isCinemaMode;
  _before = View().CameraWork.TargetFraming();
  _wasLocked = View().Gestures.IsQuestmotionLocked();
  if (isCinemaMode) {
    Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
    Pipe(ProjectScene::AreaUI(), "StartCinemaMode");
  }
  Director().HideAllNpcNameLabel();
  // Hides the owner's messages and all other users.
  _area.Arrival.CancelOwnerMemo();
  _area.Visitors.ShowOthers(false);
}

Film::~Film() {
  if (_area.IsDestroyed()) return;  // nothing is left to restore
  if (!_isOver) RestoreArea();
  View().Motions.ClearCinemaAvatarInfo();
  _area.Visitors.ShowOthers(true);
  Pipe(ProjectScene::Quest(), "OnEndCinema");
  Pipe(ProjectScene::CommonUI(), "UnlockScreen");
  if (IsOpening()) {  // the next area replaces everything
    Pipe(ProjectScene::AreaUI(), "HideCinemaMskUIMotion", true);
    Pipe(ProjectScene::Cinema(), "HideSkipButton");
    return;
  }
  Pipe(ProjectScene::Cinema(), "HideCinemaUI");
  if (_isCinemaMode) Pipe(ProjectScene::AreaUI(), "EndCinemaMode", true);
  Director().ShowAllNpcNameLabel();
}

/// Undoes what "event" steps may have changed. If the film was skipped, the steps that would do so are missing.
void Film::RestoreScenery() {
  const auto isEvent = [](auto& step) { return step && step->Behavior == "event"; };
  if (std::ranges::none_of(_script->Scenes, [&](auto& scene) { return std::ranges::any_of(scene, isEvent); })) return;
  View().Gestures.WaitingMotionUnLockScreen(0);
  if (!_wasLocked) View().Gestures.QuestmotionUnLockScreen();
  View().Marks.Tiles().Clear();
  View().ResumeOuterAreaSkel();
  _area.Entry.ApplyAreaEffect();
  _area.Scenery.Restore();
}

Task<> Film::RestoreCamera() {
  constexpr float GLIDE = 0.6f;
  View().Motions.EndCloseUp();
  RestoreResidents(false);
  const float distance = (View().CameraWork.GetCurrentCameraPosition() - _before.Position).Flat().Length();
  const bool isMoved = distance > 1 || std::abs(View().MainCamera().HalfHeight - _before.Size) > 1;
  if (!IsOpening() && isMoved) {
    View().CameraWork.Approach(_before.Position, _before.Size, GLIDE);
    co_await Seconds(GLIDE);
  }
  RestoreScenery();
  _isOver = true;
}

void Film::RestoreArea() {
  _isOver = true;
  if (!_script) return;
  View().Motions.EndCloseUp();
  RestoreScenery();
  _area.Visitors.ShowOthers(true);
  View().Motions.ResetAllCinemaAvatarInfo();
  Pipe(ProjectScene::AreaUI(), "HideCinemaMskUIMotion", false);
  View().CameraWork.Halt();
  View().CameraWork.Jump(_before.Position, _before.Size);
  RestoreResidents(true);
  const auto staying = CharactersAfter(*_script);
  for (auto& character : std::exchange(_addedCharacters, {})) {
    if (!staying.contains(character)) Director().RemoveAvatar(character, false);
  }
  std::vector<ScenarioStep> missing;
  for (auto& [key, step] : staying) {
    if (_residents.contains(key)) continue;
    if (AreaAvatarView* const there = Director().GetAvatar(key)) {
      there->HideBalloon();
      there->StopMove(true);
      Director().WarpAvatar(*there, CellOf(step), step.Facing().value_or(Direction()));
    } else {
      missing.push_back(step);
    }
  }
  _area.Residents.AddFilmCast(std::move(missing));
}

// ---- Characters

bool Film::IsResident(const std::string& key) {
  if (_residents.contains(key)) return true;
  const AreaAvatarView* const avatar = _addedCharacters.contains(key) ? nullptr : Director().GetAvatar(key);
  if (avatar) _residents[key] = {avatar->Coord(), avatar->Direction()};
  return avatar;
}

Task<> Film::Join(ScenarioStep step) {
  const std::string key = KeyOf(step);
  if (step.Delay > 0) co_await Seconds(step.Delay);
  if (IsResident(key)) {
    AreaAvatarView* const there = Director().GetAvatar(key);
    if (!there) co_return;
    there->Avatar().Show();
    Director().WarpAvatar(*there, CellOf(step), step.Facing().value_or(Direction()));
  } else {
    _addedCharacters.insert(key);
    step.Delay = 0;
    co_await JoinArea(Director(), step);
  }
}

void Film::Leave(const ScenarioStep& step) {
  const std::string key = KeyOf(step);
  if (!IsResident(key)) return Director().RemoveAvatar(key, false);
  AreaAvatarView* const there = Director().GetAvatar(key);
  if (!there) return;
  there->StopMove(true);
  there->HideBalloon();
  there->Avatar().Hide();
}

void Film::RestoreResidents(bool isEverybody) {
  for (auto& [key, posture] : _residents) {
    AreaAvatarView* const resident = Director().GetAvatar(key);
    if (!resident || (resident->Host().Active() && !isEverybody)) continue;
    resident->Avatar().Show();
    Director().WarpAvatar(*resident, posture.Cell, posture.Direction);
  }
}

}  // namespace Halvo
