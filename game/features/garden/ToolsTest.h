#pragma once
// For tests of the garden's tools without the Area scene, whose mode the tools follow.
#include "game/features/garden/AreaUIPresenter.h"

namespace Halvo {

/// Shows the tools for the mode that the Area scene would enter when called like this.
inline void FollowArea(std::string_view method) {
  using enum SelectMode;
  static constexpr std::pair<std::string_view, SelectMode> MODES[]{{"StartSelectPlant", ShowPlantList},
                                                                   {"StartPlant", Plant},
                                                                   {"StartWater", Water},
                                                                   {"StartWaterWithInitialItem", Water},
                                                                   {"StartHarvest", Harvest},
                                                                   {"StartHarvestWithInitialItem", Harvest},
                                                                   {"StartHelp", Help},
                                                                   {"StartHelpWithInitialItem", Help},
                                                                   {"StartItem", Item},
                                                                   {"StartEdit", HideUI},
                                                                   {"StartAreaDesign", HideUI},
                                                                   {"SetHideUIMode", HideUI},
                                                                   {"DecidePlant", Normal},
                                                                   {"EndEdit", Normal},
                                                                   {"EndAreaDesign", Normal},
                                                                   {"EndHideUIMode", Normal}};
  const auto* const found = std::ranges::find(MODES, method, &std::pair<std::string_view, SelectMode>::first);
  if (found != std::end(MODES)) World::FindComponent<AreaUIPresenter>()->Call("ShowTools", {found->second});
}

}  // namespace Halvo
