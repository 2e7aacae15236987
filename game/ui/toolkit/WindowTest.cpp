// Tests of the buttons of windows.
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

using WindowTest = ControlTest;

TEST_F(WindowTest, WindowsCloseAndGoBack) {
  auto& window = Put(Factory().CreateWindowCloth());
  std::string events;
  window.OnCloseAction = [&] { events += "close "; };
  window.OnBackAction = [&] { events += "back "; };
  window.Initialize();
  const BaseUIComponent& title = *window.Host().Find("title")->Get<YRText>();
  const float x = title.X();
  window.ShowBackButton();
  window.ShowBackButton();
  EXPECT_EQ(title.X(), x + 32);
  Tap(*window.CloseButton);
  Tap(*window.BackButton);
  window.HideBackButton();
  EXPECT_EQ(title.X(), x);
  window.HideCloseButton();
  Tap(*window.CloseButton);
  EXPECT_EQ(events, "close back ");
}
