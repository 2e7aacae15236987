#include "engine/data/Curve.h"

#include <gtest/gtest.h>

#include "engine/data/JsonSerialization.h"

namespace Engine {
namespace {

TEST(CurveTest, PassesThroughItsKeys) {
  const Curve straight = *Curve::Parse("0,0 1,1"), peak = *Curve::Parse("0,0 0.6,1.1 1,1"),
              bent = *Curve::Parse("1,0,0,0 3,4,0,0");
  EXPECT_FLOAT_EQ(straight.At(0.3f), 0.3f);
  EXPECT_FLOAT_EQ(straight.At(-5), 0);
  EXPECT_FLOAT_EQ(straight.At(5), 1);
  EXPECT_FLOAT_EQ(peak.At(0.6f), 1.1f);
  EXPECT_LT(peak.At(0.62f), 1.1f);  // doesn't overshoot the peak
  EXPECT_LT(peak.At(0.58f), 1.1f);
  EXPECT_FLOAT_EQ(bent.At(2), 2);
  EXPECT_FLOAT_EQ(bent.At(1.5f), 0.625f);
  EXPECT_EQ(Curve().At(1), 0);
  EXPECT_EQ(FromJson<std::vector<Curve>>(ToJson(std::vector{peak, bent})), (std::vector{peak, bent}));
}

TEST(CurveTest, RejectsInvalidTexts) {
  for (const char* bad : {"", "0", "0,0 0,1", "1,0 0,1", "0,0,1", "0,x", "0,0;1,1", "0,nan"})
    EXPECT_FALSE(Curve::Parse(bad)) << bad;
}

TEST(CurveTest, ReadsSharedCurves) {
  EXPECT_GT(NamedSeconds("UIShowDuration"), 0);
  EXPECT_FLOAT_EQ(Curve::Named("UIShowEase").At(1), 1);
  EXPECT_FLOAT_EQ(Curve::Named("nothing").At(0.5f), 0.5f);
}

}  // namespace
}  // namespace Engine
