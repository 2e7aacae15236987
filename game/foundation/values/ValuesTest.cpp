#include <gmock/gmock.h>

#include "engine/base/Random.h"
#include "game/foundation/isometric/Cell.h"
#include "game/foundation/values/Enum.h"
#include "game/foundation/values/Numbers.h"
#include "game/foundation/values/TextExtensions.h"

namespace TobuKit {
namespace {

TEST(Values, Enumerations) {
  using Isometric::Direction, Isometric::InnerOrder;
  EXPECT_EQ(EnumUtil<InnerOrder>::Size(), 3);
  EXPECT_EQ(EnumUtil<Direction>::Values[2], Direction::BackRight);
  EXPECT_EQ(int(EnumUtil<Direction>::From(9)), 9);
  EXPECT_TRUE(EnumExtension::HasFlag(Direction(3), Direction(2)));
  EXPECT_FALSE(EnumExtension::HasFlag(Direction(1), Direction(3)));
}

TEST(Values, Divisors) {
  EXPECT_EQ(Numeric::Gcd(12, 18), 6);
  EXPECT_EQ(Numeric::Gcd(0u, 7u), 7u);
  EXPECT_EQ(Numeric::Gcd(4, -6), -2);
  EXPECT_EQ(Numeric::Gcd(INT32_MIN, -1), -1);
}

TEST(Values, RandomNumbersAreNormallyDistributed) {
  Engine::Random::Seed(1);
  double sum = 0, squares = 0;
  const NormalDistribution distribution(2, 10);
  for (int i = 0; i < 20000; ++i) {
    const double value = distribution.Sample() - 10;
    sum += value;
    squares += value * value;
    const double between = NormalDistribution::Random(250, 750);
    ASSERT_TRUE(between >= 250 && between <= 750);
  }
  EXPECT_NEAR(sum / 20000, 0, 0.05);
  EXPECT_NEAR(squares / 20000, 2, 0.1) << "half of the square of sigma";
  EXPECT_EQ(NormalDistribution::Random(500, 500), 500);
}

TEST(Values, UnixTime) {
  EXPECT_EQ(UnixTimestamp::ToMilliseconds(UnixTimestamp::FromMilliseconds(1500.4)), 1500);
  EXPECT_EQ(UnixTimestamp::ToSeconds(UnixTimestamp::FromSeconds(-1.5)), -1.5);
}

TEST(Values, SimilarTexts) {
  EXPECT_EQ(LevenshteinDistance().Compute(std::string("flaw"), std::string("lawn")), 2);
  EXPECT_EQ(LevenshteinDistance().Compute(std::string(), std::string("abc")), 3);
  EXPECT_EQ(FuzzySearch::CalculateScore("abcd", "abce"), 0.75);
  EXPECT_EQ(FuzzySearch::CalculateScore("さくら", "さくの"), 1 - 1 / 3.);
  EXPECT_THAT(FuzzySearch::Search({"", "rose", "nose", "tulip"}, "rose", 0.7), testing::ElementsAre("rose", "nose"));
  EXPECT_THAT(FuzzySearch::Search({""}, "", 0), testing::ElementsAre());
}

TEST(Values, QuotedTexts) {
  const std::string quoted = StringExtension::Quote(R"(a "b" \)");
  EXPECT_EQ(quoted, R"("a \"b\" \")");
  EXPECT_EQ(StringExtension::Unquote(quoted), R"(a "b" \)");
  EXPECT_EQ(StringExtension::Unquote("\""), "\"");
}

}  // namespace
}  // namespace TobuKit
