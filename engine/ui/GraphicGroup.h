#pragma once
#include "engine/render/Painter.h"
#include "engine/scene/Node.h"
#include "engine/ui/InstanceList.h"

namespace Engine {

/// Fades all graphics on its node and below, and can exclude them from hit tests.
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

/// Clips the graphics below its node to the node's image, whatever the image's transparency.
class Mask final : public Component, public InstanceList<Mask> {
 public:
  /// Returns the region to which the masks above a node clip, or null without masks. For renderers on a canvas that are
  /// no Graphic.
  static const ClipRegion* ClipRegionFor(const Node& node) { return All().empty() ? nullptr : Find(node); }

 private:
  static const ClipRegion* Find(const Node& node);
};

}  // namespace Engine
