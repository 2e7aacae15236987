#include "engine/scene/JsonCallValue.h"

#include <gtest/gtest.h>

#include "engine/data/JsonSerialization.h"

namespace Engine {
namespace {

TEST(JsonCallValue, RoundTrips) {
  const std::string text = R"({"b":[1,2.5,true,null,"x",{}],"a":-7})";
  const auto argument = FromJson<CallValue>(text);
  EXPECT_EQ(ToJson(argument), text);
  const auto map = argument.As<CallValue::Map>();
  EXPECT_EQ(map.Find("a")->As<int>(), -7);
  EXPECT_EQ(map.Find("b")->As<std::vector<CallValue>>().at(4).As<std::string>(), "x");
  EXPECT_EQ(ToJson(std::vector<CallValue>{Vec2(1, 2), nullptr}), "[[1,2],null]");
  EXPECT_THROW(ToJson(CallValue(std::make_shared<Record>())), CallError);
}

}  // namespace
}  // namespace Engine
