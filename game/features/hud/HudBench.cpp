// The area's camera moves while twenty players talk and a hundred things that were earned lie there: what that takes
// from the heap.
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "game/avatar/AvatarView.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/drops/DropBurst.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr float FRAME = 1 / 30.f;
constexpr int PEOPLE = 20, DROPS = 100;

class Stage {
 public:
  Stage() {
    AddRender(Kinds::All());
    AddUi(Kinds::All());
    AddMotion(Kinds::All());
    AddSound(Kinds::All());
    _root = _all.Add<MainPresenterMock>();
    Start(_all, [this]() -> Task<> { _scene = co_await Scenes::Load("GlobalUI"); });
    while (!_root->IsLoadedScene(ProjectScene::GlobalUI())) World::Step(FRAME);
    for (int i = 0; i < PEOPLE; ++i) {
      auto& avatar = *AvatarView::Make(&_all).Get<AvatarView>();
      avatar.SetAreaAvatarMode();
      for (const char* line : {"こんにちは", "トマト、まっかだね！", "またね"}) avatar.ChatTalk(line);
      _people.push_back(avatar);
    }
    const auto coins = std::make_shared<DropData>();
    coins->Type = "coin";
    coins->Value = 99999;
    auto& burst = *World::First<DropBurst>();
    while (burst.DropCount() < DROPS) burst.ShowDropItem({coins}, 568, 200, 0, false);
    for (int i = 0; i < 45; ++i) World::Step(FRAME);
    if (burst.DropCount() < DROPS) throw std::logic_error("they have gone already");
  }
  ~Stage() {
    _all.Destroy();
    Start(World::Root(), Scenes::Unload(_scene));
    for (int i = 0; i < 3; ++i) World::Step(FRAME);
  }

  /// As the area does in each frame.
  void Move() {
    _x += 3;
    _move.Args.resize(4);
    _move.Args[0] = Vec2{568, 320};
    _move.Args[1] = Vec3{_x, 0, 0};
    _move.Args[2] = 320.f;
    _move.Args[3] = Vec2();
    _root->ReciprocateScene(_move);
    for (auto& avatar : _people) avatar->OnMoveCamera();
  }

 private:
  Node& _all = Node::Create("stage");
  Ref<MainPresenterMock> _root;
  Ref<Scene> _scene;
  std::vector<Ref<AvatarView>> _people;
  PipeCommand _move{ProjectScene::GlobalUI(), "OnMoveCamera"};
  float _x = 0;
};

const Bench::Row ALLOCATIONS("camera-allocations", [] {
  Stage stage;
  stage.Move();
  return Bench::Result{double(Bench::Allocations([&] { stage.Move(); })), 0};
});

}  // namespace
}  // namespace Halvo
