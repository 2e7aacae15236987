// The controls as they come from their templates, under a finger and with whatever callers and players give them.
#include <fmt/format.h>

#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/UIUtility.h"
#include "game/ui/toolkit/YRJellyButton.h"

using namespace Halvo;

namespace {

class ToolkitTest : public ControlTest {};

std::string Places(std::initializer_list<const BaseUIComponent*> items) {
  std::string all;
  for (auto* item : items) all += fmt::format("{:g},{:g} ", item->X() + 0, item->Y() + 0);
  return all;
}

}  // namespace

// ---- buttons

TEST_F(ToolkitTest, DisabledElementsAreSilentAndLongTapsTellOnce) {
  auto& element = Put(Factory().CreateInteractiveComponent(80, 40));
  std::string heard;
  element.OnDownHandler = [&] { heard += "down "; };
  element.OnUpHandler = [&] { heard += "up "; };
  element.OnTappedHandler = [&] { heard += "tap "; };
  element.OnLongTappedHandler = [&] { heard += "long "; };
  Tap(element);
  element.LongTapThresholdMillisecond = 0;
  Tap(element);
  EXPECT_EQ(std::exchange(heard, ""), "down up tap down up long tap ");
  element.Disable();
  Tap(element);
  element.OnUp(Pointer());
  EXPECT_EQ(heard, "");
}

TEST_F(ToolkitTest, ThickButtonsSinkAndSpringBackAndSoundLikeTheirFace) {
  struct Case {
    const char *color, *sound;
  };
  for (const auto& [color, sound] : {Case{"green", "Decide"}, Case{"pink", "Cancel"}, Case{"wood", "Tap"},
                                     Case{"yellow", "Tap"}, Case{"Green", "Tap"}, Case{"transparent", "Tap"}}) {
    auto& button = Put(Factory().CreateThickButton("はい", 90, 36, color, 12));
    int taps = 0;
    button.OnClick([&] { ++taps; });
    Finger(InputEvent::Press, button);
    Wait(0.1);
    EXPECT_FLOAT_EQ(button.BaseImage->Y(), -2) << color;
    Finger(InputEvent::Release, button);
    Wait(0.2);
    EXPECT_FLOAT_EQ(button.BaseImage->Y(), 0) << color;
    EXPECT_EQ(button.TapSound, sound) << color;

    const Colour face = button.Face->Color();
    button.Disable();
    button.Disable();
    Finger(InputEvent::Press, button);
    Wait(0.1);
    EXPECT_FLOAT_EQ(button.BaseImage->Y(), 0) << color;
    Finger(InputEvent::Release, button);
    EXPECT_NE(button.Face->Color(), face);
    button.Enable();
    EXPECT_EQ(button.Face->Color(), face);
    EXPECT_EQ(taps, 1);
    button.Host().Destroy();
  }
}

TEST_F(ToolkitTest, ButtonsHiddenUnderAFingerComeBackAtRest) {
  auto& button = Put(Factory().CreateThickButton("はい", 90, 36, "green", 12));
  Finger(InputEvent::Press, button);
  Wait(0.1);
  button.Hide();
  button.Show();
  Play(1);
  EXPECT_FLOAT_EQ(button.BaseImage->Y(), 0);
  Finger(InputEvent::Release, button);
}

TEST_F(ToolkitTest, ToggledThingsShowTheirNewStateToTheHandler) {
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

TEST_F(ToolkitTest, StyledButtonsShareTheirStyle) {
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
  Finger(InputEvent::Press, other);
  EXPECT_EQ(face->Y(), -3);
  Finger(InputEvent::Release, other);
  EXPECT_EQ(face->Y(), 0) << "also when it was disabled meanwhile";
  other.Lock();
  other.Unlock();
  EXPECT_TRUE(other.Enabled());
}

TEST_F(ToolkitTest, JellyButtonsTakeTheirColoursFromWords) {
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
    const auto* title = button.Host().Below<YRElasticText>().front();
    EXPECT_EQ(button.FaceImage().Color().Rgb(), one.face) << one.color;
    EXPECT_EQ(button.Host().Find("thick")->Get<YRImage>()->Color().Rgb(), one.base) << one.color;
    EXPECT_EQ(title->TextColor().Rgb(), one.title) << one.color;
    button.Host().Destroy();
  }
}

TEST_F(ToolkitTest, StylesCopyWhatIsTheirs) {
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

// ---- pictures and texts

TEST_F(ToolkitTest, PicturesGiveDownloadsBackOnce) {
  struct Loader final : Owner, ITextureLoader {
    std::string released;
    Task<TextureRef> CreateLoadTask(std::string) override { co_return nullptr; }
    bool ClearCacheFile(std::string_view url) override {
      released += std::string(url) + " ";
      return false;
    }
  } loader;
  const TextureRef texture = Texture::From(Picture(1, 1));
  auto& image = Put(Factory().CreateImage(40, 40, 0xFFFFFF, 1));
  image.SetImage(texture, "a", loader).SetImage(texture, "b", loader);
  image.UnsetImage();
  EXPECT_EQ(loader.released, "a ");
  image.DestroyTexture();
  image.SetImage(nullptr);
  EXPECT_EQ(loader.released, "a b ");
  image.SetImage(texture, "c", loader);
  image.Host().Destroy();
  Play(1);
  EXPECT_EQ(loader.released, "a b c ");
}

TEST_F(ToolkitTest, MissingPicturesLeaveNothingToSee) {
  auto& image = Put(Factory().CreateImage(40, 40, 0xFFFFFF, 1));
  EXPECT_FALSE(image.ImageComponent().Picture) << "a plain area";
  image.SetImage(Resources::Get<Sprite>("ui/there is none"));
  ASSERT_TRUE(image.ImageComponent().Picture);
  EXPECT_FALSE(image.ImageComponent().Picture->Source);
  EXPECT_THROW(image.SetYRColor(YRColor(0x123456)), std::invalid_argument);
  EXPECT_EQ(image.SetYRColor(YRColor::Green78DBAD, 0.5f).Color(), Colour::Rgb(0x78DBAD, 0.5f));
}

TEST_F(ToolkitTest, TextsKeepAllWhenTheirFontChanges) {
  auto& text = Put(Factory().CreateText(100, 20, 14, "A-OTF-UDShinMGoPr6N-DeBold", 0x99784C, 1, 1));
  text.SetText("abc").SetOutline(0xFF0000, 2, 2);
  const Text& drawn = text.TextComponent();
  EXPECT_EQ(drawn.Look, UIConstant::GetOutlineFontMaterial(14, 0xFF0000, false));
  EXPECT_NE(drawn.Look, UIConstant::GetOutlineFontMaterial(15, 0xFF0000, false));
  EXPECT_EQ(drawn.Font(), "A-OTF-UDShinMGoPr6N-Bold") << "outlined texts are strong";

  text.SetFontFamily("Arial");
  EXPECT_EQ(drawn.Font() + " " + text.Text() + " " + std::to_string(text.TextFontSize()), "Arial abc 14");
  EXPECT_EQ(text.Host().Get<Outline>()->Distance, (Vec2{2, 2}));
  text.UnsetOutline();
  EXPECT_EQ(text.Host().Get<Outline>()->Distance, Vec2());
  EXPECT_EQ(text.SetOutline().Host().Get<Outline>()->Distance, (Vec2{2, 2}));
  text.UnsetOutline().SetFontFamily("A-OTF-UDShinMGoPr6N-Bold");
  EXPECT_EQ(drawn.Font(), "A-OTF-UDShinMGoPr6N-DeBold") << "its weight is that of the template";

  EXPECT_EQ(text.SetLineSpacing(0.71f).TextComponent().LineSpacing, 1);
  EXPECT_LT(text.SetLineSpacing(0.7f).TextComponent().LineSpacing, 0.9f);
  EXPECT_EQ(text.SetAlignment(TextAnchor(9)).TextComponent().Align, TextAnchor::UpperLeft);
  EXPECT_TRUE(text.IsEqual("abcdef"));
  EXPECT_FALSE(text.IsEqual("abd"));
  EXPECT_FALSE(text.SetText("").IsEqual("abc"));
}

TEST_F(ToolkitTest, NewFadesReplaceOldOnesSilently) {
  auto& image = Put(Factory().CreateElasticImage(40, 40, 0xFF0000, 1));
  std::string heard;
  image.HideGradually([&] { heard += "hidden "; }, 1);
  Wait(0.2);
  image.ShowGradually(0.5f, [&] { heard += "shown "; });
  image.MoveY(
      -300, [&] { heard += "down "; }, 1);
  image.MoveX(200, [&] { heard += "right "; });
  Wait(1.2);
  EXPECT_EQ(heard, "shown right ");
  EXPECT_EQ(image.ImageComponent().Tint, Colour::Rgb(0xFF0000, 0.5f));
  EXPECT_GT(image.Y(), -300);
  image.Resize(80, 20);
  EXPECT_EQ(image.Width(), 80);
  Wait(0.2);
  EXPECT_FLOAT_EQ(image.Image().Width(), 80);
}

// ---- layouts

TEST_F(ToolkitTest, RowsAndColumnsMeasureWhatTheyHold) {
  auto& column = Put(Factory().CreateVerticalLayout(YRAlignment::Left, false, false));
  column.SetPadding({.Left = 5, .Right = 5, .Top = 5, .Bottom = 5, .Paddings = {4}});
  BaseUIComponent &a = Piece(100, 20), &b = Piece(80, 30), &c = Piece(120, 10);
  column.Add(a);
  column.AddCenter(b);
  column.AddRight(c);
  EXPECT_EQ(column.Height(), 0);
  column.Refresh();
  EXPECT_EQ(column.UIRect().Size(), (Vec2{130, 78}));
  EXPECT_EQ(Places({&a, &b, &c}), "5,-5 25,-29 5,-63 ");
  b.Host().Destroy();
  column.Refresh();
  EXPECT_EQ(column.Height(), 44) << "what is gone leaves no hole";

  auto& row = Put(Factory().CreateHorizontalLayout(YRAlignment::Middle, true, true));
  row.SetPadding({.Left = 2.6f, .Right = 2.6f, .Paddings = {4}, .Repeat = YRLayoutPadding::RepeatType::None});
  BaseUIComponent &d = Piece(50, 20), &e = Piece(30, 40), &f = Piece(20, 20);
  row.Add(d);
  row.Add(e);
  row.Add(f);
  EXPECT_EQ(row.UIRect().Size(), (Vec2{109, 40}));
  EXPECT_GT(d.X(), e.X()) << "from the right";
  EXPECT_EQ(row.GetItem(3), nullptr);
}

TEST_F(ToolkitTest, GridsCountTheirCells) {
  struct Case {
    int children;
    Vec2 size;
  };
  for (const auto& [children, size] : {Case{6, {200, 100}}, Case{3, {150, 50}}}) {
    auto& grid = Put(Factory().CreateGridLayout(4, 50, 50));
    for (int i = 0; i < children; ++i) grid.Add(Piece(50, 50));
    grid.Refresh();
    EXPECT_EQ(grid.UIRect().Size(), size);
  }
  for (const auto& [children, size] : {Case{7, {280, 140}}, Case{0, {70, 70}}}) {
    auto padding = std::make_shared<Margins>(Margins{5, 5, 5, 5});
    auto& cells = Put(Factory().CreateAutoLayoutContainer({60, 60}, padding, {10, 10}, 300));
    for (int i = 0; i < children; ++i) cells.AddChild(Piece(60, 60));
    cells.Refresh();
    EXPECT_EQ(cells.UIRect().Size(), size);
    cells.UpdateMaxWidth(1);
    EXPECT_EQ(cells.ColumnNum(), 1) << "however narrow";
  }
}

TEST_F(ToolkitTest, AnchorLayoutsFillNinePlaces) {
  auto& layout = Put(Node::Create("places").Add<YRAnchorLayout>());
  auto style = std::make_shared<AnchorLayoutStyle>();
  style->Width = 100;
  style->Height = 60;
  style->TopRightDirectionAlign = YRDirectionAlignment::Vertical;
  layout.Initialize(style);
  BaseUIComponent &a = Piece(10, 10), &b = Piece(10, 10), &c = Piece(10, 10), &d = Piece(10, 10);
  layout.AddMiddleLeft(a);
  layout.AddMiddleLeft(a);
  layout.AddTopRight(b);
  layout.AddTopRight(c);
  layout.AddBottomCenter(d);
  EXPECT_EQ(a.Y(), 0) << "not before it is told to";
  layout.Refresh();
  EXPECT_EQ(Places({&a, &b, &c, &d}), "0,-25 90,0 90,-10 45,-50 ");
}

// ---- scrolls and windows

TEST_F(ToolkitTest, ScrollsGoWhereTheyMayAndTell) {
  auto& scroll = Put(Factory().CreateScroll(100, 50, 6, "vertical"));
  const auto bars = [&] {
    return std::string(scroll.Host().Find("across")->Active() ? "a" : "") +
           (scroll.Host().Find("down")->Active() ? "d" : "");
  };
  EXPECT_EQ(bars(), "d");
  scroll.SetDirection("sideways");
  EXPECT_EQ(bars(), "ad");
  scroll.SetDirection("horizontal");
  auto& row = Factory().CreateBaseComponent(400, 50);
  for (const float x : {10.f, 200.f, 380.f}) {
    BaseUIComponent& item = Piece(20, 20);
    item.AddTo(row);
    item.SetPosition(x, 0);
  }
  scroll.SetContent(row);
  scroll.SetViewportSize(400, 50, true);
  Play(1);

  int told = 0;
  scroll.OnValueChangedHandler = [&] { ++told; };
  scroll.SetHorizontalScrollPosition(0.5f);
  EXPECT_TRUE(scroll.ScrollingByScript && scroll.GetHorizontalScrollPosition() == 0);
  Wait(0.1);
  EXPECT_FLOAT_EQ(scroll.ContentHorizontalMoveDistance(), 150);
  EXPECT_TRUE(!scroll.ScrollingByScript && told == 1);
  scroll.SetHorizontalScrollPositionByItemIndex(2);
  Wait(0.1);
  EXPECT_FLOAT_EQ(scroll.GetHorizontalScrollPosition(), 1);
  scroll.SetHorizontalScrollPositionByItemIndex(0, true);
  Wait(1.5);
  EXPECT_FLOAT_EQ(scroll.GetHorizontalScrollPosition(), 0);

  scroll.Lock();
  EXPECT_EQ(bars(), "");
  told = 0;
  scroll.SetScrollPosition({1, 0});
  EXPECT_EQ(told, 0);
  scroll.UnLock();
  EXPECT_EQ(bars(), "a");
  EXPECT_THROW(scroll.SetHorizontalScrollPositionByItemIndex(3), std::out_of_range);
  scroll.SetViewportSize(60, 50);
  scroll.SetHorizontalScrollPositionByItemIndex(1);
  Wait(0.1);
  EXPECT_EQ(scroll.GetHorizontalScrollPosition(), 0) << "nothing to scroll";
}

TEST_F(ToolkitTest, ScrollsTellTapsFromDrags) {
  auto& scroll = Put(Factory().CreateScroll(100, 50, 6, "vertical"));
  std::string heard;
  scroll.OnTappedHandler = [&] { heard += "tap "; };
  scroll.OnBeginDragHandler = [&] { heard += "begin "; };
  scroll.OnEndDragHandler = [&] { heard += "end "; };
  scroll.OnClick({.Pressed = {5, 5}, .Position = {6, 5}});
  scroll.OnClick({.Pressed = {5, 5}, .Position = {6.01f, 5}});
  Finger(InputEvent::Press, scroll);
  Finger(InputEvent::Move, scroll, 40);
  EXPECT_TRUE(scroll.ScrollingByInput);
  Finger(InputEvent::Release, scroll, 40);
  EXPECT_EQ(heard, "tap begin end ");
}

TEST_F(ToolkitTest, WindowsCloseAndGoBack) {
  auto& window = Put(Factory().CreateWindowCloth());
  std::string heard;
  window.OnCloseAction = [&] { heard += "close "; };
  window.OnBackAction = [&] { heard += "back "; };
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
  EXPECT_EQ(heard, "close back ");
}

// ---- skeletons

TEST_F(ToolkitTest, AnimationsNameTheirFollowers) {
  Files::Write(Folder + "/skeletons/gate.json", R"({"atlas": "animals", "bones": [{"name": "root"}],
    "slots": [{"name": "back_a", "bone": "root", "image": "a"}, {"name": "mid", "bone": "root"},
              {"name": "gide_c", "bone": "root", "image": "gide_c"}, {"name": "front_b", "bone": "root", "image": "a"}],
    "skins": {"default": {"back_a": {"a": {"sprite": "fish-tail"}}, "front_b": {"a": {"sprite": "fish-eye"}}}},
    "animations": {"show": {"length": 0.2, "events": [[0.1, "ding"]]}, "wait": {"length": 0.5}}})");
  Resources::AddFolder(Folder);

  auto& skel = Put(Factory().CreateSkel("gate", 1, 0, 0, false));
  EXPECT_EQ(skel.AnimationList, (std::vector<std::string>{"show", "wait"}));
  int rings = 0;
  skel.AddEvent("ding", [&] { rings += 10; });
  skel.AddEvent("ding", [&] { ++rings; });
  skel.SetAnimation("dance", true);
  EXPECT_NE(skel.Skeleton().Current(0).Name, "dance");
  skel.SetAnimation("show", false, "wait");
  EXPECT_EQ(skel.Skeleton().Current(0).Name, "show");
  Wait(2);
  EXPECT_EQ(skel.Skeleton().Current(0).Name, "wait");
  EXPECT_EQ(rings, 1);
  int passes = 0;
  skel.SetAnimation(0, "show", true, [&] { ++passes; });
  Wait(0.7);
  EXPECT_EQ(passes, 3);

  skel.RemoveGuideSlot();
  std::string seen;
  for (const auto* piece : skel.Host().Below<SkeletonPiece>()) {
    if (piece->Host().Active()) seen += piece->Slot + " ";
  }
  EXPECT_EQ(seen, "back_a front_b ");

  auto& layered = Put(Factory().CreateLayeredSkel("gate", 1, {{"back", 11}, {"front", 13}}, 0, 0, true));
  std::string orders;
  for (const auto* piece : layered.Host().Below<SkeletonPiece>()) {
    if (piece->Host().Active()) orders += piece->Slot + std::to_string(piece->Order) + " ";
  }
  EXPECT_EQ(orders, "back_a11 gide_c0 front_b13 ");
}

TEST_F(ToolkitTest, SkeletonsComeWithThePlayersSkin) {
  struct Skins final : Owner, ISkelLoader {
    Load<SkeletonRef> answer;
    Task<SkeletonRef> LoadSkel(std::string, std::string, bool) override { throw std::runtime_error("there is none"); }
    Task<SkeletonRef> GetSkel(std::string, std::string) override { co_return co_await answer; }
  } skins;
  YRSkel::SetContentLoader(skins);
  const YRSkinSkel* shown = nullptr;
  std::string heard;
  Start(World::Root(), [&]() -> Task<> {
    shown = co_await Factory().CreateSkinSkel("fish", 2, 5, 0, false);
    heard += "shown ";
    const auto other = co_await Try(Factory().CreateSkel("npc", "fish", 0, 0, false, false));
    heard += other ? "" : "missing";
  });
  Play(2);
  EXPECT_FALSE(shown);
  skins.answer(Resources::Get<SkeletonData>("skeletons/fish"));
  Play(2);
  EXPECT_EQ(heard, "shown missing");
  EXPECT_FALSE(shown->AnimationList.empty());
}

// ---- what all share

TEST(UIUtility, PatternsHaveOneAsterisk) {
  struct Case {
    const char *pattern, *code;
    bool fits;
  };
  for (const auto& [pattern, code, fits] :
       {Case{"*", "rose", true}, Case{"plant_*", "plant_rose", true}, Case{"plant_*", "plan", false},
        Case{"*_rose", "plant_rose", true}, Case{"plant_*_big", "plant_rose_big", true}, Case{"*a*", "plant", false},
        Case{"a*a", "a", true}, Case{"plant_rose", "plant_rose", true}, Case{"plant_rose", "plant_rosette", false}}) {
    EXPECT_EQ(UIUtility::IsTargetWithAsterisk(pattern, code), fits) << pattern << " " << code;
  }
}
