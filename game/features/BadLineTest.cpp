// The way into each screen when the line is bad. What is done within them stands in their own tests.
#include "game/protocol/commands/Recipes.h"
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

class WaysIn : public SceneTest, public testing::WithParamInterface<WayIn> {};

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
