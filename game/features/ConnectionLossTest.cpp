// Tests that each screen can be opened and used again after refusals, timeouts and lost connections. Longer sequences
// stand in the screens' own tests.
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

namespace {

struct OpenCase {
  const char *Scene, *Method, *Command;
  std::vector<CallValue> With = {};
  bool IsBehindLoading = false;
  bool IsSwitch = false;  // whether the second call closes the scene
  std::map<std::string, std::string, std::less<>> Answers = {};
};
void PrintTo(const OpenCase& openCase, std::ostream* out) { *out << openCase.Scene << " " << openCase.Command; }

const std::string ME = "me", ANY;

std::string TestName(const char* scene, std::string command) {
  std::ranges::replace(command, '.', '_');
  return scene + ("_" + command);
}

const OpenCase OPEN_CASES[]{
    {"Abundance", "RequestAbundanceDetail", "abundance.detail"},
    {"Apprise", "ShowPanel", "announce.list", {false}, true, true},
    {"Bbs", "OpenBbs", "bbs.checkAvailable", {ME, ME, std::string("self")}, true},
    {"Bbs",
     "OpenBbs",
     "bbs.agreement.get",
     {ME, ME, std::string("self")},
     true,
     false,
     {{"bbs.checkAvailable", R"({"isAvailable":true})"}}},
    {"CookingBook", "OpenIdeaBook", "recipe.list", {IdeaBookOpenData()}},
    {"CraftBook", "OpenIdeaBook", "recipe.list", {IdeaBookOpenData()}},
    {"DedazavShop", "OpenShop", "shop.dedazav.list", {std::string("npc_dedazav"), nullptr, ANY, ANY, ANY}, true},
    {"Delivery", "Open", "sell.list", {std::string("npc_non"), nullptr}},
    {"DivurShop", "OpenShop", "shop.dividud.list", {std::string("npc_divur"), nullptr, ANY, ANY, ANY}, true},
    {"Dressup", "OnSelectCategoryTab", "user.cloth.list", {std::string("all"), ANY}, true},
    {"Exchange", "OpenExchange", "exchange.list", {std::string("npc_non"), nullptr}},
    {"Faq", "OpenManualPage", "faq.list", {std::string("cook1"), 0.f}},
    {"FarmAnimal", "OpenFarmAnimal", "pcfarmanimal.list"},
    {"Friends", "OpenFriends", "friend.list"},
    {"Gacha", "Open", "gacha.top", {ANY, false, ANY}, true},
    {"Gacha", "Open", "gacha.list", {std::string("gacha_1"), false, ANY}, true},
    {"GemShop", "Open", "payment.products", {}, true},
    {"Honor", "OpenHonor", "user.trophy.list"},
    {"InformationUI", "RequestInformationGet", "information.get"},
    {"Pocket", "OpenPocket", "user.item.list", {std::string("all"), ANY}},
    {"Profile", "Open", "user.profile.get", {std::string("mame01")}, true},
    {"Skinset", "OpenSkinset", "user.skinset.list"},
    {"SpotShop", "OpenShop", "shop.spot.list", {std::string("npc_wagon")}, true},
    {"Storage", "Open", "user.furniture.list", {std::string("trunkroom")}, true},
    {"StyleBook", "Open", "coordinate.list", {}, true},
};

/// Something that a player does in a screen, and the command that it sends. A tap names a button or its text, with a
/// parent before a slash. "field=text" types into a field, "name!" taps twice, and "?name" only taps what can be
/// reached, since a window may still be open after a refusal.
struct Action {
  std::string Command;
  std::vector<std::string> Taps;
  std::map<std::string, std::string, std::less<>> Answers = {};  // answers besides the screen's own ones
  std::string CloseButton = {};  // the only button that is left after a refusal; it closes the screen
};
struct Screen {
  const char *Scene, *Method;
  std::vector<CallValue> With;
  std::map<std::string, std::string, std::less<>> Answers;
  std::vector<Action> Actions;
};

std::string Page(const std::string& thing, const std::string& more = "") {
  return R"({"page":1,"size":20,"max":1,"maxpage":1,"total":1,"list":[{)" + thing + "}]" + more + "}";
}

const std::string LOOKS = Page(R"("code":"cloth_a","name":"ぼうし")"),
                  SHELF = Page(R"("code":"furniture_a","name":"いす")"), PERSON = R"({"list":[{"code":"mame01"}]})",
                  TREE = R"("gachaCode":"g","playedCount":1,"payment":[{"times":1,"price":5},{"times":10,"price":45}],
                      "items":[{"code":"a","rarity":"rare"},{"code":"b","rarity":"rare"}])",
                  CHOICE = R"({"list":[{"code":"g","hasSelectList":true,)" + TREE + "}]}";

const Screen SCREENS[]{
    {"Abundance",
     "OpenAbundance",
     {},
     {{"abundance.detail", R"({"isAvailable":true,"max":10,"current":10,"baseTime":1800000})"}},
     {{"abundance.start", {"startButton"}}}},
    {"Apprise",
     "ShowPanel",
     {false},
     {{"gift.list", R"({"list":[{"code":"a","name":"A","rewards":[{"value":3}]}]})"},
      {"announce.list", "{}"},
      {"announcelp.list", "{}"},
      {"loginbonus.get", "{}"}},
     {{"gift.receive", {"?ギフト", "receive"}},
      {"gift.receiveAll", {"?ギフト", "bulkGetButton"}},
      {"gift.history.list", {"?ギフト", "historyButton"}}}},
    {"Bbs",
     "OpenBbs",
     {ME, ME, std::string("self")},
     {{"bbs.checkAvailable", R"({"isAvailable":true})"},
      {"bbs.agreement.get", R"({"agreed":true})"},
      {"bbs.topic.list", R"({"list":[{"topicId":"t","topic":"かぶ"}]})"},
      {"bbs.notification.list", "{}"},
      {"bbs.post.list", R"({"topicId":"land-me","list":[
          {"postId":"q","topicId":"land-me","body":"b","createdAt":900,"user":{"code":"mame01"}},
          {"postId":"p","topicId":"land-me","body":"a","likeCount":2,"createdAt":1000,"user":{"code":"me"}}]})"}},
     {{"bbs.topic.list", {"selfBbsTab", "globalBbsTab"}},
      {"bbs.notification.list", {"selfBbsTab", "notificationTab"}},
      {"bbs.topic.save", {"titleInput=かぶの へや"}},
      {"bbs.post.create", {"?selfBbsContainer/writeButton", "writeWindow/inputField=かぶ", "executeButton"}},
      {"bbs.post.like.list", {"?likeList/closeButton", "selfBbsContainer/likeButton"}},
      {"bbs.agreement.agree", {"confirmButton"}, {{"bbs.agreement.get", R"({"agreed":false})"}}},
      {"bbs.like",
       {"selfBbsContainer/likeButton"},
       {{"bbs.post.list", R"({"topicId":"land-me","list":[{"postId":"q","body":"b","user":{"code":"mame01"}}]})"}}},
      {"bbs.post.get",
       {"?PostDetail/closeButton", "notificationTab", "selfPostButton"},
       {{"bbs.notification.list",
         R"({"list":[{"notificationId":"n","type":"like","count":1,"user":{"code":"mame01"},"post":{"original":"p"}}]})"}}},
      {"bbs.post.report",
       {"?reportButton", "?selfBbsContainer/optionButton", "?reportButton", "?excuteButton", "?resultPulldown/button",
        "?出会い", "?check", "?excuteButton"},
       {{"bbs.post.list", R"({"topicId":"land-me","list":[{"postId":"q","body":"b","user":{"code":"mame01"}}]})"}}},
      {"bbs.post.delete",
       {"?deleteButton", "?selfBbsContainer/optionButton", "?deleteButton", "deleteConfirmWindow/executeButton"}}}},
    {"CookingBook",
     "OpenIdeaBook",
     {IdeaBookOpenData()},
     {{"recipe.list", Page(R"("code":"cooking_soup","quantity":2,"materials":[{"code":"m","value":1,"quantity":9}])")}},
     {{"recipe.make", {"createButton", "excuteButton"}},
      {"recipe.series.list", {"seriesButton"}, {{"recipe.list", "{}"}}}}},
    {"Delivery",
     "Open",
     {std::string("npc_non"), nullptr},
     {{"sell.list", Page(R"("code":"turnip","name":"かぶ","quantity":9,"rewards":[{"type":"coin","value":6}])")}},
     {{"sell.item", {"DeliveryListItem", "makeButton", "excuteButton"}}}},
    {"DivurShop",
     "OpenShop",
     {std::string("npc_divur"), nullptr, ANY, ANY, ANY},
     {{"shop.dividud.list", Page(R"("code":"furniture_a","name":"いす","limit":-1,"price":{"coin":3})",
                                 R"(,"shop":"npc_divur","tabs":{"top":{"isView":true}})")}},
     {{"shop.item", {"card", "buyButton", "excuteButton"}}}},
    {"Exchange",
     "OpenExchange",
     {std::string("npc_non"), nullptr},
     {{"exchange.list",
       Page(R"("code":"furniture_lamp","limit":-1,"quantity":1,"materials":[{"code":"m","value":1,"quantity":9}])")}},
     {{"exchange.item", {"ExchangeListItem", "makeButton", "excuteButton"}}}},
    {"Faq", "Open", {}, {}, {{"faq.list", {"manualButton"}}}},
    {"FarmAnimal",
     "OpenFarmAnimal",
     {},
     {{"pcfarmanimal.list", R"({"list":[{"code":"a","animalCode":"farmanimal_lamb"}]})"}},
     {{"pcfarmanimal.save", {"FarmAnimalItem"}}}},
    {"Friends",
     "OpenFriends",
     {},
     {{"friend.list", Page("")}, {"friend.receive.list", PERSON}, {"friend.request.list", PERSON}},
     {{"help.list", {"庭とも", "お手伝い"}},
      {"recommend.list", {"庭とも", "おすすめ"}},
      {"favorite.list", {"庭とも", "お気に入り"}},
      {"friend.receive.list", {"庭とも", "届いた申請"}},
      {"friend.request.list", {"庭とも", "送った申請"}},
      {"friend.search", {"庭とも", "searchButton", "searchTextField=もち"}},
      {"friend.approve", {"?popupWindow/closeButton", "届いた申請", "actionButton", "popupWindow/submitButton"}},
      {"friend.receive.cancel", {"?popupWindow/closeButton", "届いた申請", "actionButton", "popupWindow/cancelButton"}},
      {"friend.request.cancel",
       {"?popupWindow/cancelButton", "送った申請", "actionButton", "popupWindow/submitButton"}}}},
    {"Gacha",
     "Open",
     {ANY, false, ANY},
     {{"gacha.top", R"({"tesselCoin":{"balance":99},"list":[{"code":"g",)" + TREE + "}]}"},
      {"gacha.buy", "{" + TREE + "}"},
      {"exchange.lunepart.detail", R"({"lunepart":25,"needparts":10})"}},
     // After a lost answer, the first tap only reloads what has become of the draw.
     {{"gacha.buy",
       {"currentGachaView/useConsecutiveGemButton", "confirmView/buyButton",
        "?currentGachaView/useConsecutiveGemButton", "?confirmView/buyButton"},
       {},
       "closeButton"},
      {"gacha.select",
       {"rightItem", "rightChoiceButton"},
       {{"gacha.top", CHOICE}, {"gacha.selectlist", "{" + TREE + "}"}}},
      {"gacha.selectlist", {}, {{"gacha.top", CHOICE}}},
      {"exchange.lunepart.detail", {"lunePartButton"}},
      {"exchange.lunepart", {"lunePartButton", "exchangeButton"}}}},
    {"Honor",
     "OpenHonor",
     {},
     {{"user.trophy.list", R"({"list":[{"code":"t","name":"T"}]})"}},
     {{"user.trophy.save", {"Honor", "saveButton"}}}},
    {"Pocket",
     "OpenPocket",
     {std::string("all"), ANY},
     {{"user.item.list", Page(R"("code":"old","category":"heal","quantity":3)")}},
     {{"user.item.remove",
       {"old", "removeButton"},
       {{"user.item.list", Page(R"("code":"old","category":"heal","quantity":3,"end":1)")}}},
      {"user.item.use", {"old", "useButton"}}}},
    {"Profile",
     "Open",
     {ME},
     {{"user.profile.get", R"({"code":"me","isSelf":true,"name":"a","word":{"message":"やあ"}})"},
      {"user.action.list", R"({"list":[]})"},
      {"user.reaction.get", R"({"welcome":{},"thanks":{},"waiting":{},"word":{"message":"a"}})"}},
     {{"user.name.update", {"nickNameInputText=もち"}},
      {"user.description.update", {"selfIntroductionInputText=もち"}},
      {"user.reaction.get", {"talkEditButton"}},
      {"user.reaction.save",
       {"talkEditButton", "profileView/messageInputField=もち", "profileReactionView/closeButton",
        "profileReactionConfirmView/executeButton"}}}},
    {"Profile",
     "Open",
     {std::string("mame01")},
     {{"user.profile.get", R"({"code":"mame01","isAllowFriendRequest":true,"isAllowFavorite":true})"}},
     {{"friend.request", {"requestFriendButton", "requestFriendConfirmView/submitButton"}},
      {"friend.remove",
       {"friendButton", "removeFriendConfirmView/submitButton"},
       {{"user.profile.get", R"({"code":"mame01","isFriend":true})"}}},
      {"user.block",
       {"?blockConfirmView/cancelButton", "nickNameInputText", "?blockButton", "?subMenuButton", "?blockButton",
        "blockConfirmView/submitButton"}},
      {"favorite.add", {"favoriteButton"}},
      {"favorite.remove", {"favoriteButton"}, {{"user.profile.get", R"({"code":"mame01","isFavorite":true})"}}}}},
    {"Setting",
     "Open",
     {0},
     {{"user.setting.get", "{}"}, {"user.setting.message.get", R"({"allow":{}})"}},
     {{"user.setting.get", {"ゲーム設定"}},
      {"user.setting.message.get", {"通知設定"}},
      {"user.setting.chat.get", {"チャット設定"}},
      {"user.setting.chat.save",
       {"?チャット設定", "chatAccept/button", "庭ともだけOK"},
       {{"user.setting.chat.get", "{}"}}},
      {"bbs.topic.setting.get", {"自分の掲示板設定"}},
      {"bbs.topic.setting.save",
       {"?自分の掲示板設定", "postAccept/button", "庭ともだけOK"},
       {{"bbs.topic.setting.get", "{}"}}},
      {"user.block.list", {"ブロックリスト"}},
      {"user.block",
       {"?ブロックリスト", "unblockButton", "submitButton"},
       {{"user.block.list", R"({"users":[{"code":"mame01"}]})"}}},
      {"quest.history.list", {"クエストクリア履歴"}},
      {"paymenthistory.list", {"ジェム消費履歴"}},
      {"user.setting.save", {"?ゲーム設定", "friendsAccept/switch"}},
      {"user.setting.message.saveStatus", {"?通知設定", "announce/switch"}}}},
    {"Skinset",
     "OpenSkinset",
     {},
     {{"user.skinset.list", R"({"list":[{"code":"star"}]})"}},
     {{"user.skinset.save", {"star"}}}},
    {"SpotShop",
     "OpenShop",
     {std::string("npc_wagon")},
     {{"shop.spot.list",
       Page(R"("code":"itemset_a","name":"ふく","limit":1,"price":{"tesselCoin":5})", R"(,"shop":"npc_wagon")")}},
     {{"shop.item", {"buyButton", "excuteButton"}}, {"shop.spot.close", {"?closeButton", "executeButton"}}}},
    {"Storage",
     "Open",
     {std::string("closet")},
     {{"user.cloth.list", LOOKS}, {"user.cloth.storage.list", LOOKS}},
     {{"user.cloth.storage.list", {"pushTabButton", "pullTabButton"}},
      {"user.cloth.storage.putin", {"cloth_a", "applyButton", "confirmView/applyButton"}},
      {"user.cloth.storage.pickout", {"pullTabButton", "cloth_a", "applyButton", "confirmView/applyButton"}}}},
    {"Storage",
     "Open",
     {std::string("trunkroom")},
     {{"user.furniture.list", SHELF}, {"user.furniture.storage.list", SHELF}},
     {{"user.furniture.favorite", {"furniture_a!"}},
      {"user.furniture.storage.putin", {"furniture_a", "applyButton", "confirmView/applyButton"}},
      {"user.furniture.storage.pickout", {"pullTabButton", "furniture_a", "applyButton", "confirmView/applyButton"}}}},
    {"StyleBook",
     "Open",
     {},
     {{"coordinate.list",
       R"({"list":[{"code":"c1","title":"はる","isSelected":true,"body":{}},{"code":"c2","isClear":true},
          {"code":"c3","isClear":true,"isLocked":true,"tesselCoin":3}]})"}},
     {{"coordinate.apply", {"selectButton", "applyButton"}},
      {"coordinate.remove", {"?cancelButton", "removeButton", "submitButton"}},
      {"coordinate.title.update", {"titleInputField=なつ"}},
      {"coordinate.expand",
       {"?cancelButton", "selectButton", "submitButton"},
       {{"coordinate.list", R"({"list":[{"code":"c3","isClear":true,"isLocked":true,"tesselCoin":3}]})"}}}}},
};

/// Returns all pairs of a screen and an action; each is a test of its own.
std::vector<std::pair<const Screen*, const Action*>> AllActions() {
  std::vector<std::pair<const Screen*, const Action*>> all;
  for (const Screen& screen : SCREENS) {
    for (const Action& action : screen.Actions) all.emplace_back(&screen, &action);
  }
  return all;
}

class OpeningScreens : public SceneTest, public testing::WithParamInterface<OpenCase> {};

class Actions : public SceneTest, public testing::WithParamInterface<std::pair<const Screen*, const Action*>> {
 protected:
  /// Returns the first visible node below `in` that has this name or text.
  static const Node* FindVisible(const Node& in, std::string_view name) {
    for (const Node* node = in.FirstChild(); node; node = node->NextSibling()) {
      if (!node->Active() || node->IsTemplate()) continue;
      const YRText* const text = node->Get<YRText>();
      if (node->Name == name || (text && text->Text() == name)) return node;
      if (const Node* const found = FindVisible(*node, name)) return found;
    }
    return nullptr;
  }
  static const Node* FindVisible(std::string_view path) {
    const size_t slash = path.find('/');
    for (auto& scene : World::AllScenes()) {
      const Node* const found = FindVisible(scene->Top(), path.substr(0, slash));
      if (found) return slash == path.npos ? found : FindVisible(*found, path.substr(slash + 1));
    }
    return nullptr;
  }
  /// Returns the visible node at this path if a tap would reach it, or null.
  static const Node* FindTappable(std::string_view path) {
    const Node* const seen = FindVisible(path);
    if (!seen) return nullptr;
    const auto hits = Ui::GraphicsAt(Ui::ToScreen(*seen, seen->RectangleOrNull()->Area().Centre()));
    if (hits.empty()) return nullptr;
    const Node& first = *hits.front();
    const auto* const button = seen->FindUpwards<YRBaseButton>();
    return first.IsIn(*seen) || seen->IsIn(first) || (button && first.IsIn(button->Host())) ? seen : nullptr;
  }
  static void TapPath(std::string path) {
    const bool isOptional = path.front() == '?';
    if (isOptional) path.erase(0, 1);
    const bool isTwice = path.back() == '!';
    if (isTwice) path.pop_back();
    const size_t equals = path.find('=');
    const std::string text = equals == path.npos ? "" : path.substr(equals + 1);
    path.resize(std::min(equals, path.size()));
    for (int i = 0; i < (isOptional ? 60 : 300) && !FindTappable(path); ++i) {
      const Node* const below = i > 30 ? FindVisible(path) : nullptr;  // everything has opened after 30 frames
      if (YRScroll* const scroll = below ? below->FindUpwards<YRScroll>() : nullptr) {
        scroll->SetVerticalScrollPosition(1 - float(i % 10) / 9);
      }
      RunFrames(1);
    }
    const Node* const found = FindTappable(path);
    if (isOptional && !found) return;
    ASSERT_TRUE(found) << "no finger reaches " << path;
    if (text.empty()) {
      if (isTwice) Tap(*found);
      Tap(*found);
    } else {
      auto& field = *found->Get<YRInputField>();
      field.SetInputText(text);
      field.OnEndEdit(text);
    }
    Wait(0.5);
  }
};

}  // namespace

TEST_P(OpeningScreens, CanBeRepeatedAfterEachOutcome) {
  const OpenCase& openCase = GetParam();
  Replies["CommonUI.IsActiveLoading"] = true;
  Answers = openCase.Answers;
  const auto call = [&] {
    Main->PipeScene({openCase.Scene, MethodName(std::string(openCase.Method)), openCase.With}, true);
  };
  const auto go = [&] {
    if (Main->IsLoadedScene(ProjectScene::Parse(openCase.Scene))) {
      if (openCase.IsSwitch) call();
    } else if (openCase.IsBehindLoading) {
      OpenBehindLoading(openCase.Scene, "IsOpen");
    } else {
      Open(openCase.Scene, "IsOpen");
    }
    call();
  };
  CheckAllOutcomes({{openCase.Command, go}});
}

INSTANTIATE_TEST_SUITE_P(All, OpeningScreens, testing::ValuesIn(OPEN_CASES),
                         [](auto& openCase) { return TestName(openCase.param.Scene, openCase.param.Command); });

TEST_P(Actions, CanBeRepeatedAfterEachOutcome) {
  const auto& [screen, action] = GetParam();
  ITextureLoader::CreateForView = {};  // views load no pictures
  Node::Create("statistics").Add<AnalyticsManager>();
  const auto self = std::make_shared<AvatarData>();
  self->Code = ME;
  self->Body = std::make_shared<BodyData>();
  Main->SetSelfAvatarData(self, true);
  Main->Model.UserStatus->Coin = Main->Model.UserStatus->TesselCoin->Balance = 999;
  Main->Model.UserStamina->Value = 10;
  Main->Model.UserStamina->Max = 30;
  Answers = action->Answers;
  Answers.insert(screen->Answers.begin(), screen->Answers.end());
  Answers.erase(action->Command);
  const auto isOpen = [&] { return Main->IsLoadedScene(ProjectScene::Parse(screen->Scene)); };
  const auto go = [&] {
    if (isOpen() && !action->CloseButton.empty() && !FindTappable(action->Taps.front())) {
      TapPath(action->CloseButton);
      RunUntil([&] { return !isOpen(); });
    }
    if (!isOpen()) {
      Open(screen->Scene, "IsOpen");
      Main->PipeScene({screen->Scene, MethodName(std::string(screen->Method)), screen->With}, true);
    }
    Wait(1.5);
    for (auto& one : action->Taps) TapPath(one);
  };
  CheckAllOutcomes({{action->Command, go}});
}

INSTANTIATE_TEST_SUITE_P(All, Actions, testing::ValuesIn(AllActions()), [](auto& action) {
  return TestName(action.param.first->Scene, action.param.second->Command);
});
