#include "engine/ui/HitShape.h"

#include "engine/render/TextureSource.h"
#include "engine/ui/Ui.h"

namespace Engine {

void HitShape::Circle(float radius, Vec2 centre) {
  _points.clear();
  _radius = radius;
  _centre = centre;
}

void HitShape::Box(Vec2 size, Vec2 centre) {
  _points.clear();
  _radius = 0;
  _size = size;
  _centre = centre;
}

void HitShape::Outline(std::vector<Vec2> points) { _points = std::move(points); }

/// Computes the convex hull of the visible pixels.
void HitShape::Outline(const SpriteRenderer& renderer) {
  _points.clear();
  if (!renderer.Image || !renderer.Image->Source) return;
  const Sprite& sprite = *renderer.Image;
  const TextureMask mask(*sprite.Source);
  const int left = std::max(0, int(sprite.Pixels.x)), right = std::min(mask.Width(), int(sprite.Pixels.Max().x));
  const int bottom = std::max(0, int(sprite.Pixels.y)), top = std::min(mask.Height(), int(sprite.Pixels.Max().y));

  std::vector<Vec2> corners;  // lowest and highest visible pixel of each column, from left to right
  for (int x = left; x < right; ++x) {
    const auto visible = [&](int y) { return mask.At(x, y) >= AlphaMask::Faint; };
    int low = bottom, high = top;
    while (low < high && !visible(low)) ++low;
    while (low < high && !visible(high - 1)) --high;
    if (low == high) continue;
    for (const int side : {x, x + 1}) {
      corners.push_back({float(side), float(low)});
      corners.push_back({float(side), float(high)});
    }
  }
  if (corners.empty()) {
    const Vec2 from = sprite.Pixels.Min(), to = sprite.Pixels.Max();
    corners = {from, {from.x, to.y}, {to.x, from.y}, to};
  }

  std::ranges::sort(corners, {}, [](Vec2 p) { return std::pair(p.x, p.y); });
  const auto addHalf = [&](auto from, auto to) {
    const size_t start = _points.size();
    for (; from != to; ++from) {
      const auto bends = [&](Vec2 a, Vec2 b) {
        return (b.x - a.x) * (from->y - a.y) - (b.y - a.y) * (from->x - a.x) > 0;
      };
      while (_points.size() >= start + 2 && !bends(_points.end()[-2], _points.back())) _points.pop_back();
      _points.push_back(*from);
    }
    _points.pop_back();  // the next half begins with this point
  };
  addHalf(corners.begin(), corners.end());
  addHalf(corners.rbegin(), corners.rend());

  const Engine::Box area = renderer.Area();
  for (Vec2& point : _points) {
    Vec2 part = (point - sprite.Pixels.Min()) / sprite.Pixels.Size();
    if (renderer.FlipX) part.x = 1 - part.x;
    if (renderer.FlipY) part.y = 1 - part.y;
    point = area.Min() + area.Size() * part;
  }
}

bool HitShape::Contains(Vec2 world) const {
  const Affine& place = Host().GetWorldTransform().World;
  if (place.X.x * place.Y.y == place.X.y * place.Y.x) return false;
  const Vec2 point = place.InverseTransform(world);
  if (_points.empty()) {
    const Vec2 away = point - _centre;
    if (_radius > 0) return away.Length() <= _radius;
    return std::abs(away.x) * 2 <= _size.x && std::abs(away.y) * 2 <= _size.y;
  }
  bool inside = false;  // toggled by each edge to the right of the point
  for (size_t i = 0, before = _points.size() - 1; i < _points.size(); before = i++) {
    const Vec2 a = _points[before], b = _points[i];
    if ((a.y > point.y) == (b.y > point.y)) continue;
    if (point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) inside = !inside;
  }
  return inside;
}

/// Compares what the nodes show: first by their outermost sorting groups, then by their own renderers.
bool HitShape::IsBehind(const HitShape& other) const {
  using Key = std::tuple<int, int, float, unsigned>;
  const auto own = [](const Node& node) {
    const auto pictures = node.FindAllInSubtree<Visual>(false);
    const DrawOrder order =
        pictures.empty() ? DrawOrder{0, 0, 0, node.GetWorldTransform().Depth} : pictures.front()->GetDrawOrder();
    return Key(order.SortingLayer, order.Order, -order.Depth, node.TreeIndex());
  };
  const auto outer = [&](const Node& node) {
    const SortingGroup* group = nullptr;
    for (const Node* above = &node; above; above = above->Parent()) {
      if (const auto* found = above->Get<SortingGroup>()) group = found;
    }
    if (!group) return own(node);
    return Key(group->SortingLayer.Index(), group->Order, -group->Host().GetWorldTransform().Depth,
               group->Host().TreeIndex());
  };
  const auto place = [&](const HitShape& shape) { return std::pair(outer(shape.Host()), own(shape.Host())); };
  return place(*this) < place(other);
}

std::vector<Node*> Ui::ShapesAt(Vec2 world) {
  std::vector<const HitShape*> hit;
  for (const HitShape* shape : HitShape::All()) {
    if (shape->Active() && shape->Contains(world)) hit.push_back(shape);
  }
  std::ranges::sort(hit, [](auto* a, auto* b) { return b->IsBehind(*a); });
  std::vector<Node*> nodes;
  for (const HitShape* shape : hit) nodes.push_back(&shape->Host());
  return nodes;
}

}  // namespace Engine
