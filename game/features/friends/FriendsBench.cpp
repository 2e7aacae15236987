// Compares scrolling through 210 friends, each with an animated frame, to a single page of 21.
#include "game/features/friends/FriendView.h"
#include "game/ui/toolkit/ScrollBenchmark.h"

namespace Halvo {
namespace {

constexpr int PAGE = 21, MANY = 10 * PAGE;

class Drawer : public ScrollBenchmark {
 public:
  explicit Drawer(int count) : ScrollBenchmark(128) {
    _people.Initialize(_list, "friends/Card", {.Gap = {2, 0}});
    _people.Fill = [](FriendView& card, const Friend& person) {
      if (!card.OnClickAction) card.Initialize({});
      card.OnClickAction = [] {};
      card.UpdateUserData(*person, FriendView::Kind::Person, false);
    };
    std::vector<Friend> all;
    for (int i = 0; i < count; ++i) {
      all.push_back(std::make_shared<FriendData>());
      all.back()->Name = "もち " + std::to_string(i);
      all.back()->Left = i % 6;
      all.back()->IsAllowLand = all.back()->IsAllowOnline = true;
    }
    _people.Add(all, 1, count, count);
  }

  double LongestFrame() { return ScrollBenchmark::LongestFrame(250, 36000); }

 private:
  VirtualGrid<FriendView, FriendData> _people;
};

const Bench::Row FLING("friends-fling", 1.5, [] { return CompareScrolling<Drawer>(MANY, PAGE); });

}  // namespace
}  // namespace Halvo
