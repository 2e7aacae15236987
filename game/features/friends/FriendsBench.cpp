// 210 friends fly by on their cards, each in a frame that moves, and the 21 of a single page.
#include "engine/data/Resources.h"
#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/features/friends/FriendView.h"
#include "game/ui/toolkit/LongGrid.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int PAGE = 21, MANY = 10 * PAGE;

class Drawer {
 public:
  explicit Drawer(int count) {
    _canvas.Add<Canvas>();
    Node::Create("eye", &_canvas).Add<Camera>().HalfHeight = 640;
    _scroll.Host().SetParent(&_canvas);
    _scroll.Initialize(568, 128);
    _people.Initialize(_scroll, "friends/Card", {.Gap = {2, 0}});
    _people.Fill = [](FriendView& card, const Friend& person) {
      if (!card.OnClickAction) card.Initialize({});
      card.OnClickAction = [] {};
      card.UpdateUserData(*person, FriendView::Kind::Person, false);
    };
    std::vector<Friend> all;
    for (int i = 0; i < count; ++i) {
      all.push_back(std::make_shared<FriendData>());
      all.back()->Name = "もち " + std::to_string(i);
      all.back()->Left = i % 6;
      all.back()->IsAllowLand = all.back()->IsAllowOnline = true;
    }
    _people.Add(all, 1, count, count);
    for (int i = 0; i < 30; ++i) Bench::DrawFrame();
  }
  ~Drawer() { _canvas.DestroyNow(); }

  /// To the end and back, half a screen in each frame.
  double LongestFrame() {
    return Bench::Stall([this](auto& frame) {
             constexpr float SPEED = 250, WAY = 36000;  // units
             const float hidden = _scroll.Scroll().ViewportWidth() - _scroll.Width();
             for (float way = 0; way < WAY; way += SPEED) {
               const float place = std::fmod(way / hidden, 2.f);
               _scroll.Scroll().SetScrollPosition({place > 1 ? 2 - place : place, 1});
               frame();
             }
           })
        .ours;
  }

 private:
  Node& _canvas = Node::Create("canvas");
  YRFixedItemHScrollView& _scroll = UIComponentFactory::Make<YRFixedItemHScrollView>("ui/FixedItemScroll");
  LongGrid<FriendView, FriendData> _people;
};

const Bench::Row FLING("friends-fling", [] {
  const char* const assets = std::getenv("TOBUVESK_ASSETS");
  Resources::SetRoot(assets ? assets : "");
  AddRender(Kinds::All());
  AddUi(Kinds::All());
  AddMotion(Kinds::All());
  Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  Bench::Result result;
  result.ours = Drawer(MANY).LongestFrame();
  result.reference = Drawer(PAGE).LongestFrame();
  Window::Close();
  return result;
});

}  // namespace
}  // namespace Halvo
