// Tests of buying, exchanging, selling and drawing, including manipulated requests.
#include <map>

#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/Exchange.h"
#include "game/protocol/commands/Furniture.h"
#include "game/protocol/commands/Notices.h"
#include "game/protocol/commands/Outfits.h"
#include "game/protocol/commands/Payment.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Profile.h"
#include "game/protocol/commands/Quests.h"
#include "game/protocol/commands/Selling.h"
#include "game/protocol/commands/Shop.h"
#include "sandbox/GameTest.h"
#include "sandbox/Offers.h"
#include "sandbox/Prizes.h"
#include "sandbox/Rewards.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/GachaState.h"
#include "sandbox/records/Purse.h"

namespace {

using Sandbox::Purse;
using Sandbox::Transaction;

constexpr const char *ZOV = "npc_dividud", *ZIZE = "npc_dedazav", *HAT = "cloth_head_straw_pk_2010",
                     *BEAR = "cloth_head_bear_standard";

class Shops : public Gardens {
 protected:
  /// Gives something to Taro, who has logged in last.
  void Give(const std::string& code, int count = 1) {
    game.ChangeWorld(*Json::Parse(R"({"give":")" + code + R"(","count":)" + std::to_string(count) + "}"));
  }
  /// Advances the clock to a day of the week, since limited offers begin with the week.
  void GoToDay(int64_t day) {
    constexpr int64_t WEEK = 7 * Sandbox::DAY;
    const int64_t left = (day * Sandbox::DAY + Sandbox::HOUR - game.Now() % WEEK + WEEK) % WEEK;
    Pass((std::to_string(left / Sandbox::SECOND) + "s").c_str());
  }
  Purse Pockets() { return *game.Saved.Find<Purse>(taro.Code); }
  int32_t Owned(std::string_view code) {
    Transaction transaction(game, *game.FindClient(taro.Code));
    return Sandbox::Owned(transaction, code);
  }
  template <class T> std::string Refused(const T& command) {
    EXPECT_FALSE(taro.Ask(command)) << T::CommandName;
    return taro.Refusal;
  }
};

TEST_F(Shops, FacePartsCannotBePutInTheCloset) {
  constexpr const char* EYE = "faceparts_eye_star-_-2010_fair";
  Give(EYE, 1);
  const auto isListed = [&](bool isCloset) {
    const auto clothes = taro.Ask(UserClothListCommand{.IsCloset = isCloset, .Narrow = {.Category = "all"}})->List;
    return std::ranges::count(clothes, EYE, [](auto& one) { return one->Code; }) == 1;
  };
  EXPECT_FALSE(isListed(true));
  ASSERT_TRUE(taro.Ask(UserClothStoragePutinCommand{.Category = "all"}));
  EXPECT_TRUE(isListed(false));
}

TEST_F(Shops, ASavedLookTakesItsClothesOutOfTheCloset) {
  Give(HAT);
  const auto look = [&] { return game.Saved.Find<Sandbox::Player>(taro.Code)->Body; };
  const auto wear = [&](std::vector<std::string> clothes) {
    const auto body = look();
    return taro.Ask(UserBodySaveCommand{
        .Part = body->Part, .Color = body->Color, .Position = body->Position, .Item = std::move(clothes)});
  };
  const std::string slot = "coordinate-" + taro.Code + "-1";
  ASSERT_TRUE(wear({HAT})) << taro.Refusal;
  ASSERT_TRUE(taro.Ask(CoordinateSaveCommand{.Code = slot, .Title = "ぼうし"})) << taro.Refusal;
  ASSERT_TRUE(wear({}));
  ASSERT_TRUE(taro.Ask(UserClothStoragePutinCommand{.Category = "all"}));
  EXPECT_TRUE(taro.Ask(CoordinateApplyCommand{.Code = slot})) << taro.Refusal;
  EXPECT_THAT(look()->Item, ElementsAre(HAT));
  EXPECT_EQ(game.Saved.Find<Sandbox::Wardrobe>(taro.Code)->AtHand(HAT), 1);
}

TEST_F(Shops, ChosenFurnitureIsPutAwayWhateverWordIsTypedThen) {
  constexpr const char* GAZEBO = "furniture_goods_gazebo-_-1908_story01";
  Give(GAZEBO);
  ASSERT_TRUE(
      taro.Ask(UserFurnitureStoragePutinCommand{.CategoryList = {"goods"}, .ItemList = {GAZEBO}, .Search = "いけ"}));
  EXPECT_EQ(taro.Ask(UserFurnitureStorageListCommand{.Size = 9, .Page = 1})->List.size(), 1u);
}

TEST_F(Shops, ShirtsAndSkirtsAreListedAsBodyClothes) {
  const auto has = [](const auto& reply, std::string_view code) {
    return std::ranges::any_of(reply->List, [&](auto& item) { return item->Code == code; });
  };
  constexpr std::string_view SKIRT = "cloth_other_skirt_standard", GLASSES = "cloth_other_glasses-_-2010_hill";
  for (const auto code : {SKIRT, GLASSES}) Give(std::string(code));
  for (const char* tab : {"body", "other"}) {
    const auto shelf = taro.Ask(ShopDividudListCommand{.Type = "cloth", .Size = 30, .Page = 1, .Category = tab});
    const auto wardrobe = taro.Ask(UserClothListCommand{.Page = 1, .Size = 45, .Narrow = {.Category = tab}});
    EXPECT_TRUE(has(shelf, SKIRT) && has(wardrobe, SKIRT)) << tab;
    EXPECT_EQ(has(shelf, GLASSES), tab == std::string("other"));
    EXPECT_EQ(has(wardrobe, GLASSES), tab == std::string("other"));
  }
}

TEST_F(Shops, OnlyExpiredItemsAreThrownAway) {
  const std::string water = "instant_heal_10";
  Give(water);
  Give(water + ":expired", 3);
  const int32_t before = Owned(water);
  const auto expired = [&] {
    const auto items = taro.Ask(UserItemListCommand{.Type = "instant", .Page = 1, .Size = 30})->List;
    return std::ranges::count(items, water + ":expired", [](auto& item) { return item->Code; });
  };
  ASSERT_GT(expired(), 0);
  while (expired() > 0) ASSERT_TRUE(taro.Ask(UserItemRemoveCommand{.Quantity = 1, .Code = water})) << taro.Refusal;
  EXPECT_EQ(Refused(UserItemRemoveCommand{.Quantity = 1, .Code = water}), "item.notExpiredItem");
  EXPECT_EQ(Owned(water), before);
}

TEST_F(Shops, EqualItemsShareAStackInTheBag) {
  const std::string drop = "instant_shizukusan_1";
  const auto cards = [&] {
    DataList<UserItemData> cards = taro.Ask(UserItemListCommand{.Type = "all", .Size = -1})->List;
    std::erase_if(cards, [&](auto& item) { return !item->Code.starts_with(drop); });
    return cards;
  };
  for (const char* const time : {"1s", "1d", "1d"}) Give(drop), Pass(time);
  ASSERT_EQ(cards().size(), 1u);
  EXPECT_EQ(cards().front()->Quantity, 3);
  Pass("36h");  // two of the three cards have expired
  ASSERT_EQ(cards().size(), 2u);
  EXPECT_EQ(cards().front()->Quantity, 1);
  EXPECT_EQ(cards().back()->Quantity, 2);
  EXPECT_TRUE(taro.Ask(UserItemRemoveCommand{.Quantity = 2, .Code = drop}))
      << "same command as the client sends from the bag";
  EXPECT_EQ(cards().size(), 1u);

  Give(drop, 4);
  const auto seen = cards().front();
  EXPECT_EQ(seen->Quantity, 5);
  Pass("11h");
  EXPECT_GT(*seen->End, game.Now());
  EXPECT_EQ(Owned(drop), 5) << "no item expires before the end that the card shows";
  Pass("61m");
  EXPECT_LT(*seen->End, game.Now());
  EXPECT_EQ(Owned(drop), 4);
  EXPECT_TRUE(taro.Ask(UserItemRemoveCommand{.Quantity = 5, .Code = drop}))
      << "the client still lists five, since the bag was open";
  EXPECT_EQ(cards().size(), 1u);
  EXPECT_EQ(Owned(drop), 4);
}

TEST_F(Shops, SellOnlyAtTheListedPrice) {
  const auto shelf = taro.Ask(ShopDividudListCommand{.Type = "cloth", .Size = 30, .Page = 1, .Category = "head"});
  ASSERT_TRUE(shelf) << taro.Refusal;
  EXPECT_EQ(shelf->Shop, ZOV);
  EXPECT_TRUE(shelf->Tabs->Top->IsView && shelf->Tabs->Material->IsNew && !shelf->Tabs->Special->IsView);
  const auto listed = [&](const char* code) {
    return *std::ranges::find(shelf->List, code, [](auto& item) { return item->Code; });
  };
  EXPECT_EQ(listed(HAT)->QuestTaskCount, 1) << "a quest of the fair asks for this hat";
  EXPECT_EQ(std::ranges::count(shelf->List, 1, &ShopListItemData::QuestTaskCount), 1)
      << "the count is shown on one colour only";
  EXPECT_TRUE(listed(BEAR)->IsLocked);
  EXPECT_FALSE(listed(BEAR)->Conditions.front()->Description.empty());

  ShopItemCommand buy{.Quantity = 2, .Code = HAT, .Shop = ZOV, .MoneyType = "coin"};
  Give("coin", 1000);
  const int32_t before = Pockets().Coin, price = listed(HAT)->Price->Coin;
  const auto bought = taro.Ask(buy);
  ASSERT_TRUE(bought) << taro.Refusal;
  EXPECT_EQ(bought->Item->Quantity, 2);
  EXPECT_EQ(bought->Item->Limit, -1);
  EXPECT_EQ(bought->Coin, before - 2 * price);
  EXPECT_FALSE(bought->TesselCoin);
  EXPECT_EQ(Owned(HAT), 2);
  ASSERT_TRUE(bought->Lists);
  EXPECT_EQ(bought->Lists->QuestProceed.front()->Task->Type, "buy");

  const int32_t left = Pockets().Coin;
  const auto with = [&](auto change) {
    ShopItemCommand wrong = buy;
    change(wrong);
    return wrong;
  };
  EXPECT_EQ(Refused(with([](auto& it) { it.Quantity = 0; })), "badRequest");
  EXPECT_EQ(Refused(with([](auto& it) { it.Quantity = -5; })), "badRequest");
  EXPECT_EQ(Refused(with([](auto& it) { it.Quantity = 999; })), "point.noCoin");
  EXPECT_EQ(Refused(with([](auto& it) { it.MoneyType = "tesselCoin"; })), "shop.moneyType");
  EXPECT_EQ(Refused(with([](auto& it) { it.Code = BEAR; })), "shop.locked");
  EXPECT_EQ(Refused(with([](auto& it) { it.Shop = ZIZE; })), "shop.noItem");
  EXPECT_EQ(Refused(with([](auto& it) { it.Shop = "x"; })), "shop.noShop");
  EXPECT_EQ(Refused(with([](auto& it) { it.Code = "furniture_house_turnip-_-2010_fair"; })), "shop.noItem");
  EXPECT_EQ(Pockets().Coin, left);
  EXPECT_EQ(Owned(HAT), 2);

  const auto all = taro.Ask(ShopDividudListCommand{.Type = "furniture", .Size = 30, .Page = 2});
  EXPECT_GT(all->Maxpage, 1);
  EXPECT_GT(taro.Ask(ShopDividudListCommand{.Type = "top", .Size = 30, .Page = 1})->Total, 5);
}

TEST_F(Shops, RecommendItemsThatQuestsNeed) {
  for (const char* quest : {"story00_01_v2", "story00_02_v2", "story01_01_v2"}) {
    game.ChangeWorld(*Json::Parse(R"({"clear":")" + std::string(quest) + R"("})"));
    taro.Ask(AreaUserTypingCommand());
  }
  const auto recommended = [&](std::string_view code) {
    const auto top = taro.Ask(ShopDividudListCommand{.Type = "top", .Size = 100, .Page = 1});
    return std::ranges::count_if(top->List, [&](auto& item) { return item->Code.starts_with(code); });
  };
  EXPECT_EQ(recommended("material_food_egg"), 1) << "needed for an omelette";
  EXPECT_EQ(recommended("cloth_head_straw_"), 6) << "the quest accepts any colour";
  Give("coin", 100);
  EXPECT_TRUE(taro.Ask(ShopItemCommand{.Quantity = 1, .Code = HAT, .Shop = ZOV, .MoneyType = "coin"}));
  EXPECT_EQ(recommended("cloth_head_straw_"), 6) << "still recommended after the purchase of one";
}

/// A garden can have only one guest entrance.
TEST_F(Shops, PlayersOwnAtMostOneGuestEntrance) {
  const std::string entrance = "furniture_otherportal_garden";
  Give("coin", 1000);
  ShopItemCommand command{.Quantity = 2, .Code = entrance, .Shop = "npc_dividud", .MoneyType = "coin"};
  EXPECT_EQ(Refused(command), "shop.limitOver");
  command.Quantity = 1;
  ASSERT_TRUE(taro.Ask(command)) << taro.Refusal;
  EXPECT_EQ(Refused(command), "shop.noStock");
  Give(entrance);
  EXPECT_EQ(Owned(entrance), 1);
}

TEST_F(Shops, SellFramesAndSetsOnce) {
  Give("tesselCoin", 200);
  const auto frame =
      taro.Ask(ShopItemCommand{.Quantity = 1, .Code = "skinset_turnip", .Shop = ZIZE, .MoneyType = "tesselCoin"});
  ASSERT_TRUE(frame) << taro.Refusal;
  EXPECT_EQ(frame->Item->Limit, 0);
  for (const bool isNew : {true, false}) {
    const auto frame = taro.Ask(UserSkinsetListCommand())->List.back();
    EXPECT_EQ(frame->Code, "skinset_turnip");
    EXPECT_EQ(frame->IsNew, isNew);
  }
  EXPECT_EQ(Refused(ShopItemCommand{.Quantity = 1, .Code = "skinset_turnip", .Shop = ZIZE, .MoneyType = "tesselCoin"}),
            "shop.noStock");

  GoToDay(3);  // a day without a sale
  const ShopItemCommand picnic{.Quantity = 1, .Code = "itemset_picnic", .Shop = ZIZE, .MoneyType = "tesselCoin"};
  EXPECT_EQ(Refused(picnic), "shop.termEnd") << "the sale has not begun";
  EXPECT_GT(taro.Ask(ShopDedazavCheckCommand())->Expire, 0);
  const auto sale = taro.Ask(ShopDedazavListCommand{.Type = "special", .Size = 30, .Page = 1});
  ASSERT_EQ(sale->List.size(), 1u);
  EXPECT_EQ(sale->List.front()->Price->Rate, 60);
  EXPECT_EQ(sale->List.front()->InnerItems.size(), 3u);
  const char* const chair = "furniture_furniture_goldenweek-chair-_-1805_campaign";
  const int32_t chairs = Owned(chair);
  const auto set = taro.Ask(picnic);
  ASSERT_TRUE(set) << taro.Refusal;
  EXPECT_EQ(Owned(chair), chairs + 2);
  ASSERT_TRUE(set->Lists) << "the hat in the set counts for a quest of the fair";
  EXPECT_EQ(set->Lists->QuestProceed.front()->Task->Type, "buy");
  EXPECT_EQ(Refused(picnic), "shop.noStock");
  EXPECT_EQ(taro.Ask(ShopDedazavCheckCommand())->Expire, 0) << "nothing is left to announce";
  Pass("61m");
  EXPECT_EQ(taro.Ask(ShopDedazavCheckCommand())->Expire, 0);
  EXPECT_FALSE(taro.Ask(ShopDedazavListCommand{.Type = "top", .Size = -30, .Page = 1})->Tabs->Special->IsView);

  const auto history = taro.Ask(PaymentHistoryListCommand{.Size = 30, .Page = 1});
  ASSERT_EQ(history->List.size(), 2u);
  EXPECT_EQ(history->List.front()->Content->Type, "buy.item");
  EXPECT_EQ(history->List.front()->Content->Price, 12);
  EXPECT_EQ(taro.Ask(PaymentProductsCommand())->List.size(), 5u);
  EXPECT_FALSE(taro.Ask(PaymentLimitCommand{.ProductId = "gems_1"})->Purchasable);
}

TEST_F(Shops, LimitsCountForEachSale) {
  const ShopItemCommand picnic{.Quantity = 1, .Code = "itemset_picnic", .Shop = ZIZE, .MoneyType = "tesselCoin"};
  const auto tab = [&] {
    return taro.Ask(ShopDedazavListCommand{.Type = "top", .Size = -30, .Page = 1})->Tabs->Special;
  };
  Give("tesselCoin", 200);
  GoToDay(0);
  ASSERT_TRUE(taro.Ask(picnic)) << taro.Refusal;
  EXPECT_NEAR(tab()->Term->End - tab()->Term->Start, 3 * Sandbox::DAY, 1);
  for (int i = 0; i < 2; ++i) {  // starts two sales on demand during the regular one
    game.ChangeWorld(*Json::Parse(R"({"event":"sale","minutes":5})"));
    EXPECT_TRUE(taro.Ask(picnic)) << taro.Refusal;
    EXPECT_EQ(Refused(picnic), "shop.noStock");
  }
  Pass("6m");
  EXPECT_EQ(Refused(picnic), "shop.noStock") << "it is still the first sale";
  GoToDay(3);
  EXPECT_EQ(Refused(picnic), "shop.termEnd");
  GoToDay(0);
  EXPECT_TRUE(taro.Ask(picnic)) << taro.Refusal;
}

TEST_F(Shops, LimitedOffersPause) {
  const auto find = [&](const char* code) {
    const auto shelf = taro.Ask(ShopDedazavListCommand{.Type = "furniture", .Size = 100, .Page = 1});
    const auto item = std::ranges::find(shelf->List, code, [](auto& one) { return one->Code; });
    return item == shelf->List.end() ? nullptr : *item;
  };
  const char *const sky = "furniture_landsky_star-_-2010_boat", *const ground = "furniture_foundation_star-_-2010_boat";
  GoToDay(0);
  ASSERT_TRUE(find(sky) && find(ground));
  EXPECT_EQ(find(sky)->Price->Rate, 20);
  EXPECT_GT(find(sky)->Term->Start, 0);
  GoToDay(6);
  EXPECT_FALSE(find(ground));
  EXPECT_EQ(Refused(ShopItemCommand{.Quantity = 1, .Code = ground, .Shop = ZIZE, .MoneyType = "tesselCoin"}),
            "shop.termEnd");
  ASSERT_TRUE(find(sky)) << "still sold at its usual price";
  EXPECT_EQ(find(sky)->Price->TesselCoin, 20);
  EXPECT_EQ(find(sky)->Price->Rate, 0);
  EXPECT_FALSE(find(sky)->Term);
}

TEST_F(Shops, TheWagonOpensAndCloses) {
  EXPECT_EQ(taro.Ask(SpotShopCheckCommand())->Shop, "");
  EXPECT_EQ(Refused(SpotShopListCommand{.Shop = "shop_wagon"}), "shop.termEnd");
  game.ChangeWorld(*Json::Parse(R"({"event":"wagon","minutes":30})"));
  EXPECT_EQ(taro.Last<SpotShopActivateData>("shop.spot.activate")->Shop, "shop_wagon");
  const auto wagon = taro.Ask(SpotShopListCommand{.Shop = "shop_wagon"});
  ASSERT_EQ(wagon->List.size(), 5u);
  EXPECT_EQ(std::ranges::count(wagon->List, -1, &ShopListItemData::Limit), 0) << "all goods of the wagon are limited";
  EXPECT_GT(wagon->Term->End, 0);
  Give("tesselCoin", 200);
  const ShopItemCommand five{
      .Quantity = 1, .Code = "instant_boost_60", .Shop = "shop_wagon", .MoneyType = "tesselCoin"};
  const int32_t had = Owned(*five.Code);
  ASSERT_TRUE(taro.Ask(five)) << taro.Refusal;
  EXPECT_EQ(Owned(*five.Code), had + 5);
  EXPECT_TRUE(taro.Ask(SpotShopCloseCommand{.Shop = "shop_wagon"})->Success);
  EXPECT_EQ(Refused(five), "shop.termEnd");
  EXPECT_EQ(taro.Ask(SpotShopCheckCommand())->Shop, "");
  EXPECT_EQ(hanako.Ask(SpotShopCheckCommand())->Shop, "shop_wagon");
}

TEST_F(Shops, ExchangeItemsAndBuyThemFromPlayers) {
  GoToDay(0);
  Give("material_harvest_turnip", 10);
  const ExchangeItemCommand flag{
      .Exchange = "npc_emily-town", .Code = "cloth_other_hand_fix-flag_wh_2010", .Quantity = 2};
  const auto traded = taro.Ask(flag);
  ASSERT_TRUE(traded) << taro.Refusal;
  EXPECT_EQ(traded->Quantity, 2);
  EXPECT_EQ(traded->Materials.front()->Quantity, 4);
  EXPECT_EQ(traded->Drops.front()->Value, 2);
  EXPECT_EQ(Refused(flag), "item.noStock");
  EXPECT_EQ(Refused(ExchangeItemCommand{.Exchange = "npc_emily-fair", .Code = "skinset_star", .Quantity = 1}),
            "exchange.badInput");
  const auto list = taro.Ask(ExchangeListCommand{.Exchange = "npc_emily-town", .Size = 20, .Page = 2});
  EXPECT_EQ(list->Maxpage, 2);
  EXPECT_EQ(list->Max, 28);

  const SellItemCommand turnips{.Sell = "sell_non", .Code = "material_harvest_turnip", .Quantity = 3};
  const auto sold = taro.Ask(turnips);
  ASSERT_TRUE(sold) << taro.Refusal;
  EXPECT_EQ(sold->Coin->Add, 12);
  EXPECT_EQ(sold->Coin->After, Pockets().Coin);
  EXPECT_EQ(Refused(turnips), "item.noStock");
  const auto offer = taro.Ask(SellListCommand{.Sell = "sell_non", .Page = 1, .Size = 30});
  EXPECT_EQ(offer->List.front()->Quantity, 1);
  EXPECT_EQ(offer->List.front()->Reward.front()->Value, 4);
  const auto refused = [&](const char* sell, const char* code, int32_t count) {
    return Refused(SellItemCommand{.Sell = sell, .Code = code, .Quantity = count});
  };
  EXPECT_EQ(refused("sell_non", "material_harvest_turnip", -1), "badRequest");
  EXPECT_EQ(refused("sell_non", "material_food_milk", 1), "sell.noShopItem");
  EXPECT_EQ(refused("sell_non", "coin", 1), "sell.noShopItem");
  EXPECT_EQ(refused("sell_mameta", "material_harvest_radish", 1), "sell.locked");

  Give("lunepart", 20);
  const auto parts = taro.Ask(ExchangeLunepartDetailCommand());
  EXPECT_EQ(parts->LunePart, 29);
  EXPECT_EQ(parts->NeedParts, 10);
  const auto runes = taro.Ask(ExchangeLunepartCommand{.Num = 2});
  ASSERT_TRUE(runes) << taro.Refusal;
  EXPECT_EQ(runes->Balance, 3);
  const auto month = [](double moment) {
    const DateTime inJapan = Time::FromMilliseconds(int64_t(moment) + 9 * Sandbox::HOUR);
    return Time::Split(LocalDateTime(inJapan.time_since_epoch())).Month;
  };
  ASSERT_EQ(runes->Details.size(), 3u) << "clients show a line for this month and each of the next two";
  EXPECT_EQ(month(runes->Details.front()->Deadline), month(double(game.Now())));
  EXPECT_EQ(runes->Details.back()->Value, 3);
  EXPECT_EQ(Refused(ExchangeLunepartCommand{.Num = 1}), "item.noStock");
  Pass("400d");
  EXPECT_EQ(taro.Ask(UserInformationGetCommand())->Lune->Balance, 0);
}

TEST_F(Shops, ALargeSaleCountsForSeveralRunsOfAQuest) {
  Give("material_harvest_turnip", 220);
  const auto sold = taro.Ask(SellItemCommand{.Sell = "sell_non", .Code = "material_harvest_turnip", .Quantity = 220});
  ASSERT_TRUE(sold && sold->Lists) << taro.Refusal;
  EXPECT_EQ(sold->Coin->Add, 880);
  EXPECT_EQ(std::ranges::count(sold->Lists->QuestComplete, "spot_repeat_1", [](auto& quest) { return quest->QuestId; }),
            2);
  const auto board = taro.Ask(InformationSpotGetCommand())->Spot->List;
  const auto favour = std::ranges::find(board, "spot_repeat_1", [](auto& quest) { return quest->QuestId; });
  ASSERT_NE(favour, board.end());
  EXPECT_EQ((*favour)->Tasks.front()->Progress, 280);
  EXPECT_EQ((*favour)->Limit, 18);
}

struct MadeRow {
  std::string Code;
  Sandbox::Amounts Needs;

  void Describe(auto& field) { FIELDS(field, Code, Needs); }
};
struct MadeRows {
  std::vector<MadeRow> Recipes, Exchanges;

  void Describe(auto& field) { FIELDS(field, Recipes, Exchanges); }
};

TEST_F(Shops, CraftingBoughtMaterialsMakesNoProfit) {
  const Sandbox::Tables& tables = Sandbox::Tables::Get();
  std::map<std::string, int32_t> costs;
  const auto sell = [&](const auto& things) {
    for (const Sandbox::ThingRow& thing : things) {
      if (thing.Zoru > 0) costs[thing.Code] = thing.Zoru;
    }
  };
  sell(tables.Items);
  sell(tables.Clothes);
  sell(tables.Furniture);
  const MadeRows& made = Sandbox::ReadTables<MadeRows>();
  for (size_t before = 0; before != costs.size();) {  // follows the products of products
    before = costs.size();
    for (const auto* rows : {&made.Recipes, &made.Exchanges}) {
      for (const MadeRow& row : *rows) {
        int32_t cost = 0;
        const auto isBought = [&](auto& need) {
          const auto price = costs.find(need.first);
          if (price != costs.end()) cost += price->second * need.second;
          return price != costs.end();
        };
        if (!std::ranges::all_of(row.Needs, isBought)) continue;
        const auto price = costs.emplace(row.Code, cost).first;
        price->second = std::min(price->second, cost);
      }
    }
  }
  EXPECT_TRUE(costs.contains("furniture_other_bunting_pk_2010"));
  for (auto& [code, cost] : costs) EXPECT_LE(tables.Find(code)->SellZoru, cost) << code;
}

TEST_F(Shops, BalancesStopAtTheirMaximum) {
  Transaction transaction(game, *game.FindClient(taro.Code));
  for (const char* thing :
       {"coin", "tesselCoin", "lune", "lunepart", "material_food_egg", "cloth_head_straw_pk_2010"}) {
    for (int i = 0; i < 2; ++i) Sandbox::Give(transaction, thing, INT32_MAX);
    EXPECT_EQ(Sandbox::Owned(transaction, thing), INT32_MAX) << thing;
  }
  for (int i = 0; i < 2; ++i) Sandbox::Give(transaction, "garden", INT32_MAX);
  EXPECT_GT(transaction.Read<Purse>().Level(), 1000);
}

/// Furniture in the garden can't be sold, and the last piece of something only once.
TEST_F(Shops, ItemsCannotBeSoldTwice) {
  const char* const lamp = "furniture_goods_lamp_pk_2010";
  Give(lamp);
  taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)});
  AreaSaveCommand save;
  save.Furniture.Place = {{.Code = lamp, .X = 21, .Y = 20, .Direction = 0}};
  ASSERT_TRUE(taro.Ask(save)) << taro.Refusal;
  EXPECT_EQ(Refused(SellItemCommand{.Sell = "sell_mameta", .Code = lamp, .Quantity = 1}), "item.noStock");

  const Sandbox::Offer last{.Kind = "buy.item", .Code = "last", .Price = {{"coin", 10}}, .Limit = 1, .Stock = 1};
  Transaction first(game, *game.FindClient(hanako.Code));
  Buy(first, last);
  first.Commit();
  Transaction second(game, *game.FindClient(taro.Code));
  EXPECT_EQ(RemainingOf(second, last), 0);
  EXPECT_THROW(Buy(second, last), Sandbox::Refused);
  Sandbox::Offer nextPeriod = last;
  nextPeriod.Period = 1;
  EXPECT_NO_THROW(Buy(second, nextPeriod));
}

TEST_F(Shops, GachasKeepAChoiceUntilItIsMade) {
  const auto top = taro.Ask(GachaTopCommand());
  ASSERT_EQ(top->List.size(), 4u);
  const GachaListData& beginners = *top->List.back();
  EXPECT_EQ(beginners.Label, "beginner");
  EXPECT_EQ(beginners.SinglePayment()->Price, 0);
  const int32_t gems = Pockets().GemBalance();
  const auto drawn = taro.Ask(GachaExchangeCommand::Of(beginners, false, false));
  ASSERT_TRUE(drawn) << taro.Refusal;
  ASSERT_EQ(drawn->Items.size(), 2u);
  EXPECT_EQ(drawn->SinglePayment()->Price, 3);
  EXPECT_EQ(drawn->Label, "target");
  EXPECT_EQ(Pockets().GemBalance(), gems);
  const std::string left = drawn->Items[0]->Code, right = drawn->Items[1]->Code;
  const int32_t had = Owned(right);

  EXPECT_EQ(Refused(GachaExchangeCommand::Of(*top->List.front(), false, false)), "gacha.existChoiceItems");
  Pass("1h");  // the gacha is over, but the choice remains
  EXPECT_TRUE(taro.Ask(GachaTopCommand())->List.back()->HasSelectList);
  const auto again = taro.Ask(GachaSelectListCommand());
  EXPECT_EQ(again->Items[0]->Code, left);
  const auto changeCandidates = [&](const std::vector<std::string>& codes) {
    auto draws = *game.Saved.Find<Sandbox::GachaState>(taro.Code);
    draws.Open->Codes = codes;
    game.Saved.Put(taro.Code, draws);
  };
  changeCandidates({"gone", right});
  const auto rest = taro.Ask(GachaSelectListCommand());
  ASSERT_EQ(rest->Items.size(), 1u) << "one item has left the gacha";
  EXPECT_EQ(rest->Items[0]->Code, right);
  changeCandidates({"gone", "gone as well"});
  const auto redrawn = taro.Ask(GachaSelectListCommand());
  ASSERT_EQ(redrawn->Items.size(), 2u);
  EXPECT_EQ(taro.Ask(GachaSelectListCommand())->Items[0]->Code, redrawn->Items[0]->Code);
  changeCandidates({left, right});
  EXPECT_EQ(Refused(GachaSelectCommand{.Index = 2}), "gacha.invalidParams");
  EXPECT_EQ(Refused(GachaSelectCommand{.Index = -1}), "gacha.invalidParams");
  EXPECT_EQ(taro.Ask(GachaSelectCommand{.Index = 1})->Code, right);
  EXPECT_EQ(Owned(right), had + 1);
  EXPECT_EQ(Refused(GachaSelectCommand{.Index = 0}), "gacha.noStatus");
  EXPECT_EQ(taro.Ask(GachaTopCommand())->List.size(), 3u);
  game.State.Skipped -= 365 * Sandbox::DAY;
  EXPECT_EQ(taro.Ask(GachaTopCommand())->List.size(), 3u)
      << "the end lies too far in the future after the clock was set back";
  game.State.Skipped += 365 * Sandbox::DAY;

  Give("tesselCoin", 100);
  const auto list = taro.Ask(GachaListCommand{.GachaCode = "gacha_turnipfair"});
  EXPECT_EQ(list->NextBonus.front()->Count, 3);
  EXPECT_EQ(list->ConsecutivePayment()->BonusCode, "superrare");
  const int32_t bonus = Owned("instant_heal_10");
  const auto ten = taro.Ask(GachaExchangeCommand::Of(*list, true, false));
  ASSERT_TRUE(ten) << taro.Refusal;
  ASSERT_EQ(ten->Items.size(), 10u);
  EXPECT_EQ(ten->Items.back()->Rarity, "superRare");
  std::set<std::string> owned;
  for (const auto& item : list->Items) {
    if (item->HasItem) owned.insert(item->Code);
  }
  for (const auto& item : ten->Items) {
    const bool isInSet = item->Code == "itemset_fair" || item->Code == "cloth_body_yukata-_-2010_fair" ||
                         item->Code == "furniture_goods_stall-_-2010_fair";  // whoever draws both parts owns the set
    if (!isInSet) EXPECT_EQ(item->HasItem, !owned.insert(item->Code).second) << item->Code;
  }
  EXPECT_EQ(ten->PlayedCount, 10);
  EXPECT_EQ(Owned("instant_heal_10"), bonus + 1);
  EXPECT_EQ(ten->TesselCoin->Balance, gems + 50);

  GachaExchangeCommand wrong = GachaExchangeCommand::Of(*list, true, true);
  EXPECT_EQ(Refused(wrong), "gacha.disableLune");
  wrong.Time = 3;
  EXPECT_EQ(Refused(wrong), "gacha.invalidParams");
  wrong = GachaExchangeCommand::Of(*list, true, false);
  wrong.Type = "choice";
  EXPECT_EQ(Refused(wrong), "gacha.invalidGachaType");
  const auto rune =
      taro.Ask(GachaExchangeCommand::Of(*taro.Ask(GachaListCommand{.GachaCode = "gacha_0001"}), false, true));
  ASSERT_TRUE(rune) << taro.Refusal;
  EXPECT_TRUE(rune->UseLune);
  EXPECT_EQ(rune->Lune->Balance, 0);
}

/// Clients animate everything that a player receives, and know only these types.
TEST_F(Shops, ReceivedItemsHaveTypesThatClientsKnow) {
  const std::set<std::string> known{"coin",      "tesselCoin", "lune",    "lunepart", "item",
                                    "furniture", "cloth",      "skinset", "itemset",  "faceparts"};
  const auto check = [&](const auto& items) {
    ASSERT_FALSE(items.empty());
    for (const auto& item : items) EXPECT_TRUE(known.contains(item->Type)) << item->Code << " is a " << item->Type;
  };
  const auto top = taro.Ask(GachaTopCommand());
  for (const auto& gacha : top->List) check(gacha->Items);
  check(taro.Ask(LoginBonusGetCommand())->Normal->List);
  const auto gifts = taro.Ask(GiftListCommand());
  for (const auto& gift : gifts->List) check(gift->Rewards);
  Give("coin", 100);
  const auto bait = taro.Ask(
      ShopItemCommand{.Quantity = 2, .Code = "fishing_bait_2010", .Shop = "shop_fishing", .MoneyType = "coin"});
  ASSERT_TRUE(bait) << taro.Refusal;
  EXPECT_EQ(bait->Item->Type, "item");
  EXPECT_EQ(bait->Item->Quantity, 20) << "a pack contains ten";
}

/// Compares the listed probabilities with the results of many draws.
TEST_F(Shops, GachasDrawByTheirRates) {
  Engine::Random::Seed(1);
  constexpr int32_t DRAWS = 100'000;
  const auto list = taro.Ask(GachaListCommand{.GachaCode = "gacha_turnipfair"});
  const Sandbox::Prizes prizes("gacha_turnipfair");
  std::map<std::string, int32_t> single, last, choice, sure;
  const auto drawTwo = [&](std::map<std::string, int32_t>& counts, std::string_view rarity) {
    for (const std::string& code : std::set{prizes.Draw(rarity).Code, prizes.Draw(rarity).Code}) ++counts[code];
  };
  for (int32_t i = 0; i < DRAWS; ++i) {
    ++single[prizes.Draw().Code];
    ++last[prizes.Draw("superRare").Code];
    drawTwo(choice, "");
    drawTwo(sure, "highRare");
  }
  const auto isClose = [&](const std::string& shown, int32_t count) {
    const double chance = shown.empty() ? 0 : *Engine::ParseNumber<double>(shown) / 100;
    const double spread = std::sqrt(DRAWS * chance * (1 - chance));
    EXPECT_NEAR(count, DRAWS * chance, 5 * spread + 1) << shown;
  };
  for (const auto& item : list->Items) {
    isClose(item->Single->Normal, single[item->Code]);
    isClose(item->Single->Ensure, last[item->Code]);
    isClose(item->Double->Normal, choice[item->Code]);
    isClose(item->Double->Ensure, sure[item->Code]);
  }
}

}  // namespace
