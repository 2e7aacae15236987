// Compares scrolling through a grid of 2000 items with one of a single page.
#include "game/ui/toolkit/ScrollBenchmark.h"

namespace Halvo {
namespace {

constexpr int MANY = 2000, PAGE = 30;

struct Goods final : Record {
  explicit Goods(int number) : Code("かぶ " + std::to_string(number)) {}
  std::string Code;
};

class Screen : public ScrollBenchmark {
 public:
  explicit Screen(int count) : ScrollBenchmark(160) {
    _grid.Initialize(_list, "ui/WoodButton", {.Rows = 3, .Gap = {8, 8}});
    _grid.Fill = [](YRThickButton& cell, const auto& goods) { cell.SetText(goods->Code); };
    _grid.OnNearEnd = [this, count] { Give(count); };
    Give(count);
  }

  double LongestFrame() { return ScrollBenchmark::LongestFrame(400, 120000); }

 private:
  void Give(int count) {
    const int from = int(_grid.Things().size());
    std::vector<std::shared_ptr<Goods>> page;
    for (int i = from; i < std::min(count, from + PAGE); ++i) page.push_back(std::make_shared<Goods>(i));
    _grid.Add(page, from / PAGE + 1, PAGE, count);
  }

  VirtualGrid<YRThickButton, Goods> _grid;
};

const Bench::Row FLING("items-fling", 1.5, [] { return CompareScrolling<Screen>(MANY, PAGE); });

}  // namespace
}  // namespace Halvo
