// Posing and painting skeletons whose slots are drawn one by one.
#include "engine/motion/Skeleton.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "tools/bench/Bench.h"

namespace Engine {
namespace {

constexpr int SKELETONS = 20, SLOTS = 40;
constexpr float FRAME = 1 / 30.f;

/// A chain of bones, each with a picture, that sways.
std::shared_ptr<SkeletonData> Worm() {
  auto data = std::make_shared<SkeletonData>();
  data->Images = std::make_shared<Atlas>();
  const auto texture = Texture::From(Picture(16, 16, {255, 255, 255, 255}));
  data->Images->Add(std::make_shared<Sprite>(Sprite{.Source = texture, .Pixels = {0, 0, 16, 16}}));
  data->ImageNames = {"part"};
  auto& skin = data->Skins.emplace_back();
  skin.Name = "default";
  auto& sway = data->AllAnimations.emplace_back();
  sway.Name = "sway";
  sway.Length = 2;
  for (int i = 0; i < SLOTS; ++i) {
    const std::string name = "part" + std::to_string(i);
    data->Bones.push_back({name, i - 1, {0.1f, 0}, 1});
    data->Slots.push_back({name, i, 0});
    skin.Attachments.push_back({i, 0, "", Affine::From({0.05f, 0}, {1, 1}, 5), {0.2f, 0.2f}});
    sway.Timelines.push_back({SkeletonData::Timeline::Turn, i, {{0, {-5}}, {1, {5}, Ease::InOutQuad}, {2, {-5}}}});
  }
  return data;
}

/// The same matrices and vertices, and nothing else: for each slot a bone, what hangs on it, its own node, the camera.
class Bare {
 public:
  void Step(float dt) {
    _vertices.clear();
    _indices.clear();
    for (int i = 0; i < SKELETONS; ++i) {
      Affine bone;
      for (float& turn : _turns[i]) {
        turn += dt;
        bone = bone * Affine::From({0.1f, 0}, {1, 1}, turn);
        const Affine place = _camera * (_node * (bone * _hangs));
        const auto first = uint32_t(_vertices.size());
        for (const Vec2 corner : {Vec2{-0.1f, -0.1f}, Vec2{0.1f, -0.1f}, Vec2{0.1f, 0.1f}, Vec2{-0.1f, 0.1f}}) {
          const Vec2 at = place(corner);
          _vertices.push_back({at.x, at.y, corner.x, corner.y, {255, 255, 255, 255}, {}});
        }
        for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) _indices.push_back(first + corner);
      }
    }
  }

 private:
  float _turns[SKELETONS][SLOTS] = {};
  Affine _hangs = Affine::From({0.05f, 0}, {1, 1}, 5);
  Affine _node{{100, 0}, {0, 100}, {5, 5}}, _camera{{0.002f, 0}, {0, 0.003f}, {0, 0}};
  std::vector<Painter::Vertex> _vertices;
  std::vector<uint32_t> _indices;
};

const Bench::Row SKELETON("skeletons", [] {
  Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  Node& all = Node::Create("all");
  auto& camera = Node::Create("camera", &all).Add<Camera>();
  constexpr int LAYER = 20;  // whatever else there is stays out of sight
  camera.Mask = 1u << LAYER;
  const auto data = Worm();
  std::vector<Skeleton*> skeletons;
  for (int i = 0; i < SKELETONS; ++i) {
    Node& node = Node::Create("worm", &all);
    node.Layer = LAYER;
    node.SetScale({100, 100});
    auto& skeleton = node.Add<Skeleton>();
    skeleton.Show(data);
    skeleton.Play(0, "sway", true);
    skeleton.Split();
    skeletons.push_back(&skeleton);
  }
  Painter painter;
  Bare bare;
  const auto ours = [&] {
    for (Skeleton* skeleton : skeletons) skeleton->Advance(FRAME);
    painter.Clear();
    DrawList::Paint(camera, nullptr, {1136, 640}, painter);
  };
  const auto result = Bench::Compare(ours, [&] { bare.Step(FRAME); });
  if (painter.Vertices().size() != SKELETONS * SLOTS * 4) throw std::runtime_error("some were not drawn");
  all.Destroy();
  World::Step(FRAME);
  return result;
});

}  // namespace
}  // namespace Engine
