// Checks of the world's tables, which the build runs.
#include "sandbox/Columns.h"

#include <gtest/gtest.h>

namespace {

TEST(Columns, ErrorsNameTheirRow) {
  const std::pair<const char*, std::vector<std::string>> CASES[] = {
      {R"({"plants": [{"code": "plant_a", "minutes": 3, "gives": {"coin": 1}}], "newPlayer": {"zoru": 5}})", {}},
      {R"({"plants": [{"code": "plant_a", "minuts": 3}]})", {R"(plant_a: there is no column "minuts")"}},
      {R"({"clothes": [{"code": "cloth_a", "picture": "cloth_b", "minutes": 3}]})",
       {R"(cloth_a: there is no column "minutes")"}},  // plants have this column, clothes don't
      {R"({"loginBonus": [{"type": "normal"}, {"typ": "normal"}]})", {R"(loginBonus 2: there is no column "typ")"}},
      {R"({"newPlayer": {"zorus": 5}})", {R"(newPlayer: there is no column "zorus")"}},
      {R"({"plantz": []})", {"plantz: nobody reads this table"}},
      {R"({"quests": [{"code": "spot_a", "label": "spot", "type": "daily", "tasks": [{"type": "water", "cout": 1}, {"type": "havest"}]}]})",
       {R"(spot_a: there is no column "cout")", R"(spot_a: nothing counts for a task of the type "havest")"}},
      {R"({"quests": [{"code": "a", "label": "spott", "type": "daily"}, {"code": "b", "label": "spot", "type": "dayly"},
                      {"code": "c", "label": "fishing"}, {"code": "d", "label": "event", "type": "daily"}]})",
       {R"(a: no quest has the label "spott")", R"(b: no quest of this label has the type "dayly")",
        R"(c: no quest of this label has the type "")", R"(d: no quest of this label has the type "daily")"}},
      {R"({"quests": [{"code": "story00_01", "label": "base"}, {"code": "story01_01", "label": "base"}],
           "stories": [{"code": "story00"}]})",
       {R"(story01_01: "stories" has no row for story01)"}},
  };
  for (auto& [tables, faults] : CASES) {
    std::vector<std::string> expected;
    for (const std::string& fault : faults) expected.push_back("a.json: " + fault);
    EXPECT_EQ(Sandbox::FaultsOf("a.json", *Engine::Json::Parse(tables)), expected) << tables;
  }
}

}  // namespace
