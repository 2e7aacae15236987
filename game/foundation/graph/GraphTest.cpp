/*
 * Checks the heap, the queue based on it, the edges of the graph and the path search. Some
 * expectations fix the exact layout of the heap or the choice among equal paths, so a change can
 * fail them even if it still sorts correctly or finds a cheapest path.
 */
#include <gmock/gmock.h>

#include "game/foundation/collections/PriorityQueue.h"
#include "game/foundation/graph/Pathfinding.h"

namespace TobuKit {
namespace {

using testing::ElementsAre;

TEST(BinaryHeap, ReturnsTheSmallestItem) {
  Collections::BinaryHeap<int> heap;
  for (const int item : {1, 10, 2, 11, 12, 3, 4}) heap.Push(item);
  heap.Remove(11);  // replaced by 4, which then rises above 10
  EXPECT_THAT(std::vector(heap.begin(), heap.end()), ElementsAre(1, 4, 2, 10, 12, 3));
  heap.Remove(1);
  std::vector<int> popped;
  while (heap.Count()) popped.push_back(heap.Pop());
  EXPECT_THAT(popped, ElementsAre(2, 3, 4, 10, 12));
  EXPECT_THROW(heap.Pop(), std::out_of_range);
  EXPECT_THROW(heap.Remove(3), std::invalid_argument);
}

TEST(BinaryHeap, UpdatesItems) {
  std::vector<float> keys{1, 2, 3, 4};
  const auto byKey = [&](int a, int b) { return keys[a] < keys[b]; };
  Collections::BinaryHeap<int, decltype(byKey)> heap(byKey);
  for (int i = 0; i < 4; ++i) heap.Push(i);
  // The heap compares through `keys`, so this change breaks its order until Update is called for
  // the item.
  keys[3] = 0;
  heap.Update(3);
  EXPECT_EQ(heap.Top(), 3);
  // Item 3 rose past item 1 and then item 0, which each moved one level down.
  EXPECT_THAT(std::vector(heap.begin(), heap.end()), ElementsAre(3, 0, 2, 1));
}

TEST(PriorityQueue, CopiesItsItems) {
  Collections::PriorityQueue<int> queue;
  for (const int item : {3, 1, 2}) queue.Enqueue(item);
  int array[3];
  // From index 1 only 2 places are left for 3 items.
  EXPECT_THROW(queue.CopyTo(array, 1), std::invalid_argument);
  queue.CopyTo(array, 0);
  // This is the heap's layout: 1 rose above 3, and 2 stayed where it was added.
  EXPECT_THAT(array, ElementsAre(1, 3, 2));
  EXPECT_EQ(queue.Dequeue(), 1);
}

struct GraphTest : testing::Test {
  Graph::AdjacencyList<std::string> graph;

  std::optional<std::vector<std::string>> Path(const char* from, const char* to) {
    // With an estimate of 0, F equals the cost so far, so nodes are expanded by cost alone.
    const auto estimate = [](auto&, auto&) { return 0; };
    return Graph::Pathfinding<std::string>::AstarSearch(graph, from, to, estimate);
  }
};

TEST_F(GraphTest, AddsAndRemovesEdges) {
  graph.Connect("a", "t", 1);
  graph.Connect("a", "b", 2);
  graph.Connect("a", "t", 3);
  graph.Connect("b", "t", 1);
  // Removes only the edge with cost 1. The parallel one with cost 3 stays, behind the edge to "b".
  graph.Disconnect("a", "t");
  const auto edges = graph.EqualRange("a");
  ASSERT_EQ(edges.size(), 2u);
  EXPECT_EQ(edges[1].Tail, "t");
  EXPECT_EQ(edges[1].Cost, 3);
  // "t" has a number, but only as a tail, so no edges start there.
  EXPECT_TRUE(graph.EqualRange("t").empty());

  graph.DisconnectByTail("t");
  EXPECT_FALSE(graph.IsConnected("a", "t"));
  EXPECT_EQ(graph.CountNodes(), 1u);
  // "b" has lost its only edge but is still a key, because DisconnectByTail leaves the head mark
  // set. DisconnectAll clears it, which is why the count below drops to 1.
  EXPECT_THAT(graph.Keys(), ElementsAre("a", "b"));
  graph.DisconnectAll("a");
  EXPECT_EQ(graph.Count(), 1u);
}

TEST_F(GraphTest, PrefersTheFirstOfEqualPaths) {
  for (const char* middle : {"x", "y"}) {
    graph.Connect("a", middle, 1);
    graph.Connect(middle, "b", 1);
  }
  graph.Connect("a", "b", 3);
  // The path runs from goal to start. Going through "x" lowers the cost of "b" from 3 to 2; "y"
  // offers 2 as well, but only a lower cost replaces the parent.
  EXPECT_THAT(*Path("a", "b"), ElementsAre("b", "x", "a"));
  // The start is taken from the heap first and is already the goal.
  EXPECT_THAT(*Path("a", "a"), ElementsAre("a"));
  // No edges start at "b", so the open nodes run out.
  EXPECT_FALSE(Path("b", "a"));
  // A value without a number ends the search before it begins.
  EXPECT_FALSE(Path("a", "elsewhere"));
}

}  // namespace
}  // namespace TobuKit
