#include "game/core/services/JsonUtility.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/core/records/SharedData.h"

using namespace Halvo;

struct Inner : Record {
  int32_t Number = 0;
  void Describe(auto& field) { field("number", Number); }
};

enum class Side { Left, Right };
constexpr auto EnumNames(Side) { return std::array{"left", "right"}; }

struct Everything : ResponseData {
  std::string text = "before";
  bool flag = true;
  double real = 0;
  int64_t wide = 0;
  int32_t small = 0, quiet = 0;
  uint32_t positive = 0;
  std::optional<bool> maybe = true;
  std::optional<int32_t> maybeNumber = 1;
  std::vector<std::string> texts;
  std::vector<int32_t> numbers;
  OrderedMap<int32_t> counts;
  OrderedMap<std::shared_ptr<Inner>> inners;
  DataList<Inner> list;
  std::shared_ptr<Inner> inner;
  Side side = Side::Right;
  std::optional<Side> maybeSide;

  void Describe(auto& field) {
    field("text", text);
    field("flag", flag);
    field("real", real);
    field("wide", wide);
    field("small", small);
    field("quiet", quiet, MixedTypes);
    field("positive", positive);
    field("maybe", maybe);
    field("maybeNumber", maybeNumber);
    field("texts", texts);
    field("numbers", numbers);
    field("counts", counts);
    field("inners", inners);
    field("list", list);
    field("inner", inner);
    field("side", side);
    field("maybeSide", maybeSide);
  }
};

TEST(JsonUtility, ConvertsCompatibleValues) {
  struct Case {
    const char* json;
    bool (*holds)(const Everything&);
    int errors;  // number of log messages
  };
  for (auto& [json, holds, errors] : std::vector<Case>{
           {R"({"text":null})", [](auto& e) { return e.text == "before"; }, 0},
           {R"({"text":"now","flag":false,"real":2,"wide":5000000000})",
            [](auto& e) { return e.text == "now" && !e.flag && e.real == 2 && e.wide == 5'000'000'000; }, 0},
           {R"({"text":12})", [](auto& e) { return e.text == "12"; }, 1},
           {R"({"text":["a"]})", [](auto& e) { return e.text == "a"; }, 1},
           {R"({"text":[],"flag":[],"small":[],"maybe":[],"maybeNumber":[]})",
            [](auto& e) { return e.text == "before" && !e.flag && e.small == 0 && !e.maybe && !e.maybeNumber; }, 0},
           {R"({"flag":"yes"})", [](auto& e) { return e.flag; }, 1},
           {R"({"wide":2.5})", [](auto& e) { return e.wide == 0; }, 1},
           {R"({"small":2.5,"positive":4294967297})", [](auto& e) { return e.small == 2 && e.positive == 1; }, 1},
           {R"({"small":" 12 "})", [](auto& e) { return e.small == 12; }, 1},
           {R"({"quiet":"12"})", [](auto& e) { return e.quiet == 12; }, 0},
           {R"({"small":"many"})", [](auto& e) { return e.small == 0; }, 2},
           {R"({"texts":"a","numbers":[1,2.5]})",
            [](auto& e) {
              return e.texts == std::vector<std::string>{"a"} && e.numbers == std::vector{1, 2};
            },
            2},
           {R"({"counts":{"b":1,"a":2},"inners":{"x":{"number":3}}})",
            [](auto& e) { return e.counts.begin()->first == "b" && (*e.inners.Find("x"))->Number == 3; }, 0},
           {R"({"counts":5})", [](auto& e) { return e.counts.empty(); }, 1},
           {R"({"list":{"number":3},"inner":7})",
            [](auto& e) { return e.list[0]->Number == 3 && e.inner->Number == 0; }, 1},
           {R"({"list":[null,{"number":3}],"inners":{"x":null},"texts":[null,"a"],"counts":{"a":null}})",
            [](auto& e) { return e.list.size() == 1 && e.inners.empty() && e.texts.size() == 1 && e.counts.empty(); },
            0},
           {R"({"side":0,"maybeSide":1})", [](auto& e) { return e.side == Side::Left && e.maybeSide == Side::Right; },
            0},
           {R"({"side":-1,"maybeSide":2})", [](auto& e) { return e.side == Side::Left && e.maybeSide == Side::Left; },
            2},
           {R"({"side":null})", [](auto& e) { return e.side == Side::Right && !e.maybeSide; }, 0},
           {R"([])", [](auto& e) { return e.text == "before"; }, 0},
       }) {
    int logged = 0;
    const auto listen = Engine::Log::Listen([&](const LogEntry&) { ++logged; });
    Everything e;
    JsonUtility::Parse(*Json::Parse(json), e);
    EXPECT_TRUE(holds(e)) << json;
    EXPECT_EQ(logged, errors) << json;
  }
}

TEST(JsonUtility, RejectsElementsOfAnotherType) {
  Everything e;
  EXPECT_THROW(JsonUtility::Parse(*Json::Parse(R"({"text":"now","texts":["a",1],"counts":{"a":1}})"), e),
               JsonMappingError);
  EXPECT_EQ(e.text, "now");
  EXPECT_TRUE(e.counts.empty());
}

TEST(JsonUtility, FindsListsInResponses) {
  Everything e;
  JsonUtility::Parse(*Json::Parse(R"({"quest":{"add":[{}]},"inner":{"number":1}})"), e);
  EXPECT_FALSE(e.Lists);
  JsonUtility::Parse(
      *Json::Parse(R"({"quest.complete":[{"drops":[{"value":5}]}],"user.stamina.update":{"type":"level"}})"), e);
  ASSERT_TRUE(e.Lists);
  const DropData& drop = *e.Lists->QuestComplete[0]->Drops[0];
  EXPECT_TRUE(drop.Value == 5 && drop.BaseItemData::Value == 5);  // both fields are read from "value"
  EXPECT_EQ(e.Lists->UserStaminaUpdate[0]->Type, "level");
}
