// Errors that the build reports in films.
#include <gmock/gmock.h>

#include "tools/content/SampleWorld.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

TEST(Check, FilmErrorsNamePlaceAndKnownWords) {
  const auto errorsOf = [](const std::string& scene) {
    return Content::FindFilmErrors(R"({"title": "a", "scenes": [[], [)" + scene + "]]}",
                                   {"npc_mary", "spine_npc_non_a"});
  };
  EXPECT_THAT(errorsOf(R"({"behavior": "talk", "targetCode": "npc_mary", "balloon": {"x": 1, "y": 2}},
                          {"behavior": "join", "targetCode": "spine_npc_non", "skin": "a"},
                          {"behavior": "wait", "duration": 800},
                          {"behavior": "event", "actionCode": "ZoomCamera", "params": [{"any": 1}]})"),
              ElementsAre());
  const std::pair<const char*, const char*> CASES[] = {
      {R"({"behavior": "tallk"})", "scenes[1][0]: there is no behavior \"tallk\", but action, camera, "},
      {R"({"behavior": "wait"}, {"behavior": "talk", "targetCode": "npc_marry"})",
       "scenes[1][1]: there is no person \"npc_marry\", but npc_mary, spine_npc_non_a"},
      {R"({"behavior": "wait", "durration": 800})", "scenes[1][0]: there is no key \"durration\", but sceneId, "},
      {R"({"behavior": "talk", "balloon": {"typ": "heart_m"}})",
       "scenes[1][0].balloon: there is no key \"typ\", but type, "},
      {R"({"behavior": "event", "actionCode": "ZoomCamra"})", "scenes[1][0]: there is no event \"ZoomCamra\", but "},
      {R"({"behavior": "wait", "duration": "long"})", "scenes[1][0].duration: expected a number"},
      {"{", "line 1: "},
  };
  for (auto& [scene, fault] : CASES) EXPECT_THAT(errorsOf(scene), ElementsAre(StartsWith(fault))) << scene;
}

}  // namespace
