// The furniture that players own.
#include "game/protocol/commands/Furniture.h"

#include "sandbox/News.h"
#include "sandbox/Paginate.h"
#include "sandbox/Storage.h"
#include "sandbox/records/Garden.h"

namespace Sandbox {
namespace {

/// How many of them stand in the garden.
int32_t Placed(Transaction& deed, const std::string& code) {
  if (TypeOf(code) == "soil") return deed.Read<GardenSoils>().CountOf(code);
  const Garden& garden = deed.Read<Garden>();
  return garden.Uses(code) ? 1 : garden.CountOf(code);
}

std::shared_ptr<UserFurnitureData> ToItem(Transaction& deed, const std::string& code, const Belongings::Kept& kept,
                                          bool inStorage) {
  auto item = MakeItem<UserFurnitureData>(code);
  item->Type = "furniture";
  item->Category = CategoryOf(code);
  item->SetQuantity(kept.Count);
  // Who looks at those at hand sees by these two whether some are in use.
  item->Count = inStorage ? kept.Count : kept.AtHand();
  item->Storage = kept.Storage;
  const int32_t placed = Placed(deed, code);
  item->Stock = std::max(0, kept.AtHand() - placed);
  item->IsUse = placed > 0;
  item->Time = double(kept.Time);
  item->SetFavorite(kept.Favorite > 0);
  if (const FurnitureRow* const row = Tables::Get().FindFurniture(code)) {
    item->NotRemove = row->NotRemove;
    item->Unique = row->Unique;
    item->PlaceAreas = row->PlaceAreas;
    if (row->Animated) item->Flags.push_back("animation");
    if (!row->Production.empty()) item->Flags.push_back("production");
  }
  return item;
}

/// Those at hand, first what can still be put out unless they were asked for by name, or those in the storage.
UserFurnitureListData ListFurniture(Transaction& deed, const Choice& choice, bool inStorage, int32_t page,
                                    int32_t size) {
  LookedAt(deed, "furniture");
  const Stock& stock = deed.Read<Stock>();
  DataList<UserFurnitureData> items;
  UserFurnitureListData reply;
  for (auto& [code, kept] : stock.List) {
    const bool isThere = inStorage ? kept.Storage > 0 : kept.AtHand() > 0;
    if (!isThere || code == Garden::PORTAL || !choice.Fits(code, kept)) continue;
    items.push_back(ToItem(deed, code, kept, inStorage));
    reply.CountUsedByUser += !inStorage && items.back()->IsInUse();
  }
  Sort(items, stock, choice);
  if (!inStorage && choice.Codes.empty())
    std::ranges::stable_partition(items, [](auto& item) { return item->Stock > 0; });
  if (choice.Categories.size() == 1) reply.Category = choice.Categories.front();
  Paginate(reply, std::move(items), page, size);
  return reply;
}

void Move(Transaction& deed, const auto& asked, bool putIn) {
  Move(deed.Change<Stock>(), {asked.ItemList, asked.CategoryList, asked.Search, asked.IsFavorite}, putIn,
       [&](const std::string& code) { return putIn && Placed(deed, code) > 0; });
}

}  // namespace

COMMANDS(Furniture) {
  game.Add([](Transaction& deed, const UserFurnitureListCommand& asked) {
    const auto& narrow = asked.Narrow;
    return ListFurniture(deed, {narrow.ItemList, narrow.CategoryList, narrow.Search, narrow.IsFavorite}, false,
                         asked.Page, asked.Size);
  });
  game.Add([](Transaction& deed, const UserFurnitureStorageListCommand& asked) {
    const auto& narrow = asked.Narrow;
    return ListFurniture(deed, {{}, narrow.CategoryList, narrow.Search, narrow.IsFavorite}, true, asked.Page,
                         asked.Size);
  });
  game.Add([](Transaction& deed, const UserFurnitureStoragePickoutCommand& asked) { Move(deed, asked, false); });
  game.Add([](Transaction& deed, const UserFurnitureStoragePutinCommand& asked) { Move(deed, asked, true); });
  game.Add([](Transaction& deed, const UserFurnitureFavoriteCommand& asked) {
    ToggleFavorite(deed.Change<Stock>(), asked.Code, deed.Now);
  });
}

}  // namespace Sandbox
