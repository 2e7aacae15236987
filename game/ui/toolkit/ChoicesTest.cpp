// Tests of tabs, pull-downs, switches and other controls for choosing.
#include <fmt/format.h>

#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRRadioButtons.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/toolkit/YRSwitch.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRTextLink.h"

using namespace Halvo;

namespace {
class ChoicesTest : public ControlTest {};
}  // namespace

TEST_F(ChoicesTest, TabsAreLaidOutInARowAndReportTaps) {
  auto& strip = FromLayout<YRTabsViewController>("ui/Tabs");
  std::string events;
  strip.OnSelectTab = [&](const std::string& key, const std::string& child) { events += key + child + " "; };
  const auto places = [&] {
    std::string all;
    for (const char* key : {"a", "b", "c"}) all += fmt::format("{:g} ", strip.GetTab(key).X());
    return all;
  };
  for (int time = 0; time < 2; ++time) {
    strip.SetTabList({{"a", "A"}, {"b", "B"}, {"c", "C"}});
    EXPECT_EQ(places(), "4 81 158 ") << "also when the tabs are replaced";
    EXPECT_EQ(strip.Host().FindAllInSubtree<YRTab>().size(), 3u);
  }
  RunFrames(1);
  strip.UpdateSelectTab("a");
  EXPECT_TRUE(strip.GetTab("a").IsSelected() && strip.GetTab("a").Height() == 30 && strip.GetTab("b").Height() == 26);
  Tap(strip.GetTab("a"));
  Tap(strip.GetTab("c"));
  EXPECT_EQ(events, "c ");
  EXPECT_EQ(strip.CurrentParentTabKey, "a") << "only the owner changes the selection";
  strip.ResetCurrentTabKey();
  EXPECT_FALSE(strip.GetTab("a").IsSelected());
  EXPECT_THROW(strip.GetTab("d"), std::out_of_range);

  struct Case {
    int number;
    const char* shown;
  };
  for (const auto& [number, shown] : {Case{0, "0"}, Case{99, "99"}, Case{100, "…"}, Case{-1, "…"}, Case{-2, "-2"}}) {
    strip.GetTab("b").ShowNotificationIcon(number, "…");
    EXPECT_EQ(strip.GetTab("b").Host().Find("notificationIcon/notificationText")->Get<YRText>()->Text(), shown);
  }
  strip.GetTab("a").ShowNotificationIcon(1, "");
  strip.SetTabList({{"a", "A"}, {"b", "B"}});
  EXPECT_FALSE(strip.GetTab("b").Host().Find("notificationIcon")->Active()) << "the new tab has no notification";
  strip.SetTabList({});
  EXPECT_TRUE(strip.Host().Find("tabPrefab")) << "the template must remain";
}

TEST_F(ChoicesTest, TheSelectedTabIsScrolledIntoView) {
  auto& strip = FromLayout<YRTabsViewController>("ui/Tabs");
  OrderedMap<std::string> titles;
  for (char key = 'a'; key < 'p'; ++key) titles[std::string(1, key)] = "A";
  strip.SetTabList(titles);
  const auto& scroll = *strip.Host().Find("scroll")->Get<YRScroll>();
  RunFrames(1);
  for (const char* const key : {"h", "o", "n", "c", "a"}) {
    strip.UpdateSelectTab(key);
    Wait(0.3);
    const float left = strip.GetTab(key).X() - scroll.ContentHorizontalMoveDistance();
    EXPECT_TRUE(left >= 0 && left + strip.GetTab(key).Width() <= scroll.Width()) << key;
  }
}

TEST_F(ChoicesTest, PulldownsOpenAndShowTheSelection) {
  auto& down = FromLayout<YRPulldown>("ui/Pulldown");
  const YRBaseButton& button = *down.Host().Find("button")->Get<YRBaseButton>();
  std::string events;
  down.OnListOpen = [&] { events += "open "; };
  down.OnListClose = [&] { events += "close "; };
  down.SelectChild = [&](const std::string& key) { events += key + " "; };
  const OrderedMap<std::string> contents{{"a", "A"}, {"b", "B"}, {"c", "C"}, {"d", "D"}};
  for (const auto& [wanted, chosen] : {std::pair("b", "B"), {"", "A"}, {"x", "A"}, {"b", "B"}}) {
    down.SetContents(contents, wanted);
    EXPECT_EQ(button.BaseLabel->Text(), chosen);
  }
  EXPECT_EQ(down.ChildCount(), 4);
  EXPECT_EQ(down.OpenedHeight(), 4 * 28 + 32 + 3);

  DoubleTap(button);
  Tap(button);
  Tap(button);
  SendTouch(InputEvent::Press, down, 300);
  SendTouch(InputEvent::Release, down, 300);
  EXPECT_EQ(std::exchange(events, ""), "open close open close ") << "the last time by touching next to it";
  Tap(button);
  RunFrames(1);
  const auto entries = down.Host().FindAllInSubtree<YRPulldownChild>(false);
  ASSERT_EQ(entries.size(), 4u);
  EXPECT_EQ(entries[0]->Width(), 174);
  Tap(*entries[2]);
  EXPECT_EQ(events, "open c ");
  EXPECT_EQ(button.BaseLabel->Text() + down.SelectedKay(), "Cc");
  EXPECT_FALSE(down.Host().Find("scrollBackground")->Active());

  Tap(button);
  canvas.SetActive(false);
  canvas.SetActive(true);
  EXPECT_FALSE(down.Host().Find("scrollBackground")->Active()) << "its window was closed in between";

  for (const auto& [y, isBelow] : {std::pair(-250, false), {-100, true}}) {
    down.SetPosition(100, float(y));
    Tap(button);
    RunFrames(1);
    const auto height = [](const auto& part) { return Ui::ToScreen(part.Host(), {}).y; };
    EXPECT_EQ(height(*entries[0]) < height(button), isBelow) << "it opens where there is enough space";
    Tap(*entries[0]);
  }
}

TEST_F(ChoicesTest, OneRadioButtonIsSelected) {
  Files::Write(Folder + "/layouts/radio.xml",
               R"(<template size="200,80"><YRRadioButtonsController radioButtons="#a #b"/>
    <use template="ui/RadioButton" id="a" key="a"/><use template="ui/RadioButton" id="b" key="b" pos="0,-40"/></template>)");
  Resources::AddFolder(Folder);
  auto& group = FromLayout<YRRadioButtonsController>("radio");
  std::string events;
  group.OnSelect = [&](const std::string& key) { events += key + " "; };
  auto &a = *group.Host().Find("a")->Get<YRRadioButton>(), &b = *group.Host().Find("b")->Get<YRRadioButton>();
  group.SelectRadioButton("a");
  Tap(b);
  EXPECT_TRUE(b.IsSelected && !a.IsSelected);
  a.Disable();
  Tap(a);
  group.SelectRadioButton("x");
  EXPECT_FALSE(a.IsSelected || b.IsSelected);
  EXPECT_EQ(events + group.CurrentKey, "b x");
}

TEST_F(ChoicesTest, SteppersRepeatWhileHeld) {
  auto& stepper = FromLayout<YRStepper>("ui/Stepper");
  const auto &plus = *stepper.Host().Find("plusButton")->Get<YRThickButton>(),
             &minus = *stepper.Host().Find("minusButton")->Get<YRThickButton>();
  stepper.SetRange(0, 5000, true);
  EXPECT_EQ(stepper.Count, 1);
  EXPECT_TRUE(!minus.Enabled() && plus.Enabled());
  EXPECT_EQ(stepper.SetCount(1000).Count, 999);
  stepper.SetRange(1, 10, false);
  EXPECT_EQ(stepper.Count, 10);

  std::vector<int> reported;
  stepper.OnChangeCount = [&](int count) { reported.push_back(count); };
  stepper.SetCount(4);
  Tap(plus);
  EXPECT_EQ(reported, (std::vector{5}));
  SendTouch(InputEvent::Press, plus);
  EXPECT_EQ(stepper.Count, 6);
  Wait(0.4);
  EXPECT_EQ(stepper.Count, 6);
  Wait(0.6);
  EXPECT_EQ(stepper.Count, 10);
  EXPECT_FALSE(plus.Enabled());
  SendTouch(InputEvent::Release, plus);

  stepper.SetCount(9);
  SendTouch(InputEvent::Press, minus);
  stepper.Hide();
  Wait(1);
  EXPECT_EQ(stepper.Count, 8) << "hiding it ends the press";
  SendTouch(InputEvent::Release, minus);
}

TEST_F(ChoicesTest, TheOwnerDecidesOnTheStateOfSwitches) {
  auto& one = FromLayout<YRSwitch>("ui/Switch");
  one.SelectRightState();
  Tap(one);
  EXPECT_FALSE(one.IsSelectedLeft);
  one.OnChangedState = [&] { one.SelectLeftState(true); };
  const YRImage& knob = *one.Host().Find("sliderImage")->Get<YRImage>();
  EXPECT_EQ(knob.X(), one.Width() - knob.Width() - 3);
  Tap(one);
  EXPECT_GT(knob.X(), 3);
  Wait(0.3);
  EXPECT_TRUE(one.IsSelectedLeft && knob.X() == 3);
  EXPECT_EQ(one.Host().Find("slot/leftBackgroundImage")->Get<YRImage>()->Width(), 39);
}

TEST_F(ChoicesTest, LinksForwardTaps) {
  auto& behaviour = Node::Create("link").Add<VeskTextLinkBehaviour>();
  for (YRTextLink* link : {&FromLayout<YRTextLink>("ui/Link"), static_cast<YRTextLink*>(&Put(behaviour))}) {
    int taps = 0;
    link->HitArea->OnClick([&] { ++taps; });
    link->SetText("もっと").SetSize(200, 30);
    link->SetText("もっと");
    const auto lines = link->Host().FindAllInSubtree<YRImage>();
    const YRImage& line = *lines.back();
    EXPECT_LT(line.Width(), 100);
    SendTouch(InputEvent::Press, *link);
    EXPECT_NE(line.Color(), Colour());
    SendTouch(InputEvent::Release, *link);
    link->Disable();
    Tap(*link);
    EXPECT_FALSE(line.IsActive());
    EXPECT_EQ(taps, 1);
    link->Host().Destroy();
  }
}

TEST_F(ChoicesTest, TextFieldsReportEditsAndLetFormsScroll) {
  auto& form = Put(Factory().CreateScroll(300, 60, 6, "horizontal"));
  auto& field = Factory().CreateInputField(200, 30, "なまえ", 3);
  form.SetContent(field);
  form.SetViewportSize(600, 60, true);
  RunFrames(1);
  std::string events;
  field.OnValueChanged = [&](const std::string& text) { events += text + " "; };
  field.OnEndEdit = [&](const std::string& text) { events += "end " + text; };
  field.Focus();
  Input::QueueEvent({.Action = InputEvent::Type, .Text = "abcd"});
  RunFrames(2);
  Input::SetFocus(nullptr);
  RunFrames(1);
  EXPECT_EQ(events, "abc end abc");

  Drag(field, -60);
  EXPECT_EQ(form.GetHorizontalScrollPosition(), 0);
  field.SetDragEventReceiver(form);
  Drag(field, -60);
  EXPECT_GT(form.GetHorizontalScrollPosition(), 0);
  field.ReadOnly();
  Tap(field);
  EXPECT_FALSE(field.InputField().Focused());
  field.ReadOnly(false);
  Tap(field);
  EXPECT_TRUE(field.InputField().Focused());
}
