// Measures the HUD's cost per frame: while the camera moves, while drops fly to their counters, and for new chat
// messages.
#include <hb.h>

#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "game/avatar/AvatarView.h"
#include "game/features/hud/Chat.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/drops/DropBurst.h"
#include "game/ui/effects/YREffectManager.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr float FRAME = 1 / 30.f;

void Play(int frames) {
  while (frames-- > 0) World::Step(FRAME);
}

class Hud {
 public:
  Hud() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
    _root = All.Add<MainPresenterMock>();
    Start(All, [this]() -> Task<> { _scene = co_await Scenes::Load("GlobalUI"); });
    while (!_root->IsLoadedScene(ProjectScene::GlobalUI())) World::Step(FRAME);
  }
  ~Hud() {
    All.Destroy();
    Start(World::GlobalOwner(), Scenes::Unload(_scene));
    Play(3);
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  template <class... A> void Call(MethodName method, A... with) {
    _root->PipeScene({ProjectScene::GlobalUI(), std::move(method), PipeCommand::List(std::move(with)...)}, false);
  }
  void Call(const PipeCommand& command) { _root->ReciprocateScene(command); }

  Node& All = Node::Create("stage");

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("hud" + std::to_string(getpid()));
  WeakRef<MainPresenterMock> _root;
  WeakRef<Scene> _scene;
};

// ---- Camera

/// Area with 20 talking players and 100 drops on the ground.
class Crowd : public Hud {
 public:
  Crowd() {
    constexpr int PEOPLE = 20, DROPS = 100;
    for (int i = 0; i < PEOPLE; ++i) {
      auto& avatar = *AvatarView::Make(&All).Get<AvatarView>();
      avatar.SetAreaAvatarMode();
      for (const char* line : {"こんにちは", "トマト、まっかだね！", "またね"}) avatar.ChatTalk(line);
      _people.push_back(avatar);
    }
    const auto coins = std::make_shared<DropData>();
    coins->Type = "coin";
    coins->Value = 99999;
    auto& burst = *World::FindComponent<DropBurst>();
    while (burst.DropCount() < DROPS) burst.ShowDropItem({coins}, 568, 200, 0, false);
    Play(45);
    if (burst.DropCount() < DROPS) throw std::logic_error("they have gone already");
  }

  /// Moves the camera as the area does in each frame.
  void Move() {
    _x += 3;
    _move.Args.resize(4);
    _move.Args[0] = Vec2{568, 320};
    _move.Args[1] = Vec3{_x, 0, 0};
    _move.Args[2] = 320.f;
    _move.Args[3] = Vec2();
    Call(_move);
    for (auto& avatar : _people) avatar->OnMoveCamera();
  }

 private:
  std::vector<WeakRef<AvatarView>> _people;
  PipeCommand _move{ProjectScene::GlobalUI(), "OnMoveCamera"};
  float _x = 0;
};

/// Heap allocations per camera move.
const Bench::Row ALLOCATIONS("camera-allocations", 0, [] {
  Crowd crowd;
  crowd.Move();
  return Bench::Result{double(Bench::Allocations([&] { crowd.Move(); })), 0};
});

// ---- Drops

/// Garden with 800 sprites.
class Garden : public Hud {
 public:
  Garden() {
    Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
    auto& camera = Node::Create("eye", &All).Add<Camera>();
    camera.HalfHeight = 640;
    const auto picture = Resources::Get<Sprite>("garden/tomato-4");
    for (int i = 0; i < 800; ++i) {
      Node& thing = Node::Create("thing", &All);
      thing.SetPosition({float(i % 40) * 50 - 1000, float(i / 40) * 50 - 500, 0});
      thing.Add<SpriteRenderer>().Image = picture;
    }
    auto& effects = YREffectManager::Instance();
    effects.Initialize();
    Start(effects, [&effects]() -> Task<> { co_await effects.Load(); });
    while (!effects.IsLoaded()) World::Step(FRAME);
    Call("WillEnterArea", true);
    Call("DidEnterArea", nullptr, "");
    Play(90);
  }
  ~Garden() {
    YREffectManager::Instance().Host().Destroy();
    Window::Close();
  }

  /// Drops 150 icons.
  void Earn() {
    DropBurst::Drops drops;
    for (const char* type : {"coin", "tesselCoin", "garden", "stamina"}) {
      const auto drop = std::make_shared<DropData>();
      drop->Type = type;
      drop->Value = type == std::string_view("coin") ? 39999 : 9999;
      drops.push_back(drop);
    }
    Call("ShowDropItem", drops, 568, 200, 0, false);
  }
};

/// Longest frame while drops fall and fly. The first time isn't measured.
const Bench::Row STALL("drops-stall", 1.5, [] {
  constexpr int FRAMES = 360;
  Garden garden;
  garden.Earn();
  Play(FRAMES);
  return Bench::MeasureLongestFrame([&](auto& frame) {
    garden.Earn();
    for (int i = 0; i < FRAMES; ++i) frame();
  });
});

// ---- Chat

/// Compares adding a message to a full history to shaping all its texts.
const Bench::Row LINE("chat-line", 2, [] {
  constexpr size_t LINES = ChatTalkListView::HISTORY_MAX_COUNT;
  Hud hud;
  World::FindComponent<Chat>()->ShowTalkList();
  auto& list = *World::FindComponent<ChatTalkListView>();
  AreaUserTalkData talk;
  talk.Name = "まめたろう";
  int tomatoes = 0;
  const auto say = [&] {
    talk.Message = "トマトが " + std::to_string(++tomatoes) + "こ みのったよ";
    list.UpdateData(talk);
  };
  for (size_t i = 0; i < LINES; ++i) say();

  const FontFace& face = *Font::Named("house").Faces.front();
  hb_buffer_t* const buffer = hb_buffer_create();
  const std::string line = talk.Name + "：" + talk.Message;
  const auto shape = [&] {
    for (size_t i = 0; i < LINES; ++i) {
      hb_buffer_clear_contents(buffer);
      hb_buffer_add_utf8(buffer, line.data(), int(line.size()), 0, -1);
      hb_buffer_guess_segment_properties(buffer);
      hb_shape(face.HarfBuzzFont, buffer, nullptr, 0);
    }
  };
  const Bench::Result result = Bench::Compare(say, shape);
  hb_buffer_destroy(buffer);
  return result;
});

}  // namespace
}  // namespace Halvo
