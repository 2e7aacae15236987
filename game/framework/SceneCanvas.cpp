#include "game/framework/SceneCanvas.h"

#include <utility>

#include "engine/base/Strings.h"

namespace Halvo::SceneCanvas {

#define HALVO_NAMES(scene, ...) {#scene, #__VA_ARGS__},
static constexpr std::pair<std::string_view, std::string_view> NAMES[]{HALVO_SCENE_CANVASES(HALVO_NAMES)};
#undef HALVO_NAMES

std::string_view NameOf(std::string_view scene, int index) {
  for (auto& [name, canvases] : NAMES) {
    if (name != scene) continue;
    const auto all = Strings::Split(canvases, ',');
    return index >= 0 && size_t(index) < all.size() ? Strings::Trim(all[size_t(index)]) : "";
  }
  return {};
}

}  // namespace Halvo::SceneCanvas
