#pragma once
#include <set>

#include "engine/async/Lifecycle.h"
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// A film that is playing. It locks touches and hides tools, name plates and other users; the destructor restores
/// everything, however the film ends.
class Film final : public AreaSubPresenter {
 public:
  Film(AreaPresenter& area, std::string code);
  ~Film();

  const std::string& Code() const { return _code; }
  /// Whether this is the film after which a new player goes home.
  bool IsOpening() const { return _code == Constant::OPENING_CINEMA_CODE; }

  bool HasBegun() const { return _script != nullptr; }
  /// Starts the film. `isCinemaMode` hides the tools.
  void Begin(std::shared_ptr<const ScenarioGambitData> script, bool isCinemaMode);
  /// Returns the camera to its position before the film.
  Task<> RestoreCamera();
  /// Restores the area as it is after the complete film, even if the player has skipped the rest.
  void RestoreArea();

  // NPCs that live here are only shown and hidden, so they are still there after the film.
  Task<> Join(ScenarioStep step);
  void Leave(const ScenarioStep& step);

 private:
  struct Posture {
    Vec3 Cell;
    Halvo::Direction Direction;
  };
  void RestoreScenery();
  bool IsResident(const std::string& key);
  void RestoreResidents(bool isEverybody);

  PauseWhileHidden _pauseWhileHidden;
  std::string _code;
  std::shared_ptr<const ScenarioGambitData> _script;  // null until Begin()
  bool _isCinemaMode = false, _isOver = false, _wasLocked = false;
  CameraFraming _before;
  std::set<std::string> _addedCharacters;     // characters added by the film
  std::map<std::string, Posture> _residents;  // NPCs of the area that the film has moved or hidden
};

}  // namespace Halvo
