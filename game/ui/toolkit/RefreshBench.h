#pragma once
// For benchmarks of lists that are loaded page by page and reloaded when the player returns.
#include <chrono>

#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {

/// Creates answers to a list command.
struct PagedReply {
  std::string Command;
  int Count, Page;
  std::function<std::string(int index)> Row;  // returns the JSON of one entry

  std::string ToJson(int first, int count) const {
    std::string list;
    for (int i = first; i < first + count; ++i) list += (i > first ? "," : "") + Row(i);
    const int size = count > Page ? Count : Page;
    return R"({"page":)" + std::to_string(first / size + 1) + R"(,"maxpage":)" + std::to_string(Count / size) +
           R"(,"size":)" + std::to_string(size) + R"(,"total":)" + std::to_string(Count) + R"(,"list":[)" + list + "]}";
  }
};

/// Compares reloading, parsing and showing a whole list with parsing its answer alone. `open` shows the first page,
/// `more` requests the next one, `refresh` reloads all pages that have been shown.
template <class Reply>
Bench::Result CompareRefresh(BenchmarkScene& stage, const PagedReply& reply, const std::function<void()>& open,
                             const std::function<void()>& more, const std::function<void()>& refresh) {
  constexpr int SPACING = 12;  // frames between two requests
  const auto seconds = [](auto&& call) {
    const auto begin = std::chrono::steady_clock::now();
    call();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
  };
  for (int first = 0; first < reply.Count; first += reply.Page) {
    stage.Answers[reply.Command] = reply.ToJson(first, reply.Page);
    first ? more() : open();
    BenchmarkScene::RunFrames(SPACING);
  }
  const std::string all = stage.Answers[reply.Command] = reply.ToJson(0, reply.Count);
  Bench::Result best{1, 1};
  for (int turn = 0; turn < 25; ++turn) {
    best.ours = std::min(best.ours, seconds(refresh));
    BenchmarkScene::RunFrames(SPACING);
    best.reference = std::min(best.reference, seconds([&] { ReadResponse<Reply>(*Json::Parse(all)); }));
  }
  return best;
}

}  // namespace Halvo
