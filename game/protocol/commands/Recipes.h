#pragma once
// Commands for cooking and crafting: the idea book, and production at a piece of furniture.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Material for one piece: `Value` is the number needed, `Quantity` the number that the player has.
struct RecipeMaterialData : BaseItemData {};

struct RewardItem : BaseItemData {};
struct TargetRewardData : Record {
  std::string Code, EffectItemRarity;
  std::shared_ptr<Halvo::RewardItem> RewardItem;

  void Describe(auto& field) { FIELDS(field, Code, EffectItemRarity, RewardItem); }
};

struct RecipeListItemData : BaseItemData {
  std::string Icon;
  int32_t QuestTaskCount = 0, Count = 0;
  std::vector<std::string> Flags;
  DataList<LockData> Conditions;
  bool IsLocked = false;
  DataList<RecipeMaterialData> Materials;
  std::shared_ptr<TargetRewardData> TargetReward;
  int32_t RankingPoint = 0;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Icon, QuestTaskCount, Count, Flags, Conditions, IsLocked, Materials, TargetReward, RankingPoint);
  }
  /// Returns a copy whose picture is the icon.
  std::shared_ptr<BaseItemData> GetItemData() const override;
};
struct RecipeListData : ResponseData {
  DataList<RecipeListItemData> Items;
  std::string Type;
  int32_t MaxPage = 0, Page = 0, Size = 0, Total = 0;

  void Describe(auto& field) {
    field("list", Items);
    FIELDS(field, Type);
    field("maxpage", MaxPage);
    FIELDS(field, Page, Size, Total);
  }
  /// Returns a page with `listSize` recipes of the list. Throws std::out_of_range if there aren't as many.
  std::shared_ptr<RecipeListData> CloneSplitItemList(int startCloneIndex, int listSize, int page) const;
};
struct RecipeListCommand : Command<"recipe.list", RecipeListData> {
  struct Filter {
    bool IsRecommend = false;
    std::vector<std::string> CodeList;

    void Describe(auto& field) {
      field("recommend", IsRecommend, OmitEmpty);
      field("recipeList", CodeList, OmitEmpty);
    }
  };
  std::optional<std::string> Type;  // "cooking" or "craft"
  int32_t Size = 0, Page = 0;
  Filter Narrow;

  void Describe(auto& field) { FIELDS(field, Type, Size, Page, Narrow); }
};

struct RecipeSeriesListItemData : BaseItemData {
  std::string Icon;
  std::vector<std::string> Recipes;  // codes of the recipes

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Icon, Recipes);
  }
};
struct RecipeSeriesListData : ResponseData {
  int32_t Maxpage = 0, Size = 0, Total = 0, Page = 0;
  std::string Type;
  DataList<RecipeSeriesListItemData> List;

  void Describe(auto& field) { FIELDS(field, Maxpage, Size, Total, Page, Type, List); }
  std::shared_ptr<RecipeSeriesListData> CloneSplitItemList(int startCloneIndex, int listSize, int page) const;
};
struct RecipeSeriesListCommand : Command<"recipe.series.list", RecipeSeriesListData> {
  std::optional<std::string> Type;
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Type, Size, Page); }
};

// ---- production

/// Answer that is also sent as a push when another player has made something.
struct AreaMakeData : ResponseData, WithDrops {
  std::string Code, Recipe;  // player code, and recipe code
  int32_t Count = 0;         // number of pieces made
  int32_t Quantity = 0;      // number of pieces that the player has now
  int32_t QuestTaskCount = 0;
  DataList<RecipeMaterialData> Materials;
  std::shared_ptr<TargetRewardData> TargetReward;
  std::string Motion;            // animation of the avatar; if it is empty, none is shown
  int32_t X = 0, Y = 0, Z = 0;   // cell of the furniture
  int32_t UserX = 0, UserY = 0;  // cell of the avatar
  std::string RankedUp;          // "overall" if the player has risen in that ranking

  void Describe(auto& field) {
    FIELDS(field, Code, Recipe, Count, Quantity, QuestTaskCount, Materials, Drops, TargetReward, Motion, X, Y, Z, UserX,
           UserY, RankedUp);
  }
};
struct RecipeMakeCommand : Command<"recipe.make", AreaMakeData> {
  static constexpr bool ONCE = true;
  int32_t X = 0, Y = 0, Z = 0, UserX = 0, UserY = 0;
  std::optional<std::string> Recipe;
  int32_t Num = 0;

  void Describe(auto& field) { FIELDS(field, X, Y, Z, UserX, UserY, Recipe, Num); }
};

/// Furniture at which the player opens the idea book.
struct IdeaBookOpenData {
  uint64_t Id = 0;
  std::string FurnitureCode;
  Vec3 FurnitureCoord;
  std::string Type;
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::RecipeListItemData)
