#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Whether the garden, or another area, can be seen. Whatever opens or plays there by itself waits for that, and blocks
/// input only from then on: level-ups, celebrations and their films, offers and questions.
class GardenSight {
 public:
  /// Returns whether the player has arrived and watches the area, with or without tools and panels. False behind pages,
  /// windows and the loading screen, during films and while the player takes photos, furnishes or writes. `own`: scene
  /// whose windows and locks are ignored.
  static bool IsSeen(IMainPresenter& main, std::string_view own = {});
  /// Returns whether the area can be seen and no celebration is running or waiting. Everything that is less important
  /// than a celebration waits for this.
  static bool IsFree(IMainPresenter& main, std::string_view own = {});
  /// Returns whether the area is free and the player uses no tools or panels there. Pages that open by themselves wait
  /// for this.
  static bool IsIdle(IMainPresenter& main);
  /// Returns the name of the scene that covers the middle of the area or locks its tools. Empty if none does.
  static std::string_view Cover(std::string_view own = {});
};

}  // namespace Halvo
