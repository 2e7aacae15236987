#include "engine/base/Values.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(OrderedMap, KeepsInsertionOrder) {
  OrderedMap<int> map;
  OrderedMap<int, int> numbers;
  for (int i = 0; i < 1000; ++i) {
    const std::string key = "k" + std::to_string(i * 7919 % 1000);
    map[key] = i;
    numbers[i * 64] = i;
    ASSERT_EQ(*map.Find(std::string_view(key)), i);
    ASSERT_EQ(*numbers.Find(i * 64), i);
  }
  map["k0"] = -1;  // the entry keeps its position
  EXPECT_EQ(*map.begin(), (std::pair<std::string, int>("k0", -1)));
  EXPECT_TRUE(map.Remove("k0") && !map.Remove("k0") && !map.Has("k0") && map.Has("k999"));
  EXPECT_EQ(map.begin()->first, "k919");
  int expected = 1;
  for (auto& [key, value] : map) ASSERT_EQ(value, expected++);
  map.clear();
  EXPECT_TRUE(map.empty() && !map.Has("k1"));

  OrderedMap<int> few{{"b", 1}, {"a", 2}, {"b", 3}};
  EXPECT_EQ(few, (OrderedMap<int>{{"b", 3}, {"a", 2}}));
  EXPECT_NE(few, (OrderedMap<int>{{"a", 2}, {"b", 3}}));
}

}  // namespace
}  // namespace Engine
