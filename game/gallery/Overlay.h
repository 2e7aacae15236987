#pragma once
#include "engine/scene/Scenes.h"
#include "game/core/Halvo.h"

namespace Gallery {

using namespace Halvo;

/// Opens the overlays that can cover any screen, by the same calls as the game.
class OverlayShow final : public Component {
 public:
  void OnWake() override;
  void OnDestroy() override;

 private:
  Task<> Open();
  void Add(const char* title, Callback<void()> show);

  int _count = 0;
  WeakRef<Scene> _overlay;
};

}  // namespace Gallery
