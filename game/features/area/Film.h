#pragma once
#include <set>

#include "engine/async/Lifecycle.h"
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// A film that plays. It holds what it has taken from the player and the place: touches, the tools of the screen, name
/// plates, the camera, the scenery, and those who act. However it ends, all of that is given back.
class Film final : public AreaSubPresenter {
 public:
  Film(AreaPresenter& area, std::string code);
  ~Film();

  const std::string& Code() const { return _code; }
  /// The first step home of a new player.
  bool IsOpening() const { return _code == Constant::OPENING_CINEMA_CODE; }

  bool HasBegun() const { return _script != nullptr; }
  /// From now on it is seen. Without the mode for films the tools stay as they are.
  void Begin(std::shared_ptr<const ScenarioGambitData> script, bool isCinemaMode);
  /// Its last shot: the camera glides back to where the player had it.
  Task<> RestoreCamera();
  /// What is left of it has happened, though nobody has seen it.
  void RestoreArea();

  // Those who live here only come on and go off. They are still there afterwards.
  Task<> Join(ScenarioStep step);
  void Leave(const ScenarioStep& step);

 private:
  struct Home {
    Vec3 Cell;
    Halvo::Direction Direction;
  };
  void GiveBackPlace();
  bool IsResident(const std::string& key);
  void SendHome(bool isEverybody);

  PauseWhileHidden _performance;
  std::string _code;
  std::shared_ptr<const ScenarioGambitData> _script;  // once it is seen
  bool _isCinemaMode = false, _isOver = false, _wasLocked = false;
  CameraFraming _before;
  std::set<std::string> _guests;           // have come for the film
  std::map<std::string, Home> _residents;  // have come on or gone off
};

}  // namespace Halvo
