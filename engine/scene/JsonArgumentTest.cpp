#include "engine/scene/JsonArgument.h"

#include <gtest/gtest.h>

#include "engine/data/Described.h"

namespace Engine {
namespace {

TEST(JsonArgument, ThereAndBack) {
  const std::string text = R"({"b":[1,2.5,true,null,"x",{}],"a":-7})";
  const auto argument = FromJson<Argument>(text);
  EXPECT_EQ(ToJson(argument), text);
  const auto map = argument.As<Argument::Map>();
  EXPECT_EQ(map.Find("a")->As<int>(), -7);
  EXPECT_EQ(map.Find("b")->As<std::vector<Argument>>().at(4).As<std::string>(), "x");
  EXPECT_EQ(ToJson(std::vector<Argument>{Vec2(1, 2), nullptr}), "[[1,2],null]");
  EXPECT_THROW(ToJson(Argument(std::make_shared<Record>())), CallError);
}

}  // namespace
}  // namespace Engine
