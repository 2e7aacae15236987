// A grid of 2000 things flies by, and one with a single page.
#include "engine/data/Resources.h"
#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/ui/toolkit/LongGrid.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int MANY = 2000, PAGE = 30;

struct Goods final : Record {
  explicit Goods(int number) : Code("かぶ " + std::to_string(number)) {}
  std::string Code;
};

class Screen {
 public:
  explicit Screen(int count) {
    _canvas.Add<Canvas>();
    Node::Create("eye", &_canvas).Add<Camera>().HalfHeight = 640;
    _scroll.Host().SetParent(&_canvas);
    _scroll.Initialize(568, 160);
    _grid.Initialize(_scroll, "ui/WoodButton", {.Rows = 3, .Gap = {8, 8}});
    _grid.Fill = [](YRThickButton& cell, const auto& goods) { cell.SetText(goods->Code); };
    _grid.OnNearEnd = [this, count] { Give(count); };
    Give(count);
    for (int i = 0; i < 30; ++i) Bench::DrawFrame();
  }
  ~Screen() { _canvas.DestroyNow(); }

  /// To the end and back, nearly a screen in each frame.
  double LongestFrame() {
    return Bench::Stall([this](auto& frame) {
             constexpr float SPEED = 400;  // units in a frame
             const float hidden = std::max(1.f, _scroll.Scroll().ViewportWidth() - _scroll.Width());
             for (float way = 0; way < 2 * std::max(hidden, 60000.f); way += SPEED) {
               const float place = std::fmod(way / hidden, 2.f);
               _scroll.Scroll().SetScrollPosition({place > 1 ? 2 - place : place, 1});
               frame();
             }
           })
        .ours;
  }

 private:
  void Give(int count) {
    const int from = int(_grid.Things().size());
    std::vector<std::shared_ptr<Goods>> page;
    for (int i = from; i < std::min(count, from + PAGE); ++i) page.push_back(std::make_shared<Goods>(i));
    _grid.Add(page, from / PAGE + 1, PAGE, count);
  }

  Node& _canvas = Node::Create("canvas");
  YRFixedItemHScrollView& _scroll = UIComponentFactory::Make<YRFixedItemHScrollView>("ui/FixedItemScroll");
  LongGrid<YRThickButton, Goods> _grid;
};

const Bench::Row FLING("items-fling", [] {
  const char* const assets = std::getenv("TOBUVESK_ASSETS");
  Resources::SetRoot(assets ? assets : "");
  AddRender(Kinds::All());
  AddUi(Kinds::All());
  AddMotion(Kinds::All());
  Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  Bench::Result result;
  result.ours = Screen(MANY).LongestFrame();
  result.reference = Screen(PAGE).LongestFrame();
  Window::Close();
  return result;
});

}  // namespace
}  // namespace Halvo
