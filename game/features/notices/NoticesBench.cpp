// Measures how long the notices take to open.
#include "game/protocol/commands/Notices.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

template <class T> std::string List(int count, T make) {
  std::string list;
  for (int i = 0; i < count; ++i) list += (i ? "," : "") + make(std::to_string(i));
  return "[" + list + "]";
}

/// Longest frame with 50 announcements, 100 presents and 4 login bonuses.
const Bench::Row STALL("notices-stall", 2, [] {
  const std::string days = List(
      10, [](const std::string& i) { return R"({"type":"coin","code":"coin","name":"ディブル","value":5)" + i + "}"; });
  const auto bonus = [&](const char* name) { return std::string("\"") + name + R"(":{"step":4,"list":)" + days + "}"; };
  BenchmarkScene stage("Apprise");
  stage.Answers["announcelp.list"] = R"({"list":[{"image":"a"},{"image":"b"},{"image":"c"}]})";
  stage.Answers["loginbonus.get"] =
      "{" + bonus("beginner") + "," + bonus("normal") + "," + bonus("special") + "," + bonus("comeback") + "}";
  stage.Open();
  stage.Call("ShowPanel", false);
  stage.RunFrames(60);
  int turn = 0;
  return Bench::MeasureLongestFrame([&](const std::function<void()>& frame) {
    const std::string number = std::to_string(++turn);  // changes the entries, so that no row is reused
    stage.Answers["announce.list"] = R"({"list":)" +
                                     List(50,
                                          [&](const std::string& i) {
                                            return R"({"code":")" + i + R"(","title":"りんごが )" + i +
                                                   "こ ころがった " + number +
                                                   R"(","iconType":"event","buttons":[{}]})";
                                          }) +
                                     "}";
    stage.Answers["gift.list"] =
        R"({"list":)" +
        List(100,
             [&](const std::string& i) {
               return R"({"code":")" + i + R"(","name":"おにぎり","description":"きのうは ひえて いました。)" + number +
                      R"(","rewards":[{"type":"item","code":"instant_heal_10","value":)" + i + "}]}";
             }) +
        "}";
    stage.Call("CloseView", false, false);
    for (int i = 0; i < 20; ++i) frame();
    stage.Call("ShowPanel", false);
    for (int i = 0; i < 90; ++i) frame();
  });
});

}  // namespace
}  // namespace Halvo
