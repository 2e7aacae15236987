#include "engine/ui/Grid.h"

#include "engine/scene/World.h"

namespace Engine {

void Grid::ArrangeAll() {
  for (Grid* grid : All()) {
    if (grid->Active()) grid->Arrange();
  }
}

void Grid::OnWake() {
  static const bool JOINED = (World::AddFrameFunction(Stage::Layout, ArrangeAll), true);
  (void)JOINED;
  Arrange();
}

void Grid::Arrange() {
  const Vec2 step = CellSize + Spacing;
  int columns = Columns;
  if (columns <= 0) {
    const float room = Host().Rectangle().Size().x - Padding.Left - Padding.Right + Spacing.x;
    columns = step.x > 0 ? std::max(1, int(room / step.x + 1e-3f)) : 1;
  }
  int cell = 0;
  for (Node* child = Host().FirstChild(); child; child = child->NextSibling()) {
    if (!child->Active() || child->IsTemplate()) continue;
    AnchoredRect& rect = child->Rectangle();
    rect.SetAnchor({0, 1});
    rect.SetSizeDelta(CellSize);
    const Vec2 corner{Padding.Left + step.x * float(cell % columns), -Padding.Top - step.y * float(cell / columns)};
    rect.SetPosition(corner + CellSize * (rect.Pivot() - Vec2{0, 1}));
    ++cell;
  }
}

}  // namespace Engine
