// The garden opens for whoever comes, and gives coins for what is touched.
#include "engine/scene/Scenes.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

TEST_F(UITest, TheGardenOpensAndGives) {
  Start(World::Root(), []() -> Task<> { co_await Scenes::Load("Area"); });
  PlayUntil([] { return World::First<MainPresenterMock>() != nullptr; });
  auto& root = *World::First<MainPresenterMock>();
  const auto& area = ProjectScene::Area();
  root.PipeScene({area, "SetAreaEnterProcess"}, false);
  EXPECT_FALSE(root.ReciprocateScene({area, "IsEndAreaEnterProcess"}).As<bool>());

  const auto reply = std::make_shared<AreaEnterData>();
  reply->Area = std::make_shared<AreaEnterAreaData>();
  reply->Area->AreaId = "land-me";
  root.PipeScene({area, "OnAreaEnter", {reply}}, false);
  EXPECT_TRUE(root.ReciprocateScene({area, "IsEndAreaEnterProcess"}).As<bool>());
  EXPECT_EQ(root.ReciprocateScene({area, "GetAreaId"}).As<std::string>(), "land-me");
}
