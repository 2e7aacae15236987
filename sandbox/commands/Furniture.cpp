// Furniture that players own.
#include "game/protocol/commands/Furniture.h"

#include "sandbox/News.h"
#include "sandbox/Paginate.h"
#include "sandbox/Storage.h"
#include "sandbox/records/Garden.h"

namespace Sandbox {
namespace {

/// Returns how many pieces of this furniture are placed in the garden.
int32_t Placed(Transaction& transaction, const std::string& code) {
  if (TypeOf(code) == "soil") return transaction.Read<GardenSoils>().CountOf(code);
  const Garden& garden = transaction.Read<Garden>();
  return garden.HasScenery(code) ? 1 : garden.CountOf(code);
}

std::shared_ptr<UserFurnitureData> ToItem(Transaction& transaction, const std::string& code,
                                          const Belongings::Entry& entry, bool inStorage) {
  auto item = MakeItem<UserFurnitureData>(code);
  item->Type = "furniture";
  item->Category = CategoryOf(code);
  item->SetQuantity(entry.Count);
  // Clients show a piece as in use if `Stock` is lower than `Count`, so both leave out what is in the trunk room.
  item->Count = inStorage ? entry.Count : entry.Available();
  item->Storage = entry.Storage;
  const int32_t placed = Placed(transaction, code);
  item->Stock = std::max(0, entry.Available() - placed);
  item->IsUse = placed > 0;
  item->Time = double(entry.Time);
  item->SetFavorite(entry.Favorite > 0);
  if (const FurnitureRow* const row = Tables::Get().FindFurniture(code)) {
    item->NotRemove = row->NotRemove;
    item->Unique = row->Unique;
    item->PlaceAreas = row->PlaceAreas;
    if (row->Animated) item->Flags.push_back("animation");
    if (!row->Production.empty()) item->Flags.push_back("production");
  }
  return item;
}

/// Lists the furniture in the trunk room, or that outside it. In the latter list, pieces that can still be placed come
/// first, unless certain codes were requested.
UserFurnitureListData ListFurniture(Transaction& transaction, const Choice& choice, bool inStorage, int32_t page,
                                    int32_t size) {
  MarkItemsSeen(transaction, "furniture");
  const Stock& stock = transaction.Read<Stock>();
  DataList<UserFurnitureData> items;
  UserFurnitureListData reply;
  for (auto& [code, entry] : stock.List) {
    const bool isThere = inStorage ? entry.Storage > 0 : entry.Available() > 0;
    if (!isThere || code == Garden::PORTAL || !choice.Fits(code, entry)) continue;
    items.push_back(ToItem(transaction, code, entry, inStorage));
    reply.CountUsedByUser += !inStorage && items.back()->IsInUse();
  }
  Sort(items, stock, choice);
  if (!inStorage && choice.Codes.empty())
    std::ranges::stable_partition(items, [](auto& item) { return item->Stock > 0; });
  if (choice.Categories.size() == 1) reply.Category = choice.Categories.front();
  Paginate(reply, std::move(items), page, size);
  return reply;
}

void Move(Transaction& transaction, const auto& command, bool putIn) {
  Move(transaction.Change<Stock>(), {command.ItemList, command.CategoryList, command.Search, command.IsFavorite}, putIn,
       [&](const std::string& code) { return putIn && Placed(transaction, code) > 0; });
}

}  // namespace

COMMANDS(Furniture) {
  game.Add([](Transaction& transaction, const UserFurnitureListCommand& command) {
    const auto& narrow = command.Narrow;
    return ListFurniture(transaction, {narrow.ItemList, narrow.CategoryList, narrow.Search, narrow.IsFavorite}, false,
                         command.Page, command.Size);
  });
  game.Add([](Transaction& transaction, const UserFurnitureStorageListCommand& command) {
    const auto& narrow = command.Narrow;
    return ListFurniture(transaction, {{}, narrow.CategoryList, narrow.Search, narrow.IsFavorite}, true, command.Page,
                         command.Size);
  });
  game.Add([](Transaction& transaction, const UserFurnitureStoragePickoutCommand& command) {
    Move(transaction, command, false);
  });
  game.Add([](Transaction& transaction, const UserFurnitureStoragePutinCommand& command) {
    Move(transaction, command, true);
  });
  game.Add([](Transaction& transaction, const UserFurnitureFavoriteCommand& command) {
    ToggleFavorite(transaction.Change<Stock>(), command.Code, transaction.Now);
  });
}

}  // namespace Sandbox
