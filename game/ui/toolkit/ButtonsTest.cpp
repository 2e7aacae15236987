// Tests of buttons under a finger, and of the styles that they share.
#include <fmt/format.h>

#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/YRJellyButton.h"

using namespace Halvo;

using ButtonsTest = ControlTest;

TEST_F(ButtonsTest, DisabledElementsIgnoreTapsAndLongTapsFireOnce) {
  auto& element = Put(Factory().CreateInteractiveComponent(80, 40));
  std::string events;
  element.OnDownHandler = [&] { events += "down "; };
  element.OnUpHandler = [&] { events += "up "; };
  element.OnTappedHandler = [&] { events += "tap "; };
  element.OnLongTappedHandler = [&] { events += "long "; };
  Tap(element);
  element.LongTapThresholdMillisecond = 0;
  Tap(element);
  EXPECT_EQ(std::exchange(events, ""), "down up tap down up long tap ");
  element.Disable();
  Tap(element);
  element.OnUp(Pointer());
  EXPECT_EQ(events, "");
}

TEST_F(ButtonsTest, ThickButtonsMoveWhenPressedAndPlayTheirColoursSound) {
  struct Case {
    const char *color, *sound;
  };
  for (const auto& [color, sound] : {Case{"green", "Decide"}, Case{"pink", "Cancel"}, Case{"wood", "Tap"},
                                     Case{"yellow", "Tap"}, Case{"Green", "Tap"}, Case{"transparent", "Tap"}}) {
    auto& button = Put(Factory().CreateThickButton("はい", 90, 36, color, 12));
    int taps = 0;
    button.OnClick([&] { ++taps; });
    SendTouch(InputEvent::Press, button);
    Wait(0.1);
    EXPECT_FLOAT_EQ(button.BaseImage->Y(), -2) << color;
    SendTouch(InputEvent::Release, button);
    Wait(0.2);
    EXPECT_FLOAT_EQ(button.BaseImage->Y(), 0) << color;
    EXPECT_EQ(button.TapSound, sound) << color;

    const Colour face = button.Face->Color();
    button.Disable();
    button.Disable();
    SendTouch(InputEvent::Press, button);
    Wait(0.1);
    EXPECT_FLOAT_EQ(button.BaseImage->Y(), 0) << color;
    SendTouch(InputEvent::Release, button);
    EXPECT_NE(button.Face->Color(), face);
    button.Enable();
    EXPECT_EQ(button.Face->Color(), face);
    EXPECT_EQ(taps, 1);
    button.Host().Destroy();
  }
}

TEST_F(ButtonsTest, ButtonsHiddenWhilePressedAreReset) {
  auto& button = Put(Factory().CreateThickButton("はい", 90, 36, "green", 12));
  SendTouch(InputEvent::Press, button);
  Wait(0.1);
  button.Hide();
  button.Show();
  RunFrames(1);
  EXPECT_FLOAT_EQ(button.BaseImage->Y(), 0);
  SendTouch(InputEvent::Release, button);
}

TEST_F(ButtonsTest, HandlersSeeTheNewStateOfToggles) {
  const auto check = [](YRBaseButton& button, const auto& look) {
    std::string states;
    button.OnClick([&] { states += button.IsSelected() ? "on " : "off "; });
    const auto before = look();
    Tap(button);
    EXPECT_NE(look(), before);
    Tap(button);
    EXPECT_EQ(look(), before);
    EXPECT_EQ(states, "on off ");
  };
  auto& toggle = FromLayout<YRToggleThickButton>("ui/ToggleButton");
  check(toggle, [&] { return toggle.Face->Color().Rgb(); });
  toggle.Host().Destroy();
  auto& box = FromLayout<YRCheckBox>("ui/CheckBox");
  check(box, [&] { return box.Host().Find("mark")->Active(); });
}

TEST_F(ButtonsTest, SelectedButtonsKeepTheirLookAfterBeingDisabled) {
  auto& button = FromLayout<YRToggleThickButton>("ui/ToggleButton");
  const auto look = [&] { return button.Face->Color().Rgb(); };
  button.Select();
  const uint32_t chosen = look();
  button.Disable();
  const uint32_t off = look();
  button.Enable();
  EXPECT_EQ(look(), chosen);
  button.Disable();
  button.Unselect();
  EXPECT_EQ(look(), off);
  button.Enable();
  EXPECT_TRUE(look() != off && look() != chosen);
}

TEST_F(ButtonsTest, StyledButtonsShareTheirStyle) {
  const auto style = UIStyleFactory::CreateGreenRoundRectButtonStyle(80, 30);
  auto &one = FromLayout<YRButton>("ui/StyledButton"), &other = FromLayout<YRButton>("ui/StyledButton");
  one.Initialize(style);
  other.Initialize(style);
  one.SetSize(60, 40);
  EXPECT_EQ(other.Width(), 80);
  other.ApplyStyle();
  EXPECT_EQ(other.Width(), 60);
  const auto* face = other.Host().Find("outline")->Get<YRImage>();
  other.OnDownHandler = [&] { other.Disable(); };
  SendTouch(InputEvent::Press, other);
  EXPECT_EQ(face->Y(), -3);
  SendTouch(InputEvent::Release, other);
  EXPECT_EQ(face->Y(), 0) << "even if the button was disabled while pressed";
  other.Lock();
  other.Unlock();
  EXPECT_TRUE(other.Enabled());
}

TEST_F(ButtonsTest, JellyButtonsParseTheirColours) {
  struct Case {
    const char *color, *shape;
    float outline;
    bool selected;
    uint32_t face, base, title;
  };
  for (const Case& one : {Case{"wood", "roundRect", 4, true, 0xCCAF87, 0xE7C596, 0xE7C596},
                          Case{"wood", "circle", 4, false, 0xFFFFFF, 0xE7C596, 0x99784C},
                          Case{"green", "roundRect", 0, false, 0x78DBAD, 0x97E6C2, 0xFFFFFF},
                          Case{"green", "circle", 0, false, 0x60C3A4, 0x60C3A4, 0xFFFFFF},
                          Case{"yellow", "circle", 4, false, 0xE7C596, 0xC49E6B, 0xFFFFFF},
                          Case{"mauve", "circle", 4, false, 0xFFFFFF, 0xFFFFFF, 0x99784C}}) {
    auto& button = FromLayout<YRJellyButton>("ui/StyledJellyButton");
    button.Selected = one.selected;
    auto style = std::make_shared<JellyButtonStyle>();
    style->ColorType = one.color;
    style->ShapeType = one.shape;
    style->OutlineSize = one.outline;
    style->Width = 80;
    style->Height = 30;
    button.Initialize(style);
    const auto* title = button.Host().FindAllInSubtree<YRElasticText>().front();
    EXPECT_EQ(button.FaceImage().Color().Rgb(), one.face) << one.color;
    EXPECT_EQ(button.Host().Find("thick")->Get<YRImage>()->Color().Rgb(), one.base) << one.color;
    EXPECT_EQ(title->TextColor().Rgb(), one.title) << one.color;
    button.Host().Destroy();
  }
}

TEST_F(ButtonsTest, ClonesCopyOnlyTheirOwnSettings) {
  JellyButtonStyle jelly;
  jelly.EnableOutlineColor = 0xFF7C79;
  jelly.OutlineSize = 7;
  EXPECT_EQ(jelly.Clone()->EnableOutlineColor, 0xFFFFFFu);
  EXPECT_EQ(jelly.Clone()->OutlineSize, 7);
  AutoLayoutStyle cells;
  cells.Padding = std::make_shared<Margins>();
  cells.Clone()->Padding->Top = 5;
  EXPECT_EQ(cells.Padding->Top, 5);
  const auto circle = UIStyleFactory::CreateGreenCircleButtonStyle(40);
  EXPECT_EQ(fmt::format("{} {} {:X}", circle->Height, circle->ThickSize, circle->DisableThickColor), "40 2 C49E6B");
}
