#include "engine/ui/Text.h"

#include <gtest/gtest.h>

#include "engine/data/Resources.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

struct TextTest : testing::Test {
  TextTest() {
    if (const char* folder = std::getenv("TOBUVESK_ASSETS")) Resources::SetRoot(folder);
    node.Rectangle().SetSize({100, 40});
  }
  ~TextTest() override {
    node.Destroy();
    World::Step(0.03);
    Resources::SetRoot("assets");
  }

  Node& node = Node::Create("text");
  Text& text = node.Add<Text>();
};

TEST_F(TextTest, HasASizeWhileItIsHidden) {
  node.SetActive(false);
  text.Set("あいうえおかきくけこ");
  text.FontSize = 10;
  const float line = text.PreferredSize().y;
  EXPECT_NEAR(text.PreferredSize().x, 100, 0.01);
  node.Rectangle().SetWidth(50);
  EXPECT_GT(text.PreferredSize().y, line * 2);
  text.Set("あ");
  EXPECT_NEAR(text.PreferredSize().x, 10, 0.01);

  const Text& copy = Clone(text);
  EXPECT_EQ(copy.Get(), "あ");
  EXPECT_EQ(copy.PreferredSize(), text.PreferredSize());
}

TEST_F(TextTest, CaretsStandBetweenCharacters) {
  text.Set("あいa\nうえおかきくけこさしす");
  text.FontSize = 10;
  for (const size_t place : {0, 3, 6, 7, 8, 11, 35, 38, 41}) {
    const Box caret = text.CaretBox(place);
    EXPECT_EQ(text.IndexAt(caret.Centre()), place);
  }
  EXPECT_LT(text.CaretBox(8).y, text.CaretBox(7).y);
  const auto covered = text.SelectionBoxes(3, 11);  // from the first line to the first character of the second one
  ASSERT_EQ(covered.size(), 2u);
  EXPECT_EQ(covered[0].Min(), text.CaretBox(3).Min());
  EXPECT_EQ(covered[0].Max(), text.CaretBox(7).Max());
  EXPECT_EQ(covered[1].Max(), text.CaretBox(11).Max());
  text.Set("");
  EXPECT_EQ(text.CaretBox(0).h, 10);
  EXPECT_EQ(text.IndexAt({5, 5}), 0u);
}

}  // namespace
