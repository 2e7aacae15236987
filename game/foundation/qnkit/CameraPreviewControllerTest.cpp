#include "game/foundation/qnkit/CameraPreviewController.h"

#include <gtest/gtest.h>

#include "engine/ui/Input.h"

using namespace Engine;

TEST(CameraPreviewController, PansAndZooms) {
  Camera& camera = Node::Create("preview").Add<Camera>();
  camera.Host().SetPosition({0, 0, -0.06f});
  QNKit::CameraPreviewController controller(camera);
  const auto drag = [&](Vec2 to) {
    Input::QueueEvent({.Action = InputEvent::Move, .Position = to});
    World::Step(0.03);
    controller.Update(0);
  };
  Input::QueueEvent({.Action = InputEvent::Press, .Position = {100, 100}});
  drag({110, 100});
  drag({120, 100});
  EXPECT_EQ(controller.Pivot, Vec3()) << "without the keys nothing moves";
  for (const int key : {0x400000E2, 0x400000E7}) Input::QueueEvent({.Action = InputEvent::KeyDown, .Code = Key(key)});
  drag({130, 90});
  EXPECT_NEAR(controller.Pivot.x, -10, 0.01);
  EXPECT_NEAR(controller.Pivot.y, 10, 0.01);
  EXPECT_NEAR(camera.Host().Position().x, -10, 0.01);

  controller.IsEditorEventControll = true;
  const float before = camera.HalfHeight;
  controller.Update(1);
  EXPECT_NEAR(camera.HalfHeight, before * 0.85f, 0.01);
  World::Close();
}
