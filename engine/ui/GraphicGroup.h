#pragma once
#include "engine/render/Painter.h"
#include "engine/scene/Node.h"
#include "engine/ui/InstanceList.h"

namespace Engine {

/// Fades the graphics of its node and below, and can keep touches from them.
class GraphicGroup final : public Component {
 public:
  float Alpha = 1;
  bool TakesTouches = true;

  void Describe(auto& field) {
    Component::Describe(field);
    field("alpha", Alpha);
    field("takesTouches", TakesTouches);
  }
};

/// Clips what lies below its node to the node's image, however transparent that is.
class Mask final : public Component, public InstanceList<Mask> {
 public:
  /// What the masks above a node leave to see; null without masks. For those on a canvas that are no graphics.
  static const ClipRegion* ClipRegionFor(const Node& node) { return All().empty() ? nullptr : Find(node); }

 private:
  static const ClipRegion* Find(const Node& node);
};

}  // namespace Engine
