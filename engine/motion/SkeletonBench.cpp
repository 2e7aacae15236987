// Posing and drawing skeletons whose slots are drawn separately.
#include "engine/motion/Skeleton.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "tools/bench/Bench.h"

namespace Engine {
namespace {

constexpr int SKELETONS = 10, SLOTS = 40;
constexpr float FRAME = 1 / 30.f;

/// A chain of bones with a picture each. It sways, blinks and talks on separate tracks, like the characters of the
/// town.
std::shared_ptr<SkeletonData> MakeChain() {
  auto data = std::make_shared<SkeletonData>();
  data->Images = std::make_shared<Atlas>();
  const auto texture = Texture::From(Picture(16, 16, {255, 255, 255, 255}));
  data->Images->Add(std::make_shared<Sprite>(Sprite{.Source = texture, .Pixels = {0, 0, 16, 16}}));
  data->ImageNames = {"part", "other"};
  auto& skin = data->Skins.emplace_back();
  skin.Name = "default";
  data->AllAnimations.resize(3);
  auto &sway = data->AllAnimations[0], &blink = data->AllAnimations[1], &talk = data->AllAnimations[2];
  sway.Name = "sway", blink.Name = "blink", talk.Name = "talk";
  sway.Length = blink.Length = talk.Length = 2;
  for (int i = 0; i < SLOTS; ++i) {
    const std::string name = "part" + std::to_string(i);
    data->Bones.push_back({name, i - 1, {0.1f, 0}, 1});
    data->Slots.push_back({name, i, 0});
    for (const int image : {0, 1}) {
      skin.Attachments.push_back({i, image, "", Affine::From({0.05f, 0}, {1, 1}, 5), {0.2f, 0.2f}});
    }
    sway.Timelines.push_back({SkeletonData::Timeline::Turn, i, {{0, {-5}}, {1, {5}, Ease::InOutQuad}, {2, {-5}}}});
  }
  for (const int eye : {30, 31}) {
    blink.Timelines.push_back({SkeletonData::Timeline::Image, eye, {{0, {0}}, {0.1f, {1}}, {0.2f, {0}}}});
  }
  for (const int lip : {32, 33, 34}) {
    talk.Timelines.push_back({SkeletonData::Timeline::Scale, lip, {{0, {1, 1}}, {1, {1, 1.2f}}, {2, {1, 1}}}});
    talk.Timelines.push_back({SkeletonData::Timeline::Image, lip, {{0, {0}}, {1, {1}}}});
  }
  return data;
}

/// Reference: computes the same quads with matrices only, and writes them into existing buffers. For each slot it
/// multiplies the transforms of bone, attachment, node and camera.
class Reference {
 public:
  Reference() {
    for (Piece& piece : _pieces) piece = {0, Affine::From({0.05f, 0}, {1, 1}, 5), {{100, 0}, {0, 100}, {5, 5}}};
  }
  void Step(float dt) {
    Painter::Vertex* vertex = _vertices.data();
    uint32_t *index = _indices.data(), first = 0;
    Affine bone;
    for (size_t i = 0; i < _pieces.size(); ++i) {
      Piece& piece = _pieces[i];
      piece.turn = piece.turn < 5 ? piece.turn + dt : -5;
      const Affine turned = Affine::From({0.1f, 0}, {1, 1}, piece.turn);
      bone = i % SLOTS ? bone * turned : turned;
      const Affine place = _camera * (piece.node * (bone * piece.hangs));
      for (const Vec2 corner : {Vec2{-0.1f, -0.1f}, Vec2{0.1f, -0.1f}, Vec2{0.1f, 0.1f}, Vec2{-0.1f, 0.1f}}) {
        const Vec2 at = place(corner);
        *vertex++ = {at.x, at.y, corner.x, corner.y, ~0u, 0};
      }
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) *index++ = first + corner;
      first += 4;
    }
  }

 private:
  struct Piece {
    float turn;
    Affine hangs, node;
  };
  std::array<Piece, SKELETONS * SLOTS> _pieces;
  Affine _camera{{0.002f, 0}, {0, 0.003f}, {0, 0}};
  std::array<Painter::Vertex, SKELETONS * SLOTS * 4> _vertices;
  std::array<uint32_t, SKELETONS * SLOTS * 6> _indices;
};

const Bench::Row SKELETON("skeletons", 3, [] {
  Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  Node& all = Node::Create("all");
  auto& camera = Node::Create("camera", &all).Add<Camera>();
  constexpr int LAYER = 20;  // layer of the skeletons; the camera shows no other
  camera.Mask = 1u << LAYER;
  const auto data = MakeChain();
  std::vector<Skeleton*> skeletons;
  for (int i = 0; i < SKELETONS; ++i) {
    Node& node = Node::Create("worm", &all);
    node.Layer = LAYER;
    node.SetScale({100, 100});
    auto& skeleton = node.Add<Skeleton>();
    skeleton.Show(data);
    skeleton.Play(0, "blink", true);
    skeleton.Play(1, "sway", true);
    skeleton.Play(2, "talk", true);
    skeleton.SplitIntoPieces();
    skeletons.push_back(&skeleton);
  }
  Painter painter;
  Reference reference;
  const auto ours = [&] {
    for (Skeleton* skeleton : skeletons) skeleton->Advance(FRAME);
    painter.Clear();
    DrawList::Paint(camera, nullptr, {1136, 640}, painter);
  };
  const auto result = Bench::Compare(ours, [&] { reference.Step(FRAME); });
  if (painter.Vertices().size() != SKELETONS * SLOTS * 4) throw std::runtime_error("some were not drawn");
  all.Destroy();
  World::Step(FRAME);
  return result;
});

}  // namespace
}  // namespace Engine
