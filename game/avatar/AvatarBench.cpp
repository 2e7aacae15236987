// Measures loading an avatar and animating twenty.
#include "engine/async/Background.h"
#include "engine/data/CompressedPicture.h"
#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr float FRAME = 1 / 30.f;
constexpr int LAYER = 21;  // hides everything else from the camera

/// Caches all files in memory.
class KeptSheets final : public IAvatarLoader {
 public:
  std::map<std::string, Bytes> Files;  // encoded pictures

  Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool isLow) override {
    auto& file = _bins[id];
    if (file.empty()) {
      file = co_await _folder.LoadAvatarPartsBin(category, id, isLow);
      Files[id] = PartSheet::Read(file)->File;
    }
    co_return file;
  }
  Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool isLow) override {
    return _folder.LoadFacepartsBin(category, code, isLow);
  }
  Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                             bool isLow) override {
    auto& file = Files[code];
    if (file.empty()) file = (co_await _folder.LoadAvatarItemContent(category, code, isLow))->ToPng();
    const auto read =
        Background([file = Bytes(file)] { return std::make_shared<const Picture>(*Picture::FromPng(file)); });
    co_return co_await read;
  }
  Task<Bytes> LoadAnimal(Animal what, std::string code) override { return _folder.LoadAnimal(what, code); }
  Task<std::shared_ptr<const Picture>> LoadAnimalSheet(std::string code) override {
    return _folder.LoadAnimalSheet(code);
  }
  Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte) override {
    return _folder.LoadSkel(category, id, useUpdateAddByte);
  }
  Task<std::vector<std::shared_ptr<const Picture>>> LoadNpc(std::string code, bool isLow) override {
    return _folder.LoadNpc(code, isLow);
  }

 private:
  FolderAvatarLoader _folder;
  std::map<std::string, Bytes> _bins;
};

void SetLayer(Node& node) {
  node.Layer = LAYER;
  for (Node* child = node.FirstChild(); child; child = child->NextSibling()) SetLayer(*child);
}

/// Avatars in front of a camera.
class Stage {
 public:
  KeptSheets Sheets;
  Node& All = Node::Create("all");

  Stage() {
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
    AvatarCreator::SetLoader(&Sheets);
    _camera = Node::Create("camera", &All).Add<Camera>();
    _camera->Mask = 1u << LAYER;
  }
  ~Stage() {
    All.Destroy();
    World::Step(FRAME);
    AvatarCreator::SetLoader(nullptr);
  }

  void Frame() {
    World::Step(FRAME);
    _painter.Clear();
    DrawList::Paint(*_camera, nullptr, {1136, 640}, _painter);
  }
  /// Loads an avatar and passes each frame that it takes to `frame`.
  AvatarView& Dress(const std::function<void()>& frame) {
    auto data = std::make_shared<AvatarData>();
    data->Code = "bench" + std::to_string(++_count);
    data->Body = std::make_shared<BodyData>();
    data->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*data);
    data->Body->Item = {"cloth_other_top-stripes_standard",  "cloth_body_standard-overall_bg_1711",
                        "cloth_foot_standard-boots_kh_1711", "cloth_wig_curl-_-2010_hill",
                        "cloth_head_straw_pk_2010",          "cloth_other_standard-scarf_kh_1711",
                        "cloth_other_glasses-_-2010_hill",   "cloth_other_backpack-_-2010_hill",
                        "cloth_other_badge_gr_2010",         "cloth_other_hand_fix-umbrella_wh_2010"};
    AvatarCreator creator;
    AvatarView& view = creator.CreateView(AvatarView::Make(), data, &All, false);
    bool isDone = false;
    Start(view, [&]() -> Task<> {
      co_await creator.SetAvatarTextures(true, false, true);
      isDone = true;
    });
    while (!isDone) frame();
    SetLayer(view.Host());
    view.UpdateScale(180);
    return view;
  }

 private:
  WeakRef<Camera> _camera;
  Painter _painter;
  int _count = 0;
};

/// Composing an avatar, compared to decoding the same sheets and packing their pixels once.
const Bench::Row BUILD("avatar-build", 1.5, [] {
  Stage stage;
  const auto frame = [] { World::Step(FRAME); };
  stage.Dress(frame).Host().Destroy();
  return Bench::Compare([&] { stage.Dress(frame).Host().Destroy(); },
                        [&] {
                          for (const auto& [code, file] : stage.Sheets.Files) {
                            CompressedPicture(*Picture::FromPng(file));
                          }
                        });
});

/// Longest frame while an avatar is loaded beside ten moving ones.
const Bench::Row STALL("avatar-stall", 1.5, [] {
  Stage stage;
  for (int i = 0; i < 10; ++i) stage.Dress([] { World::Step(FRAME); }).Move();
  constexpr int TURNS = 40;  // loading takes few and short frames, so a single delay by another thread counts much
  return Bench::MeasureLongestFrame([&](auto& frame) { stage.Dress(frame).Host().Destroy(); }, TURNS);
});

/// The minimal work per frame of an action: a matrix for each moving part of the visible view.
class Bare {
 public:
  static constexpr size_t PEOPLE = 20, PARTS = 21;
  void Step() {
    for (size_t i = 0; i < _poses.size(); ++i) {
      Pose& pose = _poses[i];
      pose.turn = pose.turn < 30 ? pose.turn + 1 : -30;
      _places[i] = _view * Affine::From(pose.at, pose.scale, pose.turn);
    }
  }

 private:
  struct Pose {
    Vec2 at{0.1f, 0.2f}, scale{1, 1};
    float turn = 0;
  };
  std::array<Pose, PEOPLE * PARTS> _poses;
  std::array<Affine, PEOPLE * PARTS> _places;
  Affine _view{{180, 0}, {0, 180}, {5, 5}};
};

void Crowd(Stage& stage) {
  for (size_t i = 0; i < Bare::PEOPLE; ++i) stage.Dress([] { World::Step(FRAME); }).Move();
  for (int i = 0; i < 40; ++i) stage.Frame();  // waits until every animation frame was calculated
}

const Bench::Row STEP("avatar-step", 3, [] {
  Stage stage;
  Crowd(stage);
  Bare bare;
  return Bench::Compare([] { TimelineActionPlayer::Instance().ApplyAction(); }, [&] { bare.Step(); }, 200);
});

const Bench::Row ALLOCATIONS("avatar-step-allocations", 0, [] {
  Stage stage;
  Crowd(stage);
  return Bench::Result{double(Bench::Allocations([] {
                         for (int i = 0; i < 40; ++i) TimelineActionPlayer::Instance().ApplyAction();
                       })),
                       0};
});

}  // namespace
}  // namespace Halvo
