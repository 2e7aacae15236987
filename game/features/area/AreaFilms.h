#pragma once
#include "game/features/area/AreaTopic.h"

namespace Halvo {

/// Films that play in the area, and the townspeople and animals who live there: all of them follow scripts.
class AreaFilms final : public AreaTopic {
 public:
  static constexpr const char* OPENING_CINEMA_CODE = "story00_01";
  static constexpr std::string_view NPC_PORTAL = "furniture_portal_npc_";  // such a piece is a person

  using AreaTopic::AreaTopic;
  void Publish(Calls& calls);

  bool IsPlaying() const { return !_playingCinemaCode.empty(); }
  const std::string& PlayingCinemaCode() const { return _playingCinemaCode; }
  void StartCinema(std::string code, std::string json);
  /// From now on the area follows this script. Animals that an earlier one has sent for a walk go on.
  std::shared_ptr<VeskJobQueue> SetAreaJobQueue(const ScenarioGambitData& script);
  /// Nobody follows a script any more.
  void StopScripts();

  Task<> PutTownspeople(const AreaEnterAreaData& area, const AreaResponse& response);
  void AddNpcToArea(const std::shared_ptr<PcFarmAnimalData>& animal, Callback<void()> complete);
  void StartAnimalRandomWalk(const std::shared_ptr<PcFarmAnimalData>& animal);

 private:
  void StopFilm();
  Task<> Play(std::string code, std::string json);
  Task<std::shared_ptr<ScenarioGambitData>> Find(std::string code, std::string json);
  void Show(const std::shared_ptr<ScenarioGambitData>& film, const std::string& code, bool isCinemaMode);
  void EndCinema(const std::string& code);
  JobRef MakeJob(ScenarioStep& step, const std::shared_ptr<const ScenarioGambitData>& script);
  JobRef Fade(const char* method, double duration);
  void AddCinemaAvatarInfo(const std::string& id, bool isSelf, bool isRemoveTarget);

  std::shared_ptr<ScenarioGambitData> TownspeopleScript(const AreaEnterAreaData& area,
                                                        const AreaResponse& response) const;
  void UpdateFarmAnimal(const std::shared_ptr<PcFarmAnimalData>& animal);
  void CheckNpc(const std::string& npcCode);

  std::string _playingCinemaCode;
  std::vector<std::shared_ptr<VeskJobQueue>> _earlier;  // scripts that still run beside the newest
  Slot _film;
};

}  // namespace Halvo
