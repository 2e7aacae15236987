// Tests when something may begin by itself in the garden.
#include "game/framework/GardenSight.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/core/CoreTest.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/MainPresenterMock.h"

namespace Halvo {

using GardenSightTest = CoreTest;

TEST_F(GardenSightTest, IsSeenWhereNothingCoversTheGarden) {
  struct Root final : MainPresenterMock {
    std::map<std::string, bool> Replies;
    CallValue ReciprocateScene(const PipeCommand& command) override {
      const auto reply = Replies.find(std::string(command.MethodName));
      return reply == Replies.end() ? CallValue() : reply->second;
    }
  };
  Root& root = Node::Create("root").Add<Root>();
  Node& page = Node::Create("page");  // in the scene "World"
  page.Add<Canvas>();
  page.Add<Image>();
  struct Case {
    const char* What;
    bool IsSeen, IsIdle;
    SelectMode Mode = SelectMode::Normal;
    std::map<std::string, bool> Replies = {};
    bool HasPage = false;
  };
  const Case cases[]{
      {"strolls", true, true},
      {"waters", true, false, SelectMode::Water},
      {"furnishes, which hides the avatar", false, false, SelectMode::EditMoveFree},
      {"takes photos", false, false, SelectMode::Camera},
      {"has opened a page that still loads", false, false, SelectMode::HideUI},
      {"travels", false, false, SelectMode::Normal, {{"IsEndAreaEnterProcess", false}}},
      {"watches a film", false, false, SelectMode::Normal, {{"IsPlayingFilm", true}}},
      {"loads", false, false, SelectMode::Normal, {{"IsActiveLoading", true}}},
      {"celebrates", true, false, SelectMode::Normal, {{"IsPlayingQuestClearAnimation", true}}},
      {"reads a page", false, false, SelectMode::Normal, {}, true},
  };
  for (const Case& one : cases) {
    ModeUtility::CurrentAreaMode = one.Mode;
    root.Replies = one.Replies;
    page.SetActive(one.HasPage);
    RunFrames(1);
    EXPECT_EQ(GardenSight::IsSeen(root), one.IsSeen) << one.What;
    EXPECT_EQ(GardenSight::IsIdle(root), one.IsIdle) << one.What;
  }
  EXPECT_TRUE(GardenSight::IsSeen(root, "World")) << "a scene's own windows don't count";
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
}

}  // namespace Halvo
