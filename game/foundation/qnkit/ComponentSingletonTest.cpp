#include "game/foundation/qnkit/ComponentSingleton.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Keeper : QNKit::ComponentSingleton<Keeper> {
  int awakes = 0;
  void OnAwake() override { ++awakes; }
};

TEST(ComponentSingleton, ExistsOnce) {
  EXPECT_FALSE(Keeper::HasInstance());
  auto& hidden = Node::Create("hidden");
  hidden.SetActive(false);
  hidden.Add<Keeper>();
  Keeper& keeper = Keeper::Instance();  // doesn't find the inactive component
  EXPECT_EQ(keeper.Host().Name, "_Singleton (anonymous namespace).Keeper");
  keeper.Host().SetActive(false);
  keeper.Host().SetActive(true);
  EXPECT_EQ(keeper.awakes, 1);

  const WeakRef<Node> seen = hidden;
  hidden.SetActive(true);
  EXPECT_FALSE(seen);  // the component's whole node was destroyed
  EXPECT_EQ(&Keeper::Instance(), &keeper);
  EXPECT_EQ(&Keeper::CreateInstance(), &keeper);

  keeper.Host().Destroy();
  EXPECT_FALSE(Keeper::HasInstance());
  auto& next = Node::Create("placed").Add<Keeper>();
  EXPECT_EQ(&Keeper::Instance(), &next);
  EXPECT_EQ(next.awakes, 1);
  World::Close();
}

/// Singleton whose class overrides OnEnable.
struct Busy : QNKit::ComponentSingleton<Busy> {
  int awakes = 0, enabled = 0;
  void OnAwake() override { ++awakes; }
  void OnEnable() override { enabled += awakes; }
};

TEST(ComponentSingleton, RegistersClassesThatOverrideOnEnable) {
  Node& hidden = Node::Create("hidden");
  hidden.SetActive(false);
  const WeakRef<Busy> later = hidden.Add<Busy>();
  WeakRef<Busy> first = Node::Create("first").Add<Busy>();
  EXPECT_TRUE(Busy::HasInstance() && first->awakes == 1 && first->enabled == 1);
  first->Host().DestroyNow();
  hidden.SetActive(true);
  EXPECT_TRUE(Busy::HasInstance() && later->awakes == 1 && later->enabled == 1);
  Node::Create("second").Add<Busy>();
  EXPECT_EQ(&Busy::Instance(), later.Get());
  World::Close();
}

}  // namespace
