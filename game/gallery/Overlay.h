#pragma once
#include "engine/scene/Scenes.h"
#include "game/core/Halvo.h"

namespace Gallery {

using namespace Halvo;

/// Opens what may lie over any screen, as the rest of the game does: by its name.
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
