// Measures the frame time, allocations and memory of quest updates and of an idle quest window.
#include <malloc.h>

#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

/// Returns three series with eight steps each. Another `number` gives other ids, so that all panels are created anew.
std::shared_ptr<InformationGetData> News(int number) {
  const std::string mark = std::to_string(number);
  const auto steps = [&](const std::string& series) {
    std::string all;
    for (int step = 1; step <= 8; ++step) {
      if (!all.empty()) all += ",";
      all += R"({"questId":")" + series + "_" + std::to_string(step) + R"(","title":"Soup","step":)" +
             std::to_string(step);
      all += step == 3 ? R"(,"total":8,"isNow":true)" : step < 3 ? R"(,"total":8,"isCleared":true)" : R"(,"total":8)";
      all +=
          R"(,"tasks":[{"type":"plant","quantity":3,"title":"Plant","icon":"plant"},{"type":"water","quantity":3,"title":"Water","icon":"water"},
                {"type":"harvest","quantity":3,"title":"Harvest","icon":"harvest"}],"rewards":[{"value":1},{"value":2},{"value":3}]})";
    }
    return R"("list":[)" + all + "]";
  };
  const std::string term = R"("term":{"start":0,"end":99999999999999})";
  auto news = std::make_shared<InformationGetData>();
  ReadJson(*Json::Parse(R"({"base":{"questId":"story)" + mark + R"(_01",)" + steps("story" + mark) +
                        R"(},"event":{"eventId":"fair)" + mark + R"(","status":"start",)" + term +
                        R"(,"presentList":[{"questId":"event_fair)" + mark +
                        R"(_3","type":"firstCome","status":"current","stock":500,"rewards":[{"value":1}]}],)" +
                        steps("event_fair" + mark) + R"(},"archive":{"eventId":"boat)" + mark + R"(",)" + term + "," +
                        steps("event_boat" + mark) + "}}"),
           *news);
  for (auto* quests : std::initializer_list<IQuestData*>{news->Event.get(), news->Archive.get()})
    quests->Step = 2, quests->Total = 8;
  return news;
}

/// Simulates a usual frame of the garden, in which these updates arrive: it draws as many sprites as a garden of medium
/// size.
void AddGarden(Node& stage) {
  constexpr int SIDE = 13;
  constexpr Vec2 CELL{44, 22}, SIZE{60, 70};
  Node& garden = Node::Create("garden", &stage);
  garden.Add<Canvas>();
  garden.Layer = LayerDefine::UI;
  for (int i = 0; i < SIDE * SIDE; ++i) {
    const int across = i % SIDE, down = i / SIDE;
    auto& piece = UIComponentFactory::Instance().CreateImage(SIZE.x, SIZE.y, 0xFFFFFF, 1);
    piece.SetImage(Resources::Get<Sprite>(i % 2 ? "play/tip-plant" : "play/vav"));
    piece.Host().SetParent(&garden);
    piece.Host().Layer = LayerDefine::UI;
    piece.SetPosition(270 + CELL.x / 2 * float(across - down), -CELL.y * float(across + down) / 2);
  }
}

const Bench::Row STALL("quest-stall", 1.5, [] {
  constexpr int UNTIL_ALL_IS_THERE = 70;
  BenchmarkScene stage("Quest");
  AddGarden(stage.RootNode);
  stage.Open();
  int number = 0;
  return Bench::MeasureLongestFrame(
      [&](auto& frame) {
        const auto news = News(++number);
        frame();
        stage.Call("OnRequestInformationGet", news);
        for (int i = 0; i < UNTIL_ALL_IS_THERE; ++i) frame();
      },
      15);
});

const Bench::Row ALLOCATIONS("quest-allocations", 0, [] {
  BenchmarkScene stage("Quest");
  stage.Open();
  stage.Call("OnRequestInformationGet", News(1));
  stage.Call("OpenEventPanel");
  stage.RunFrames(300);
  size_t min = SIZE_MAX;  // fewest allocations, which leave out the frame that changes the countdown bar once a second
  for (int i = 0; i < 4; ++i) min = std::min(min, Bench::Allocations([&] { stage.RunFrames(14); }));
  return Bench::Result{double(min), 0};
});

const Bench::Row MEMORY("quest-memory", 1.05, [] {
  BenchmarkScene stage("Quest");
  stage.Open();
  int number = 0;
  const auto after = [&](int refreshes) {
    while (number < refreshes) {
      stage.Call("OnRequestInformationGet", News(++number));
      stage.RunFrames(70);
    }
    return double(mallinfo2().uordblks);
  };
  const double few = after(5);
  return Bench::Result{after(50), few};
});

}  // namespace
}  // namespace Halvo
