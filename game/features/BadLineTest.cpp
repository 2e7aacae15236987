// The way into each screen, and what is done there, when the line is bad. What needs more than a few touches stands in
// the screens' own tests.
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

namespace {

struct WayIn {
  const char *Scene, *Method, *Command;
  std::vector<Argument> With = {};
  bool IsBehindLoading = false;
  bool IsSwitch = false;  // the second call closes it
};
void PrintTo(const WayIn& way, std::ostream* out) { *out << way.Scene; }

const std::string ME = "me", ANY;

const WayIn WAYS[]{
    {"Abundance", "RequestAbundanceDetail", "abundance.detail"},
    {"Apprise", "ShowPanel", "announce.list", {false}, true, true},
    {"Bbs", "OpenBbs", "bbs.checkAvailable", {ME, ME, std::string("self")}, true},
    {"CookingBook", "OpenIdeaBook", "recipe.list", {IdeaBookOpenData()}},
    {"CraftBook", "OpenIdeaBook", "recipe.list", {IdeaBookOpenData()}},
    {"DedazavShop", "OpenShop", "shop.dedazav.list", {std::string("npc_dedazav"), nullptr, ANY, ANY, ANY}, true},
    {"Delivery", "Open", "sell.list", {std::string("npc_pom"), nullptr}},
    {"DivurShop", "OpenShop", "shop.dividud.list", {std::string("npc_divur"), nullptr, ANY, ANY, ANY}, true},
    {"Dressup", "OnSelectCategoryTab", "user.cloth.list", {std::string("all"), ANY}, true},
    {"Exchange", "OpenExchange", "exchange.list", {std::string("npc_non"), nullptr}},
    {"FarmAnimal", "OpenFarmAnimal", "pcfarmanimal.list"},
    {"Friends", "OpenFriends", "friend.list"},
    {"Gacha", "Open", "gacha.top", {ANY, false, ANY}, true},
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

/// In a screen that has come with these answers, these touches send the command. What "?" stands before is touched only
/// if it is there: windows that stay open after a refusal.
struct Deed {
  const char *Scene, *Method, *Command;
  std::vector<std::string> Touches;
  std::map<std::string, std::string, std::less<>> Answers;
  std::vector<Argument> With = {};
};
void PrintTo(const Deed& deed, std::ostream* out) { *out << deed.Scene << " " << deed.Command; }

std::string Page(const std::string& thing, const std::string& more = "") {
  return R"({"page":1,"size":20,"max":1,"maxpage":1,"total":1,"list":[{)" + thing + "}]" + more + "}";
}

const std::string ALBUM = R"({"list":[{"code":"c1","title":"はる","isSelected":true,"body":{}},
    {"code":"c2","isClear":true,"isLocked":true,"tesselCoin":3}]})";
const std::string LOOKS = Page(R"("code":"cloth_a","name":"ぼうし")"),
                  SHELF = Page(R"("code":"furniture_a","name":"いす")");

const Deed DEEDS[]{
    {"Abundance",
     "OpenAbundance",
     "abundance.start",
     {"startButton"},
     {{"abundance.detail", R"({"isAvailable":true,"max":10,"current":10,"baseTime":1800000})"}}},
    {"CookingBook",
     "OpenIdeaBook",
     "recipe.make",
     {"createButton", "excuteButton"},
     {{"recipe.list", Page(R"("code":"cooking_soup","quantity":2,"materials":[{"code":"m","value":1,"quantity":9}])")}},
     {IdeaBookOpenData()}},
    {"Delivery",
     "Open",
     "sell.item",
     {"DeliveryListItem", "makeButton", "excuteButton"},
     {{"sell.list", Page(R"("code":"turnip","name":"かぶ","quantity":9,"rewards":[{"type":"coin","value":6}])")}},
     {std::string("npc_pom"), nullptr}},
    {"DivurShop",
     "OpenShop",
     "shop.item",
     {"card", "buyButton", "excuteButton"},
     {{"shop.dividud.list", Page(R"("code":"furniture_a","name":"いす","limit":-1,"price":{"coin":3})",
                                 R"(,"shop":"npc_divur","tabs":{"top":{"isView":true}})")}},
     {std::string("npc_divur"), nullptr, ANY, ANY, ANY}},
    {"Exchange",
     "OpenExchange",
     "exchange.item",
     {"ExchangeListItem", "makeButton", "excuteButton"},
     {{"exchange.list",
       Page(R"("code":"furniture_lamp","limit":-1,"quantity":1,"materials":[{"code":"m","value":1,"quantity":9}])")}},
     {std::string("npc_non"), nullptr}},
    {"FarmAnimal",
     "OpenFarmAnimal",
     "pcfarmanimal.save",
     {"FarmAnimalItem"},
     {{"pcfarmanimal.list", R"({"list":[{"code":"a","animalCode":"farmanimal_lamb"}]})"}}},
    {"Honor",
     "OpenHonor",
     "user.trophy.save",
     {"Honor", "saveButton"},
     {{"user.trophy.list", R"({"list":[{"code":"t","name":"T"}]})"}}},
    {"Pocket",
     "OpenPocket",
     "user.item.remove",
     {"old", "removeButton"},
     {{"user.item.list", Page(R"("code":"old","category":"heal","quantity":3,"end":1)")}},
     {std::string("all"), ANY}},
    {"Pocket",
     "OpenPocket",
     "user.item.use",
     {"water", "useButton"},
     {{"user.item.list", Page(R"("code":"water","category":"heal","quantity":3)")}},
     {std::string("all"), ANY}},
    {"Skinset", "OpenSkinset", "user.skinset.save", {"star"}, {{"user.skinset.list", R"({"list":[{"code":"star"}]})"}}},
    {"SpotShop",
     "OpenShop",
     "shop.item",
     {"buyButton", "excuteButton"},
     {{"shop.spot.list",
       Page(R"("code":"itemset_a","name":"ふく","limit":1,"price":{"tesselCoin":5})", R"(,"shop":"npc_wagon")")}},
     {std::string("npc_wagon")}},
    {"Storage",
     "Open",
     "user.cloth.storage.putin",
     {"cloth_a", "applyButton", "confirmView/applyButton"},
     {{"user.cloth.list", LOOKS}},
     {std::string("closet")}},
    {"Storage",
     "Open",
     "user.cloth.storage.pickout",
     {"pullTabButton", "cloth_a", "applyButton", "confirmView/applyButton"},
     {{"user.cloth.list", LOOKS}, {"user.cloth.storage.list", LOOKS}},
     {std::string("closet")}},
    {"Storage",
     "Open",
     "user.furniture.storage.putin",
     {"furniture_a", "applyButton", "confirmView/applyButton"},
     {{"user.furniture.list", SHELF}},
     {std::string("trunkroom")}},
    {"Storage",
     "Open",
     "user.furniture.storage.pickout",
     {"pullTabButton", "furniture_a", "applyButton", "confirmView/applyButton"},
     {{"user.furniture.list", SHELF}, {"user.furniture.storage.list", SHELF}},
     {std::string("trunkroom")}},
    {"StyleBook", "Open", "coordinate.apply", {"selectButton", "applyButton"}, {{"coordinate.list", ALBUM}}},
    {"StyleBook",
     "Open",
     "coordinate.remove",
     {"?cancelButton", "removeButton", "submitButton"},
     {{"coordinate.list", ALBUM}}},
};

class WaysIn : public SceneTest, public testing::WithParamInterface<WayIn> {};

class Deeds : public SceneTest, public testing::WithParamInterface<Deed> {};

}  // namespace

TEST_P(WaysIn, CanBeTakenAgainWhateverTheLineDoes) {
  const WayIn& way = GetParam();
  Replies["CommonUI.IsActiveLoading"] = true;
  const auto call = [&] { Main->PipeScene({way.Scene, MethodName(std::string(way.Method)), way.With}, true); };
  const auto go = [&] {
    if (Main->IsLoadedScene(ProjectScene::Parse(way.Scene))) {
      if (way.IsSwitch) call();
    } else if (way.IsBehindLoading) {
      OpenBehindLoading(way.Scene, "IsOpen");
    } else {
      Open(way.Scene, "IsOpen");
    }
    call();
  };
  EveryWaitEnds({{way.Command, go}});
}

INSTANTIATE_TEST_SUITE_P(All, WaysIn, testing::ValuesIn(WAYS), [](auto& way) { return std::string(way.param.Scene); });

TEST_P(Deeds, LeaveAWayOnWhateverTheLineDoes) {
  const Deed& deed = GetParam();
  Node::Create("statistics").Add<AnalyticsManager>();
  const auto self = std::make_shared<AvatarData>();
  self->Code = ME;
  self->Body = std::make_shared<BodyData>();
  Main->SetSelfAvatarData(self, true);
  Main->Model.UserStatus->Coin = Main->Model.UserStatus->TesselCoin->Balance = 999;
  Main->Model.UserStamina->Value = 10;
  Main->Model.UserStamina->Max = 30;
  Answers = deed.Answers;
  const auto touch = [](std::string path) {
    if (path.front() == '?' && !World::Named(path = path.substr(1))) return;
    const size_t slash = path.find('/');
    Node* const found = World::Named(path.substr(0, slash));
    ASSERT_TRUE(found) << "there is no " << path;
    Tap(slash == path.npos ? *found : *found->Find(path.substr(slash + 1)));
    Wait(0.5);
  };
  const auto go = [&] {
    if (!Main->IsLoadedScene(ProjectScene::Parse(deed.Scene))) {
      Open(deed.Scene, "IsOpen");
      Main->PipeScene({deed.Scene, MethodName(std::string(deed.Method)), deed.With}, true);
    }
    Wait(1.5);
    for (auto& one : deed.Touches) touch(one);
  };
  EveryWaitEnds({{deed.Command, go}});
}

INSTANTIATE_TEST_SUITE_P(All, Deeds, testing::ValuesIn(DEEDS), [](auto& deed) {
  std::string name = std::string(deed.param.Scene) + "_" + deed.param.Command;
  std::ranges::replace(name, '.', '_');
  return name;
});
