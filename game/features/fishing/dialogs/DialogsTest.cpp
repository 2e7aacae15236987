// Tests of the fishing dialogs with data as from the server.
#include "game/features/fishing/dialogs/FishingAbundanceFish.h"
#include "game/features/fishing/dialogs/FishingAlertViews.h"
#include "game/features/fishing/dialogs/FishingItemDetailView.h"
#include "game/features/fishing/dialogs/FishingItemDialogs.h"
#include "game/features/fishing/dialogs/FishingItemGetView.h"
#include "game/features/fishing/dialogs/FishingResultView.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

namespace {

class DialogsTest : public ControlTest {
 protected:
  template <class T> static T Read(const char* json) {
    T record;
    ReadJson(*Json::Parse(json), record);
    return record;
  }
  /// Returns the element with this name anywhere below the view.
  template <class T = BaseUIComponent> static T& Part(const BaseUIComponent& view, std::string_view name) {
    const auto parts = view.Host().FindAllInSubtree<T>();
    const auto part = std::ranges::find(parts, name, [](auto* one) { return std::string_view(one->Host().Name); });
    if (part == parts.end()) throw std::invalid_argument(std::string(name));
    return **part;
  }
  static std::string Text(const BaseUIComponent& view, std::string_view name) {
    return Part<YRText>(view, name).Text();
  }
  static bool Shown(const BaseUIComponent& view, std::string_view name) { return Part(view, name).IsActive(); }
  static std::string SizeOf(const BaseUIComponent& part) {
    return std::to_string(int(part.Width())) + "x" + std::to_string(int(part.Height()));
  }
};

}  // namespace

TEST_F(DialogsTest, BaitNeedsEnoughCoins) {
  auto& dialog = FromLayout<FishingBuyBaitConfirmView>("fishing/BuyBait");
  int refusals = 0;
  dialog.OnDisableSubmit = [&] { ++refusals; };
  dialog.UpdateCoin(999);
  dialog.UpdateData(
      Read<FishingBaitData>(R"({"item":{"code":"fishing_bait_2010","price":{"coin":1000},"effects":[{"power":30}]}})"));
  EXPECT_EQ(Text(dialog, "priceText") + Text(dialog, "setQuantityText"), "1,000x30");
  EXPECT_TRUE(Shown(dialog, "warnText"));
  EXPECT_FALSE(dialog.SubmitButton().Enabled());
  EXPECT_EQ(refusals, 1);

  dialog.UpdateCoin(1000);
  EXPECT_FALSE(Shown(dialog, "warnText"));
  EXPECT_TRUE(dialog.SubmitButton().Enabled());

  for (const char* const unsold : {R"({"item":{"price":{"coin":-1}}})", R"({"item":{}})", "{}"}) {
    dialog.UpdateData(Read<FishingBaitData>(unsold));
    dialog.UpdateCoin(5000);
    EXPECT_EQ(Text(dialog, "priceText"), "0");
    EXPECT_FALSE(dialog.SubmitButton().Enabled()) << unsold;
  }
  EXPECT_EQ(refusals, 1) << "not reported for bait that is not for sale";
}

TEST_F(DialogsTest, TheGemsLimitTheCount) {
  auto& dialog = FromLayout<FishingBuyItemConfirmView>("fishing/BuyItem");
  dialog.Initialize({});
  dialog.UpdateGem(250);
  dialog.UpdateData(Read<ShopListItemData>(R"({"price":{"tesselCoin":100}})"));
  for (int i = 0; i < 3; ++i) dialog.Stepper().CountUp();
  EXPECT_EQ(dialog.Count(), 2);
  EXPECT_EQ(Text(dialog, "priceText"), "200");
  EXPECT_TRUE(dialog.SubmitButton().IsActive());

  dialog.UpdateGem(150);
  EXPECT_EQ(Text(dialog, "priceText"), "100") << "the count is lowered to what the gems pay for";
  EXPECT_TRUE(dialog.SubmitButton().IsActive());
  dialog.UpdateGem(99);
  EXPECT_EQ(dialog.Count(), 1);
  EXPECT_FALSE(dialog.SubmitButton().IsActive());
  EXPECT_TRUE(dialog.BuyGemButton().IsActive());

  for (const auto& [gems, shown] : {std::pair(99'999'999, "99,999,999"), std::pair(100'000'000, "99,999,999+")}) {
    dialog.UpdateGem(gems);
    EXPECT_EQ(Text(dialog, "valueText"), shown);
  }
}

TEST_F(DialogsTest, AlertsHaveOneOrTwoButtons) {
  auto& alert = FromLayout<FishingChumAlertView>("fishing/ChumAlert");
  alert.ShowAreaEnter("いずみ");
  EXPECT_TRUE(Text(alert, "descriptionText").ends_with("\nいずみから移動してもいいですか？"));
  EXPECT_TRUE(alert.SubmitButton().IsActive() && Shown(alert, "warnText"));
  EXPECT_EQ(alert.Width(), 277);
  alert.ShowUseChum();
  EXPECT_FALSE(alert.SubmitButton().IsActive() || Shown(alert, "warnText"));
  EXPECT_EQ(alert.Width(), 314);

  auto& shell = FromLayout<FishingShellAlertView>("fishing/ShellAlert");
  EXPECT_FALSE(shell.IsActive());
  shell.ShowUseShell();
  EXPECT_TRUE(shell.IsActive() && shell.SubmitButton().IsActive());
}

TEST_F(DialogsTest, TheCardGrowsWithItsRibbons) {
  auto& card = FromLayout<FishingResultView>("fishing/Result");
  const auto stars = [&] { return SizeOf(Part(card, "rareIcon")); };
  card.UpdateData(Read<FishingFishData>(
      R"({"type":"fish","name":"ふな","rarity":"rare","size":12.5,"isNew":true,"isKingSize":true})"));
  EXPECT_EQ(SizeOf(card), "156x127");
  EXPECT_EQ(stars(), "28x16");
  EXPECT_TRUE(Shown(card, "newIcon") && Shown(card, "kingSizeLabel"));
  EXPECT_FALSE(Shown(card, "newRecordLabel"));
  EXPECT_EQ(Part(card, "kingSizeLabel").Y(), -58);

  card.UpdateData(Read<FishingFishData>(R"({"type":"fish","rarity":"unheard","isOverSize":true,"isKingSize":true})"));
  EXPECT_EQ(SizeOf(card), "156x147");
  EXPECT_EQ(stars(), "28x16");
  card.UpdateData(Read<FishingFishData>(R"({"type":"item","name":"かん","size":3,"isOverSize":true})"));
  EXPECT_EQ(SizeOf(card), "156x87");
  EXPECT_EQ(Text(card, "sizeText"), "");
}

TEST_F(DialogsTest, EachKindOfItemHasItsOwnLayout) {
  auto& view = FromLayout<FishingItemGetView>("fishing/ItemGet");
  std::string closed;
  view.Initialize({});
  view.OnClose = [&](bool isLast) { closed += isLast ? "last" : "next "; };
  view.ApplyFormat("figure");
  view.UpdateData(Read<BaseItemData>(R"({"name":"ふな","copyright":"C"})"), false);
  EXPECT_TRUE(Shown(view, "figureHintText") && Shown(view, "copyrightText"));
  EXPECT_EQ(Part(view, "nameText").Y(), -29);
  EXPECT_EQ(SizeOf(Part(view, "deco1")), "40x38");
  Part<YRBaseButton>(view, "closeButton").OnClick(Pointer());

  view.ApplyFormat("reward");
  view.UpdateData(Read<BaseItemData>(R"({"name":"さお"})"), true);
  view.ApplyFormat("unheard");
  EXPECT_FALSE(Shown(view, "figureHintText") || Shown(view, "copyrightText"));
  EXPECT_EQ(Part(view, "nameText").Y(), -24);
  EXPECT_EQ(Text(view, "titleText") + Text(view, "nameText"), "ごほうびGET!さお");
  Part<YRBaseButton>(view, "closeButton").OnClick(Pointer());
  EXPECT_EQ(closed, "next last");
}

TEST_F(DialogsTest, TheDetailShowsFishAndRewards) {
  auto& detail = FromLayout<FishingItemDetailView>("fishing/ItemDetail");
  detail.UpdateData(Read<FishingFishData>(R"({"name":"ふな","rarity":"highRare","count":1234,"size":0})"));
  EXPECT_EQ(Text(detail, "totalText"), "1,234");
  EXPECT_FALSE(Shown(detail, "maxSizeLabel") || Shown(detail, "rewardContainer"));
  detail.UpdateData(Read<BaseItemData>(R"({"name":"さお","description":"つれる"})"));
  EXPECT_EQ(Text(detail, "itemNameText") + Text(detail, "itemDescriptionText"), "さおつれる");
  EXPECT_FALSE(Shown(detail, "fishContainer"));
}
