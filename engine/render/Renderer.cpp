#include "engine/render/Renderer.h"

#include "engine/render/DrawList.h"
#include "engine/render/TextureSource.h"
#include "engine/scene/Fields.h"

namespace Engine {

void SortingLayers::Set(const std::vector<std::string>& backToFront) {
  const auto usual = std::ranges::find(backToFront, "Default");
  const int place = usual == backToFront.end() ? 0 : int(usual - backToFront.begin()) + 1;
  for (auto& layer : LayerName::_all) layer.place = place;
  for (int i = 0; i < int(backToFront.size()); ++i) LayerName::Find(backToFront[size_t(i)]).place = i + 1;
}

LayerName::Layer& LayerName::Find(std::string_view name) {
  const auto known = std::ranges::find(_all, name, &Layer::name);
  return known == _all.end() ? _all.emplace_back(Layer{std::string(name), _all.front().place}) : *known;
}

void ReadField(const FieldValue& from, LayerName& to) { to = from.Text; }

Visual::Visual() { DrawList::Add(*this); }
Visual::~Visual() { DrawList::Remove(*this); }
SortingGroup::SortingGroup() { DrawList::Add(*this); }
SortingGroup::~SortingGroup() { DrawList::Remove(*this); }

Bounds Renderer::BoundsOf(Box area) const {
  const WorldTransform& placed = Host().GetWorldTransform();
  const Vec2 middle = placed.World(area.Centre());
  const Vec2 half{(std::abs(placed.World.X.x) * area.w + std::abs(placed.World.Y.x) * area.h) / 2,
                  (std::abs(placed.World.X.y) * area.w + std::abs(placed.World.Y.y) * area.h) / 2};
  return {{middle - half, placed.Depth}, {middle + half, placed.Depth}};
}

Box SpriteRenderer::Area() const {
  if (!Image) return {};
  const Vec2 size = DrawnSize == Vec2{} ? Image->Size() : DrawnSize, corner = size * -Image->Pivot;
  return {FlipX ? -corner.x - size.x : corner.x, FlipY ? -corner.y - size.y : corner.y, size.x, size.y};
}

bool SpriteRenderer::Covers(Vec2 world) const {
  const Affine& place = Host().GetWorldTransform().World;
  if (!Image || !Image->Source || place.X.x * place.Y.y == place.X.y * place.Y.x) return false;
  const Box area = Area();
  Vec2 part = (place.InverseTransform(world) - area.Min()) / area.Size();
  if (!(part.x >= 0 && part.x < 1 && part.y >= 0 && part.y < 1)) return false;
  if (FlipX) part.x = 1 - part.x;
  if (FlipY) part.y = 1 - part.y;
  const TextureMask mask(*Image->Source);
  const Vec2 pixel = Image->Pixels.Min() + Image->Pixels.Size() * part;
  const int x = int(pixel.x), y = int(pixel.y);
  return x >= 0 && y >= 0 && x < mask.Width() && y < mask.Height() && mask.At(x, y) == AlphaMask::Solid;
}

void SpriteRenderer::Paint(Painter& painter) {
  if (!Image || Tint.a <= 0) return;
  const Vec2 size = DrawnSize == Vec2{} ? Image->Size() : DrawnSize, corner = size * -Image->Pivot;
  if (InsideMask) {
    const ClipRegion* const mask = SpriteMask::CurrentClip();
    if (!mask) return;
    painter.SetClip(mask);
  }
  const double now = World::Now();
  Affine world = Host().GetWorldTransform().World;
  if (Material) world = world * Appearance().GetSkew(now);
  if (FlipX) world.X = -world.X;
  if (FlipY) world.Y = -world.Y;
  painter.Image(*Image, world, {corner.x, corner.y, size.x, size.y}, Draw, Appearance().GetColourTransform(Tint, now));
}

static auto& masks = *new std::vector<SpriteMask*>;  // never destroyed: nodes may outlive static objects

SpriteMask::SpriteMask() { masks.push_back(this); }
SpriteMask::~SpriteMask() { std::erase(masks, this); }

const ClipRegion* SpriteMask::CurrentClip() {
  static auto& clip =
      // The region is never destroyed: its sprites would outlive the GPU's context.
      *new ClipRegion{.Area = {-1e9f, -1e9f, 2e9f, 2e9f}};
  clip.Shapes.clear();
  for (const SpriteMask* mask : masks) {
    if (!mask->Active() || !mask->Image) continue;
    const Vec2 size = mask->Image->Size(), corner = size * -mask->Image->Pivot;
    clip.Shapes.push_back(
        {mask->Image, {}, mask->Host().GetWorldTransform().World, {corner.x, corner.y, size.x, size.y}});
  }
  return clip.Shapes.empty() ? nullptr : &clip;
}

void MeshRenderer::Set(Mesh mesh) {
  _mesh = std::move(mesh);
  const int count = int(_mesh.Points.size());
  auto& triangles = _mesh.Triangles;
  size_t kept = 0;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const int* const corner = &triangles[i];
    if (std::any_of(corner, corner + 3, [&](int point) { return point < 0 || point >= count; })) continue;
    std::copy_n(corner, 3, &triangles[kept]);
    kept += 3;
  }
  triangles.resize(kept);
  _area = {};
  if (count == 0) return;
  Vec2 lower = _mesh.Points[0].Flat(), upper = lower;
  for (const Vec3 point : _mesh.Points) {
    lower = {std::min(lower.x, point.x), std::min(lower.y, point.y)};
    upper = {std::max(upper.x, point.x), std::max(upper.y, point.y)};
  }
  _area = {lower.x, lower.y, upper.x - lower.x, upper.y - lower.y};
}

void MeshRenderer::Paint(Painter& painter) {
  const auto appearance = Appearance();
  const double now = World::Now();
  _corners.clear();
  for (size_t i = 0; i < _mesh.Points.size(); ++i) {
    const Colour colour = i < _mesh.Colours.size() ? _mesh.Colours[i] : Colour();
    const Vec2 place = i < _mesh.TexCoords.size() ? _mesh.TexCoords[i] : Vec2();
    _corners.push_back({_mesh.Points[i].Flat(), place, appearance.GetColourTransform(colour, now)});
  }
  Texture* const texture = appearance.Shader() == Material::VertexColour ? nullptr : appearance.MainTexture();
  painter.DrawTriangles(texture, Host().GetWorldTransform().World, _corners, _mesh.Triangles);
}

Bounds LineRenderer::WorldBounds() const {
  const float depth = Host().GetWorldTransform().Depth;
  if (Points.empty())
    return {{Host().GetWorldTransform().World.Origin, depth}, {Host().GetWorldTransform().World.Origin, depth}};
  Vec2 lower = Points[0].Flat(), upper = lower;
  for (const Vec3 point : Points) {
    lower = {std::min(lower.x, point.x), std::min(lower.y, point.y)};
    upper = {std::max(upper.x, point.x), std::max(upper.y, point.y)};
  }
  const float edge = std::max(FromWidth, ToWidth) / 2;
  return {{lower - Vec2{edge, edge}, depth}, {upper + Vec2{edge, edge}, depth}};
}

/// Draws a soft edge of one pixel along both sides.
void LineRenderer::Paint(Painter& painter) {
  const size_t count = Points.size();
  if (count < 2) return;
  float length = 0, passed = 0;
  for (size_t i = 1; i < count; ++i) length += (Points[i] - Points[i - 1]).Flat().Length();
  const auto appearance = Appearance();
  const float pixel = 1 / std::max(painter.GetView().ToPixels.Scale.x, 1e-6f);
  const auto direction = [&](size_t from, size_t to) {
    const Vec2 step = (Points[to] - Points[from]).Flat();
    const float size = step.Length();
    return size > 0 ? step / size : Vec2{};
  };
  _corners.clear();
  _triangles.clear();
  for (size_t i = 0; i < count; ++i) {
    const Vec2 before = i ? direction(i - 1, i) : direction(i, i + 1),
               after = i + 1 < count ? direction(i, i + 1) : before;
    if (i) passed += (Points[i] - Points[i - 1]).Flat().Length();
    const float part = length > 0 ? passed / length : 0, rest = 1 - part;
    // At a bend, the sides meet where both segments keep their width, but at most twice as far from the centre.
    Vec2 aside{-before.y - after.y, before.x + after.x};
    const float size = aside.Length();
    aside = size > 0 ? aside / size : Vec2{-after.y, after.x};
    aside = aside / std::max(0.5f, aside.x * -after.y + aside.y * after.x);

    const float width = FromWidth * rest + ToWidth * part;
    const float inner = std::max(0.f, width - pixel) / 2, outer = inner + pixel;
    const Colour colour{From.r * rest + To.r * part, From.g * rest + To.g * part, From.b * rest + To.b * part,
                        // Lines thinner than a pixel become paler.
                        (From.a * rest + To.a * part) * std::min(1.f, width / pixel)};
    const ColourTransform full = appearance.GetColourTransform(colour, World::Now()),
                          none = ColourTransform(colour.WithAlpha(0));
    const Vec2 point = Points[i].Flat();
    _corners.push_back({point + aside * outer, {part, 1}, none});
    _corners.push_back({point + aside * inner, {part, 1}, full});
    _corners.push_back({point - aside * inner, {part, 0}, full});
    _corners.push_back({point - aside * outer, {part, 0}, none});
    if (i == 0) continue;
    for (int strip = 0; strip < 3; ++strip) {
      const int here = int(i) * 4 + strip, last = here - 4;
      for (const int corner : {last, last + 1, here, here, last + 1, here + 1}) _triangles.push_back(corner);
    }
  }
  painter.DrawTriangles(appearance.MainTexture(), {}, _corners, _triangles);
}

}  // namespace Engine
