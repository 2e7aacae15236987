#pragma once
#include "game/core/names/PartialEnum.h"

namespace Halvo {

// clang-format off
#define HALVO_SCENES(SCENE)                                                                                            \
  SCENE(Main) SCENE(GlobalUI) SCENE(Area) SCENE(AreaList) SCENE(Pocket) SCENE(Profile) SCENE(Dressup) SCENE(AreaUI)    \
  SCENE(Setting) SCENE(Cinema) SCENE(Friends) SCENE(Start) SCENE(Gacha) SCENE(Faq) SCENE(Abundance) SCENE(Delivery)    \
  SCENE(AreaDesign) SCENE(InformationUI) SCENE(Quest) SCENE(StartUI) SCENE(CommonUI) SCENE(Apprise) SCENE(Exchange)    \
  SCENE(Skinset) SCENE(AreaAction) SCENE(FarmAnimal) SCENE(GemShop) SCENE(Honor) SCENE(Bbs) SCENE(StyleBook)           \
  SCENE(Storage) SCENE(CookingBook) SCENE(CraftBook) SCENE(DivurShop) SCENE(DedazavShop) SCENE(Fishing)                \
  SCENE(FishingInformationUI) SCENE(SpotShop)
// clang-format on

/// Scenes of the game. Each string is also the name of the scene's layout.
class ProjectScene : public PartialEnum<ProjectScene> {
 public:
#define HALVO_ACCESSOR(name) \
  static ProjectScene& name() { return GetValue(#name); }
  HALVO_SCENES(HALVO_ACCESSOR)
#undef HALVO_ACCESSOR

#define HALVO_DECLARATION(name) Declaration{#name, #name},
  static constexpr std::array DECLARED{HALVO_SCENES(HALVO_DECLARATION)};
#undef HALVO_DECLARATION
};
#undef HALVO_SCENES

}  // namespace Halvo
