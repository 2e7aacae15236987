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
#include "engine/scene/Scenes.h"
#include "engine/ui/Input.h"
#include "engine/ui/Ui.h"
#include "game/ui/toolkit/Toolkit.h"

using namespace Engine;

TEST(Gallery, AllPagesOpen) {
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
  World::Close();
}
