// Tests the back key.
#include "game/features/main/MainTest.h"

namespace Halvo {

TEST_F(MainTest, BackKeyClosesFrontWindowThenAsks) {
  StartUIPresenter* const title = ShowTitle();
  World::FindComponent<TitleView>()->ShowMigration();
  const MigrationView& migration = title->View().Migration();
  migration.MigrationWayView().OnClickTokenButton();
  const auto goBack = [&]() -> std::string {
    RunFrames(2);
    Root->Calls.clear();
    Input::QueueEvent({.Action = InputEvent::Back});
    RunFrames(2);
    const bool isPage = migration.Host().Find("tokenExcuteContainer")->Active();
    return isPage                                   ? "page"
           : migration.IsActive()                   ? "window"
           : HasCall("CommonUI.ShowLeaveConfirm()") ? "question"
                                                    : "title";
  };
  EXPECT_EQ(goBack(), "window");
  EXPECT_EQ(goBack(), "title");
  EXPECT_EQ(goBack(), "question");
}

TEST_F(MainTest, BackKeyNeverAccepts) {
  Files::Write(Folder + "/layouts/Window.xml", R"(<scene name="Window"><canvas id="all" order="999"><YRCanvas/>
      <node anchor="0,0,1,1" offsets="0,0,0,0"><Image/></node>
      <use template="ui/SubmitButton" id="take" pos="20,-20"/>
      <use template="ui/SubmitButton" id="ok" pos="20,-90" acknowledges="true"/>
      <use template="ui/ConfirmWindow" id="question"/>
    </canvas></scene>)");
  ShowTitle();
  Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Window"); });
  RunUntil([] { return World::FindNode("ok"); });
  std::string pressed;
  for (const char* const button : {"take", "ok"})
    World::FindNode(button)->Get<YRBaseButton>()->OnClick([&pressed, button] { pressed += button; });
  auto& question = *World::FindNode("all")->Find("question")->Get<YRConfirmWindow>();
  question.Initialize();
  question.OnCancel = [&] { pressed += "no"; };
  const auto goBack = [&] {
    RunFrames(2);
    Root->Calls.clear();
    pressed.clear();
    Input::QueueEvent({.Action = InputEvent::Back});
    RunFrames(2);
    EXPECT_FALSE(HasCall("ShowLeaveConfirm"));
    return pressed;
  };
  EXPECT_EQ(goBack(), "ok") << "the button only confirms a message";
  World::FindNode("ok")->SetActive(false);
  EXPECT_EQ(goBack(), "") << "the only button accepts something";
  question.Show();
  EXPECT_EQ(goBack(), "no");
  question.OnBack = [&] { pressed += "closed"; };
  EXPECT_EQ(goBack(), "closed") << "declining would discard the text";
}

}  // namespace Halvo
