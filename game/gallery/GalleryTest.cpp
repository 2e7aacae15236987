// All pages open, and answer to a finger.
#include "game/gallery/Gallery.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/data/Resources.h"
#include "engine/media/page/PageView.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Input.h"
#include "engine/ui/Ui.h"
#include "game/ui/toolkit/Toolkit.h"
#include "game/ui/toolkit/YRThickButton.h"

using namespace Engine;

class GalleryTest : public testing::Test {
 protected:
  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "there are no built assets";
    Resources::SetRoot(assets);
    Kinds& kinds = Kinds::All();
    AddRender(kinds);
    AddUi(kinds);
    AddMotion(kinds);
    AddSound(kinds);
    AddPage(kinds);
    Halvo::AddToolkit(kinds);
    Gallery::AddGallery(kinds);
  }
  void TearDown() override { World::Close(); }
};

TEST_F(GalleryTest, AllPagesOpen) {
  bool loaded = false;
  Start(World::Root(), [&]() -> Task<> {
    co_await Scenes::Load("Gallery");
    loaded = true;
  });
  for (int i = 0; i < 5000 && !loaded; ++i) {
    World::Step(0.03);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // files are read beside the frames
  }
  ASSERT_TRUE(loaded);

  Node& paper = *World::Named("paper");
  const Node* shown = nullptr;
  int pages = 0;
  for (; pages < 100; ++pages) {
    World::Send("gallery", "ShowPage", {Argument(pages)});
    World::Step(0.03);
    if (paper.Children().size() != 1 || paper.FirstChild() == shown) break;
    shown = paper.FirstChild();
    for (float y = 100; y < 600; y += 100) {
      for (float x = 60; x < 1100; x += 130) {
        Input::Add({.What = InputEvent::Press, .Position = {x, y}});
        Input::Add({.What = InputEvent::Move, .Position = {x + 30, y}});
        Input::Add({.What = InputEvent::Release, .Position = {x + 30, y}});
        World::Step(0.03);
      }
    }
  }
  EXPECT_GE(pages, 13);
}

TEST_F(GalleryTest, TheShopSells) {
  Template::Load("gallery/Shop")->Clone();
  World::Step(0.03);
  const auto tap = [](const char* name) { World::Named(name)->Get<Halvo::YRBaseButton>()->OnClick(Pointer()); };
  const auto text = [](const char* name) { return World::Named(name)->Get<Halvo::YRText>()->Text(); };
  const auto card = [](size_t n) { return World::Named("shelf")->Children().at(n)->Get<Halvo::YRBaseButton>(); };
  tap("less");
  EXPECT_EQ(text("count") + " for " + text("total"), "2 for 240");
  tap("buy");
  EXPECT_EQ(text("coins") + " " + text("name"), "12,240 チューリップのたね");

  card(2)->OnClick(Pointer());
  EXPECT_TRUE(card(2)->IsSelected() && !card(0)->IsSelected());
  tap("buy");  // 45 gems, where there are 35
  EXPECT_EQ(text("gems") + " " + text("name"), "35 こひつじ");

  tap("tab3");
  World::Step(0.03);
  EXPECT_EQ(World::Named("shelf")->Children().size(), 2u);
}
