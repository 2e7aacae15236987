#pragma once
#include "game/area/objects/AreaSkelAnimalView.h"
#include "game/area/objects/SceneryBehaviour.h"

namespace Halvo {

/// Picture behind or in front of the garden, with animals in it.
class SurroundingsBehaviour : public SceneryBehaviour {
 public:
  Callback<void()> OnSetupComplete;

  void Reset() override;
  void PauseAnimation();
  void ResumeAnimation();
  /// Adds an animal in front of those added before.
  void SetAnimal(std::string key, std::string skin, int scale, Vec2 place, bool flipX);

 protected:
  SurroundingsBehaviour(const char* name, const char* sortingLayer, std::string_view what)
      : _picture{name, sortingLayer, 0, GROUND_TOP, what, OnSetupComplete} {}

 private:
  void Show(const Json& description) override { Load(_picture, _code, ReplaceFurnitureImageMetadata(description)); }
  void Complete() override { OnSetupComplete(); }

  Task<> AddAnimal(std::string key, std::string skin, int scale, Vec2 place, bool flipX);

  Picture _picture;
  std::vector<WeakRef<AreaSkelAnimalView>> _skelList;
  Owner _animals;  // animals that are still loading
};

class OuterAreaBehaviour final : public SurroundingsBehaviour {
 public:
  OuterAreaBehaviour() : SurroundingsBehaviour("background", SortingLayerDefine::OuterAreaTrees, "背景") {}
  /// Returns when the picture is known; it may still be loading. An empty code shows nothing.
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
