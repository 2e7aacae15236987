#include "engine/motion/Particles.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct ParticlesTest : testing::Test {
  Node& node = Node::Create("effect");
  Particles& dust = node.Add<Particles>();

  ParticlesTest() {
    dust.Rate = 0;
    dust.Speed = 10;
    dust.Direction = 90;
  }
  ~ParticlesTest() override { node.DestroyNow(); }
  size_t After(int frames) {
    for (int i = 0; i < frames; ++i) World::Step(0.05);
    return dust.Live.size();
  }
};

TEST_F(ParticlesTest, EmitsAtItsRateAndInBursts) {
  dust.Rate = 20;
  dust.Bursts = {{0, 5}, {0.5f, 3}};
  dust.Delay = 0.12f;
  dust.Life = 9;
  EXPECT_EQ(After(5), 0);  // Play() wasn't called yet
  dust.Play();
  EXPECT_EQ(After(2), 0);
  EXPECT_EQ(After(1), 6);
  EXPECT_NEAR(dust.Live.front().Position.y, 0.3, 1e-4);
  EXPECT_EQ(After(10), 5 + 3 + 11);
  EXPECT_EQ(After(20), 5 + 3 + 20);  // the emission has ended
  dust.Play();
  dust.Limit = 30;
  EXPECT_EQ(After(20), 30);
}

TEST_F(ParticlesTest, StopsAndPauses) {
  auto& below = Node::Create("child", &node).Add<Particles>();
  below.Life = 0.2f;
  dust.Rate = 20;
  dust.Loops = true;
  dust.Life = 0.2f;
  dust.Play();
  EXPECT_EQ(After(50), 4);
  dust.Pause();
  const float age = dust.Live.front().Age;
  EXPECT_EQ(After(5), 4);
  EXPECT_EQ(dust.Live.front().Age, age);
  dust.Play();
  dust.Stop();
  EXPECT_EQ(After(1), 3);
  EXPECT_TRUE(dust.Alive());
  EXPECT_EQ(After(5), 0);
  EXPECT_FALSE(dust.Alive());
  below.Play();
  EXPECT_TRUE(dust.Alive());
}

}  // namespace
}  // namespace Engine
