// Commands for cooking and crafting.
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

struct RecipeSeriesRow : ThingRow {
  std::string Type, Picture;
  std::vector<std::string> Recipes;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Type, Picture, Recipes);
  }
};
struct RecipeSeriesRows {
  std::vector<RecipeSeriesRow> Series;

  void Describe(auto& field) { FIELDS(field, Series); }
};

DataList<RecipeMaterialData> MaterialsOf(Transaction& transaction, const RecipeRow& recipe) {
  DataList<RecipeMaterialData> materials;
  for (auto& [code, count] : recipe.Needs) {
    materials.push_back(MakeItem<RecipeMaterialData>(code));
    materials.back()->Value = count;
    materials.back()->Quantity = Owned(transaction, code);
  }
  return materials;
}

std::shared_ptr<TargetRewardData> CrystalOf(Transaction& transaction, const RecipeRow& recipe) {
  if (recipe.Crystal.empty()) return nullptr;
  auto reward = std::make_shared<TargetRewardData>();
  reward->Code = recipe.Crystal;
  reward->EffectItemRarity = recipe.Rarity;
  reward->RewardItem = MakeItem<RewardItem>(recipe.Crystal);
  reward->RewardItem->Quantity = Owned(transaction, recipe.Crystal);
  return reward;
}

/// Counts how many pieces running quests still ask for, of a dish or of the crystal that cooking it may bring.
class RecipeDemand {
 public:
  explicit RecipeDemand(Transaction& transaction) : _made(transaction, "make"), _found(transaction, "get") {}
  int32_t For(const RecipeRow& recipe) const {
    return std::max(_made.For(recipe.Code), recipe.Crystal.empty() ? 0 : _found.For(recipe.Crystal));
  }

 private:
  QuestDemand _made, _found;
};

std::shared_ptr<RecipeListItemData> ToItem(Transaction& transaction, const RecipeDemand& demand,
                                           const RecipeRow& recipe) {
  auto item = MakeItem<RecipeListItemData>(recipe.Code);
  item->Quantity = item->Count = Owned(transaction, recipe.Code);
  item->QuestTaskCount = demand.For(recipe);
  item->Materials = MaterialsOf(transaction, recipe);
  item->TargetReward = CrystalOf(transaction, recipe);
  if (RankingPhase(transaction.World).State == "running") item->RankingPoint = recipe.Points;
  ShowLock(transaction, recipe, *item);
  return item;
}

bool IsCraft(std::string_view furniture) { return furniture.find("craft") != furniture.npos; }

}  // namespace

std::set<std::string_view> MaterialsForQuests(Transaction& transaction) {
  const RecipeDemand demand(transaction);
  std::set<std::string_view> materials;
  for (const RecipeRow& recipe : Tables::Get().Recipes) {
    if (demand.For(recipe) < 1 || LockOf(transaction, recipe)) continue;
    for (auto& [code, count] : recipe.Needs) materials.insert(code);
  }
  return materials;
}

COMMANDS(Recipes) {
  game.Add([](Transaction& transaction, const RecipeListCommand& command) {
    const auto& [isRecommend, codes] = command.Narrow;
    const RecipeDemand demand(transaction);
    const auto isDemanded = [&](const RecipeRow* recipe) { return demand.For(*recipe) > 0; };
    std::vector<const RecipeRow*> rows;
    for (const RecipeRow& recipe : Tables::Get().Recipes) {
      const bool isListed = codes.empty() || std::ranges::find(codes, recipe.Code) != codes.end();
      if (recipe.Type != command.Type || !isListed || (isRecommend && !recipe.Recommended && !isDemanded(&recipe)))
        continue;
      rows.push_back(&recipe);
    }
    if (isRecommend)
      std::ranges::stable_partition(rows, isDemanded);  // the book opens with dishes that a quest asks for
    DataList<RecipeListItemData> items;
    for (const RecipeRow* recipe : rows) items.push_back(ToItem(transaction, demand, *recipe));
    std::ranges::stable_sort(items, {}, [&](auto& item) { return std::ranges::find(codes, item->Code); });
    struct {
      int32_t Total, Size, Page, Maxpage;
      DataList<RecipeListItemData> List;
    } page;
    Paginate(page, std::move(items), command.Page, command.Size);
    RecipeListData reply;
    reply.Type = command.Type.value_or("");
    reply.Items = std::move(page.List);
    reply.MaxPage = page.Maxpage;
    reply.Page = page.Page;
    reply.Size = page.Size;
    reply.Total = page.Total;
    return reply;
  });
  game.Add([](const Player&, const RecipeSeriesListCommand& command) {
    DataList<RecipeSeriesListItemData> series;
    for (const RecipeSeriesRow& row : ReadTables<RecipeSeriesRows>().Series) {
      if (row.Type != command.Type) continue;
      auto& item = *series.emplace_back(std::make_shared<RecipeSeriesListItemData>());
      item.Code = row.Code;
      item.Name = row.Name;
      item.RawDescription = row.Description;
      item.Icon = row.Picture;
      item.Recipes = row.Recipes;
    }
    RecipeSeriesListData reply;
    reply.Type = command.Type.value_or("");
    Paginate(reply, std::move(series), command.Page, command.Size);
    return reply;
  });

  game.Add([&](Transaction& transaction, const RecipeMakeCommand& command) {
    const std::string_view owner = OwnerOf(transaction.Client.Area);  // visitors may use the kitchen, too
    if (owner.empty()) throw Refused("area.mustInSelfArea");
    const RecipeRow* const recipe = Tables::Find(Tables::Get().Recipes, command.Recipe.value_or(""));
    if (!recipe || command.Num < 1 || command.Num > MAX_QUANTITY) throw Refused("recipe.invalid");
    if (LockOf(transaction, *recipe)) throw Refused("recipe.locked");
    const Garden::Piece* const furniture =
        transaction.Read<Garden>(owner).Pieces.Find(Coordinate(command.X, command.Y, command.Z).ToString());
    const bool canMake = furniture && CategoryOf(furniture->Code) == "production";
    if (!canMake || IsCraft(furniture->Code) != (recipe->Type == "craft")) throw Refused("furniture.noFurniture");

    transaction.Change<Purse>().SpendStamina(command.Num, transaction.Now, game.StaminaInterval());
    for (auto& [code, count] : recipe->Needs) {
      if (AtHand(transaction, code) < count * command.Num) throw Refused("recipe.noMaterials");
    }
    Pay(transaction, recipe->Needs, command.Num);
    AreaMakeData reply;
    reply.Code = transaction.Code;
    reply.Recipe = recipe->Code;
    reply.Drops.push_back(Give(transaction, recipe->Code, command.Num));
    if (!recipe->Crystal.empty())
      reply.Drops.push_back(Give(transaction, recipe->Crystal, command.Num, recipe->Rarity));
    AddTaskProgress(transaction, "make", recipe->Code, command.Num);
    if (recipe->Points > 0) {
      const int32_t before = RankOf(transaction);
      GivePoints(transaction, command.Num * recipe->Points, reply.Drops);
      const int32_t rank = RankOf(transaction);
      if (rank > 0 && (before == 0 || rank < before)) reply.RankedUp = "overall";
    }
    reply.Count = reply.Quantity = Owned(transaction, recipe->Code);
    reply.QuestTaskCount = RecipeDemand(transaction).For(*recipe);
    reply.Materials = MaterialsOf(transaction, *recipe);
    reply.TargetReward = CrystalOf(transaction, *recipe);
    reply.Motion = recipe->Motion;
    reply.X = command.X;
    reply.Y = command.Y;
    reply.Z = command.Z;
    reply.UserX = command.UserX;
    reply.UserY = command.UserY;
    ShowStamina(transaction, "make");
    // A sender that expects no reply receives the push like everybody else.
    if (transaction.Client.ExpectsReply) transaction.PushToOthers(command.CommandName, reply);
    else transaction.PushToArea(command.CommandName, reply);
    return reply;
  });
}

}  // namespace Sandbox
