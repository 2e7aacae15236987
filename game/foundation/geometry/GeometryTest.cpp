/*
 * Checks frame packing, collision search and the splitting of transforms on cases small enough to
 * follow by hand.
 */
#include <gmock/gmock.h>

#include "game/foundation/geometry/AffineTransform.h"
#include "game/foundation/geometry/BinPacking.h"
#include "game/foundation/geometry/QuadTree.h"

namespace TobuKit {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(BinPacking, PlacesFramesAndGrows) {
  struct Case {
    int width, height;
    std::vector<std::pair<int, int>> frames, places;
  };
  // In the last case, 8x8 exceeds the area both ways and is refused without growth. The first 4x4
  // fills the area, the second extends it to 8x4, and 8x3 then extends it downwards.
  const Case cases[] = {
      {10, 10, {{10, 5}, {5, 5}, {5, 5}}, {{0, 0}, {0, 5}, {5, 5}}},
      {4, 4, {{4, 2}, {6, 2}}, {{0, 0}, {4, 0}}},
      {4, 4, {{8, 8}, {4, 4}, {4, 4}, {8, 3}}, {{-1, -1}, {0, 0}, {4, 0}, {0, 4}}},
  };
  for (const Case& one : cases) {
    BinPacking packing(one.width, one.height);
    std::vector<std::pair<int, int>> places;
    for (const auto& [width, height] : one.frames) {
      TextureFrame frame{"", width, height};
      packing.Resolve(frame);
      places.emplace_back(frame.OffsetX, frame.OffsetY);
    }
    EXPECT_EQ(places, one.places);
  }
}

TEST(QuadTree, FindsPossibleCollisions) {
  // The bits of x go to the even positions and those of y to the odd ones, so binary 11 becomes
  // 101.
  EXPECT_EQ(Morton::Morton2d(3, 0), 5u);
  EXPECT_EQ(Morton::Morton2d(0, 1), 2u);

  QuadTree<char> tree(2, 0, 0, 100, 100);
  // Levels 0 to 2 have 1 + 4 + 16 cells.
  EXPECT_EQ(tree.Count(), 21);
  auto* corner = tree.Add(0, 0, 10, 10, 'a');
  auto* middle = tree.Add(40, 40, 20, 20, 'b');
  auto* other = tree.Add(80, 80, 10, 10, 'c');
  // Cells of the lowest level are 25 wide and start at index 5. The first rectangle fits into one
  // of them, while the one from 40 to 60 crosses the centre line and stays in the root.
  EXPECT_EQ(corner->Cell->Space, 5);
  EXPECT_EQ(middle->Cell->Space, 0);
  EXPECT_EQ(tree.ParentOf(tree[8]).Space, 1);
  EXPECT_FALSE(tree.Add(500, 500, 1, 1, 'd'));

  const auto pairs = [&] {
    std::vector<std::string> found;
    for (const auto& [a, b] : tree.FindCollisions()) found.push_back({a->Data, b->Data});
    return found;
  };
  // The root's rectangle is paired with those in cells below it. The other two lie in separate
  // branches and are never compared.
  EXPECT_THAT(pairs(), ElementsAre("ab", "cb"));
  EXPECT_TRUE(tree.Move(*other, 5, 5, 10, 10));
  tree.Remove(*middle);
  // Both are now in one cell, where the newest comes first, so the moved one leads the pair.
  EXPECT_THAT(pairs(), ElementsAre("ca"));
  EXPECT_FALSE(tree.Init(9, 0, 0, 1, 1));
}

TEST(AffineTransform, Decomposes) {
  AffineTransform turned;
  turned.Translate(3, 4);
  // Rotating before scaling keeps the matrix rows perpendicular, so that Decompose leaves no shear
  // in Reminder.
  turned.Rotate(0.5f);
  turned.Scale(2, 3);
  // Has the determinant -1. With the sign on sy instead of sx, the rotation would come out as pi.
  const AffineTransform mirror{-1, 0, 0, 1};
  const struct {
    AffineTransform whole;
    float rotation, sx, sy;
  } cases[] = {{turned, 0.5f, 2, 3}, {mirror, 0, -1, 1}};
  for (const auto& [whole, rotation, sx, sy] : cases) {
    const auto parts = whole.Decompose();
    EXPECT_NEAR(parts.Rotation, rotation, 1e-6);
    EXPECT_NEAR(parts.Sx, sx, 1e-6);
    EXPECT_NEAR(parts.Sy, sy, 1e-6);
    // Can be compared exactly, as Decompose copies the translation.
    EXPECT_EQ(parts.Tx, whole.Tx);
    EXPECT_NEAR(parts.Reminder.A, 1, 1e-6);
    EXPECT_NEAR(parts.Reminder.B, 0, 1e-6);
    EXPECT_NEAR(parts.Reminder.C, 0, 1e-6);
    EXPECT_NEAR(parts.Reminder.D, 1, 1e-6);
  }
}

}  // namespace
}  // namespace TobuKit
