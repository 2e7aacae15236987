#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// The townspeople and animals who live in the area, and what they do by themselves. Whoever is put anew gives up what
/// was done before.
class AreaResidents final : public AreaSubPresenter {
 public:
  static constexpr std::string_view NPC_PORTAL = "furniture_portal_npc_";  // such a piece is a person

  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  Task<> PutTownspeople(const AreaEnterAreaData& area, const AreaResponse& response);
  /// Whether there is one, and the player wants to see it here.
  bool IsVisible(const std::shared_ptr<PcFarmAnimalData>& animal) const;
  /// It comes in, with its young one if it has one, and goes its ways.
  Task<> PutAnimal(std::shared_ptr<PcFarmAnimalData> animal);
  /// The same if another one lives here by now.
  void UpdateAnimal(const std::shared_ptr<PcFarmAnimalData>& animal);
  /// Whom a film leaves here.
  void AddFilmCast(std::vector<ScenarioStep> guests);
  void Stop();

 private:
  std::vector<ScenarioStep> Townspeople(const AreaEnterAreaData& area, const AreaResponse& response) const;
  Task<> Join(std::vector<ScenarioStep> all);
  void UpdateFarmAnimal(const std::shared_ptr<PcFarmAnimalData>& animal);
  Task<> Exchange(std::shared_ptr<PcFarmAnimalData> animal, LoadingScreenLock untilItIsThere = {});

  std::string _animal;  // its code
  ScopedSubscription _guests;
  ScopedSubscription _exchange, _walks;  // of the animals
};

}  // namespace Halvo
