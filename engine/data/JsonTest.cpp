#include "engine/data/Json.h"

#include <gtest/gtest.h>

#include "engine/data/JsonSerialization.h"

namespace Engine {
namespace {

void Copy(JsonWriter& to, const Json& from) {
  switch (from.GetKind()) {
    case Json::Kind::None: return to.Null();
    case Json::Kind::Bool: return to.Bool(from.Bool());
    case Json::Kind::Integer: return to.Integer(from.Integer());
    case Json::Kind::Real: return to.Number(from.Number());
    case Json::Kind::Text: return to.Text(from.Text());
    case Json::Kind::List:
      to.BeginList();
      for (auto& value : from.List()) Copy(to, value);
      return to.EndList();
    case Json::Kind::Map:
      to.BeginMap();
      for (auto& [key, value] : from.Map()) to.Key(key), Copy(to, value);
      return to.EndMap();
  }
}

std::string RoundTrips(std::string text) {
  const JsonRef json = Json::Parse(std::move(text));
  if (!json) return "bad";
  JsonWriter writer;
  Copy(writer, *json);
  return writer.Take();
}

TEST(Json, RoundTrips) {
  const std::vector<std::pair<std::string, std::string>> cases{
      {" { \"b\" : [ 1 , -2.50, true, null, [], {} ] , \"a\" : \"\" } ", R"({"b":[1,-2.5,true,null,[],{}],"a":""})"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},  // position of the first "a", value of the last
      {"[1,2,],", "bad"},
      {"[1,{\"a\":2,},]", R"([1,{"a":2}])"},
      {"[2.0,1e2,1E20,0.1,1.7976931348623157e308]", "[2,100,1E+20,0.1,1.7976931348623157E+308]"},
      {"[0.00001,0.3333333333333333,-0.0]", "[1E-05,0.33333333333333331,0]"},
      {"[9223372036854775807,-9223372036854775808]", "[9223372036854775807,-9223372036854775808]"},
      {"[9223372036854775808,123456789012345678901]", "[9.2233720368547758E+18,1.2345678901234568E+20]"},
      {R"(["庭🌱\u5ead\ud83c\udf31\n\"\/","a\\b"])", R"(["\u5ead\ud83c\udf31\u5ead\ud83c\udf31\n\"/","a\\b"])"},
      {R"(["\ud83c","\udf31b","\ud83c\ud83c\udf31","\\ud83c"])",
       R"(["\ufffd","\ufffdb","\ufffd\ud83c\udf31","\\ud83c"])"},
      {R"({"\u0061\t":1,"a\t":2,"":3})", R"({"a\t":2,"":3})"},
      {"", "bad"},
      {" ", "bad"},
      {"<html>", "bad"},
      {"[1", "bad"},
      {"[1]x", "bad"},
      {"{\"a\"}", "bad"},
      {"nul", "bad"},
      {"[1e999]", "bad"},
      {"\"\xC0\x80\"", "bad"},
      {"[01]", "bad"},
      {"5", "5"},
      {"null", "null"}};
  for (auto& [text, expected] : cases) EXPECT_EQ(RoundTrips(text), expected) << text;
}

TEST(Json, RealNumbersAreExact) {
  for (const double value : {0.1 + 0.2, 1 / 3., 5e-324, 2.2250738585072011e-308, 123456.789012345678, 1e23, 8.5e-17}) {
    JsonWriter writer;
    writer.Number(value);
    EXPECT_EQ(Json::Parse(writer.Written() + ' ')->Number(), value) << writer.Written();
  }
}

TEST(Json, DepthIsLimited) {
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_TRUE(Json::Parse(nested(Json::MAX_DEPTH)));
  EXPECT_FALSE(Json::Parse(nested(Json::MAX_DEPTH + 1)));
  EXPECT_FALSE(Json::Parse(std::string(1 << 20, '[')));
}

TEST(Json, ErrorsNameTheLine) {
  std::string fault;
  EXPECT_FALSE(Json::Parse("{\n\"a\":1,\n\"b\" 2}", &fault));
  EXPECT_EQ(fault.substr(0, 7), "line 3:") << fault;
}

TEST(Json, ReadingMissingValuesIsSafe) {
  const JsonRef json = Json::Parse(R"({"a":[1,"x"],"b":2.5,"c":null})");
  const Json& root = *json;
  EXPECT_EQ(root["a"][1].Text(), "x");
  EXPECT_EQ(root["a"][7]["x"].Integer(-1), -1);
  EXPECT_EQ(root["b"].Integer(), 0);
  EXPECT_EQ(root["a"][size_t(0)].Number(), 1.0);
  EXPECT_TRUE(root["c"].IsNull() && root["none"].IsNull() && root[3].IsNull() && root["b"].List().empty());
  const JsonRef part(json, &root["a"]);  // keeps the document alive
  EXPECT_EQ(part->List().size(), 2u);
}

TEST(Json, LargeObjectsMayRepeatKeys) {
  std::string text = "{";
  for (int i = 0; i < 200000; ++i) text += "\"key" + std::to_string(i % 100000) + "\":" + std::to_string(i) + ',';
  const JsonRef json = Json::Parse(text + '}');
  ASSERT_EQ(json->Map().size(), 100000u);
  EXPECT_EQ(json->Map()[5].Key, "key5");
  EXPECT_EQ(json->Map()[5].Value.Integer(), 100005);
}

// ---- Serialization

enum class Season { Spring, Summer };
constexpr auto EnumNames(Season) { return std::array{"spring", "summer"}; }

struct Pot {
  int Size = 1;
  void Describe(auto& field) { field("size", Size); }
  bool operator==(const Pot&) const = default;
};

struct PlantBase : Record {
  std::string Code = "seed";
  void Describe(auto& field) { field("code", Code); }
};

struct Plant : PlantBase {
  Season When = Season::Spring;
  std::optional<int> Water;
  std::vector<std::shared_ptr<Plant>> Cuttings;
  OrderedMap<Pot> Pots;
  Vec2 At;
  Colour Tint;
  std::vector<bool> Flags;
  float Height = 0.1f;
  uint8_t Level = 0;

  void Describe(auto& field) {
    PlantBase::Describe(field);
    field("when", When);
    field("water", Water);
    field("cuttings", Cuttings);
    field("pots", Pots);
    field("at", At);
    field("tint", Tint);
    field("flags", Flags, Optional);
    field("height", Height);
    field("level", Level);
  }
};

TEST(Described, RoundTrips) {
  const std::string text =
      R"({"code":"rose","when":1,"water":3,"cuttings":[{"code":"bud","when":0,"water":null,"cuttings":[],"pots":{},)"
      R"("at":[0,0],"tint":"#FFFFFF","flags":[],"height":0.1,"level":0}],"pots":{"z":{"size":2},"a":{"size":3}},)"
      R"("at":[1.5,-2],"tint":"#FF000080","flags":[true,false],"height":0.3,"level":255})";
  const auto plant = FromJson<std::shared_ptr<Plant>>(text);
  EXPECT_EQ(plant->Code, "rose");
  EXPECT_EQ(plant->When, Season::Summer);
  EXPECT_EQ(plant->Pots, (OrderedMap<Pot>{{"z", {2}}, {"a", {3}}}));
  EXPECT_EQ(plant->At, Vec2(1.5, -2));
  EXPECT_EQ(ToJson(plant), text);
}

TEST(Described, MissingFieldsKeepTheirValueAndErrorsNameThePath) {
  const auto plant = FromJson<Plant>(R"({"code":null,"level":2.0,"new":1})");
  EXPECT_EQ(plant.Code, "seed");
  EXPECT_EQ(plant.Level, 2);
  const auto odd = FromJson<Plant>(R"({"when":-1,"cuttings":[null,{}],"pots":{"a":null,"b":{}}})");
  EXPECT_EQ(odd.When, Season::Spring);
  EXPECT_EQ(odd.Cuttings.size(), 1u);
  EXPECT_EQ(odd.Pots, (OrderedMap<Pot>{{"b", {}}}));
  const std::vector<std::pair<std::string, std::string>> faults{
      {R"({"cuttings":[{},{"pots":{"a":{"size":"x"}}}]})", "cuttings[1].pots.a.size: expected an integer, got a text"},
      {R"({"level":256})", "level: expected a number in range, got an integer"},
      {R"({"at":[1]})", "at: expected 2 numbers, got a list"},
      {R"({"tint":"red"})", "tint: expected a colour like #RRGGBB or #RRGGBBAA, got a text"},
      {"[]", "expected a map, got a list"}};
  for (auto& [text, expected] : faults) {
    try {
      FromJson<Plant>(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& e) {
      EXPECT_EQ(std::string(e.what()), expected);
    }
  }
  EXPECT_THROW(FromJson<Plant>("{"), JsonError);
}

}  // namespace
}  // namespace Engine
