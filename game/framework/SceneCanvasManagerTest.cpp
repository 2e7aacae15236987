// Tests the order of the scenes' canvases, and their locks.
#include "engine/ui/Image.h"
#include "game/core/CoreTest.h"
#include "game/framework/SceneCanvasManager.h"

using namespace Halvo;

class SceneCanvases : public CoreTest {};

static std::vector<Canvas*> Register(SceneCanvasManager& manager, const std::string& scene, int count) {
  manager.ManageSortingOrder(scene);
  std::vector<Canvas*> canvases;
  for (int i = 0; i < count; ++i) {
    canvases.push_back(&Node::Create(scene).Add<Canvas>());
    manager.SetSortingOrder(scene, *canvases.back());
  }
  return canvases;
}

TEST_F(SceneCanvases, CanvasesAreSortedByScene) {
  auto& manager = SceneCanvasManager::Instance();
  for (auto [scene, count] : std::vector<std::pair<const char*, int>>{{"Main", 3},
                                                                      {"Area", 1},
                                                                      {"AreaUI", 4},
                                                                      {"GlobalUI", 6},
                                                                      {"InformationUI", 1},
                                                                      {"CommonUI", 10},
                                                                      {"Quest", 3}}) {
    Register(manager, scene, count);
  }
  struct Case {
    const char* scene;
    int canvas, order;
  };
  for (auto& [scene, canvas, order] : std::vector<Case>{{"Main", 2, 2},
                                                        {"Area", 0, 10},
                                                        {"AreaUI", 1, 21},
                                                        {"InformationUI", 0, 30},
                                                        {"GlobalUI", 0, 40},
                                                        {"GlobalUI", 5, 45},
                                                        {"AreaUI", 2, 46},  // in front of GlobalUI's front canvas
                                                        {"AreaUI", 3, 47},
                                                        {"Quest", 0, 50},
                                                        {"CommonUI", 9, 69},
                                                        {"Faq", 0, 0}}) {
    EXPECT_EQ(manager.GetSortingOrder(scene, canvas), order) << scene << " " << canvas;
  }
  EXPECT_EQ(SceneCanvasManager::GetCanvasName("GlobalUI", 5), "Front");
}

TEST_F(SceneCanvases, TheCallbackOfAFadeMayUnlockTheScene) {
  auto& manager = SceneCanvasManager::Instance();
  Register(manager, "Area", 1);
  manager.LockFadeScreen("Area", 0, 0.3f, 0, 1, 0, [&] { manager.UnlockFadeScreen("Area", 0, true); });
  manager.LockFadeScreen("Area", 0, 0.3f, 0, 1);
  EXPECT_FALSE(manager.IsLocked("Area")) << "unlocked by the callback of the first fade";
  Register(manager, "Quest", 1);
  manager.LockScreen("Quest", 0, 0.5f);
  EXPECT_TRUE(manager.IsLocked("Quest"));
  manager.UnlockScreen("Quest", 0);
  EXPECT_FALSE(manager.IsLocked("Quest"));
}

TEST_F(SceneCanvases, OnlyTheFrontLockDimsTheScreen) {
  auto& manager = SceneCanvasManager::Instance();
  const auto back = Register(manager, "Area", 2), front = Register(manager, "Quest", 2);
  const auto dim = [](const Canvas* canvas) {
    const Node* layer = canvas->Host().Find("lockLayer");
    return layer ? layer->Get<Image>()->Tint.a : -1;
  };
  manager.LockScreen("Area", 1, 0.6f);
  manager.LockScreen("Quest", 0, 0.3f);
  EXPECT_TRUE(dim(front[0]) == 0.6f && dim(back[1]) == 0);
  manager.LockScreen("Quest", 0, 0, true);  // changes the existing lock; its alpha is fixed
  EXPECT_TRUE(dim(front[0]) == 0 && dim(back[1]) == 0.6f);
  manager.UnlockScreen("Area", 3);  // no lock fits, so the first one is removed
  EXPECT_EQ(dim(back[1]), -1);
  manager.UnmanageSortingOrder("Quest");
  EXPECT_EQ(dim(front[0]), -1);

  bool done = false;
  manager.LockFadeScreen("Area", 0, 0.3f, 0, 1, 0, [&] { done = true; });
  RunUntil([&] { return done; });
  manager.UnlockFadeScreen("Area", 0, true, [&] { done = false; });
  EXPECT_TRUE(!done && dim(back[0]) == -1);

  manager.LockFadeScreen("Area", 0, 0, 1, 0);
  manager.UnlockFadeScreen("Area", 0);
  manager.LockScreen("Area", 0, 0.5f);  // added while the curtain fades
  RunFrames(20);
  EXPECT_EQ(dim(back[0]), 0.5f);
  manager.UnlockScreen("Area", 0);

  manager.LockFadeScreen("Area", 0, 0.3f, 0, 1, 0, [&] { manager.UnlockFadeScreen("Area", 0); });
  manager.LockFadeScreen("Area", 1, 0.3f, 0, 0.8f);  // ends the other fade
  RunFrames(20);
  EXPECT_TRUE(dim(back[0]) == -1 && back[1]->Host().Children().back()->Get<Image>()->Tint.a == 0.8f);
  Register(manager, "Faq", 1);
  manager.LockFadeScreen("Faq", 0, 0.3f, 0, 0.5f);  // opens another window over it
  RunFrames(20);
  manager.UnlockFadeScreen("Faq", 0);
  EXPECT_EQ(back[1]->Host().Children().back()->Get<Image>()->Tint.a, 0.8f);
}
