// Tests of the loading screen: its texts and the windows shown before it closes.
#include <gmock/gmock.h>

#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/features/area/AreaTest.h"

using namespace Halvo;
using testing::ElementsAreArray, testing::IsEmpty;

namespace {

class AreaLoadingTest : public AreaTest {
 protected:
  /// Lets other scenes report windows that are closed immediately.
  void HaveNews() {
    root->answers = {{"HasNewsData", true},
                     {"IsFirstAccess", true},
                     {"HasWaitRequest", true},
                     {"CheckHasPcTransferData", true},
                     {"GetFirstSpotShopCode", std::string("shop")},
                     {"IsClosedFirstSpotShop", false}};
  }
  void Close(std::string_view shown) {
    if (shown == "Apprise.ShowFirstAccessPanel") Call("FirstAccessOnTheDay");
    if (shown == "Gacha.WaitToRequest") root->answers["HasWaitRequest"] = false;
    if (shown == "CommonUI.ShowPcTransferView") root->answers["CheckHasPcTransferData"] = false;
    if (shown == "GlobalUI.ShowSpotShop,shop") root->answers["IsClosedFirstSpotShop"] = true;
  }

  /// Returns all texts of the loading screen until the area opens.
  CallList Texts() {
    size_t seen = 0;
    RunUntil([&] {
      while (seen < root->calls.size()) Close(root->calls[seen++]);
      return area->IsEndAreaEnterProcess();
    });
    constexpr std::string_view TEXT = "CommonUI.SetLoadingText,";
    CallList texts;
    for (auto& call : TakeCalls()) {
      if (call.starts_with(TEXT)) texts.push_back(call.substr(TEXT.size()));
    }
    return texts;
  }

  static inline const CallList BUILDING{"エリアデータ確認中", "エリア準備開始",    "土台の準備中", "家具情報準備中",
                                        "自分のトブ準備中",   "畑の準備中",        "家具の準備中", "エリア準備完了",
                                        "移動先のトブ準備中", "ほうさく情報確認中"};
  static CallList Around(CallList before, const CallList& after) {
    before.insert(before.end(), BUILDING.begin(), BUILDING.end());
    before.insert(before.end(), after.begin(), after.end());
    return before;
  }
};

}  // namespace

TEST_F(AreaLoadingTest, ShowsTheStepsInOrder) {
  const auto entered = Garden("me", {"me"});
  AvatarConfiguration::FarmAnimalConfigurationList.reset();  // another test may have loaded the list
  HaveNews();
  BeginToEnter(entered);
  EXPECT_THAT(Texts(), ElementsAreArray(Around({"準備開始", "機能情報取得中", "メモリ解放中", "リソース確認中"},
                                               {"Myフレーム準備中", "更新情報確認中", "ポスト確認中", "ガチャ確認中",
                                                "引き継ぎアイテム確認中", "どうぶつ情報確認中", "お店情報確認中",
                                                "お店準備中", "準備完了！"})));

  root->answers.clear();
  BeginToEnter(Garden("you", {"me"}));  // the daily news was already shown
  EXPECT_THAT(Texts(), ElementsAreArray(Around({"準備開始", "メモリ解放中", "リソース確認中"},
                                               {"Myフレーム準備中", "お店情報確認中", "準備完了！"})));

  HaveNews();
  area->SetAreaEnterProcess();
  area->Loading.UpdateArea({.Area = entered->Area});  // like after edit mode, when only purchases are shown
  EXPECT_THAT(Texts(), ElementsAreArray(Around({"準備開始", "メモリ解放中", "リソース確認中"},
                                               {"ガチャ確認中", "引き継ぎアイテム確認中", "準備完了！"})));
}

TEST_F(AreaLoadingTest, ContinuesIfOtherScenesDoNotAnswer) {
  root->areSilent = true;
  BeginToEnter(Garden("me", {"me"}));
  AwaitGarden();
}

TEST_F(AreaLoadingTest, OpensTheAreaOnlyOnceTheShopIsClosed) {
  root->answers = {{"GetFirstSpotShopCode", std::string("market")}, {"IsClosedFirstSpotShop", false}};
  BeginToEnter(Garden("friend", {"me"}));
  RunUntil([&] { return std::ranges::count(root->calls, "GlobalUI.ShowSpotShop,market") > 0; });
  TakeCalls();
  RunFrames(90);
  EXPECT_FALSE(area->IsEndAreaEnterProcess());
  EXPECT_THAT(TakeCalls(), IsEmpty()) << "the loading screen would cover the shop";
  root->answers["IsClosedFirstSpotShop"] = true;
  RunFrames(2);
  EXPECT_TRUE(area->IsEndAreaEnterProcess());
}

TEST_F(AreaLoadingTest, FurnitureThatComesLateIsPutOnce) {
  const auto entered = Garden("me", {"me"});
  Furnish(*entered, "2_2_0", "furniture_goods_late", 1);
  Enter(entered);
  const auto count = [&] {
    return std::ranges::count(area->View().Host().FindAllInSubtree<FurnitureBehaviour>(), "furniture_goods_late",
                              &FurnitureBehaviour::Code);
  };
  EXPECT_EQ(count(), 0);
  Describe("furniture_goods_late");
  Refetch();
  RunUntil([&] { return count() > 0; });
  RunFrames(5);
  Refetch();
  RunFrames(30);
  EXPECT_EQ(count(), 1);
}
