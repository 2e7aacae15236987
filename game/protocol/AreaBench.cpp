// Measures parsing the server's answer for a full garden.
#include <fmt/format.h>

#include <boost/json/parse.hpp>
#include <boost/json/value.hpp>

#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

/// Like a real server, leaves out fields that an object doesn't have.
std::string MakeReply() {
  std::string soils, furnitures;
  for (int i = 0; soils.size() + furnitures.size() < (1 << 20); ++i) {
    const int x = i % 60, y = i / 60;
    furnitures += fmt::format(
        R"({}"{}_{}_0":{{"type":"furniture","code":"furniture_garden_{}","name":"お庭のベンチ{}","category":"furniture",)"
        R"("direction":{},"sequence":{},"flags":["season"]}})",
        i ? "," : "", x, y, i % 300, i % 300, i % 4, 10'000 + i);
    if (i % 3) continue;
    const int64_t start = 1'700'000'000'000 + i * 977;
    soils += fmt::format(
        R"({}"{}_{}_1":{{"code":"soil_standard","plant":{{"code":"plant_rose_{}","name":"バラ","time":{{"start":{},)"
        R"("grow":{},"expire":{},"water":{}}},"help":{{"a81f{:04}":{}}},"water":2,"precious":1}}}})",
        i ? "," : "", x, y, i % 40, start, start + 3'600'000, start + 86'400'000, start + 60'000, i, start + 61'000);
  }
  std::string users;
  for (int i = 0; i < 20; ++i) {
    users += fmt::format(
        R"({}{{"code":"a81f{:04}","name":"庭師{}","body":{{"color":{{"beard":-1,"cheek":2,"eye":4,"eyebrow":1,)"
        R"("eyeshadow":-1,"hair":7,"lip":3,"skin":2}},"part":{{"beard":-1,"eye":3,"eyebrow":2,"face":1,"hairBack":4,)"
        R"("hairFront":5,"mole1":-1,"mole2":-1,"mouth":2,"nose":1,"skin":1,"option":-1}},"position":{{"eyeX":1}},)"
        R"("item":["cloth_tops_standard","cloth_shoes_red"]}},"x":{},"y":3,"z":0,"state":"stand"}})",
        i ? "," : "", i, i, i);
  }
  return fmt::format(
      R"({{"_req":7,"time":1700000000000.5,"area":{{"_id":"land-a81f0001","name":"庭","userCode":"a81f0001",)"
      R"("size":{{"x":60,"y":60}},"position":{{"x":3,"y":3,"z":0,"direction":1}},"soils":{{{}}},"furnitures":{{{}}},)"
      R"("landsky":{{"code":"sky"}},"background":{{"code":"hill"}},"bridge":{{}},"type":"user"}},"users":[{}],)"
      R"("point":{{"garden":{{"level":12,"min":100,"max":900,"exp":333}},"stamina":{{"min":0,"max":30,"value":12,)"
      R"("time":1700000000000,"staminaInterval":180000}},"coin":12345,"isTutorial":false}}}})",
      soils, furnitures, users);
}

const Bench::Row AREA("json-area", 1.6, [] {
  const std::string reply = MakeReply();
  const auto read = [&] { return ReadResponse<AreaEnterData>(*Json::Parse(reply)); };
  if (read()->Area->Furnitures.size() < 1000) throw std::runtime_error("the area was not read");
  return Bench::Compare([&] { read(); }, [&] { boost::json::parse(reply); });
});

}  // namespace
