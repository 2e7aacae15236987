// Measures moving a finger over 2,000 buttons, and frames that only paint them.
#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"
#include "tools/bench/Bench.h"

namespace Engine {
namespace {

constexpr int BUTTONS = 2000, COLUMNS = 50, MOVES = 200;
constexpr float FRAME = 1 / 30.f;

class Keyboard {
 public:
  Keyboard() {
    _canvas.Add<Canvas>();
    Node& eye = Node::Create("eye", &_canvas);
    _camera = &eye.Add<Camera>();
    _camera->HalfHeight = 640;
    Node& keys = Node::Create("keys", &_canvas);
    keys.Rectangle().SetPosition({});
    keys.Rectangle().SetSize(_canvas.Rectangle().Size());
    auto& grid = keys.Add<Grid>();
    grid.Columns = COLUMNS;
    grid.CellSize = keys.Rectangle().Size() / Vec2{COLUMNS, float(BUTTONS) / COLUMNS};
    for (int i = 0; i < BUTTONS; ++i) {
      Node& key = Node::Create("key", &keys);
      key.Add<Image>().Tint = Colour::Rgb(0x78DBAD);
      key.Add<Button>();
    }
    Frame();
    Input::QueueEvent({.Action = InputEvent::Press, .Position = {5, 5}});  // the first touch allocates memory
    Input::QueueEvent({.Action = InputEvent::Release, .Position = {5, 5}});
    for (int i = 0; i < 3; ++i) Frame();
  }
  ~Keyboard() {
    _canvas.Destroy();
    World::Step(FRAME);
  }

  void Frame() {
    World::Step(FRAME);
    _painter.Clear();
    DrawList::Paint(*_camera, nullptr, Screen::Size(), _painter);
  }

  /// Moves a finger over all rows, from corner to corner.
  void Slide() {
    const Vec2 size = Screen::Size();
    for (int i = 0; i <= MOVES; ++i) {
      const float progress = float(i) / MOVES;
      Input::QueueEvent({.Action = i ? InputEvent::Move : InputEvent::Press,
                         .Position = size * Vec2{std::fmod(progress * 7, 1.f), progress}});
      World::Step(FRAME);
    }
    Input::QueueEvent({.Action = InputEvent::Release, .Position = size});
    World::Step(FRAME);
  }

 private:
  Node& _canvas = Node::Create("canvas");
  Camera* _camera;
  Painter _painter;
};

const Bench::Row POINTER("pointer-allocations", 0, [] {
  Keyboard keyboard;
  return Bench::Result{double(Bench::Allocations([&] { keyboard.Slide(); })), 0};
});

const Bench::Row IDLE("ui-frame-allocations", 0, [] {
  Keyboard keyboard;
  return Bench::Result{double(Bench::Allocations([&] {
                         for (int i = 0; i < 10; ++i) keyboard.Frame();
                       })),
                       0};
});

}  // namespace
}  // namespace Engine
