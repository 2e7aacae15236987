#pragma once
// Components that draw something, and the order in which they do.
#include <list>

#include "engine/render/Painter.h"
#include "engine/scene/World.h"

namespace Engine {

/// Layers of the drawing order. The game names them once, back to front.
struct SortingLayers {
  /// "Default" becomes the first layer unless the list contains it.
  static void Set(const std::vector<std::string>& backToFront);
};

/// Name of a sorting layer. It is looked up when it is assigned, so that drawing is fast.
class LayerName {
 public:
  LayerName() : _layer(&_all.front()) {}
  template <std::convertible_to<std::string_view> T> LayerName(const T& name) : _layer(&Find(name)) {}
  operator const std::string&() const { return _layer->name; }
  bool operator==(const LayerName&) const = default;
  /// Returns the layer's position in the drawing order. An unknown layer has that of "Default".
  int Index() const { return _layer->place; }

 private:
  friend SortingLayers;
  struct Layer {
    std::string name;
    int place;
  };
  static Layer& Find(std::string_view name);
  // Never destroyed: nodes may outlive static objects.
  static inline auto& _all = *new std::list<Layer>{{"Default", 0}};
  Layer* _layer;
};
void ReadField(const struct FieldValue& from, LayerName& to);

/// Sort key for drawing: sorting layer, order, then depth. If all are equal, visuals that come later in the tree are in
/// front.
struct DrawOrder {
  int Layer;  // layer of the node, 0 to 31; decides only which cameras see it
  int SortingLayer;
  int Order;
  float Depth;  // the greater, the farther behind
};

/// Component that draws something in each frame while it is active.
class Visual : public Component {
 public:
  LayerName SortingLayer;
  int Order = 0;

  Visual();
  ~Visual() override;
  DrawOrder GetDrawOrder() const {
    const Node& node = Host();
    return {node.Layer, SortingLayer.Index(), Order, node.GetWorldTransform().Depth};
  }
  /// Draws this visual.
  virtual void Paint(Painter& painter) = 0;
  /// Returns whether this visual also draws nodes below its own, as a canvas does.
  virtual bool DrawsDescendants() const { return false; }

 private:
  friend class DrawList;
  size_t _index;  // index among all visuals
};

/// Draws something in the world, at its node.
class Renderer : public Visual {
 public:
  MaterialRef Material;          // null: the sprite shader
  MaterialProperties Overrides;  // values that replace those of the material

  virtual Bounds WorldBounds() const = 0;

  void Describe(auto& field) {
    Component::Describe(field);
    field("sortingLayer", SortingLayer);
    field("sortingOrder", Order);
    field("material", Material, Optional);
    field("values", Overrides);
  }

 protected:
  Engine::ResolvedMaterial Appearance() const { return {Material.get(), Overrides}; }
  /// Returns the world bounds of an area in the node's plane.
  Bounds BoundsOf(Box area) const;
};

/// Sorts all renderers below its node as if they were one, with the order given here. Groups can be nested.
class SortingGroup final : public Component {
 public:
  LayerName SortingLayer;
  int Order = 0;

  SortingGroup();
  ~SortingGroup() override;
  void Describe(auto& field) {
    Component::Describe(field);
    field("sortingLayer", SortingLayer);
    field("sortingOrder", Order);
  }
};

/// Draws a sprite at its node.
class SpriteRenderer : public Renderer {
 public:
  SpriteRef Image;
  Colour Tint;
  bool FlipX = false, FlipY = false;  // mirrors the sprite at its pivot
  Fill Draw;
  Vec2 DrawnSize;           // in units; 0: the sprite's own size
  bool InsideMask = false;  // visible only within sprite masks

  /// Returns the covered area in the node's plane.
  Box Area() const;
  /// Returns whether the sprite is opaque at this world position; soft shadows don't count. Also works while hidden.
  bool Covers(Vec2 world) const;
  Bounds WorldBounds() const override { return BoundsOf(Area()); }
  void Paint(Painter& painter) override;

  void Describe(auto& field) {
    Renderer::Describe(field);
    field("sprite", Image, Optional);
    field("tint", Tint);
    field("flipX", FlipX);
    field("flipY", FlipY);
    field("draw", Draw.Mode);
    field("grows", Draw.Direction);
    field("amount", Draw.Amount);
    field("size", DrawnSize);
    field("insideMask", InsideMask);
  }
};

/// Makes sprites with `InsideMask` visible where this sprite is opaque.
class SpriteMask final : public Component {
 public:
  SpriteRef Image;

  SpriteMask();
  ~SpriteMask() override;
  /// Returns the region covered by all active masks, or null if there are none.
  static const ClipRegion* CurrentClip();

  void Describe(auto& field) {
    Component::Describe(field);
    field("sprite", Image, Optional);
  }
};

/// Triangles with optional colours and texture coordinates.
struct Mesh {
  std::vector<Vec3> Points;
  std::vector<int> Triangles;  // three indices in `Points` for each triangle
  std::vector<Colour> Colours;
  std::vector<Vec2> TexCoords;  // 0 to 1 across the material's texture

  void Describe(auto& field) {
    field("points", Points);
    field("triangles", Triangles);
    field("colours", Colours);
    field("places", TexCoords);
  }
};

class MeshRenderer final : public Renderer {
 public:
  /// Replaces the mesh. Triangles with invalid indices are dropped.
  void Set(Mesh mesh);
  const Mesh& Get() const { return _mesh; }
  Bounds WorldBounds() const override { return BoundsOf(_area); }
  void Paint(Painter& painter) override;

  void Describe(auto& field) {
    Renderer::Describe(field);
    field("mesh", _mesh);
  }
  void OnWake() override { Set(std::move(_mesh)); }

 private:
  Mesh _mesh;
  Box _area;
  std::vector<Painter::Corner> _corners;
};

/// Draws a line through points of the world.
class LineRenderer final : public Renderer {
 public:
  std::vector<Vec3> Points;
  Colour From, To;
  float FromWidth = 1, ToWidth = 1;

  Bounds WorldBounds() const override;
  void Paint(Painter& painter) override;

  void Describe(auto& field) {
    Renderer::Describe(field);
    field("points", Points);
    field("from", From);
    field("to", To);
    field("fromWidth", FromWidth);
    field("toWidth", ToWidth);
  }

 private:
  std::vector<Painter::Corner> _corners;
  std::vector<int> _triangles;
};

}  // namespace Engine
