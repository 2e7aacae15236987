#pragma once
#include "game/features/area/Film.h"

namespace Halvo {

/// Loads films and plays them in the area.
class AreaFilms final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  bool IsPlaying() const { return _film != nullptr; }
  const std::string& PlayingCinemaCode() const;
  void StartCinema(const std::string& code, std::string json);
  /// Cancels the film, since its area is closed or rebuilt.
  void StopFilm();

 private:
  using Script = std::shared_ptr<ScenarioGambitData>;

  using Loader = std::function<Task<Script>()>;
  void Begin(const std::string& code, Loader load, bool isCinemaMode);
  Task<> Play(Loader load, bool isCinemaMode);
  /// Returns null if the film can't be loaded.
  Task<Script> LoadInTime(Loader load) const;
  Task<Script> Find(std::string code, std::string json);
  Task<> Show(Script script, bool isCinemaMode);
  Task<> Preview(Script film);
  void WatchForStall();
  void SkipWaitInitialize();
  void EndCinema();

  std::shared_ptr<VeskJobQueue> SetAreaJobQueue(const Script& script);
  JobRef MakeJob(ScenarioStep& step, const Script& script);
  JobRef Fade(const char* method, double duration);
  void AddCinemaAvatarInfo(const std::string& id, bool isSelf, bool isRemoveTarget);
  void CheckNpc(const std::string& npcCode);

  std::unique_ptr<Film> _film;
  int _frames = 0;  // number of scenes that have started
  ScopedSubscription _playing, _title, _stallTimer;
};

}  // namespace Halvo
