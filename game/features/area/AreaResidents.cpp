#include "game/features/area/AreaResidents.h"

#include "game/avatar/animals/AnimalAvatarView.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"

namespace Halvo {
namespace {

/// Returns the characters for one animal entry: the adult, its young one, or both.
std::vector<ScenarioStep> FamilyOf(const PcFarmAnimalData& animal, const Portal& portal) {
  const bool isOldName = animal.AnimalCode == "farmanimal_munchkin2019";
  const std::string code = isOldName ? "farmanimal_munchkin" : animal.AnimalCode;
  const std::string colour = animal.Color && !animal.Color->Code.empty() ? animal.Color->Code : "default";
  std::vector<ScenarioStep> family;
  const auto add = [&](std::string npc, std::string colour) {
    ScenarioStep& step = family.emplace_back();
    step.Code = std::move(npc);
    step.Color = std::move(colour);
    step.X = portal.X;
    step.Y = portal.Y;
  };
  if (!animal.IsChild) add(code, colour);
  if (animal.Buddy || animal.IsChild)
    add(code + std::string(CHILD_SUFFIX), colour == "default" ? colour : colour + std::string(CHILD_SUFFIX));
  return family;
}

}  // namespace

// ---- NPCs, which stand on their own portals

std::vector<ScenarioStep> AreaResidents::ListNpcs(const AreaEnterAreaData& area, const AreaResponse& response) const {
  std::vector<ScenarioStep> npcs;
  for (auto& [coord, furniture] : response.Furnitures) {
    const auto* const bridge = area.Bridge.Find(furniture.Code);
    if (!furniture.Code.starts_with(NPC_PORTAL) || !bridge || !(*bridge)->Npc) continue;
    const NpcBridgeData& npc = *(*bridge)->Npc;
    ScenarioStep& step = npcs.emplace_back();
    step.Code = npc.Resource;
    step.Skin = npc.Skin;
    step.Items = npc.Items;
    std::tie(step.X, step.Y, step.Z) = std::tie(coord.X, coord.Y, coord.Z);
    step.Direction = int(furniture.Direction);
    if (furniture.Code == "furniture_portal_npc_minizou") {
      const auto isQuestArea = [&](MethodName method) {
        return Ask(ProjectScene::Quest(), method, std::string()) == View().AreaId;
      };
      step.Skin = isQuestArea("EventQuestAreaCode")     ? "rovuvuu"
                  : isQuestArea("ArchiveQuestAreaCode") ? "kirazou"
                                                        : "minizou";
    }
  }
  return npcs;
}

Task<> AreaResidents::PutTownspeople(const AreaEnterAreaData& area, const AreaResponse& response) {
  co_await AddCharacters(ListNpcs(area, response));
}

/// Adds all at the same time. A character that fails to load is left out.
Task<> AreaResidents::AddCharacters(std::vector<ScenarioStep> all) {
  const auto add = [this](ScenarioStep character) -> Task<> {
    auto joining = JoinArea(Director(), std::move(character));
    const auto joined = co_await Try(std::move(joining));
    if (joined.Error) AppLogger::Instance().Exception(joined.Error);
  };
  std::vector<Task<>> adding;
  for (ScenarioStep& character : all) adding.push_back(add(std::move(character)));
  co_await All(std::move(adding));
}

// ---- Farm animals

bool AreaResidents::IsVisible(const std::shared_ptr<PcFarmAnimalData>& animal) const {
  return animal && !animal->AnimalCode.empty() && (Main().IsSelfArea() || !LocalPreferences::HideOtherAnimal.Get());
}

Task<> AreaResidents::AddAnimal(std::shared_ptr<PcFarmAnimalData> animal) {
  _walks.Cancel();
  Director().RemoveAnimalAvatar();
  _animal = IsVisible(animal) ? animal->Code : "";
  if (!Main().IsTutorial() && IsVisible(animal)) co_await AddCharacters(FamilyOf(*animal, View().Portal));
}

void AreaResidents::LetAnimalWalk(const std::shared_ptr<PcFarmAnimalData>& animal) {
  if (Main().IsTutorial() || !IsVisible(animal)) return;
  Director().PutAnimalsBesidePortal();
  const auto walks = std::make_shared<VeskJobQueue>();
  VeskBatch together;
  for (ScenarioStep step : FamilyOf(*animal, View().Portal)) {
    step.Behavior = "move";
    step.IsRandomWalk = true;
    together.push_back(View().Scripts.RegistAreaJob(step));
  }
  walks->Register(std::move(together));
  _walks = Start(_area, RunJobs(walks));
}

void AreaResidents::UpdateAnimal(const std::shared_ptr<PcFarmAnimalData>& animal) {
  if (_animal != (animal ? animal->Code : "")) _animalReplacement = Start(_area, ReplaceAnimal(animal));
}

/// The player has chosen another animal. The loading screen is shown until it is there.
void AreaResidents::UpdateFarmAnimal(const std::shared_ptr<PcFarmAnimalData>& animal) {
  const bool isComing = animal && !animal->AnimalCode.empty();
  _animalReplacement = Start(
      _area, ReplaceAnimal(animal, isComing ? LoadingScreenLock(Main(), TipsType::None, false) : LoadingScreenLock()));
}

Task<> AreaResidents::ReplaceAnimal(std::shared_ptr<PcFarmAnimalData> animal, LoadingScreenLock loadingScreen) {
  co_await AddAnimal(animal);
  LetAnimalWalk(animal);
  loadingScreen.Release(false);
}

void AreaResidents::AddFilmCast(std::vector<ScenarioStep> cast) {
  _filmCast = Start(_area, AddCharacters(std::move(cast)));
}

void AreaResidents::Stop() {
  _filmCast.Cancel();
  _animalReplacement.Cancel();
  _walks.Cancel();
}

void AreaResidents::Publish(MethodTable& methods) {
  methods.Add("UpdateFarmAnimal", *this, &AreaResidents::UpdateFarmAnimal);
}

}  // namespace Halvo
