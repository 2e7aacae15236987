#pragma once
#include "game/area/objects/AreaSkelAnimalView.h"
#include "game/area/objects/SceneryBehaviour.h"

namespace Halvo {

/// What lies behind the garden or before it: a picture, and animals that live there.
class SurroundingsBehaviour : public SceneryBehaviour {
 public:
  Callback<void()> OnSetupComplete;

  void Reset() override;
  void PauseAnimation();
  void ResumeAnimation();
  /// Later ones lie over earlier ones.
  Task<> SetAnimal(std::string key, std::string skin, int scale, Vec2 place, bool flipX);

 protected:
  SurroundingsBehaviour(const char* name, const char* sortingLayer, std::string_view what)
      : _picture{name, sortingLayer, 0, GROUND_TOP, what, OnSetupComplete} {}
  Task<> Update(std::string code, bool useUpdateAddByte);

 private:
  Picture _picture;
  std::vector<Ref<AreaSkelAnimalView>> _skelList;
};

class OuterAreaBehaviour final : public SurroundingsBehaviour {
 public:
  OuterAreaBehaviour() : SurroundingsBehaviour("background", SortingLayerDefine::OuterAreaTrees, "背景") {}
  /// Ends when it is known what to show. Without a code there is nothing.
  Task<> UpdateOuterAreaTexture(std::string code, bool useUpdateAddByte) {
    return Update(std::move(code), useUpdateAddByte);
  }
};

class ForegroundBehaviour final : public SurroundingsBehaviour {
 public:
  ForegroundBehaviour() : SurroundingsBehaviour("foreground", SortingLayerDefine::Foreground, "前景") {}
  Task<> UpdateForeground(std::string code, bool useUpdateAddByte) { return Update(std::move(code), useUpdateAddByte); }
};

}  // namespace Halvo
