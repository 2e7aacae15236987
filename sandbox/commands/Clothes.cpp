// Commands for clothes, looks, and the book of saved looks.
#include "game/protocol/commands/Clothes.h"

#include "game/protocol/commands/Outfits.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/News.h"
#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Pictures.h"
#include "sandbox/Residents.h"
#include "sandbox/Storage.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Slots.h"

namespace Sandbox {
namespace {

std::shared_ptr<UserClothData> ToItem(const Player& player, const std::string& code, const Belongings::Entry& entry) {
  auto item = MakeItem<UserClothData>(code);
  item->Category = CategoryOf(code);
  item->Count = std::make_shared<UserClothCountData>();
  item->Count->SetQuantity(entry.Count);
  item->Count->Storage = entry.Storage;
  item->Count->Available = entry.Available();
  item->SetFavorite(entry.Favorite > 0);
  if (player.Wears(code)) item->UsedBy = {"user"};
  return item;
}

/// Returns whether a thing can be put into the storage: eyes and mouths can't. Those that are there already can be
/// taken out.
bool CanPutIn(std::string_view code) { return TypeOf(code) != "faceparts"; }

enum class Rack { Mirror, IntoCloset, Closet };

UserClothListData List(Transaction& transaction, const Choice& choice, Rack rack, int32_t page, int32_t size) {
  MarkItemsSeen(transaction, "cloth");
  const Wardrobe& wardrobe = transaction.Read<Wardrobe>();
  const Player& player = transaction.Read<Player>();
  DataList<UserClothData> items;
  UserClothListData reply;
  for (auto& [code, entry] : wardrobe.List) {
    const bool isThere = (rack == Rack::Closet ? entry.Storage : entry.Available()) > 0;
    if (!isThere || !choice.Fits(code, entry) || (rack == Rack::IntoCloset && !CanPutIn(code))) continue;
    items.push_back(ToItem(player, code, entry));
    reply.CountUsedByUser += rack != Rack::Closet && player.Wears(code);
  }
  Sort(items, wardrobe, choice);
  if (!choice.Categories.empty()) reply.Category = choice.Categories.front();
  Paginate(reply, std::move(items), page, size);
  return reply;
}

std::vector<std::string> OneOf(const std::string& category) {
  return category.empty() ? std::vector<std::string>() : std::vector{category};
}

void Move(Transaction& transaction, const std::optional<std::string>& category, const std::vector<std::string>& codes,
          bool putIn) {
  const Player& player = transaction.Read<Player>();
  Move(transaction.Change<Wardrobe>(), {codes, OneOf(category.value_or(""))}, putIn,
       [&](const std::string& code) { return putIn && (player.Wears(code) || !CanPutIn(code)); });
}

// ---- wearing

/// Refuses a look with more pieces of a kind than an avatar can wear, or with some that the player doesn't own. Takes
/// pieces out of the closet.
void CheckOutfit(Transaction& transaction, const BodyData& body) {
  constexpr std::pair<std::string_view, int> MAX[] = {{"cloth_head", 2},
                                                      {"cloth_wig", 1},
                                                      {"cloth_body", 1},
                                                      {"cloth_foot", 1},
                                                      {"cloth_other", 6},
                                                      {"hand_fix", 1},
                                                      {"cloth_other_avatareffect", 1}};
  for (auto& [kind, max] : MAX) {
    const auto count = std::ranges::count_if(body.Item, [&](auto& code) { return code.find(kind) != code.npos; });
    if (count > max) throw Refused(max == 1 ? "dressup.duplicateCategory" : "dressup.tooManyItems");
  }
  std::vector<std::string> all = body.Item;
  if (body.Faceparts) {
    for (const auto& code : {body.Faceparts->Eye, body.Faceparts->Mouth}) {
      if (code) all.push_back(*code);
    }
  }
  for (const std::string& code : all) {
    const auto worn = int32_t(std::ranges::count(all, code));
    const Belongings::Entry* const owned = transaction.Read<Wardrobe>().List.Find(code);
    if (!owned || owned->Count < worn) throw Refused("dressup.noStock");
    if (owned->Available() < worn) transaction.Change<Wardrobe>().List[code].Storage = owned->Count - worn;
  }
}

void Wear(Transaction& transaction, std::shared_ptr<BodyData> body) {
  CheckLook(*body);
  CheckOutfit(transaction, *body);
  Player& player = transaction.Change<Player>();
  player.Body = std::move(body);
  AreaUpdateUserData news;
  news.Code = player.Code;
  news.Name = player.Name;
  news.Body = player.Body;
  transaction.PushToOthers("area.user.update", news);
}

/// Copies the fields of a look between replies and records.
void Copy(auto& to, const auto& from) {
  to.Part = from.Part;
  to.Color = from.Color;
  to.Position = from.Position;
  to.Item = from.Item;
  to.Faceparts = from.Faceparts;
}

// ---- the style book

constexpr std::string_view OUTFIT = "coordinate-";

int32_t SlotOf(const Transaction& transaction, const std::optional<std::string>& code) {
  for (int32_t number = 1; number <= Outfits::COUNT; ++number) {
    if (code == std::string(OUTFIT) + transaction.Code + "-" + std::to_string(number)) return number;
  }
  throw Refused("request.invalid");
}

std::shared_ptr<CoordinateBodyData> ToOutfit(const BodyData& body) {
  auto outfit = std::make_shared<CoordinateBodyData>();
  outfit->Part = body.Part;
  outfit->Color = body.Color;
  outfit->Position = body.Position;
  for (const std::string& code : body.Item) outfit->Item.push_back(MakeItem(code));
  outfit->Faceparts = std::make_shared<CoordinateFacepartsData>();
  if (!body.Faceparts) return outfit;
  if (body.Faceparts->Eye) outfit->Faceparts->Eye = MakeItem(*body.Faceparts->Eye);
  if (body.Faceparts->Mouth) outfit->Faceparts->Mouth = MakeItem(*body.Faceparts->Mouth);
  return outfit;
}

/// Returns the look in a slot of the player's book.
Outfits::Slot& SavedSlot(Transaction& transaction, const std::optional<std::string>& code) {
  Outfits::Slot& slot = transaction.Change<Outfits>().At(SlotOf(transaction, code));
  if (!slot.Copy) throw Refused("design.notExist");
  return slot;
}

constexpr size_t MAX_OUTFIT_TITLE_LENGTH = 20;

}  // namespace

COMMANDS(Clothes) {
  game.Add([](Transaction& transaction, const UserClothListCommand& command) {
    const auto& narrow = command.Narrow;
    return List(transaction, {narrow.ItemList, OneOf(narrow.Category), narrow.Search, narrow.IsFavorite},
                command.IsCloset ? Rack::IntoCloset : Rack::Mirror, command.Page, command.Size);
  });
  game.Add([](Transaction& transaction, const UserClothStorageListCommand& command) {
    return List(transaction, {{}, OneOf(command.Category)}, Rack::Closet, command.Page, command.Size);
  });
  game.Add([](Transaction& transaction, const UserClothFavoriteCommand& command) {
    ToggleFavorite(transaction.Change<Wardrobe>(), command.Code, transaction.Now);
  });
  game.Add([](Transaction& transaction, const UserClothStoragePickoutCommand& command) {
    Move(transaction, command.Category, command.ItemList, false);
  });
  game.Add([](Transaction& transaction, const UserClothStoragePutinCommand& command) {
    Move(transaction, command.Category, command.ItemList, true);
  });

  game.Add([](Transaction& transaction, const UserBodySaveCommand& command) {
    auto body = std::make_shared<BodyData>();
    Copy(*body, command);
    Wear(transaction, std::move(body));
    AddTaskProgress(transaction, "dressupSave");
    AddTaskProgress(transaction, "bodySave");
    UserBodySaveData reply;
    reply.Success = true;
    Copy(reply, command);
    return reply;
  });

  game.Add([](Transaction& transaction, const CoordinateListCommand&) {
    const Outfits& outfits = transaction.Read<Outfits>();
    const std::string worn = ToJson(transaction.Read<Player>().Body);
    CoordinateListData reply;
    for (int32_t number = 1; number <= Outfits::COUNT; ++number) {
      const Outfits::Slot* const slot = outfits.Find(number);
      auto item = std::make_shared<CoordinateItemData>();
      item->Code = std::string(OUTFIT) + transaction.Code + "-" + std::to_string(number);
      item->Order = number;
      item->IsLocked = !outfits.IsOpen(number);
      item->IsClear = !slot || !slot->Copy;
      item->TesselCoin = item->IsLocked ? Outfits::GEMS : 0;
      if (!item->IsClear) {
        item->Title = slot->Title;
        item->Body = ToOutfit(*slot->Copy);
        item->IsSelected = ToJson(slot->Copy) == worn;
      }
      reply.List.push_back(std::move(item));
    }
    return reply;
  });

  game.Add([&](Transaction& transaction, const CoordinateSaveCommand& command) {
    const int32_t number = SlotOf(transaction, command.Code);
    Outfits& outfits = transaction.Change<Outfits>();
    if (!outfits.IsOpen(number)) throw Refused("design.closedStorage");
    outfits.At(number).Title = CheckText(command.Title, MAX_OUTFIT_TITLE_LENGTH);
    outfits.At(number).Copy = transaction.Read<Player>().Body;
    SavePicture(game, transaction.Code, "coordinate/" + std::to_string(number), command.Image);
    CoordinateSaveData reply;
    reply.Code = *command.Code;
    reply.Body = ToOutfit(*outfits.At(number).Copy);
    return reply;
  });
  game.Add([](Transaction& transaction, const CoordinateApplyCommand& command) {
    Wear(transaction, SavedSlot(transaction, command.Code).Copy->Clone());
    AddTaskProgress(transaction, "dressupSave");
    AddTaskProgress(transaction, "bodySave");
    CoordinateApplyData reply;
    Copy(reply, *transaction.Read<Player>().Body);
    return reply;
  });
  game.Add([](Transaction& transaction, const CoordinateTitleUpdateCommand& command) {
    SavedSlot(transaction, command.Code).Title = CheckText(command.Title, MAX_OUTFIT_TITLE_LENGTH);
  });
  game.Add([](Transaction& transaction, const CoordinateRemoveCommand& command) {
    SavedSlot(transaction, command.Code).Copy.reset();
  });
  game.Add([](Transaction& transaction, const CoordinateExpandCommand& command) {
    const int32_t number = SlotOf(transaction, command.Code);
    Outfits& outfits = transaction.Change<Outfits>();
    if (outfits.IsOpen(number)) throw Refused("request.invalid");
    Buy(transaction, {.Kind = "design.storage.expand", .Name = "見ため帳", .Price = {{"tesselCoin", Outfits::GEMS}}});
    outfits.At(number).IsBought = true;
  });
}

}  // namespace Sandbox
