#include "game/foundation/serialization/JsonValue.h"

#include <gmock/gmock.h>

namespace TobuKit::Serialization {
namespace {

enum class Season { Spring, Summer };
constexpr auto EnumNames(Season) { return std::array{"spring", "summer"}; }

struct Reply {
  std::string Code = "none";
  int Status = 7;
  std::vector<float> Rates;
  std::optional<bool> Forced;

  void Describe(auto& field) {
    field("code", Code);
    field("status", Status);
    field("rates", Rates);
    field("forced", Forced);
  }
};

TEST(Json, ReadsReplies) {
  const Json reply = Json::Deserialize(R"({"code":12,"status":"503","rates":[1,"2.5"],"big":1E+20,"forced":"TRUE "})");
  EXPECT_EQ(reply["code"].As<std::string>(), "12");
  EXPECT_FALSE(reply["missing"].HasValue());
  EXPECT_EQ(reply["missing"].As<std::string>(), "");
  EXPECT_EQ(reply["big"].As<double>(), 1e20);
  EXPECT_THROW(reply["big"].As<int64_t>(), Engine::JsonError);
  EXPECT_THROW(reply["rates"].As<bool>(), Engine::JsonError);

  const Reply record = reply.As<Reply>();
  EXPECT_EQ(record.Code, "12");
  EXPECT_EQ(record.Status, 503);
  EXPECT_THAT(record.Rates, testing::ElementsAre(1, 2.5f));
  EXPECT_EQ(record.Forced, true);

  const Json& kept = Json::Deserialize(R"({"a":["a text that is too long to lie in its object"]})")["a"][0];
  EXPECT_EQ(kept.As<std::string>().size(), 44u) << "the rest is gone";

  const Json page = Json::Deserialize("<html>Bad gateway</html>");
  EXPECT_FALSE(page.HasValue());
  EXPECT_FALSE(page.ContainsKey("code"));
}

TEST(Json, ConvertsNumbers) {
  EXPECT_EQ(Json(2.5).As<int>(), 2) << "halves go to even";
  EXPECT_EQ(Json(3.5).As<int>(), 4);
  EXPECT_EQ(Json(0.1 + 0.2).As<std::string>(), "0.3");
  EXPECT_THROW(Json(300).As<uint8_t>(), Engine::JsonError);
}

TEST(Json, ReadsEnumNames) {
  EXPECT_EQ(Json("Summer").As<Season>(), Season::Summer);
  EXPECT_EQ(Json("1").As<Season>(), Season::Summer);
  EXPECT_THROW(Json("winter").As<Season>(), Engine::JsonError);
}

struct Garden {
  std::string Name = "mine";
  int Level = 3;
  std::vector<Reply> Replies{{.Code = "old"}};

  void Describe(auto& field) {
    field("name", Name);
    field("level", Level);
    field("replies", Replies);
  }
};

TEST(Json, InjectsPresentFields) {
  Garden garden;
  Json::Deserialize(R"({"name":null,"level":null,"replies":[{"status":"5"},{"code":null}]})").Injection(garden);
  EXPECT_EQ(Json(garden).ToString(),
            R"({"name":"mine","level":3,"replies":[{"code":"none","status":5,"rates":[],"forced":null},)"
            R"({"code":"none","status":7,"rates":[],"forced":null}]})");
  Json::Deserialize(R"([{"code":"new"},5])").Injection(garden.Replies);
  EXPECT_EQ(garden.Replies.size(), 4u);
  Json("text").Injection(garden);
  EXPECT_EQ(garden.Name, "mine");
}

TEST(Json, WritesAsciiAndReadsItBack) {
  EXPECT_EQ(Json::Serialize({}), "null");
  EXPECT_EQ(Json(UINT64_MAX).As<double>(), 0x1p64);
  EXPECT_EQ(Json(Json::List{0.1f, 0.1, 5.0, 1e20, 'x', "\x7f"}).ToString(), R"([0.1,0.1,5,1E+20,"x","\u007f"])");
  Json json = Reply{.Code = "庭", .Rates = {2}};
  EXPECT_EQ(json.ToString(), R"({"code":"\u5ead","status":7,"rates":[2],"forced":null})");
  EXPECT_EQ(Json::Deserialize(json.ToString()), json);
}

TEST(Json, Changes) {
  Json json = Json::Map();
  json.Add("list", Json::List());
  Json list = json["list"];
  list.Add(5);
  list.Add("x");
  list.Remove(5);
  EXPECT_EQ(json["list"].Count(), 0u) << "a copy";
  json.Set("list", list);
  EXPECT_EQ(json.ToString(), R"({"list":["x"]})");
  EXPECT_THROW(json.Add("list", 1), Engine::JsonError);
  json.Remove("list");
  EXPECT_EQ(json.Count(), 0u);
  try {
    json[0];
    FAIL();
  } catch (const Engine::JsonError& e) {
    EXPECT_THAT(e.what(), testing::StartsWith("[Json] Object isn't IList: "));
  }
}

}  // namespace
}  // namespace TobuKit::Serialization
