// Tests screens of all sizes, and elements that are positioned and destroyed on them.
#include "engine/render/Window.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "game/core/CoreTest.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/BaseView.h"
#include "game/framework/LayoutUtility.h"
#include "game/framework/ViewConfiguration.h"

using namespace Halvo;

using Screens = CoreTest;

TEST_F(Screens, HaveALimitedResolution) {
  struct Phone : LocalDevice {
    using LocalDevice::LocalDevice;
    ScreenInfo now;
    ScreenInfo Screen() override { return now; }
    void SetResolution(int width, int height, bool) override { now.Width = width, now.Height = height; }
  };
  struct Case {
    Vec2 native, drawn, low;
  };
  for (auto& [native, drawn, low] : std::vector<Case>{{{1920, 1080}, {1900, 1069}, {1440, 810}},
                                                      {{1280, 720}, {1280, 720}, {960, 540}},
                                                      {{2560, 1440}, {1900, 1069}, {1900, 1069}},
                                                      {{2400, 1080}, {1900, 855}, {1800, 810}}}) {
    EXPECT_EQ(ResolutionSettings::SizeFor(native, false), drawn);
    EXPECT_EQ(ResolutionSettings::SizeFor(native, true), low);
  }

  const auto phone = std::make_shared<Phone>(DeviceSettings{.Root = Folder, .Model = "iPhone10,3"});
  phone->now = {.Width = 1920, .Height = 1080, .Dpi = 480};
  Device::Use(phone);
  ResolutionSettings::Initialize();
  ResolutionSettings::Initialize();  // must not change the native size
  EXPECT_TRUE(phone->now.Width == 1900 && phone->now.Height == 1069);
  Window::Resized()({1280, 720});
  EXPECT_TRUE(phone->now.Width == 1280 && phone->now.Height == 720);
  Window::Resized()({1920, 1080});  // the same result as if the window had opened at this size
  EXPECT_TRUE(phone->now.Width == 1900 && phone->now.Height == 1069);
  EXPECT_TRUE(ResolutionSettings::HighResolution());
  EXPECT_TRUE(ViewConfiguration::CurrentDpi() == 400 && ViewConfiguration::DpiRate() == 1.2f);
  EXPECT_EQ(ViewConfiguration::DevicePixelRatio(), 3);

  phone->now = {.Width = 2400, .Height = 1080, .SafeArea = {90, 63, 2250, 1017}};
  using View = ViewConfiguration;
  EXPECT_TRUE(View::SafeAreaLeft() == 30 && View::SafeAreaRight() == 20 && View::SafeAreaBottom() == 21 &&
              View::IsNotch());
  phone->now.SafeArea = {0, 0, 2400, 1080};
  EXPECT_FALSE(View::IsNotch());
  LocalDebugPreferences::NotchMode.Set(true);
  EXPECT_TRUE(View::SafeAreaWidth() == View::CanvasWidth() - 88 && View::SafeAreaHeight() == View::CanvasHeight() - 21);

  const Vec2 before = Engine::Screen::Size();
  Engine::Screen::SetSize({950, 535});
  EXPECT_EQ(View::ToCanvas(475), View::CanvasWidth() / 2) << "touches are in rendered pixels";
  Engine::Screen::SetSize(before);
}

TEST_F(Screens, ViewsKeepTheirContentInTheSafeArea) {
  struct View : BaseView {
    using BaseView::HideCanvas, BaseView::ShowCanvas;
  };
  ComponentRegistry& kinds = ComponentRegistry::Instance();
  RegisterUiTypes(kinds);
  kinds.Add<View>("View");
  kinds.Add<YRCanvas>("YRCanvas");
  kinds.Add<BaseUIComponent>("BaseUIComponent");
  Files::Write(Folder + "/layouts/Quest.xml",
               "<scene><canvas id='base'><YRCanvas canvas='#base' safeArea='#area'/>"
               "<node id='area' anchor='0,0,1,1' offsets='0,0,0,0'><BaseUIComponent/></node></canvas>"
               "<node><View canvases='#base' systemCanvas='#base'/></node></scene>");
  LocalDebugPreferences::NotchMode.Set(true);
  View* view = nullptr;
  Start(World::GlobalOwner(), [&]() -> Task<> { co_await Scenes::Load("Quest"); });
  RunUntil([&] { return (view = World::FindComponent<View>()) != nullptr; });
  view->Initialize("Quest");
  view->SetCanvasSize();
  const Node& canvas = *World::FindNode("base");
  const Node& area = *World::FindNode("area");
  const Vec2 whole = canvas.RectangleOrNull()->Size(), clear = area.RectangleOrNull()->Size();
  EXPECT_TRUE(whole == ViewConfiguration::CanvasSize && clear == whole - Vec2(88, 21) && clear.x >= 568 &&
              clear.y >= 320);
  EXPECT_FLOAT_EQ(ViewConfiguration::EffectCanvasScale, 100 / canvas.Scale().x);

  view->HideCanvas();
  EXPECT_FALSE(view->IsActive || canvas.Active() || area.Active());
  view->ShowCanvas();
  EXPECT_TRUE(view->IsActive && canvas.Active() && area.Active());
  auto &first = Node::Create("first").Add<BaseUIComponent>(), &second = Node::Create("second").Add<BaseUIComponent>();
  for (auto* child : {&first, &second, &first}) view->AddCanvas(0, *child, true);
  EXPECT_EQ(area.Children(), (std::vector<Node*>{&second.Host(), &first.Host()}));
}

class Layouts : public CoreTest {
 protected:
  LayoutUtility::Items Make(std::vector<float> widths) {
    LayoutUtility::Items items;
    for (const float width : widths) {
      items.push_back(&Node::Create("item").Add<BaseUIComponent>());
      items.back()->SetSize(width, width);
    }
    return items;
  }
  static std::string Along(const LayoutUtility::Coords& places, float Vec2::*axis) {
    std::string text;
    for (const Vec2 place : places) text += StringUtility::join(text.empty() ? "" : " ", place.*axis);
    return text;
  }
  static std::string X(const LayoutUtility::Coords& places) { return Along(places, &Vec2::x); }
  static std::string Y(const LayoutUtility::Coords& places) { return Along(places, &Vec2::y); }
};

TEST_F(Layouts, PlaceRowsColumnsAndGrids) {
  using Layout = LayoutUtility;
  const auto items = Make({10, 20, 30});
  const YRLayoutPadding gaps{.Left = 5, .Right = 5, .Top = 5, .Bottom = 5, .Paddings = {2}};
  EXPECT_EQ(X(Layout::HorizontalCoords(items, YRAlignment::Top, gaps)), "5 17 39");
  EXPECT_EQ(Y(Layout::HorizontalCoords(items, YRAlignment::Middle, gaps)), "-10 -5 0");
  EXPECT_EQ(Y(Layout::HorizontalCoords(items, YRAlignment::Bottom, gaps, 50)), "-35 -25 -15");
  EXPECT_EQ(X(Layout::ReverseHorizontalCoords(items, 100, YRAlignment::Top, gaps)), "85 63 31");
  EXPECT_EQ(X(Layout::HorizontalMiddleCenterCoords(items, 100, 30, gaps)), "18 30 52");
  EXPECT_EQ(Y(Layout::VerticalCoords(items, YRAlignment::Left, gaps)), "-5 -17 -39");
  EXPECT_EQ(X(Layout::VerticalCoords(items, YRAlignment::Right, gaps, 100)), "85 75 65");
  EXPECT_EQ(Y(Layout::ReverseVerticalCoords(items, 100, YRAlignment::Center, gaps)), "-85 -63 -31");
  EXPECT_EQ(Y(Layout::VerticalMiddleCenterCoords(items, 30, 100, gaps)), "-18 -30 -52");
  EXPECT_TRUE(Layout::HorizontalCoords(items, YRAlignment::Left, gaps).empty());
  EXPECT_TRUE(Layout::HorizontalMiddleCenterCoords({}, 100, 30, gaps).empty());

  const YRLayoutPadding each{.Left = 2, .Right = 2, .Top = 2, .Bottom = 2};
  EXPECT_EQ(Layout::GridCoords(5, 50, 40, 3, {.Left = 10, .Top = 5}, each)[4], Vec2(64, -49));

  items[1]->Hide();
  Layout::HorizontalTop(items, gaps);
  EXPECT_TRUE(items[1]->X() == 0 && items[2]->X() == 17) << "the next item moves up";
  Layout::AlignTop(*items[0], 6);
  EXPECT_EQ(items[0]->Y(), 6);
}

TEST_F(Layouts, AreDestroyedOneByOne) {
  const auto destroyed = std::make_shared<std::string>();  // shared, since the last nodes are destroyed after the test
  const auto items = Make({10, 10, 10, 10});
  for (size_t i = 1; i < items.size(); ++i) items[i]->AddTo(*items[0]);
  items[2]->Hide();
  for (size_t i = 0; i < items.size(); ++i) {
    items[i]->Host().Destroyed.Subscribe(World::GlobalOwner(), [destroyed, i] { *destroyed += std::to_string(i); });
  }
  items[0]->SerializeDestroyChildren([destroyed] { *destroyed += "!"; }, 1);
  EXPECT_EQ(*destroyed, "");
  RunUntil([&] { return destroyed->ends_with('!'); });
  EXPECT_EQ(*destroyed, "31!") << "inactive items aren't destroyed";
}
