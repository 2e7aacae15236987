#include <boost/json/parse.hpp>
#include <boost/json/value.hpp>

#include "engine/data/JsonSerialization.h"
#include "tools/bench/Bench.h"

namespace {

using namespace Engine;

struct Thing : Record {
  int64_t Id = 0;
  std::string Code, Owner;
  int X = 0, Y = 0, Z = 0;
  bool Flipped = false;
  double Time = 0;
  std::optional<int> Level;
  std::vector<std::string> Tags;

  void Describe(auto& field) {
    field("id", Id);
    field("code", Code);
    field("owner", Owner);
    field("x", X);
    field("y", Y);
    field("z", Z);
    field("flipped", Flipped);
    field("time", Time);
    field("level", Level);
    field("tags", Tags);
  }
};

struct Garden : Record {
  std::vector<std::shared_ptr<Thing>> Things;
  void Describe(auto& field) { field("things", Things); }
};

/// Returns a 1 MB reply like that for a full garden.
std::string MakeReply() {
  Garden garden;
  std::string text;
  for (int i = 0; text.size() < (1 << 20); i += 1000) {
    for (int n = i; n < i + 1000; ++n) {
      auto thing = std::make_shared<Thing>();
      thing->Id = 4000000000 + n;
      thing->Code = "furniture_garden_" + std::to_string(n % 300);
      thing->Owner = "庭師" + std::to_string(n % 7);
      thing->X = n % 61, thing->Y = n / 61, thing->Z = n % 3;
      thing->Flipped = n % 2;
      thing->Time = 1600000000.25 + n;
      if (n % 3) thing->Level = n % 5;
      if (n % 4 == 0) thing->Tags = {"new", "seasonal"};
      garden.Things.push_back(std::move(thing));
    }
    text = ToJson(garden);
  }
  return text;
}

const Bench::Row RECORDS("json-records", 1, [] {
  const std::string reply = MakeReply();
  return Bench::Compare([&] { FromJson<Garden>(reply); }, [&] { boost::json::parse(reply); });
});

const Bench::Row TREE("json-tree", 1, [] {
  const std::string reply = MakeReply();
  return Bench::Compare([&] { Json::Parse(reply); }, [&] { boost::json::parse(reply); });
});

}  // namespace
