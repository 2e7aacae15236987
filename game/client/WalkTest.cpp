// Plays the first 15 minutes of a new player. Each test continues where the one before has ended.
#include "game/client/WalkTest.h"

#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/features/fishing/FishingView.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Quests.h"
#include "game/protocol/records/AvatarData.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {
namespace {

TEST_F(WalkthroughTest, At0_00_TheFirstStart) {
  WaitForVisible("データのダウンロード");  // the download is larger than 1 MB, so the game asks first
  Touch("うけとる");
  Touch("とばす");  // skips the prologue
  Touch("startButton");
  Touch("同意して はじめる");
  WaitForVisible("トブを つくる");
  EndElsewhere();
}

TEST_F(WalkthroughTest, At0_40_AnAvatar) {
  Touch("トブを つくる");
  Touch("avatar2");
  Touch("つぎへ");
  Touch("nicknameInputText");
  Type("かぶこ");
  Touch("つぎへ");
  Touch("これで はじめる");
  Touch("スキップ");  // skips the first film
  Touch("Faq/closeButton");
  WaitForGarden();
  EXPECT_EQ(Read("chipBar"), "550");
}

TEST_F(WalkthroughTest, At1_30_TheFirstHarvest) {
  Touch("gardenmenu_menu"), Touch("gardenmenu_plant");
  Touch("Faq/closeButton");  // help that opens when a player plants for the first time
  Touch("作物"), Touch("plant_vegetable_carrot");
  Touch("9_4"), Touch("10_4"), Touch("10_5"), Touch("decideButton");
  Touch("gardenmenu_menu"), Touch("gardenmenu_plant"), Touch("plant_vegetable_turnip");
  Touch("8_6"), Touch("9_6"), Touch("10_6"), Touch("decideButton");
  WaitForGarden();
  WaitForText("chipBar", "499");  // three plants for 12 and three for 5

  Touch("gardenmenu_menu"), Touch("gardenmenu_water"), Touch("Faq/closeButton");
  Touch("9_4"), Touch("10_4"), Touch("10_5");
  EXPECT_EQ(Read("selectedItemCount"), "3");
  Touch("decideButton");
  WaitForText("chipBar", "549");  // reward for the first step of the story

  WaitUntil([] { return IsRipe("8_6") && IsRipe("9_6") && IsRipe("10_6"); }, "the turnips");
  ChangeAll(R"({"skip": "1m"})");  // game time passes faster here than on the server, where the turnips aren't ripe yet
  Touch("8_6"), Touch("Faq/closeButton");
  Touch("9_6"), Touch("10_6"), Touch("decideButton");
  WaitForVisible("Apprise/forceStepButton");  // completing the second step opens the notices
  EXPECT_EQ(PlantAt("8_6") + PlantAt("9_6") + PlantAt("10_6"), "");
  EXPECT_EQ(PlantAt("10_5"), "plant_vegetable_carrot");
  EndElsewhere();
}

TEST_F(WalkthroughTest, At2_30_Notices) {
  Wait(1), WaitForVisible("Apprise/beginnerView");       // login bonus of the first day
  Pass("次へ", "受け取る"), Wait(1), Touch("受け取る");  // receives all presents
  Wait(1), Touch("次へ");                                // closes the news
  WaitForText("gemBar/valueText", "60");                 // one present contained 10 gems
  Touch("newsIcon"), Touch("ボーナス");
  WaitForVisible("1日目");
  GoBack();

  ChangeAll(R"({"stage": "all"})");
  WaitForText("gemBar/valueText", "9,999");
  EXPECT_EQ(PlantAt("10_5"), "plant_vegetable_carrot");
}

TEST_F(WalkthroughTest, At3_00_AVisitor) {
  Game().ChangeWorld(R"({"visitors": 1})");
  Touch("user-crowd001");
  Touch("userMiniProfileView/favoriteButton"), Touch("subMenuButton"), Touch("追い出す");
  Touch("はい"), Touch("chatUserConductCompleteView/cancelButton");
  WaitUntil([] { return !IsVisible("user-crowd001"); }, "the visitor to go");

  Touch("chatButton"), Touch("やくそくする");
  Type("かぶは げんき？"), Press(Key::Enter);
  Touch("playingModeButton"), Touch("actionListButton"), Touch("おひるね"), Touch("actionListButton");
  Touch("playingModeButton");
  WaitForGarden();
}

TEST_F(WalkthroughTest, At3_40_Furnishing) {
  Touch("gardenmenu_menu"), Touch("gardenmenu_edit");
  Touch("furniture_goods_hyacinth-fountain-_-1801_hyacinth");
  const auto pull = [] {
    DragTo("selectedItemBalloon", "8_8"), Wait(1);
    return IsTouchable("rotateButton");
  };
  WaitUntil(pull, "the fountain, which may still be on its way");
  for (int i = 0; i < 2; ++i) Touch("plusXButton");  // moves the fountain off the path
  for (int i = 0; i < 4; ++i) Touch("plusYButton");
  Touch("rotateButton");
  Touch("11_7");  // places the fountain
  // Places another flower bed beside the selected one.
  Touch("5_5"), Touch("じゆうに"), Touch("つづけて"), Touch("minusYButton");
  WaitForText("furnitureCountText", "53");
  Touch("つづけて"), Touch("まとめて\nかたづけ"), Touch("9_8"), Touch("5_9"),
      Touch("かたづける");  // removes two pieces of grass
  WaitForText("furnitureCountText", "51");
  Touch("furnitureListButton"), Drag("すべて", {-0.8, 0}), Touch("空"), Touch("furniture_landsky_star-_-2010_boat");
  Touch("できた！"), Touch("保存する");
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At4_30_SavedLayouts) {
  Touch("gardenmenu_menu"), Touch("gardenmenu_oniwa");
  Touch("けす"), Touch("削除する"), Touch("OK");  // deletes the design from the first day
  WaitForText("AreaDesign/entry", "+"), Touch("AreaDesign/entry"), Touch("保存"), Touch("OK");
  Touch("おてほん"), Touch("うみの みえる お庭"), Touch("つかうもの"), WaitForVisible("ランプ あお");
  Touch("AreaDesign/closeButton"), Touch("かぶまつりの お庭"), Touch("この お庭に する");
  Touch("OK"), Touch("保存しない");  // the player lacks some of the furniture
  AwaitOwnGarden();
  EXPECT_EQ(FurnitureAt("2_2"), "furniture_house_turnip-_-2010_fair 0");

  Touch("gardenmenu_menu"), Touch("gardenmenu_oniwa"), Touch("AreaDesign/entry"), Touch("この お庭に する");
  Touch("保存しない");
  AwaitOwnGarden();
  EXPECT_EQ(FurnitureAt("2_2"), "furniture_house_-_-1908_standard 0");
  EXPECT_EQ(FurnitureAt("6_8"),
            "furniture_goods_hyacinth-fountain-_-1801_hyacinth 1");  // everything is back as it was furnished before
  EXPECT_EQ(FurnitureAt("5_4"), "furniture_goods_flowerbed-_-1908_standard 0");
  EXPECT_EQ(FurnitureAt("9_8") + FurnitureAt("5_9"), "");
}

TEST_F(WalkthroughTest, At5_00_HelpForPlants) {
  ChangeAll(R"({"skip": "2m"})");  // ripens the carrots, which the new design has moved
  // 20 apples fill the gauge of the harvest boost.
  UseFromBag("instant_abundance_10"), UseFromBag("instant_abundance_10");
  Touch("abundanceIcon"), Touch("Abundance/startButton");
  AwaitOwnGarden();
  Drag("5_5", {-0.4, 0.4});  // scrolls from the close-up to the fields
  Touch("8_4"), Touch("8_5"), Touch("8_6"), Touch("9_4"), Touch("decideButton");
  Touch("やったね！");  // closes the level-up message
  WaitForText("staminaBar", "40 / 40");

  Touch("gardenmenu_menu"), Touch("gardenmenu_plant"), Touch("作物"), Touch("plant_vegetable_carrot");
  Touch("8_5"), Touch("8_6"), Touch("9_4"), Touch("decideButton");
  AwaitOwnGarden();
  const auto use = [](const char* item, const char* cell) {
    Touch("gardenmenu_menu"), Touch("gardenmenu_water"), Touch(item), Touch(cell), Touch("decideButton");
    AwaitOwnGarden();
  };
  use("boostButton", "8_5"), use("luckButton", "8_6"), use("shizukusanButton", "9_4");
  EXPECT_TRUE(IsRipe("8_5"));
  Touch("gardenmenu_menu"), Touch("gardenmenu_water"), WaitForText("boostButton", "x20"),
      WaitForText("luckButton", "x19");
  Touch("おわる");

  Game().ChangeWorld(R"({"event": "double"})");
  WaitForVisible("multipleTimeView");
}

TEST_F(WalkthroughTest, At5_30_TheKitchen) {
  Touch("furniture_production_kitchen-_-1908_standard");
  Touch("CookingBook/plusButton"), Touch("つくる"), Touch("confirmPopup/excuteButton");
  WaitForGarden();
  WaitForText("staminaBar/valueText", "38 / 40");
}

TEST_F(WalkthroughTest, At6_00_BagAndCloset) {
  Touch("staminaBar/rightButton"), Touch("instant_heal_10:expired"), Touch("すてる"), Wait(1);
  Touch("instant_heal_10"), Touch("つかう");
  WaitForText("staminaBar", "40 / 40");
  WaitUntil([] { return !IsOpen("Pocket"); }, "the bag to close");
  UseFromBag("instant_unlimitedstamina_10"), Touch("やったね！");

  Touch("メニュー"), Touch("見ため"), Touch("クローゼット");
  Touch("Storage/cloth_head_straw_pk_2010"), Touch("room/applyButton"), Touch("confirmView/applyButton");
  Touch("とりだす"), Touch("PullCategory/すべて");
  Touch("Storage/cloth_head_straw_pk_2010"), Touch("room/applyButton"), Touch("confirmView/applyButton");
  Touch("Storage/closeButton"), Touch("Dressup/closeButton");

  Touch("gardenmenu_menu"), Touch("gardenmenu_animal"), Touch("FarmAnimal/noAnimal");
  WaitUntil([] { return !IsInArea("farmanimal_lamb"); }, "the lamb to go");
  Touch("FarmAnimalItem");
  WaitUntil([] { return IsInArea("farmanimal_lamb"); }, "the lamb");
  Touch("FarmAnimal/closeButton");
}

TEST_F(WalkthroughTest, At6_40_TheForest) {
  Touch("メニュー"), Touch("ちず"), Touch("しずかな みずうみ");
  EXPECT_THAT(Read("AreaList/popup"), testing::HasSubstr("解放条件：「もりの おつかい」の"));
  Touch("やめる"), Touch("storyQuestMainAreaIcon"), Touch("いく");
  Touch("spine_npc_pixy_dividud");
  Touch("DivurShop/きせかえ"), AwaitAnswers();
  Touch("DivurShop/card"), Touch("かう"), Touch("confirmPopup/excuteButton");
  Touch("やったね！");
  WaitForText("DivurShop/currencyBar", "9,883");
  GoBack();

  Touch("npc_sitola"), Touch("KindExchangeListItem"), Touch("こうかんする"), Touch("confirmPopup/excuteButton");
  Touch("やったね！");
  WaitForText("kindPossessionBar", "22");  // one of 23 drops of kindness was spent
  GoBack();

  Touch("spine_npc_non_minizou"), Touch("Delivery/かぶ"), Touch("plusButton"), Touch("plusButton"), Touch("とどける");
  Touch("confirmPopup/excuteButton");
  Touch("スキップ");  // skips the film after this step of the story
  WaitForText("chipBar", "9,945");
  Touch("spine_npc_grandpa");  // this person appeared in the film and has stayed
}

TEST_F(WalkthroughTest, At7_30_TheTown) {
  Touch("メニュー"), Touch("ちず"), Touch("ことこと まち"), Touch("いく");
  // The pictures of the town are larger than 1 MB.
  Touch("うけとる");
  Touch("npc_nasark"), ScrollTo("かぶの スープ", "Delivery/DeliveryListItem", {-0.5, 0});  // the soup made before
  Touch("かぶの スープ"), Touch("とどける"), Touch("confirmPopup/excuteButton"), Touch("やったね！");
  GoBack(), WaitForGarden(), Drag("7_7", {-0.2, 0.4});  // scrolls to the other person
  Touch("npc_emily"), Touch("Exchange/ExchangeListItem"), Touch("こうかんする"), Touch("confirmPopup/excuteButton");
  Touch("やったね！");
  Touch("Exchange/ExchangeListItem"), WaitForText("itemQuantityText", "所持数 2");
  Touch("やめる"), GoBack();
  Touch("gardenmenu_home");
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At8_10_TheGacha) {
  Touch("メニュー"), Touch("ガチャ"), Touch("初回無料"),
      Touch("Gacha/detailView/closeButton");  // closes the list of possible prizes
  Touch("freeGemButton"), Touch("buyButton");
  Touch("selectView/leftItem"), Touch("これに する");  // chooses one of two prizes
  Touch("もどる");
  Touch("useConsecutiveGemButton"), Touch("buyButton"), WaitForVisible("Gacha/item9"), Touch("もどる");
  Touch("Gacha/base/closeButton");
  WaitForText("gemBar/valueText", "9,949");
  WaitForGarden();

  Game().ChangeWorld(R"({"give": "lunepart"})");  // the tenth fragment, which completes a rune
  Touch("メニュー"), Touch("ガチャ"), Touch("lunePartButton"), Touch("こうかんする");
  WaitForText("luneBar", "10,000");
  Touch("Gacha/base/closeButton");
  WaitForGarden();
}

TEST_F(WalkthroughTest, At9_00_Shopping) {
  OpenStall(), Touch("活力剤"), Touch("かう"), Touch("confirmPopup/excuteButton");
  Touch("やったね！");
  WaitForText("DedazavShop/currencyBar", "9,944");
  Touch("DedazavShop/rightButton"), WaitForVisible("GemShop/GemShopProduct"), Touch("GemShop/closeButton");
  Touch("DedazavShop/gemShop/closeButton");
  WaitForGarden();

  Game().ChangeWorld(R"({"event": "wagon"})");  // the spot shop opens by itself
  Touch("SpotShop/buyButton"), Touch("SpotShop/excuteButton"), Touch("やったね！");
  Touch("SpotShop/baseArea/closeButton"), Touch("またね");
  WaitForText("gemBar/valueText", "9,924");
  WaitForGarden();
}

TEST_F(WalkthroughTest, At9_40_AvatarClothes) {
  Touch("メニュー"), Touch("見ため");
  const auto tryOn = [](const std::string& piece, const std::string& name) {
    // The avatar is being redrawn, during which other touches are ignored.
    Touch(piece), WaitForText("Dressup/itemName", name);
  };
  tryOn("cloth_head_straw_pk_2010", "むぎわらぼうし もも"), tryOn("cloth_head_straw_yw_2010", "むぎわらぼうし きいろ");
  Touch("cloth_head_straw_wh_2010"), Touch("はーい");  // a third hat isn't allowed
  Drag("あたま系", {-1.5, 0}), Touch("その他");
  tryOn("cloth_other_avatareffect-star_2010_fair", "きらきら"), Touch("cloth_other_avatareffect-petal_2010_fair");
  Touch("はーい");
  Touch("これに きめた！");
  Touch("profileShareView/closeButton");
  WaitForGarden();
  EXPECT_THAT(Self().Body->Item, testing::IsSupersetOf({"cloth_head_straw_pk_2010", "cloth_head_straw_yw_2010",
                                                        "cloth_other_avatareffect-star_2010_fair"}));
}

TEST_F(WalkthroughTest, At10_30_TheProfile) {
  Touch("SelfUserThumbnail"), Touch("talkEditButton");
  Touch("profileView/messageInputField"), Press(Key::End), Type("かぶ！"), Press(Key::Enter);
  Touch("profileReactionView/closeButton"), Touch("保存する");
  WaitForText("talkText", "まるいもの すき？かぶ！");
  Touch("称号を えらぶ"), Touch("はじめの いっぽ"), Touch("これに する");
  Touch("Profile/baseArea/closeButton");
  WaitForGarden();

  Touch("メニュー"), Touch("フレーム"), Touch("skinset_turnip");
  WaitUntil([] { return SkinUIFactory::Instance().GetSkinId() == "skinset_turnip"; }, "the frame of turnips");
  Touch("Skinset/closeButton");
  WaitForGarden();
}

TEST_F(WalkthroughTest, At10_50_AFriend) {
  Touch("メニュー"), Touch("庭とも"), Touch("さがす"), Touch("searchTextField");
  Type("タルト"), Press(Key::Enter);
  WaitForText("Friends/userName", "タルト");
  Touch("Friends/userThumbnail"), Touch("庭とも申請"), Touch("申請する");
  Touch("Profile/baseArea/closeButton"), Touch("送った申請");
  WaitForText("Friends/userName", "タルト");
  // Withdraws the request, which the other player would accept at some time.
  Touch("Friends/actionButton"), Touch("はい");
  GoBack();
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At11_00_AFriendsGarden) {
  Touch("メニュー"), Touch("庭とも"), Touch("庭とも"), Touch("お庭へ");
  Touch("gardenmenu_help"), Touch("Faq/closeButton"), Wait(2);  // waits until the layout is complete
  Touch("12_3"), WaitForText("selectedItemCount", "1"), Wait(1), Touch("12_4"), WaitForText("selectedItemCount", "2");
  Touch("decideButton");
  WaitUntil([] { return Read("helpBar").ends_with("13 / 15"); }, "the helps to be counted");
  Touch("gardenmenu_home");
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At11_30_TheBoard) {
  Touch("bbsIcon"), Touch("やくそくする"), Touch("きょうの かぶ");
  WaitForVisible("Bbs/Post");
  const int likes = std::stoi(Read("Post/likeButton"));
  Touch("Post/likeButton");
  WaitForText("Post/likeButton", std::to_string(likes + 1));
  Touch("かく"), Touch("inputField"), Type("かぶが ころがりました。"), Touch("書き込む");
  Touch("actionCompleteWindow/closeButton");
  WaitForVisible("かぶが ころがりました。");
  Touch("へんじ"), Touch("inputField"), Type("こちらへ きました。");
  Pass("書き込む", "actionCompleteWindow/closeButton");  // the server accepts the next post only after a short time
  Touch("actionCompleteWindow/closeButton");
  Touch("Bbs/container/closeButton");
  WaitForGarden();
}

TEST_F(WalkthroughTest, At11_50_ThePond) {
  Touch("fishingInformationButton"), Touch("Faq/closeButton"), Touch("ここで つる");
  Touch("chumImage"), Touch("useChumConfirmView/submitButton"), Wait(3);
  Touch("Fishing/closeButton"), Touch("chumAlertView/cancelButton");  // the chum is still active
  Pass("shellImage", "useConchShellConfirmView/submitButton");        // items can be used only at short intervals
  Touch("useConchShellConfirmView/submitButton"), AwaitAnswers(), Wait(6);
  const auto is = [](FishingProcess state) { return World::FindComponent<FishingView>()->Process() == state; };
  do {
    Touch("Fishing/tapArea");
    WaitUntil([&] { return is(FishingProcess::THROWING); }, "the cast");
    WaitUntil([&] { return is(FishingProcess::BITE) || is(FishingProcess::WALKING); }, "a fish at the float");
    if (is(FishingProcess::BITE)) Touch("Fishing/tapArea");
    WaitUntil([&] { return is(FishingProcess::WIN) || is(FishingProcess::WALKING); }, "the line to come in");
  } while (!is(FishingProcess::WIN));
  for (; is(FishingProcess::WIN); Wait(0.5)) {  // closes all messages about the catch
    for (const std::string card : {"decorationLockAndDoButton", "itemGetView/closeButton"}) {
      if (IsTouchable(card)) Touch(card);
    }
  }
  Touch("Fishing/closeButton");
  WaitUntil([] { return IsTouchable("chumAlertView/submitButton") || !IsOpen("Fishing"); }, "the way home");
  if (IsTouchable("chumAlertView/submitButton")) Touch("chumAlertView/submitButton");
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At13_00_TheFair) {
  Touch("メニュー"), Touch("ちず"), Touch("onTimeEventAreaIcon"), Touch("いく");
  Touch("npc_emily"), WaitForVisible("Exchange/ExchangeListItem"), Touch("Exchange/window/close");
  Game().ChangeWorld(R"({"clear": "event_turnipfair_2"})");
  Touch("chatButton"), Type("がんばれ！"), Press(Key::Enter);
  Pass("やったね！", "スキップ"), Touch("スキップ");  // skips the film of the race
  WaitForVisible("きねんに 1まい");
  Touch("cameraButton"), WaitForVisible("eventClearFrameButton"), Wait(1), Touch("actionListButton"), Touch("ばんざい");
  Touch("shutterButton"), Touch("保存する"), Touch("areaCameraPopup/closeButton"), Touch("areaCameraView/closeButton");
  WaitUntil([] { return HasStored("pictures"); }, "the photo");
  Touch("gardenmenu_home");
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At13_20_TheRanking) {
  Game().ChangeWorld(R"({"ranking": "running"})");
  Game().ChangeWorld(R"({"give": "rankingPoint", "count": 30})");  // gives enough points to take part
  const std::pair<std::string, std::string> states[]{
      {"running", "rankMapArrow"}, {"aggregate", "ランキング集計中"}, {"result", "Quest/resultView"}};
  for (auto& [state, seen] : states) {
    ChangeSigns(R"({"ranking": ")" + state + R"("})");
    Touch("eventIcon"), Touch("rankingButton"), WaitForVisible(seen);
    GoBack();
    AwaitOwnGarden();
  }
}

TEST_F(WalkthroughTest, At13_40_OtherQuests) {
  Touch("eventIcon"), Touch("Quest/archiveButton"), Touch("Faq/closeButton"), Touch("archiveAttentionView/closeButton");
  Touch("ゆきの こひつじ"), Touch("useTimeSandButton"), Touch("archiveEntryConfirmView/submitButton");
  Wait(1), AwaitOwnGarden(), AwaitAnswers();  // the answers close windows that are open below the icons
  Touch("eventIcon"), WaitForVisible("ゆきの こひつじ");
  GoBack();

  Touch("spotQuestIcon"), Touch("収穫する"), Touch("おわる");  // the task leads to harvesting
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At14_10_Settings) {
  for (const std::string mode : {"energySaving", "standard"}) {
    Touch("settingButton"), Touch(mode), Touch("OK"), Touch("Setting/window/closeButton");
    AwaitOwnGarden();
    EXPECT_EQ(LocalPreferences::ConfortSetting.Get(), mode == "standard" ? "standard" : "energy_saving");
  }

  Touch("settingButton"), ScrollTo("データ移行", "Setting/scroll/down", {0, -0.1}), Touch("データ移行");
  Touch("機種変更ID/パスワード発行"), Touch("passwordPrepareInputField"), Type("korokoro");
  Touch("passwordPrepareConfirmInputField"), Type("korokoro"), Touch("発行する");
  WaitForVisible("機種変更IDの発行に成功しました。");
  GoBack();
  ScrollTo("サービス情報", "Setting/scroll/down", {0, -0.1});
  for (const std::string page :
       {"クエストクリア履歴", "ジェム消費履歴", "ユーザー情報", "ブロックリスト", "サービス情報"}) {
    Touch(page), WaitForText("Setting/titleText", page);
    GoBack();
  }
  Touch("お問い合わせ"), Touch("メールで きく");
  WaitUntil([] { return HasStored("outbox"); }, "a mail");
  Touch("Setting/window/closeButton");
  AwaitOwnGarden();
}

TEST_F(WalkthroughTest, At14_20_ANewDay) {
  Game().ChangeWorld(R"({"event": "moved"})");  // belongings from the older service have been transferred
  Game().ChangeWorld(R"({"clock": "05:00"})");
  Touch("もう いちど つなぐ");
  WaitForVisible("Apprise/beginnerView");  // login bonus of the new day
  Pass("Apprise/forceStepButton", "ありがとう！"), Touch("ありがとう！");
  // The past event has ended with the day.
  Touch("archiveContinueView/closeButton"), Touch("archiveEndView/submitButton");
  AwaitOwnGarden();
  Game().ChangeWorld(R"({"event": "maintenance", "minutes": 60})");
  WaitUntil([] { return Read("maintenanceCountDown").starts_with("メンテナンスまで"); }, "the time until then");
}

TEST_F(WalkthroughTest, At14_30_ConnectionLoss) {
  const std::string gems = Read("gemBar/valueText");
  Expect("connection lost: stream truncated");
  Game().InjectFaults(R"({"cut": true})");
  Wait(3);
  WaitForText("gemBar/valueText", gems);  // the client reconnects by itself
  WaitForGarden();
}

TEST_F(WalkthroughTest, At14_35_UnresponsiveServer) {
  const auto gems = [] { return Ask(UserInformationGetCommand())->TesselCoin->Balance; };
  const auto before = gems();
  const std::string item = "DedazavShop/活力剤", buy = "buyContainer/buyButton", yes = "confirmPopup/excuteButton";
  OpenStall(), Touch(item), Touch(buy);
  Game().PauseServer();
  Expect("shop.item got no response");
  Touch(yes), Wait(1);
  const auto buyAgain = [&] {  // repeats the purchase as long as it seems to have failed
    for (auto& step : {yes, buy, item}) {
      if (IsTouchable(step)) return Touch(step), false;
    }
    return IsTouchable("reloadButton");
  };
  WaitUntil(buyAgain, "the end of patience");
  Game().ResumeServer();
  WaitForText("DedazavShop/currencyBar", StringUtility::FormatLimitOverValue(before - 5, 1'000'000, "+"));
  EXPECT_EQ(gems(), before - 5);
  GoBack(), WaitForGarden();

  Touch("gardenmenu_menu"), Touch("gardenmenu_edit");
  const auto pick = [] {
    Touch("5_5"), Wait(1);
    return IsTouchable("removeButton");
  };
  WaitUntil(pick, "the flower bed, which can't be picked before the list is there");
  Touch("removeButton");
  Game().PauseServer();
  Expect("the server does not respond");
  WaitForVisible("reloadButton");
  Game().ResumeServer();
  Touch("できた！"), Touch("保存する");  // the edits from before the interruption are kept
  AwaitOwnGarden();
  EXPECT_EQ(FurnitureAt("5_5"), "");
}

/// The server carries out each command, but its answer is lost.
TEST_F(WalkthroughTest, At14_40_LostResponses) {
  const auto lose = [](const std::string& command) {
    Game().InjectFaults(R"({"mute": true, "once": true, "command": ")" + command + R"("})");
  };
  // Commands after which the client reconnects, since their result is unknown.
  const auto loseReply = [&](const std::string& command) {
    lose(command);
    Expect(command + " got no response");
  };
  lose("soil.plant");
  Touch("gardenmenu_menu"), Touch("gardenmenu_plant"), Touch("plant_vegetable_turnip"), Touch("8_4");
  Touch("decideButton");
  WaitUntil([] { return PlantAt("8_4") == "plant_vegetable_turnip"; }, "the turnip");
  loseReply("recipe.make");
  Touch("furniture_production_kitchen-_-1908_standard"), Touch("CookingBook/plusButton"), Touch("つくる");
  Touch("confirmPopup/excuteButton");
  WaitForGarden();
  loseReply("shop.item");
  OpenStall(), Touch("活力剤"), Touch("かう");
  Touch("confirmPopup/excuteButton");
  Pass("DedazavShop/gemShop/closeButton", "gardenmenu_menu");
  loseReply("user.item.use");
  UseFromBag("instant_abundance_10");
  WaitForGarden();
  Game().ChangeWorld(R"({"event": "gift"})");
  Touch("newsIcon"), Pass("Apprise/ギフト", "ぜんぶ うけとる");
  loseReply("gift.receiveAll");
  Touch("ぜんぶ うけとる");
  Pass("Apprise/close", "gardenmenu_menu");
  WaitForGarden();

  const auto purse = Ask(UserInformationGetCommand());
  WaitForText("chipBar", StringUtility::FormatLimitOverValue(purse->Coin->Balance, 1'000'000, "+"));
  WaitForText("gemBar/valueText", StringUtility::FormatLimitOverValue(purse->TesselCoin->Balance, 1'000'000, "+"));
  const auto quests = Ask(InformationGetCommand())->Base->List;
  Touch("baseIcon");
  for (auto& task : (*std::ranges::find(quests, true, &EventData::IsNow))->Tasks) {
    WaitForVisible(std::to_string(task->Progress) + "/" + std::to_string(task->Quantity));
  }
  Wait(1), Touch("baseIcon"), WaitForGarden();  // a quick second touch would count as a double click
  const auto bag = Ask(UserItemListCommand{.Type = "instant", .Size = -1})->List;
  Touch("メニュー"), Touch("バッグ"), Touch("アイテム");
  ScrollTo("instant_abundance_10", "Pocket/column", {-0.5, 0});
  for (auto& item : bag) {
    if (item->Code == "instant_abundance_10") WaitForText(item->Code, "x" + std::to_string(item->Quantity));
  }
  GoBack();
}

// ---- all openings

/// Elements that are touched one after the other, and the element that must then be visible.
struct Opening {
  std::vector<std::string> Way;
  std::string Opens;
};
const std::vector<Opening> OPENINGS{
    {{"メニュー", "ちず"}, "AreaList/areaMap"},
    {{"メニュー", "庭とも"}, "Friends/userThumbnail"},
    {{"メニュー", "見ため"}, "Dressup/saveButton"},
    {{"メニュー", "フレーム"}, "Skinset/Item"},
    {{"メニュー", "おみせ"}, "DedazavShop/GemShopCategoryTab"},
    {{"メニュー", "ガチャ"}, "Gacha/useGemButton"},
    {{"メニュー", "バッグ"}, "Pocket/column"},
    {{"newsIcon", "Apprise/お知らせ"}, "Apprise/InformationLink"},
    {{"bbsIcon"}, "Bbs/closeButton"},
    {{"eventIcon", "Quest/eventButton"}, "Quest/Task"},
    {{"abundanceIcon"}, "Abundance/detailView"},
    {{"baseIcon"}, "Quest/Task"},
    {{"spotQuestIcon"}, "Quest/SpotItem"},
    {{"settingButton"}, "Setting/bgmSwitch"},
    {{"cameraButton"}, "shutterButton"},
    {{"SelfUserThumbnail"}, "Profile/dressupButton"},
    {{"gemBar/rightButton"}, "GemShop/GemShopProduct"},
    {{"staminaBar/rightButton"}, "Pocket/column"},
    {{"gardenmenu_menu", "gardenmenu_oniwa"}, "AreaDesign/entry"},
    {{"gardenmenu_menu", "gardenmenu_animal"}, "FarmAnimal/FarmAnimalItem"},
};

/// Opens every screen, and checks that its "?" opens a help page, if it has one.
TEST_F(WalkthroughTest, EveryScreenOpens) {
  for (auto& [way, opens] : OPENINGS) {
    try {
      for (auto& step : way) {
        Touch(step);
        CheckStage(step);
      }
      WaitUntil([&] { return IsTouchable(opens); }, opens);
      Wait(1);  // waits for the opening animation
      const std::string hint = opens.substr(0, opens.find('/')) + "/?";
      if (opens != "Quest/Task" && IsTouchable(hint)) {  // tasks show their help in place
        Touch(hint), WaitForVisible("Faq/manualView"), Touch("Faq/closeButton"), Wait(1);
      }
      GoBack();
      AwaitOwnGarden();
      CheckStage(opens);
    } catch (const std::exception& e) {
      FAIL() << opens << ": " << e.what();
    }
  }
}

/// What opens over something else also leads back to it. "back" is the phone's button.
TEST_F(WalkthroughTest, EveryModeReturnsToTheOneBelow) {
  Game().ChangeWorld(R"({"visitors": 1})");
  const std::vector<std::string> ways[]{
      {"gardenmenu_menu", "gardenmenu_water", "staminaBar/rightButton", "back"},
      {"abundanceIcon", "chatButton", "back"},
      {"abundanceIcon", "baseIcon", "メニュー", "バッグ", "back"},
      {"playingModeButton", "cameraButton", "areaCameraView/closeButton", "playingModeButton"},
      {"メニュー", "見ため", "見ため帳", "StyleBook/selectButton", "保存する", "StyleBook/i", "back",
       "StyleBook/backButton", "Dressup/closeButton"},
      {"playingModeButton", "user-crowd001", "userMiniProfileView/thumbnailButton", "Profile/bbsButton", "back",
       "playingModeButton"},
  };
  for (auto& way : ways) {
    for (auto& step : way) {
      step == "back" ? GoBack() : Touch(step);
      CheckStage(step), AwaitAnswers(), Wait(1);  // the next step may need what is still loading
    }
    AwaitOwnGarden();
  }
}

}  // namespace
}  // namespace Halvo
