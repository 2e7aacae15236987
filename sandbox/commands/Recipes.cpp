// Cooking and crafting.
#include "game/protocol/commands/Recipes.h"

#include "game/core/names/Amounts.h"
#include "sandbox/Fair.h"
#include "sandbox/Paginate.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

struct RecipeRow : Thing {
  std::string Type, Motion;
  Amounts Needs;
  std::string Crystal, Rarity;  // what may come beside it
  int32_t Points = 0;           // for the fair's ranking
  bool Recommended = false;

  void Describe(auto& field) {
    Thing::Describe(field);
    FIELDS(field, Type, Motion, Needs, Crystal, Rarity, Points, Recommended);
  }
};
struct RecipeSeriesRow : Thing {
  std::string Type, Picture;
  std::vector<std::string> Recipes;

  void Describe(auto& field) {
    Thing::Describe(field);
    FIELDS(field, Type, Picture, Recipes);
  }
};
struct RecipesRows {
  std::vector<RecipeRow> Recipes;
  std::vector<RecipeSeriesRow> Series;

  void Describe(auto& field) { FIELDS(field, Recipes, Series); }
};

DataList<RecipeMaterialData> MaterialsOf(Transaction& deed, const RecipeRow& recipe) {
  DataList<RecipeMaterialData> materials;
  for (auto& [code, count] : recipe.Needs) {
    materials.push_back(MakeItem<RecipeMaterialData>(code));
    materials.back()->Value = count;
    materials.back()->Quantity = Owned(deed, code);
  }
  return materials;
}

std::shared_ptr<TargetRewardData> CrystalOf(Transaction& deed, const RecipeRow& recipe) {
  if (recipe.Crystal.empty()) return nullptr;
  auto reward = std::make_shared<TargetRewardData>();
  reward->Code = recipe.Crystal;
  reward->EffectItemRarity = recipe.Rarity;
  reward->RewardItem = MakeItem<RewardItem>(recipe.Crystal);
  reward->RewardItem->Quantity = Owned(deed, recipe.Crystal);
  return reward;
}

/// How many quests still ask for, also for the crystal that comes beside a dish.
class RecipeWishes {
 public:
  explicit RecipeWishes(Transaction& deed) : _made(deed, "make"), _found(deed, "get") {}
  int32_t For(const RecipeRow& recipe) const {
    return std::max(_made.For(recipe.Code), recipe.Crystal.empty() ? 0 : _found.For(recipe.Crystal));
  }

 private:
  Wishes _made, _found;
};

std::shared_ptr<RecipeListItemData> ToItem(Transaction& deed, const RecipeWishes& wishes, const RecipeRow& recipe) {
  auto item = MakeItem<RecipeListItemData>(recipe.Code);
  item->Quantity = item->Count = Owned(deed, recipe.Code);
  item->QuestTaskCount = wishes.For(recipe);
  item->Materials = MaterialsOf(deed, recipe);
  item->TargetReward = CrystalOf(deed, recipe);
  if (Contest(deed.World).State == "running") item->RankingPoint = recipe.Points;
  ShowLock(deed, recipe, *item);
  return item;
}

bool IsCraft(std::string_view furniture) { return furniture.find("craft") != furniture.npos; }

}  // namespace

std::set<std::string_view> WishedMaterials(Transaction& deed) {
  const RecipeWishes wishes(deed);
  std::set<std::string_view> materials;
  for (const RecipeRow& recipe : ReadTables<RecipesRows>().Recipes) {
    if (wishes.For(recipe) < 1 || LockOf(deed, recipe)) continue;
    for (auto& [code, count] : recipe.Needs) materials.insert(code);
  }
  return materials;
}

COMMANDS(Recipes) {
  game.Add([](Transaction& deed, const RecipeListCommand& asked) {
    const auto& [isRecommend, codes] = asked.Narrow;
    const RecipeWishes wishes(deed);
    const auto isWished = [&](const RecipeRow* recipe) { return wishes.For(*recipe) > 0; };
    std::vector<const RecipeRow*> rows;
    for (const RecipeRow& recipe : ReadTables<RecipesRows>().Recipes) {
      const bool isListed = codes.empty() || std::ranges::find(codes, recipe.Code) != codes.end();
      if (recipe.Type != asked.Type || !isListed || (isRecommend && !recipe.Recommended && !isWished(&recipe)))
        continue;
      rows.push_back(&recipe);
    }
    if (isRecommend) std::ranges::stable_partition(rows, isWished);  // the book opens with what a quest asks for
    DataList<RecipeListItemData> items;
    for (const RecipeRow* recipe : rows) items.push_back(ToItem(deed, wishes, *recipe));
    std::ranges::stable_sort(items, {}, [&](auto& item) { return std::ranges::find(codes, item->Code); });
    struct {
      int32_t Total, Size, Page, Maxpage;
      DataList<RecipeListItemData> List;
    } page;
    Paginate(page, std::move(items), asked.Page, asked.Size);
    RecipeListData reply;
    reply.Type = asked.Type.value_or("");
    reply.Items = std::move(page.List);
    reply.MaxPage = page.Maxpage;
    reply.Page = page.Page;
    reply.Size = page.Size;
    reply.Total = page.Total;
    return reply;
  });
  game.Add([](const Player&, const RecipeSeriesListCommand& asked) {
    DataList<RecipeSeriesListItemData> series;
    for (const RecipeSeriesRow& row : ReadTables<RecipesRows>().Series) {
      if (row.Type != asked.Type) continue;
      auto& item = *series.emplace_back(std::make_shared<RecipeSeriesListItemData>());
      item.Code = row.Code;
      item.Name = row.Name;
      item.RawDescription = row.Description;
      item.Icon = row.Picture;
      item.Recipes = row.Recipes;
    }
    RecipeSeriesListData reply;
    reply.Type = asked.Type.value_or("");
    Paginate(reply, std::move(series), asked.Page, asked.Size);
    return reply;
  });

  game.Add([&](Transaction& deed, const RecipeMakeCommand& asked) {
    const std::string_view owner = OwnerOf(deed.Me.Area);  // guests may use the kitchen, too
    if (owner.empty()) throw Refused("area.mustInSelfArea");
    const RecipeRow* const recipe = Tables::Find(ReadTables<RecipesRows>().Recipes, asked.Recipe.value_or(""));
    if (!recipe || asked.Num < 1 || asked.Num > MAX_AT_ONCE) throw Refused("recipe.invalid");
    if (LockOf(deed, *recipe)) throw Refused("recipe.locked");
    const Garden::Piece* const furniture =
        deed.Read<Garden>(owner).Pieces.Find(Coordinate(asked.X, asked.Y, asked.Z).ToString());
    const bool canMake = furniture && CategoryOf(furniture->Code) == "production";
    if (!canMake || IsCraft(furniture->Code) != (recipe->Type == "craft")) throw Refused("furniture.noFurniture");

    deed.Change<Purse>().Tire(asked.Num, deed.Now, game.StaminaInterval());
    for (auto& [code, count] : recipe->Needs) {
      if (AtHand(deed, code) < count * asked.Num) throw Refused("recipe.noMaterials");
    }
    Pay(deed, recipe->Needs, asked.Num);
    AreaMakeData reply;
    reply.Code = deed.Code;
    reply.Recipe = recipe->Code;
    reply.Drops.push_back(Give(deed, recipe->Code, asked.Num));
    if (!recipe->Crystal.empty()) reply.Drops.push_back(Give(deed, recipe->Crystal, asked.Num, recipe->Rarity));
    AddTaskProgress(deed, "make", recipe->Code, asked.Num);
    if (recipe->Points > 0) {
      const int32_t before = RankOf(deed);
      GivePoints(deed, asked.Num * recipe->Points, reply.Drops);
      const int32_t rank = RankOf(deed);
      if (rank > 0 && (before == 0 || rank < before)) reply.RankedUp = "overall";
    }
    reply.Count = reply.Quantity = Owned(deed, recipe->Code);
    reply.QuestTaskCount = RecipeWishes(deed).For(*recipe);
    reply.Materials = MaterialsOf(deed, *recipe);
    reply.TargetReward = CrystalOf(deed, *recipe);
    reply.Motion = recipe->Motion;
    reply.X = asked.X;
    reply.Y = asked.Y;
    reply.Z = asked.Z;
    reply.UserX = asked.UserX;
    reply.UserY = asked.UserY;
    ShowStamina(deed, "make");
    // Who does not wait for the answer sees it as the others do.
    if (deed.Me.Waits) deed.TellOthers(asked.CommandName, reply);
    else deed.TellAll(asked.CommandName, reply);
    return reply;
  });
}

}  // namespace Sandbox
