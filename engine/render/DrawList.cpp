#include "engine/render/DrawList.h"

#include <bit>

namespace Engine {
namespace {

/// Returns an integer that sorts like the number.
uint32_t SortableBits(float number) {
  const uint32_t bits = std::bit_cast<uint32_t>(number + 0.f);
  return bits >> 31 ? ~bits : bits | 1u << 31;
}

/// A visual or a nested group, as an element of its group.
struct Item {
  uint64_t first, second;  // sort key
  Visual* visual;
  uint32_t group;  // number of the nested group, if there is no visual

  Item(const DrawOrder& order, unsigned number, uint32_t within, Visual* visual, uint32_t group = 0)
      : first(uint64_t(within) << 32 | uint64_t(order.SortingLayer & 0xFFFF) << 16 |
              uint64_t(std::clamp(order.Order, -32768, 32767) + 32768)),
        second(uint64_t(~SortableBits(order.Depth)) << 32 | number),
        visual(visual),
        group(group) {}
  bool operator<(const Item& other) const { return first != other.first ? first < other.first : second < other.second; }
};

// Never destroyed: nodes may outlive static objects.
auto& visuals = *new std::vector<Visual*>;
auto& groups = *new std::vector<SortingGroup*>;

std::vector<Item> items;
std::vector<uint32_t> groupStarts;  // index of the first item of each group
std::vector<uint32_t> groupOf;      // innermost group of each node, by the node's number
std::vector<size_t> indices;
std::vector<SortingGroup*> activeGroups;  // active groups, outer ones first

/// Finds the group that each node belongs to. Groups are numbered from 1; 0 is the whole list.
void FindGroups() {
  activeGroups.clear();
  for (SortingGroup* group : groups) {
    if (group->Active()) activeGroups.push_back(group);
  }
  if (activeGroups.empty()) return;
  std::ranges::sort(activeGroups, {}, [](SortingGroup* group) { return group->Host().TreeIndex(); });
  unsigned last = 0;
  for (SortingGroup* group : activeGroups) last = std::max(last, group->Host().LastTreeIndex());
  groupOf.assign(last + 1, 0);
  for (size_t i = 0; i < activeGroups.size(); ++i) {
    const Node& node = activeGroups[i]->Host();
    std::fill(groupOf.begin() + node.TreeIndex(), groupOf.begin() + node.LastTreeIndex() + 1, uint32_t(i + 1));
  }
}

uint32_t GroupOf(unsigned number) { return number < groupOf.size() && !activeGroups.empty() ? groupOf[number] : 0; }

void PaintGroup(uint32_t group, Painter& painter) {
  for (size_t i = groupStarts[group]; i < items.size() && items[i].first >> 32 == group; ++i) {
    Visual* const visual = items[i].visual;
    if (!visual) {
      PaintGroup(items[i].group, painter);
      continue;
    }
    painter.SetClip(nullptr);
    CatchAndLog([&] { visual->Paint(painter); }, visual);
  }
}

}  // namespace

void DrawList::Add(Visual& visual) {
  visual._index = visuals.size();
  visuals.push_back(&visual);
}

void DrawList::Remove(Visual& visual) {
  visuals[visual._index] = visuals.back();
  visuals[visual._index]->_index = visual._index;
  visuals.pop_back();
}

/// Brings the visuals into the drawing order, so that the next frame's items are nearly sorted from the start.
void DrawList::KeepOrder() {
  indices.clear();
  for (const Item& item : items) indices.push_back(item.visual->_index);
  std::ranges::sort(indices);
  auto index = indices.begin();
  for (const Item& item : items) {
    item.visual->_index = *index;
    visuals[*index++] = item.visual;
  }
}

void DrawList::Add(SortingGroup& group) { groups.push_back(&group); }
void DrawList::Remove(SortingGroup& group) { std::erase(groups, &group); }

void DrawList::Paint(const Camera& camera, const Node* only, Vec2 size, Painter& painter) {
  Painter::View view = camera.GetView(size);
  view.Only = only;
  painter.Begin(view);
  FindGroups();
  items.clear();
  const float middle = camera.Host().GetWorldTransform().Depth, near = middle + camera.Near, far = middle + camera.Far;
  const unsigned mask = camera.Mask;
  bool sorted = true;
  for (Visual* visual : visuals) {
    if (!visual->Active()) continue;
    const Node& node = visual->Host();
    const bool wanted =
        only ? node.IsIn(*only) || (visual->DrawsDescendants() && only->IsIn(node)) : mask >> node.Layer & 1;
    if (!wanted) continue;
    const DrawOrder order = visual->GetDrawOrder();
    if (order.Depth < near || order.Depth > far) continue;
    items.emplace_back(order, node.TreeIndex(), GroupOf(node.TreeIndex()), visual);
    sorted = sorted && (items.size() == 1 || !(items.back() < items.end()[-2]));
  }
  if (!sorted) {
    std::ranges::sort(items, std::less());
    KeepOrder();
  }
  for (size_t i = 0; i < activeGroups.size(); ++i) {
    const Node& node = activeGroups[i]->Host();
    const DrawOrder order{0, activeGroups[i]->SortingLayer.Index(), activeGroups[i]->Order,
                          node.GetWorldTransform().Depth};
    const uint32_t outer = node.Parent() ? GroupOf(node.Parent()->TreeIndex()) : 0;
    const Item item(order, node.TreeIndex(), outer, nullptr, uint32_t(i + 1));
    items.insert(std::ranges::lower_bound(items, item, std::less()), item);
  }
  groupStarts.assign(activeGroups.size() + 1, uint32_t(items.size()));
  for (size_t i = items.size(); i-- > 0;) groupStarts[items[i].first >> 32] = uint32_t(i);
  PaintGroup(0, painter);
}

}  // namespace Engine
