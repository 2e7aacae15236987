// Opens a scene alone, taps it and records its calls, as the tests of all screens do.
#include "game/features/sample/TemplatePresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::ElementsAre;

TEST_F(SceneTest, CountsTapsAndSendsCommands) {
  Open("Template", "Test", OrderedMap<CallValue>{{"message", std::string("hello")}});
  const auto* const view = World::FindComponent<TemplateView>();
  const auto press = [](YRThickButton& button) { button.OnClick(Pointer()); };
  const auto reads = [](const char* text) {
    return std::ranges::any_of(World::FindComponent<YRWindow>()->Host().FindAllInSubtree<YRText>(),
                               [&](auto* one) { return one->Text() == text; });
  };
  EXPECT_TRUE(reads("---"));
  press(*view->PlusThreeButton);
  press(*view->PlusFiveButton);
  EXPECT_TRUE(reads("8"));

  Call("SendSamples");
  EXPECT_THAT(Sent, ElementsAre(testing::StartsWith("area.enter:"), testing::StartsWith("soil.plant:")));
}
