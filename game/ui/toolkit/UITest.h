#pragma once
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Input.h"
#include "engine/ui/PointerDispatcher.h"
#include "engine/ui/Ui.h"
#include "game/core/CoreTest.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

/// Fixture with the packaged assets, all controls and simulated touches. Derived fixtures register the other components
/// that their layouts need.
class UITest : public CoreTest {
 protected:
  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "the assets have not been built";
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Resources::SetRoot(assets);
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
  }

  static void Wait(double seconds) { RunFrames(int(std::ceil(seconds / FRAME))); }

  /// Touches the middle of a node or component, or `aside` pixels to its right.
  static void SendTouch(InputEvent::Kind what, const auto& on, float aside = 0) {
    // Waits while a canvas that has just opened ignores touches, or this would be a double click.
    while (what == InputEvent::Press && !PointerDispatcher::MayClick(PlaceOf(on, aside))) RunFrames(1);
    Input::QueueEvent({.Action = what, .Position = PlaceOf(on, aside)});
    RunFrames(1);
  }
  static void Tap(const auto& on) {
    SendTouch(InputEvent::Press, on);
    SendTouch(InputEvent::Release, on);
  }
  /// Taps twice at the same place, as many players do.
  static void DoubleTap(const auto& on) {
    const Vec2 place = PlaceOf(on, 0);
    Tap(on);
    for (const auto what : {InputEvent::Press, InputEvent::Release}) {
      Input::QueueEvent({.Action = what, .Position = place});
      RunFrames(1);
    }
  }

 private:
  static Vec2 PlaceOf(const auto& on, float aside) {
    const Node& node = NodeOf(on);
    return Ui::ToScreen(node, node.RectangleOrNull()->Area().Centre()) + Vec2{aside, 0};
  }
  static const Node& NodeOf(const Node& node) { return node; }
  static const Node& NodeOf(const Component& part) { return part.Host(); }
};

/// Fixture with a canvas for controls.
class ControlTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    canvas.Add<Canvas>();
  }

  static UIComponentFactory& Factory() { return UIComponentFactory::Instance(); }
  template <class T> T& Put(T& element, float x = 100, float y = -100) {
    element.Host().SetParent(&canvas);
    element.SetPosition(x, y);
    RunFrames(1);
    return element;
  }
  template <class T> T& FromLayout(const char* layout) { return Put(UIComponentFactory::Make<T>(layout)); }
  /// Returns an empty component of this size.
  static BaseUIComponent& Piece(float width, float height) { return Factory().CreateBaseComponent(width, height); }
  /// Presses on the component, moves by `pixels` to the right and releases.
  static void Drag(const auto& on, float pixels) {
    SendTouch(InputEvent::Press, on);
    SendTouch(InputEvent::Move, on, pixels / 2);
    SendTouch(InputEvent::Move, on, pixels);
    SendTouch(InputEvent::Release, on, pixels);
  }

  Node& canvas = Node::Create("canvas");
};

}  // namespace Halvo
