#include "game/features/sample/AlmanacView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;

namespace {

class AlmanacTest : public SceneTest {
 protected:
  static constexpr const char* BAG =
      R"({"list":[{"code":"tea","name":"おちゃ"},{"code":"pie","name":"パイ"}],"page":1,"size":30,"maxpage":1,"total":2})";
  static auto Things() { return World::FindComponent<AlmanacView>()->Host().FindAllInSubtree<AlmanacItemView>(false); }
};

}  // namespace

TEST_F(AlmanacTest, UsesATappedItem) {
  Answers["user.item.list"] = BAG;
  Open("Almanac", "Open");
  ASSERT_EQ(Things().size(), 2u);
  Tap(Things()[1]->Button());
  EXPECT_THAT(Sent, Contains(testing::StartsWith(R"(user.item.use:{"code":"pie")")));
}

/// One row for each command that the scene sends.
TEST_F(AlmanacTest, CanBeUsedAfterEachOutcome) {
  Open("Almanac", "IsOpen");
  const auto open = [this] { Call("Open"); };
  const auto use = [this] { Tap(Things()[0]->Button()); };
  CheckAllOutcomes({{"user.item.list", open}});
  Answers["user.item.list"] = BAG;
  Call("Open");
  Wait(1);
  CheckAllOutcomes({{"user.item.use", use}});
}
