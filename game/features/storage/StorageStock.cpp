#include "game/features/storage/StorageStock.h"

#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/Furniture.h"

namespace Halvo {
namespace {

std::shared_ptr<StoredThings> ToThings(const auto& reply, auto describe) {
  auto things = std::make_shared<StoredThings>();
  things->Page = reply.Page;
  things->Size = reply.Size;
  things->Maxpage = reply.Maxpage;
  things->Total = reply.Total;
  things->CountUsedByUser = reply.CountUsedByUser;
  for (const auto& item : reply.List) {
    auto& thing = *things->List.emplace_back(std::make_shared<StoredThing>());
    thing.Item = item;
    describe(*item, thing);
  }
  return things;
}

/// Returns the server's categories for a tab of the trunk room.
std::vector<std::string> FurnitureCategories(const std::string& tab) {
  if (tab == "all" || tab == "search" || tab == "favorite") {
    return {"soil",  "furniture", "mannequin", "bbs",        "production", "otherportal", "goods",     "house",
            "other", "doll",      "tree",      "foundation", "landsky",    "foreground",  "background"};
  }
  if (tab == "goods") return {"goods", "doll"};
  if (tab == "furniture") return {"furniture", "mannequin"};
  if (tab == "production") return {"bbs", "otherportal", "production"};
  return {tab};
}

/// Fills the filter of a command.
template <class T> T Choice(T command, const StorageShelf& shelf) {
  command.CategoryList = FurnitureCategories(shelf.Category);
  command.IsFavorite = shelf.Category == "favorite";
  command.Search = shelf.Search;
  return command;
}

}  // namespace

// ---- Clothes

Task<std::shared_ptr<StoredThings>> ClosetStock::List(StorageShelf shelf, int page, int size) const {
  const auto describe = [](const UserClothData& cloth, StoredThing& thing) {
    thing.IsInUse = std::ranges::find(cloth.UsedBy, "user") != cloth.UsedBy.end();
  };
  if (shelf.IsStored) {
    const auto reply =
        co_await Send(UserClothStorageListCommand{.Category = shelf.Category, .Size = size, .Page = page});
    co_return ToThings(*reply, describe);
  }
  UserClothListCommand command{.Page = page, .Size = size, .IsCloset = true};
  command.Narrow.Category = shelf.Category;
  const auto reply = co_await Send(command);
  co_return ToThings(*reply, describe);
}

Task<> ClosetStock::Move(StorageShelf shelf, std::vector<std::string> codes) const {
  if (shelf.IsStored) {
    co_await Send(UserClothStoragePickoutCommand{.Category = shelf.Category, .ItemList = std::move(codes)});
  } else {
    co_await Send(UserClothStoragePutinCommand{.Category = shelf.Category, .ItemList = std::move(codes)});
  }
}

// ---- Furniture

Task<std::shared_ptr<StoredThings>> TrunkRoomStock::List(StorageShelf shelf, int page, int size) const {
  const auto describe = [&](const UserFurnitureData& piece, StoredThing& thing) {
    thing.IsInUse = !shelf.IsStored && piece.IsInUse();
    thing.IsFavorite = piece.Favorite();
  };
  const auto narrow = Choice(UserFurnitureListCommand::Filter(), shelf);
  if (shelf.IsStored) {
    const auto reply = co_await Send(UserFurnitureStorageListCommand{.Size = size, .Page = page, .Narrow = narrow});
    co_return ToThings(*reply, describe);
  }
  const auto reply = co_await Send(UserFurnitureListCommand{.Size = size, .Page = page, .Narrow = narrow});
  co_return ToThings(*reply, describe);
}

Task<> TrunkRoomStock::Move(StorageShelf shelf, std::vector<std::string> codes) const {
  if (shelf.IsStored) {
    co_await Send(Choice(UserFurnitureStoragePickoutCommand{.ItemList = std::move(codes)}, shelf));
  } else {
    co_await Send(Choice(UserFurnitureStoragePutinCommand{.ItemList = std::move(codes)}, shelf));
  }
}

Task<> TrunkRoomStock::ToggleFavorite(std::string code) const {
  co_await Send(UserFurnitureFavoriteCommand{.Code = std::move(code)});
}

}  // namespace Halvo
