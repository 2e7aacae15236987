// Measures what the icons cost while nothing happens, since they are always shown.
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

/// Heap allocations with all badges pulsing, a full apple and the squirrel. Without the quests' pictures, because icons
/// keep asking for missing ones.
const Bench::Row ALLOCATIONS("signs-allocations", 0, [] {
  constexpr int MINUTE = 60 * 30;  // frames in a minute
  BenchmarkScene stage("InformationUI");
  stage.Answers["information.get"] = R"({"base":{"questId":"","list":[{"isNow":true}]},
      "event":{"eventId":"","status":"join","list":[{"isNow":true}]},"spot":{"list":[{}]}})";
  stage.Answers["bbs.checkAvailable"] = R"({"isAvailable":true})";
  stage.Answers["bbs.notification.check"] = R"({"new":3})";
  stage.Open();
  stage.Call("RequestInformationGet");
  stage.Call("SetAbundanceData", true, 1.0f, true, "", false);
  stage.Call("DidEnterArea");
  for (const char* sign : {"base", "event", "spot"}) stage.Call("OnStandbyNoti", sign);
  stage.RunFrames(300);
  return Bench::Result{double(Bench::Allocations([&] { stage.RunFrames(MINUTE); })), 0};
});

}  // namespace
}  // namespace Halvo
