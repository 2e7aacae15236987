#pragma once
// Measures how smoothly a long list scrolls at the highest speed that a finger can give it.
#include <cmath>

#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "tools/bench/Bench.h"

namespace Halvo {

/// List of this height in front of a camera. Derived classes fill it.
class ScrollBenchmark {
 public:
  explicit ScrollBenchmark(float height) {
    _canvas.Add<Canvas>();
    Node::Create("eye", &_canvas).Add<Camera>().HalfHeight = 640;
    _list.Host().SetParent(&_canvas);
    _list.Initialize(568, height);
  }
  ~ScrollBenchmark() { _canvas.DestroyNow(); }

  /// Scrolls to the end and back until `distance` units have been covered, `speed` units per frame, and returns the
  /// longest frame.
  double LongestFrame(float speed, float distance) {
    for (int i = 0; i < 30; ++i) Bench::DrawFrame();
    return Bench::MeasureLongestFrame([&](auto& frame) {
             const float hidden = std::max(1.f, _list.Scroll().ViewportWidth() - _list.Width());
             for (float covered = 0; covered < std::max(distance, 2 * hidden); covered += speed) {
               const float place = std::fmod(covered / hidden, 2.f);
               _list.Scroll().SetScrollPosition({place > 1 ? 2 - place : place, 1});
               frame();
             }
           })
        .ours;
  }

 private:
  Node& _canvas = Node::Create("canvas");

 protected:
  YRFixedItemHScrollView& _list = UIComponentFactory::Make<YRFixedItemHScrollView>("ui/FixedItemScroll");
};

/// Compares a list of `many` entries with the same list of `few` entries.
template <class List> Bench::Result CompareScrolling(int many, int few) {
  RegisterRenderTypes(ComponentRegistry::Instance());
  RegisterUiTypes(ComponentRegistry::Instance());
  RegisterMotionTypes(ComponentRegistry::Instance());
  Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  Bench::Result result;
  result.ours = List(many).LongestFrame();
  result.reference = List(few).LongestFrame();
  Window::Close();
  return result;
}

}  // namespace Halvo
