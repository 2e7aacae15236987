// Tests that all pages open and react to touches.
#include "game/gallery/Gallery.h"

#include "engine/media/page/PageView.h"
#include "engine/scene/Scenes.h"
#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/YRThickButton.h"

using namespace Engine;

class GalleryTest : public Halvo::UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    RegisterPageTypes(ComponentRegistry::Instance());
  }
};

TEST_F(GalleryTest, AllPagesOpen) {
  bool loaded = false;
  Start(World::GlobalOwner(), [&]() -> Task<> {
    co_await Scenes::Load("Gallery");
    loaded = true;
  });
  RunUntil([&] { return loaded; });

  Node& paper = *World::FindNode("paper");
  const Node* shown = nullptr;
  int pages = 0;
  for (; pages < 100; ++pages) {
    World::CallMethod("gallery", "ShowPage", {CallValue(pages)});
    RunFrames(1);
    if (paper.Children().size() != 1 || paper.FirstChild() == shown) break;
    shown = paper.FirstChild();
    for (float y = 100; y < 600; y += 100) {
      for (float x = 60; x < 1100; x += 130) {
        Input::QueueEvent({.Action = InputEvent::Press, .Position = {x, y}});
        Input::QueueEvent({.Action = InputEvent::Move, .Position = {x + 30, y}});
        Input::QueueEvent({.Action = InputEvent::Release, .Position = {x + 30, y}});
        RunFrames(1);
      }
    }
  }
  int named = 0;
  for (auto& name : Files::List(Resources::Root() + "/layouts/gallery", "*.xml")) {
    named += Resources::Read("layouts/gallery/" + name)->find("<GalleryPage ") != std::string::npos;
  }
  EXPECT_EQ(pages, named);
}

TEST_F(GalleryTest, ShopItemsCanBeBought) {
  Template::Load("gallery/Shop")->Clone();
  RunFrames(1);
  const auto tap = [](const char* name) { World::FindNode(name)->Get<Halvo::YRBaseButton>()->OnClick(Pointer()); };
  const auto text = [](const char* name) { return World::FindNode(name)->Get<Halvo::YRText>()->Text(); };
  const auto card = [](size_t n) { return World::FindNode("shelf")->Children().at(n)->Get<Halvo::YRBaseButton>(); };
  tap("less");
  EXPECT_EQ(text("count") + " for " + text("total"), "2 for 240");
  tap("buy");
  EXPECT_EQ(text("coins") + " " + text("name"), "12,240 チューリップのたね");

  card(2)->OnClick(Pointer());
  EXPECT_TRUE(card(2)->IsSelected() && !card(0)->IsSelected());
  tap("buy");  // costs 45 gems, of which the player has 35
  EXPECT_EQ(text("gems") + " " + text("name"), "35 こひつじ");

  tap("tab3");
  RunFrames(1);
  EXPECT_EQ(World::FindNode("shelf")->Children().size(), 2u);
}
