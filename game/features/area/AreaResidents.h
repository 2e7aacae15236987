#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// NPCs and farm animals of the area, and their random movements.
class AreaResidents final : public AreaSubPresenter {
 public:
  // Furniture with this prefix marks the place of an NPC.
  static constexpr std::string_view NPC_PORTAL = "furniture_portal_npc_";

  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  Task<> PutTownspeople(const AreaEnterAreaData& area, const AreaResponse& response);
  /// Returns whether there is an animal and the player's settings allow it here.
  bool IsVisible(const std::shared_ptr<PcFarmAnimalData>& animal) const;
  /// Adds the animal and its young one, if any. The area may still be incomplete.
  Task<> AddAnimal(std::shared_ptr<PcFarmAnimalData> animal);
  /// Puts them beside the entrance and starts their random movements.
  void LetAnimalWalk(const std::shared_ptr<PcFarmAnimalData>& animal);
  /// Replaces the animal if it has changed.
  void UpdateAnimal(const std::shared_ptr<PcFarmAnimalData>& animal);
  /// Adds the characters that stay in the area after a film.
  void AddFilmCast(std::vector<ScenarioStep> cast);
  void Stop();

 private:
  std::vector<ScenarioStep> ListNpcs(const AreaEnterAreaData& area, const AreaResponse& response) const;
  Task<> AddCharacters(std::vector<ScenarioStep> all);
  void UpdateFarmAnimal(const std::shared_ptr<PcFarmAnimalData>& animal);
  Task<> ReplaceAnimal(std::shared_ptr<PcFarmAnimalData> animal, LoadingScreenLock loadingScreen = {});

  std::string _animal;  // code of the current animal
  ScopedSubscription _filmCast;
  ScopedSubscription _animalReplacement, _walks;  // replacing the animal; its random movements
};

}  // namespace Halvo
