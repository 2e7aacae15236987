// Drawing, checked pixel by pixel on a screen in memory.
#include <gtest/gtest.h>

#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/render/text/WorldText.h"
#include "tools/heap/Heap.h"

using namespace Engine;

namespace {

struct Drawing : testing::Test {
  // It stays open: once a driver is unloaded, what it never frees counts as a leak.
  static void SetUpTestSuite() { Window::Open({.Width = 64, .Height = 40, .Hidden = true}); }

  Drawing() : eye(Node::Create("eye").Add<Camera>()) {
    eye.HalfHeight = 20;
    eye.Clear = Colour::Rgb(0x000000);
  }
  ~Drawing() override {
    stage.Destroy();
    eye.Host().Destroy();
    World::Step(0.03);
  }
  SpriteRenderer& Add(Vec3 place, Colour32 colour, int size = 8) {
    auto& node = Node::Create("sprite", &stage);
    node.SetPosition(place);
    auto& sprite = node.Add<SpriteRenderer>();
    sprite.Image = Sprite::Whole(Texture::From(Picture(size, size, colour)), {0.5f, 0.5f}, 1);
    return sprite;
  }
  static Colour32 Seen(int x, int y) {
    World::Step(0.03);
    return Window::Shot().At(32 + x, 20 + y);
  }

  Camera& eye;
  Node& stage = Node::Create("stage");
};

constexpr Colour32 RED{255, 0, 0, 255}, BLUE{0, 0, 255, 255}, GREEN{0, 255, 0, 255};

TEST_F(Drawing, OrderIsLayerThenOrderThenDepthThenTree) {
  SortingLayers::Set({"Ground", "Sky"});
  auto& first = Add({0, 0, 0}, RED);
  auto& second = Add({2, 0, 0}, BLUE);
  EXPECT_EQ(Seen(0, 0), BLUE);  // later in the tree
  first.Host().SetPosition({0, 0, -1});
  EXPECT_EQ(Seen(0, 0), RED);  // nearer
  second.Order = 1;
  EXPECT_EQ(Seen(0, 0), BLUE);
  first.SortingLayer = "Ground";
  EXPECT_EQ(Seen(0, 0), RED);
  second.SortingLayer = "Sky";
  EXPECT_EQ(Seen(0, 0), BLUE);

  // A group is one thing to the outside, whatever stands inside.
  auto& group = Node::Create("group", &stage);
  second.Host().SetParent(&group);
  group.Add<SortingGroup>().SortingLayer = "Default";
  EXPECT_EQ(Seen(0, 0), RED);
  SortingLayers::Set({});
}

TEST_F(Drawing, LettersLieOnTheirOutline) {
  if (const char* folder = std::getenv("TOBUVESK_ASSETS")) Resources::SetRoot(folder);
  auto& text = Node::Create("text", &stage).Add<WorldText>();
  text.Set("\u25A0");  // a black square
  text.FontSize = 30;
  text.Align = TextAnchor::Middle;
  text.Look = std::make_shared<Material>(Material::Text);
  text.Look->Values.Set("_OutlineWidth", 0.2f);
  text.Look->Values.Set("_OutlineColor", Colour::Rgb(0xFF0000));
  EXPECT_NEAR(text.WorldBounds().Size().x, 30, 0.01);
  EXPECT_NEAR(text.WorldBounds().Centre().x, 0, 0.01);

  Colour32 last;
  std::vector<Colour32> row;  // pure colours from the left edge to the middle
  for (int x = -32; x < 0; ++x) {
    const Colour32 seen = Seen(x, 0);
    if (seen == last && (row.empty() || row.back() != seen)) row.push_back(seen);
    last = seen;
  }
  EXPECT_EQ(row, (std::vector<Colour32>{{0, 0, 0, 255}, RED, {255, 255, 255, 255}}));

  const size_t heap = HeapCalls();
  World::Step(0.03);
  EXPECT_EQ(HeapCalls(), heap) << "a steady frame takes no memory";
  Resources::SetRoot("assets");
}

}  // namespace
