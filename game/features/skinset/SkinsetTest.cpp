#include "game/features/skinset/SkinsetPresenter.h"
#include "game/ui/toolkit/SceneTest.h"
#include "game/ui/windows/SkinUIFactory.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;

TEST_F(SceneTest, PutsOnAFrame) {
  Open("Skinset", "OpenSkinset");
  const auto* const view = World::FindComponent<SkinsetView>();
  EXPECT_EQ(view->ListView().Host().FindAllInSubtree<SkinsetItemView>().size(), 1u) << "the plain one is everybody's";
  Answer("user.skinset.list",
         R"({"list":[{"code":"star","name":"ほし","copyright":"© T"},{"code":"leaf","isNew":true}]})");
  RunFrames(2);
  const auto items = view->ListView().Host().FindAllInSubtree<SkinsetItemView>();
  ASSERT_EQ(items.size(), 3u);
  const auto worn = [&] {
    return std::ranges::find_if(items, [](auto* item) { return item->Host().Find("selectedIconText")->Active(); }) -
           items.begin();
  };
  EXPECT_EQ(worn(), 0) << "nothing else is, so the plain one";
  const auto choose = [&](size_t item, const char* reply) {
    items[item]->Button().OnClick(Pointer());
    Answer("user.skinset.save", reply);
    Wait(0.1);
  };
  choose(1, R"({"code":"star"})");
  EXPECT_EQ(worn(), 1);
  EXPECT_EQ(SkinUIFactory::Instance().GetSkinId(), "star");
  choose(0, "{}");
  EXPECT_EQ(worn(), 0);
  EXPECT_EQ(SkinUIFactory::Instance().GetSkinId(), "default");

  TakeCalls();
  view->CloseButton().OnClick(Pointer());
  Wait(0.5);
  EXPECT_THAT(TakeCalls(), Contains("Area.EndPullUpUI"));
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::Skinset()));
}
