#pragma once
// What can be seen, and what decides its place among the rest.
#include <list>

#include "engine/render/Painter.h"
#include "engine/scene/World.h"

namespace Engine {

/// The layers of the drawing order, which the game names once, back to front.
struct SortingLayers {
  /// "Default" comes first if it is not named.
  static void Set(const std::vector<std::string>& backToFront);
};

/// The name of a sorting layer. It is looked up when it is set, so that drawing need not.
class LayerName {
 public:
  LayerName() : _layer(&_all.front()) {}
  template <std::convertible_to<std::string_view> T> LayerName(const T& name) : _layer(&Find(name)) {}
  operator const std::string&() const { return _layer->name; }
  bool operator==(const LayerName&) const = default;
  /// Its place in the drawing order. An unknown one has that of "Default".
  int Index() const { return _layer->place; }

 private:
  friend SortingLayers;
  struct Layer {
    std::string name;
    int place;
  };
  static Layer& Find(std::string_view name);
  static inline auto& _all = *new std::list<Layer>{{"Default", 0}};  // never destroyed, as nodes may live so long
  Layer* _layer;
};
void ReadField(const struct FieldValue& from, LayerName& to);

/// The first difference decides; where there is none, what comes later in the tree is in front.
struct DrawOrder {
  int Layer;  // 0 to 31: which cameras see it
  int SortingLayer;
  int Order;
  float Depth;  // farther ones are behind
};

/// A component that draws something in each frame while it is active.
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
  /// Hands all that it shows to the painter.
  virtual void Paint(Painter& painter) = 0;
  /// Whether it also shows nodes below its own, as a canvas does.
  virtual bool DrawsDescendants() const { return false; }

 private:
  friend class DrawList;
  size_t _place;  // among all visuals
};

/// Draws something in the world, at its node.
class Renderer : public Visual {
 public:
  MaterialRef Material;          // none: the shader of sprites
  MaterialProperties Overrides;  // instead of the material's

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
  /// Around an area in the node's plane.
  Bounds BoundsOf(Box area) const;
};

/// All renderers below its node are sorted as one, by the order that stands here. Groups may lie in groups.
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

/// Shows a sprite.
class SpriteRenderer : public Renderer {
 public:
  SpriteRef Image;
  Colour Tint;
  bool FlipX = false, FlipY = false;  // about the pivot
  Fill Draw;
  Vec2 DrawnSize;           // in units; 0: as large as the sprite
  bool InsideMask = false;  // only where sprite masks are

  /// What it covers in the node's plane.
  Box Area() const;
  /// Whether its picture is more than a shadow at this point of the world, be it shown or not.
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

/// Sprites that are marked for it show only where such masks cover something.
class SpriteMask final : public Component {
 public:
  SpriteRef Image;

  SpriteMask();
  ~SpriteMask() override;
  /// Inside of any mask at this moment. Null if there is none.
  static const ClipRegion* CurrentClip();

  void Describe(auto& field) {
    Component::Describe(field);
    field("sprite", Image, Optional);
  }
};

/// Triangles with colours and places in a picture. Colours and places may be left out.
struct Mesh {
  std::vector<Vec3> Points;
  std::vector<int> Triangles;  // three numbers of points each
  std::vector<Colour> Colours;
  std::vector<Vec2> TexCoords;  // in fractions of the material's texture

  void Describe(auto& field) {
    field("points", Points);
    field("triangles", Triangles);
    field("colours", Colours);
    field("places", TexCoords);
  }
};

class MeshRenderer final : public Renderer {
 public:
  /// What refers to points that are not there is left out.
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

/// A line through points of the world.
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
