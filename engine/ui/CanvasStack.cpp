#include "engine/ui/CanvasStack.h"

#include <numeric>

#include "engine/scene/World.h"
#include "engine/ui/Effects.h"
#include "engine/ui/Image.h"

namespace Engine {

namespace {

enum class Role { None, Canvas, Image, Graphic, Group, Mask, Effect };

bool IsGraphic(Role role) { return role == Role::Image || role == Role::Graphic; }

/// Returns the role of a component in this file. Each class is examined only once.
Role RoleOf(const Component& component) {
  static std::unordered_map<const std::type_info*, Role> known;
  const auto [entry, first] = known.try_emplace(&typeid(component), Role::None);
  if (first) {
    if (dynamic_cast<const Canvas*>(&component)) entry->second = Role::Canvas;
    else if (dynamic_cast<const Image*>(&component)) entry->second = Role::Image;
    else if (dynamic_cast<const Graphic*>(&component)) entry->second = Role::Graphic;
    else if (dynamic_cast<const Effect*>(&component)) entry->second = Role::Effect;
    else if (dynamic_cast<const GraphicGroup*>(&component)) entry->second = Role::Group;
    else if (dynamic_cast<const Mask*>(&component)) entry->second = Role::Mask;
  }
  return entry->second;
}

Component* Find(const Node& node, Role role) {
  for (auto& component : node.Components()) {
    if (component->Active() && RoleOf(*component) == role) return component.get();
  }
  return nullptr;
}

/// Lets the node's Effect components paint behind the graphic and modify its brush.
void PaintEffects(Painter& painter, Graphic& graphic, Brush& brush) {
  for (auto& component : graphic.Host().Components()) {
    if (!component->Active() || RoleOf(*component) != Role::Effect) continue;
    const auto& effect = static_cast<const Effect&>(*component);
    effect.PaintBehind(painter, graphic, brush);
    effect.ModifyBrush(brush, graphic.Host().Rectangle().Area());
  }
}

/// Returns whether a point of the world lies in the node's rectangle. False if the node is scaled to 0.
bool Covers(const Node& node, Vec2 world) {
  const Affine& place = node.GetWorldTransform().World;
  return place.X.x * place.Y.y != place.X.y * place.Y.x && node.RectangleOrNull() &&
         node.RectangleOrNull()->Area().Has(place.InverseTransform(world));
}

}  // namespace

CanvasStack& CanvasStack::Instance() {
  static CanvasStack stack;
  if (stack._treeAge != World::TreeVersion()) stack.Rebuild();
  return stack;
}

// ---- building the lists

void CanvasStack::Rebuild() {
  _treeAge = World::TreeVersion();
  _groups.clear();
  _masks.clear();
  _used = 0;
  for (Canvas* canvas : Canvas::All()) {
    if (canvas->Active() && canvas->IsRoot()) Walk(canvas->Host(), 0, AddGroups(canvas->Host().Parent()), NONE);
  }
  _order.resize(_used);
  std::iota(_order.begin(), _order.end(), 0);
}

/// Adds the GraphicGroups of the node and of all its ancestors. Returns the index of the innermost one, or NONE.
int CanvasStack::AddGroups(const Node* node) { return node ? AddGroup(*node, AddGroups(node->Parent())) : NONE; }

int CanvasStack::AddGroup(const Node& node, int outer) {
  const auto* const group = static_cast<const GraphicGroup*>(Find(node, Role::Group));
  if (!group) return outer;
  _groups.push_back({group, outer});
  return int(_groups.size()) - 1;
}

void CanvasStack::Walk(const Node& node, size_t sheet, int group, int mask) {
  if (Component* const canvas = Find(node, Role::Canvas)) {
    sheet = _used++;
    if (sheet == _sheets.size()) _sheets.emplace_back();
    _sheets[sheet].What = static_cast<Canvas*>(canvas);
    _sheets[sheet].Items.clear();
  }
  group = AddGroup(node, group);
  const bool effects = Find(node, Role::Effect);
  for (auto& component : node.Components()) {
    if (!component->Active() || !IsGraphic(RoleOf(*component))) continue;
    _sheets[sheet].Items.push_back({static_cast<Graphic*>(component.get()), group, mask, effects});
  }
  if (Find(node, Role::Mask)) {
    _masks.push_back({&node, mask, {}});
    mask = int(_masks.size()) - 1;
  }
  for (const Node* child = node.FirstChild(); child; child = child->NextSibling()) {
    if (child->ActiveInTree() && !child->IsTemplate()) Walk(*child, sheet, group, mask);
  }
}

// ---- painting

void CanvasStack::Paint(const Canvas& canvas, Painter& painter) {
  const auto sheet = std::find_if(_sheets.begin(), _sheets.begin() + ptrdiff_t(_used),
                                  [&](const Sheet& one) { return one.What == &canvas; });
  if (sheet == _sheets.begin() + ptrdiff_t(_used)) return;
  int group = NONE, mask = NONE;
  float alpha = 1;
  const Node* const only = painter.GetView().Only;
  for (const Item& item : sheet->Items) {
    if (only && !item.What->Host().IsIn(*only)) continue;
    if (item.Group != group) alpha = Alpha(group = item.Group);
    if (item.Mask != mask) painter.SetClip(ClipOf(mask = item.Mask));
    Graphic& graphic = *item.What;
    Brush brush{graphic.PaintTransform(), graphic.Tint.WithAlpha(graphic.Tint.a * alpha)};
    if (brush.Tint.a <= 0) continue;
    if (item.Effects) PaintEffects(painter, graphic, brush);
    graphic.Paint(painter, brush);
  }
}

const ClipRegion* Mask::Find(const Node& node) { return CanvasStack::Instance().ClipAbove(node); }

const ClipRegion* CanvasStack::ClipAbove(const Node& node) {
  if (_masks.empty()) return nullptr;
  for (const Node* above = node.Parent(); above; above = above->Parent()) {
    const auto link = std::ranges::find(_masks, above, &MaskLink::What);
    if (link != _masks.end()) return ClipOf(int(link - _masks.begin()));
  }
  return nullptr;
}

/// Updates the mask's region to its present position and returns it.
const ClipRegion* CanvasStack::ClipOf(int mask) {
  if (mask == NONE) return nullptr;
  MaskLink& link = _masks[mask];
  link.Cut.Outer = ClipOf(link.Outer);
  link.Cut.World = link.What->GetWorldTransform().World;
  link.Cut.Area = link.What->RectangleOrNull() ? link.What->RectangleOrNull()->Area() : Box();
  const auto* const image = static_cast<const Image*>(Find(*link.What, Role::Image));
  link.Cut.Shapes.resize(image && image->Picture ? 1 : 0);
  if (!link.Cut.Shapes.empty()) link.Cut.Shapes[0] = {image->Picture, image->Draw, link.Cut.World, image->Area()};
  return &link.Cut;
}

float CanvasStack::Alpha(int group) const {
  float alpha = 1;
  for (; group != NONE; group = _groups[group].Outer) alpha *= _groups[group].What->Alpha;
  return alpha;
}

bool CanvasStack::TakesTouches(int group) const {
  while (group != NONE && _groups[group].What->TakesTouches) group = _groups[group].Outer;
  return group == NONE;
}

bool CanvasStack::Shows(int mask, Vec2 world) const {
  while (mask != NONE && Covers(*_masks[mask].What, world)) mask = _masks[mask].Outer;
  return mask == NONE;
}

// ---- hit tests

bool CanvasStack::Catches(const Item& item, Vec2 world) const {
  return item.What->Touchable && Covers(item.What->Host(), world) && TakesTouches(item.Group) &&
         Shows(item.Mask, world);
}

void CanvasStack::SortSheets() {
  const auto key = [this](size_t sheet) {
    const Canvas& canvas = *_sheets[sheet].What;
    const Camera* const camera = canvas.FindCamera();
    return std::tuple(camera ? camera->Order : 0, canvas.SortingLayer.Index(), canvas.Order,
                      -canvas.Host().GetWorldTransform().Depth, canvas.Host().TreeIndex());
  };
  if (!std::ranges::is_sorted(_order, {}, key)) std::ranges::sort(_order, {}, key);
}

}  // namespace Engine
