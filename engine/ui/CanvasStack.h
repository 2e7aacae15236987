#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/GraphicGroup.h"

namespace Engine {

/// All canvases and their active graphics, in drawing order. The lists are rebuilt only when the tree has changed, so
/// painting and hit tests allocate nothing.
class CanvasStack {
 public:
  static constexpr int NONE = -1;

  struct Item {
    Graphic* What;
    int Group, Mask;  // indices of the innermost GraphicGroup and Mask above the graphic, or NONE
    bool Effects;     // whether the node has Effect components
  };
  struct Sheet {
    Canvas* What = nullptr;
    std::vector<Item> Items;  // back to front
  };

  static CanvasStack& Instance();

  void Paint(const Canvas& canvas, Painter& painter);
  const ClipRegion* ClipAbove(const Node& node);

  /// Calls `found` with each graphic that catches touches at this point of the screen, front to back, until it returns
  /// false.
  template <class F> void Search(Vec2 screen, F found) {
    SortSheets();
    for (size_t i = _used; i-- > 0;) {
      const Sheet& sheet = _sheets[_order[i]];
      if (!sheet.What->IsRendered()) continue;
      const Vec2 world = sheet.What->ToWorld(screen);
      for (size_t k = sheet.Items.size(); k-- > 0;) {
        if (Catches(sheet.Items[k], world) && !found(*sheet.Items[k].What)) return;
      }
    }
  }

 private:
  struct GroupLink {
    const GraphicGroup* What;
    int Outer;
  };
  struct MaskLink {
    const Node* What;
    int Outer;
    ClipRegion Cut;
  };

  void Rebuild();
  int AddGroups(const Node* node);
  int AddGroup(const Node& node, int outer);
  void Walk(const Node& node, size_t sheet, int group, int mask);
  void SortSheets();
  float Alpha(int group) const;
  bool TakesTouches(int group) const;
  bool Shows(int mask, Vec2 world) const;
  bool Catches(const Item& item, Vec2 world) const;
  const ClipRegion* ClipOf(int mask);

  uint64_t _treeAge = -1;
  std::vector<Sheet> _sheets;
  size_t _used = 0;
  std::vector<size_t> _order;  // indices of `_sheets`, back to front
  std::vector<GroupLink> _groups;
  std::vector<MaskLink> _masks;
};

}  // namespace Engine
