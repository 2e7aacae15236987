#include <gmock/gmock.h>

#include "game/foundation/collections/History.h"
#include "game/foundation/collections/OperationQueue.h"
#include "game/foundation/collections/Range.h"
#include "game/foundation/collections/Sequence.h"

namespace TobuKit {
namespace {

using namespace IEnumerableExtension;
using testing::ElementsAre;

template <class Items> auto All(const Items& items) {
  std::vector<ItemOf<const Items&>> all;
  for (const auto& item : items) all.push_back(item);
  return all;
}

TEST(Sequence, IsGeneratedByEachIteration) {
  std::vector<int> source{1, 2, 1, 3};
  int seen = 0;
  const auto items = Distinct(Prepend(Append(Do(source, [&](int) { ++seen; }), 4), 0), [](int i) { return i % 3; });
  EXPECT_EQ(seen, 0);
  EXPECT_THAT(All(items), ElementsAre(0, 1, 2));
  EXPECT_EQ(seen, 4);
  source = {5};
  EXPECT_THAT(All(items), ElementsAre(0, 5, 4));
  EXPECT_EQ(*items.begin(), 0) << "a walk may stop anywhere";
}

TEST(Sequence, CollectsItems) {
  const std::vector<std::vector<int>> rows{{1, 2}, {}, {3, 4, 5}};
  EXPECT_THAT(ToMultidimensionalArray(rows),
              ElementsAre(ElementsAre(1, 2, 0), ElementsAre(0, 0, 0), ElementsAre(3, 4, 5)));
  EXPECT_EQ(Gcd(std::vector{12, 18, 27}), 3);
  EXPECT_THROW(Gcd(std::vector<int>()), std::invalid_argument);
  EXPECT_EQ(Join(std::vector<std::string>{"a", "", "c"}, '/'), "a//c");
  EXPECT_EQ(Join(std::vector<std::string>(), ", "), "");
  const std::vector numbers{1, 22};
  const auto texts =
      numbers | std::views::transform([](int number) { return std::string(40, char('0' + number % 10)); });
  EXPECT_EQ(Join(texts, ' '), std::string(40, '1') + ' ' + std::string(40, '2')) << "made on the way";
  EXPECT_TRUE(None(rows, [](auto& row) { return row.size() > 3; }));
  const std::vector<std::pair<std::string, std::string>> pairs{{"a", "1"}, {"b", "2"}, {"a", "3"}};
  EXPECT_THAT(NameValueCollectionExtension::ToLookup(pairs)["a"], ElementsAre("1", "3"));
}

TEST(History, UndoesAndForgets) {
  History<char> history(2);
  for (const char entry : {'a', 'b', 'c'}) history.Add(entry);
  EXPECT_EQ(history.Undo(), 'c');
  EXPECT_EQ(history.Undo(), 'b');
  EXPECT_THROW(history.Undo(), std::logic_error);
  EXPECT_EQ(history.Redo(), 'b');
  history.Add('d');
  EXPECT_FALSE(history.CanRedo());
}

TEST(Range, IsHalfOpen) {
  EXPECT_THAT(All(IntRange(3, 6)), ElementsAre(3, 4, 5));
  EXPECT_FALSE(IntRange(3, 6).Contains(6));
  EXPECT_THAT(All(IntRange(5, 5)), ElementsAre());
  EXPECT_THROW(Range(5.5, 4.0), std::invalid_argument);
}

struct TestQueue : OperationQueue<std::string, int> {
  std::vector<std::string> started;
  using OperationQueue::OperationQueue;
  void Process(const std::string& key) override { started.push_back(key); }
};

TEST(OperationQueue, RunsEachKeyOnce) {
  Engine::Owner owner;
  TestQueue queue(1);
  std::vector<std::string> events;
  const auto record = [&](const char* prefix) {
    return [&events, prefix](const std::string& key, int result) {
      events.push_back(prefix + key + std::to_string(result));
    };
  };
  queue.OnDidProcess.Subscribe(owner, record("all "));
  queue.OnDidStop.Subscribe(owner, [&] { events.push_back("stop"); });
  queue.Enqueue("a", record("first "));
  const auto second = queue.Enqueue("a", record("second "));
  queue.Enqueue("a", record("third "));
  queue.Enqueue("b");
  second->Handler = nullptr;
  EXPECT_THAT(queue.started, ElementsAre("a"));

  queue.SetPaused(true);
  queue.FinishProcess("a", 1);
  EXPECT_THAT(events, ElementsAre("all a1", "first a1", "third a1", "stop"));
  EXPECT_THAT(queue.started, ElementsAre("a"));
  queue.SetPaused(false);
  EXPECT_THAT(queue.started, ElementsAre("a", "b"));
  queue.FinishProcess("b", 2);
  EXPECT_THROW(queue.FinishProcess("b", 2), std::out_of_range);
  EXPECT_EQ(events.back(), "stop");
}

}  // namespace
}  // namespace TobuKit
