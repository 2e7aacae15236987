// Tests of values that records calculate from the server's data.
#include <gmock/gmock.h>

#include "game/core/services/VeskClock.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/protocol/commands/Designs.h"
#include "game/protocol/commands/Fishing.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/Payment.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/records/AreaData.h"

using namespace Halvo;
using testing::ElementsAre;
using testing::Pair;

namespace {

template <class T> T From(const std::string& json) {
  T record;
  JsonUtility::Parse(*Json::Parse(json), record);
  return record;
}

TEST(Records, FormatTheSizeOfAFish) {
  FishingFishData fish;
  fish.Type = "fish";
  for (auto& [size, text] : std::vector<std::pair<double, std::string>>{
           {45.5, "45.50cm"}, {100, "1m 0cm"}, {123.456, "1m 23.46cm"}, {250.75, "2m 50.75cm"}}) {
    EXPECT_EQ(fish.GetFishSizeTxt(size), text);
  }
  for (auto [size, scale] : {std::pair(1., 0.56f), {10., 0.56f}, {20., 0.78f}, {30., 1.f}, {99., 1.f}}) {
    fish.Size = size;
    fish.SetScaleMinMax(10, 30);
    EXPECT_FLOAT_EQ(fish.Scale(), scale) << size;
  }
  fish.Type = "item";
  fish.SetScaleMinMax(10, 30);
  EXPECT_FLOAT_EQ(fish.Scale(), 0.6f);
  fish.Unit = "こ";
  EXPECT_EQ(fish.GetFishSizeTxt(1234.5), "1,234.50こ");
  for (auto& [rarity, seconds] :
       std::vector<std::pair<std::string, int>>{{"normal", 4}, {"rare", 2}, {"ultraRare", 1}}) {
    fish.Rarity = rarity;
    EXPECT_EQ(fish.GetEscapeTime(), seconds);
  }
}

TEST(Records, DetectDiscounts) {
  const auto sale = [](const std::string& json) { return From<ArchiveConditionSaleData>(json); };
  EXPECT_TRUE(
      sale(R"({"list":[{"price":{"tesselCoin":7,"originalPrice":7}},{"price":{"tesselCoin":5,"originalPrice":7}}]})")
          .ExistSale());
  for (const char* const json :
       {"{}", R"({"list":[]})", R"({"list":[{"price":{"tesselCoin":7,"originalPrice":7}}]})"}) {
    EXPECT_FALSE(sale(json).ExistSale()) << json;
  }
  EXPECT_TRUE(sale(R"({"term":{"end":1000}})").ExpireSale());
  for (const char* const json : {"{}", R"({"term":{"end":0}})", R"({"term":{"end":99999999999999}})"}) {
    EXPECT_FALSE(sale(json).ExpireSale()) << json;
  }
  EXPECT_EQ(From<ArchiveConditionGetData>(R"({"title":"ほしぶねの\nよる"})").DisplayTitle(), "【 ほしぶねのよる 】");

  const auto product = From<PaymentProductData>(
      R"({"paidAmount":8,"earnedAmount":1,"additionalAmount":1,"bonus":{"earnedAmount":"3"}})");
  EXPECT_EQ(product.BonusAmount(), 5);
  EXPECT_EQ(product.TotalAmount(), 13);
  EXPECT_EQ(product.AdditionalRate(), 62);  // 62.5, rounded to even

  const auto gacha = From<GachaListData>(R"({"payment":[{"times":10},{"times":1},{"times":5}]})");
  EXPECT_EQ(gacha.SinglePayment()->Times, 1);
  EXPECT_EQ(gacha.ConsecutivePayment()->Times, 10);
}

TEST(Records, CountOwnedItems) {
  const auto furniture = From<FurnitureData>(R"({"quantity":3,"storage":1,"favorite":5})");
  EXPECT_EQ(furniture.Quantity(), 2);
  EXPECT_TRUE(furniture.Favorite());

  const auto lists = From<DesignPreviewItemListData>(
      R"({"replace":{"landsky":{"list":[{"code":"sky"}]},"foundation":{"list":[{"code":"ground"}]}},)"
      R"("place":{"tree":{"list":[{"code":"tree"}]},"soil":{"list":[{"code":"soil"}]},"portal":{"list":[{"code":"p"}]}}})");
  const auto shown = [](const auto& items) {
    std::vector<std::pair<std::string, std::string>> all;
    for (auto& item : items) all.emplace_back(item->Code, item->Category);
    return all;
  };
  EXPECT_THAT(shown(lists.GetReplaceFurnitureList()), ElementsAre(Pair("ground", "土台"), Pair("sky", "空")));
  EXPECT_THAT(shown(lists.GetPlaceFurnitureList()), ElementsAre(Pair("soil", "畑"), Pair("tree", "木")));

  RecipeListData book;
  for (int i = 0; i < 45; ++i) book.Items.push_back(std::make_shared<RecipeListItemData>());
  book.Items[20]->Icon = "soup";
  const auto page = book.CloneSplitItemList(20, 20, 2);
  EXPECT_EQ(page->Page, 2);
  EXPECT_EQ(page->Items.size(), 20u);
  EXPECT_EQ(page->Items.front()->GetItemData()->Thumbnail, "soup");
}

}  // namespace
