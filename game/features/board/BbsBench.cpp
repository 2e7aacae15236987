// Compares a board with 600 posts to one with a single page of posts.
#include <chrono>

#include "game/features/board/BbsView.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int PAGE = 30, PAGES = 20;

class Screen {
 public:
  Screen() {
    _stage.Open();
    _view = World::FindComponent<BbsView>();
    _view->ShowUIMotion({});
    Posts().Show();
  }

  void Show(int pages) {
    Posts().Reset();
    _count = 0;
    AddPages(pages);
    for (int i = 0; i < 30; ++i) Bench::DrawFrame();
  }
  void AddPages(int pages) {
    for (int page = 0; page < pages; ++page) {
      BbsPostListData data;
      for (int i = 0; i < PAGE; ++i) {
        const auto post = std::make_shared<BbsPostData>();
        post->PostId = std::to_string(++_count);
        post->Body = post->PostId + "こめの かぶが ころがりました。";
        for (int line = 0; line < _count % 5; ++line) post->Body += "\nみぎに いったり、ひだりに いったり。";
        data.List.push_back(post);
      }
      Posts().AddPostData("", true, data, BbsPage::Older);
    }
  }
  double SecondsForPage() {
    const auto begin = std::chrono::steady_clock::now();
    AddPages(1);
    Bench::DrawFrame();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
  }

  /// Scrolls to the end and back, by most of a screen in each frame. Returns the longest frame.
  double LongestFrame() {
    YRScroll& scroll = *Posts().Host().FindAllInSubtree<YRScroll>().front();
    return Bench::MeasureLongestFrame(
               [&scroll](auto& frame) {
                 constexpr float SPEED = 200, WAY = 100000;  // scroll distances per frame and in total
                 const float hidden = std::max(1.f, scroll.ViewportHeight() - scroll.Height());
                 for (float distance = 0; distance < WAY; distance += SPEED) {
                   const float place = std::fmod(distance / hidden, 2.f);
                   scroll.SetVerticalScrollPosition(place > 1 ? place - 1 : 1 - place);
                   frame();
                 }
               },
               4)
        .ours;
  }

 private:
  BbsTimeline& Posts() const { return _view->SelfBbsContainer(); }

  BenchmarkScene _stage{"Bbs"};
  WeakRef<BbsView> _view;
  int _count = 0;
};

const Bench::Row FLING("board-fling", 1.5, [] {
  Screen screen;
  Bench::Result longest{1, 1};
  for (int turn = 0; turn < 2; ++turn) {  // the lists alternate, so that a busy machine slows both alike
    screen.Show(1);
    longest.reference = std::min(longest.reference, screen.LongestFrame());
    screen.Show(PAGES);
    longest.ours = std::min(longest.ours, screen.LongestFrame());
  }
  return longest;
});

/// Compares adding the last page of a long board to adding the first one.
const Bench::Row ADDING("board-page", 1.5, [] {
  Screen screen;
  Bench::Result best{1, 1};
  for (int turn = 0; turn < 7; ++turn) {
    screen.Show(0);
    best.reference = std::min(best.reference, screen.SecondsForPage());
    screen.Show(PAGES - 1);
    best.ours = std::min(best.ours, screen.SecondsForPage());
  }
  return best;
});

}  // namespace
}  // namespace Halvo
