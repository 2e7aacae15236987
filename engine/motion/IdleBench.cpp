// An idle frame, and the creation of many nodes.
#include <cmath>

#include "engine/motion/Motion.h"
#include "engine/scene/World.h"
#include "tools/bench/Bench.h"

namespace Engine {
namespace {

constexpr int NODES = 2000, TWEENS = 200, TIMERS = 200;
constexpr float FRAME = 1 / 30.f;

struct Swaying final : Component {
  float phase = 0, height = 0;
  void OnUpdate(float dt) override {
    phase += dt;
    height = phase * (2 - phase);
  }
};

class Crowd {
 public:
  Crowd() {
    for (int i = 0; i < NODES; ++i) {
      Node& node = Node::Create("one", &_all);
      node.Add<Swaying>();
      if (i < TWEENS) Motion::Move(node, {10, 20}, 0.7f).Loops(0);
      if (i < TIMERS) Every(node, 1e6, [] {});
    }
    for (int i = 0; i < 100; ++i) World::Step(FRAME);
  }
  ~Crowd() { _all.DestroyNow(); }

 private:
  Node& _all = Node::Create("crowd");
};

/// Reference: the same number of virtual calls and float operations, and nothing else.
class Reference {
 public:
  Reference() {
    for (int i = 0; i < NODES; ++i) _updated.push_back(std::make_unique<Leaf>());
    for (int i = 0; i < TWEENS; ++i) _moved.push_back(std::make_unique<Move>());
  }
  void Step(float dt) {
    for (auto& one : _updated) one->Update(dt);
    for (auto& one : _moved) one->Update(dt);
  }

 private:
  struct Updated {
    virtual ~Updated() = default;
    virtual void Update(float dt) = 0;
  };
  struct Leaf final : Updated {
    float phase = 0, height = 0;
    void Update(float dt) override {
      phase += dt;
      height = phase * (2 - phase);
    }
  };
  struct Move final : Updated {
    float time = 0;
    Vec2 from, to{10, 20}, at;
    void Update(float dt) override {
      time += dt;
      const float leg = std::floor(time / 0.7f), part = time / 0.7f - leg, p = int(leg) % 2 ? 1 - part : part;
      at = from + (to - from) * (p * (2 - p));
    }
  };
  std::vector<std::unique_ptr<Updated>> _updated, _moved;
};

const Bench::Row ALLOCATIONS("idle-allocations", 0, [] {
  const Crowd crowd;
  const size_t ours = Bench::Allocations([] {
    for (int i = 0; i < 100; ++i) World::Step(FRAME);
  });
  return Bench::Result{double(ours), 0};
});

const Bench::Row IDLE("idle-frame", 3, [] {
  const Crowd crowd;
  Reference reference;
  return Bench::Compare([] { World::Step(FRAME); }, [&] { reference.Step(FRAME); });
});

/// Creates ten times as many nodes as the reference does.
const Bench::Row GROWTH("clone-growth", 12, [] {
  Node& row = Node::Create("row");
  row.MakeTemplate();
  row.Add<Swaying>();
  for (int i = 0; i < 9; ++i) Node::Create("part", &row).Add<Swaying>();
  const auto play = [&](int nodes) {
    Node& all = Node::Create("all");
    for (int i = 0; i < nodes / 10; ++i) row.Clone(&all);
    World::Step(FRAME);
    all.Destroy();
    World::Step(FRAME);
  };
  const auto result = Bench::Compare([&] { play(10000); }, [&] { play(1000); });
  row.DestroyNow();
  return result;
});

}  // namespace
}  // namespace Engine
