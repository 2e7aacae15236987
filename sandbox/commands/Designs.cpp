// Saved copies of gardens, and official designs.
#include "game/protocol/commands/Designs.h"

#include "engine/base/Format.h"
#include "sandbox/News.h"
#include "sandbox/Paginate.h"
#include "sandbox/Pictures.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Slots.h"

namespace Sandbox {
namespace {

struct DesignRow : ThingRow {
  std::string Garden;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Garden);
  }
};
struct DesignsRows {
  std::vector<DesignRow> Designs;

  void Describe(auto& field) { FIELDS(field, Designs); }
};

constexpr std::string_view SLOT = "design:";
constexpr size_t MAX_DESIGN_TITLE_LENGTH = 20;

int32_t SlotOf(const std::optional<std::string>& code) {
  const std::string text = code.value_or("");
  if (!text.starts_with(SLOT)) throw Refused("design.notExist");
  const auto number = ParseNumber<int32_t>(std::string_view(text).substr(SLOT.size()));
  if (!number || *number < 1 || *number > Designs::COUNT) throw Refused("design.notExist");
  return *number;
}

Layout LayoutOf(const Garden& land, const GardenSoils& field) {
  Layout layout{land, {}};
  for (auto& [cell, soil] : field.Soils) layout.Soils[cell] = soil->Code;
  return layout;
}

Layout FindDesign(Transaction& transaction, const std::optional<std::string>& type,
                  const std::optional<std::string>& code) {
  if (type == "official") {
    const DesignRow* const row = Tables::Find(ReadTables<DesignsRows>().Designs, code.value_or(""));
    if (!row) throw Refused("design.notExist");
    const PlaceRow& garden = *Tables::Find(Tables::Get().Gardens, row->Garden);
    return LayoutOf(Garden(garden), GardenSoils(garden, transaction.Now, 1));
  }
  const Designs::Slot* const slot = transaction.Read<Designs>().Find(SlotOf(code));
  if (!slot || !slot->Copy) throw Refused("design.notExist");
  return *slot->Copy;
}

/// Garden that results from applying a design with the furniture, soils and plants that the player has.
struct Result {
  Garden Land;
  GardenSoils Soils;
  bool LacksFurniture = false, LosesSoil = false, LosesPlants = false;

  Result(Transaction& transaction, const Layout& design);
};

Result::Result(Transaction& transaction, const Layout& design) {
  const Garden& old = transaction.Read<Garden>();
  const Stock& stock = transaction.Read<Stock>();
  OrderedMap<int32_t> used;
  const auto take = [&](const std::string& code) {
    if (used[code] >= stock.AtHand(code)) return !(LacksFurniture = true);
    ++used[code];
    return true;
  };

  Land = old;  // copies the size and the last sequence number
  Land.Pieces.clear();
  for (auto& [cell, piece] : design.Land.Pieces) {
    if (take(piece.Code)) Land.Put(Coordinate::From(cell), piece.Code, piece.Direction);
  }
  for (auto scenery : {&Garden::Sky, &Garden::Background, &Garden::Foreground, &Garden::Foundation}) {
    if ((design.Land.*scenery).empty() || take(design.Land.*scenery)) Land.*scenery = design.Land.*scenery;
  }

  // Plants are moved to the new soils. If there are too few soils, the plants that were planted first are lost.
  DataList<PlantData> plants;
  for (auto& [cell, soil] : transaction.Read<GardenSoils>().Soils) {
    if (soil->Plant) plants.push_back(soil->Plant);
  }
  std::ranges::stable_sort(plants, {}, [](auto& plant) { return plant->Time->Start; });
  const auto max = size_t(GardenSoils::MaxSoils(transaction.Read<Purse>().Level()));
  for (auto& [cell, code] : design.Soils) {
    if (Soils.Soils.size() >= max) LosesSoil = true;
    else if (take(code)) (Soils.Soils[cell] = std::make_shared<AreaEnterSoilData>())->Code = code;
  }
  LosesPlants = plants.size() > Soils.Soils.size();
  for (auto& [cell, soil] : Soils.Soils) {
    if (plants.empty()) break;
    soil->Plant = std::move(plants.back());
    plants.pop_back();
  }
}

OrderedMap<int32_t> CountPieces(const Garden& garden) {
  OrderedMap<int32_t> counts;
  for (auto& [cell, piece] : garden.Pieces) ++counts[piece.Code];
  return counts;
}

// ---- Required furniture

std::shared_ptr<DesignPreviewItemArrayData> Needs(Transaction& transaction, const OrderedMap<int32_t>& counts) {
  auto items = std::make_shared<DesignPreviewItemArrayData>();
  for (auto& [code, need] : counts) {
    auto item = MakeItem<DesignPreviewItemData>(code);
    item->Type = "furniture";
    item->Need = need;
    item->Stock = transaction.Read<Stock>().AtHand(code);
    items->List.push_back(std::move(item));
  }
  return items;
}

std::shared_ptr<DesignPreviewItemListData> ListNeeds(Transaction& transaction, const Layout& design) {
  const Garden& old = transaction.Read<Garden>();
  auto items = std::make_shared<DesignPreviewItemListData>();
  auto& replace = *(items->Replace = std::make_shared<DesignPreviewReplaceItemData>());
  for (auto [field, scenery] : {std::pair(&DesignPreviewReplaceItemData::Landsky, &Garden::Sky),
                                {&DesignPreviewReplaceItemData::Foreground, &Garden::Foreground},
                                {&DesignPreviewReplaceItemData::Background, &Garden::Background},
                                {&DesignPreviewReplaceItemData::Foundation, &Garden::Foundation}}) {
    const std::string& code = design.Land.*scenery;
    if (!code.empty() && code != old.*scenery) replace.*field = Needs(transaction, {{code, 1}});
  }

  OrderedMap<OrderedMap<int32_t>> counts;  // numbers of pieces by category and code
  for (auto& [cell, piece] : design.Land.Pieces) ++counts[CategoryOf(piece.Code)][piece.Code];
  for (auto& [cell, code] : design.Soils) ++counts["soil"][code];
  items->Place = std::make_shared<DesignPreviewPlaceItemData>();
  const auto fill = [&](std::string_view category, std::shared_ptr<DesignPreviewItemArrayData>& list, const auto&...) {
    if (const auto* const found = counts.Find(category)) list = Needs(transaction, *found);
  };
  items->Place->Describe(fill);
  return items;
}

// ---- Lists

std::shared_ptr<AreaDesignData> ToItem(const Designs& designs, int32_t number) {
  const Designs::Slot* const slot = designs.Find(number);
  auto item = std::make_shared<AreaDesignData>();
  item->Type = "user";
  item->Code = item->StorageCode = std::string(SLOT) + std::to_string(number);
  item->Order = number;
  item->IsLocked = !designs.IsOpen(number);
  item->TesselCoin = item->IsLocked ? Designs::GEMS : 0;
  item->IsClear = !slot || !slot->Copy;
  if (!item->IsClear) item->Title = slot->Title;
  return item;
}

}  // namespace

/// Returns whether the newest official design, which is the first, wasn't seen yet.
bool HasNewDesigns(Transaction& transaction) {
  return !IsBadgeSeen(transaction, "designs", ReadTables<DesignsRows>().Designs.front().Code);
}

COMMANDS(AllDesigns) {
  game.Add([](Transaction& transaction, const DesignListCommand& command) {
    DesignListData reply;
    reply.Type = command.Type.value_or("user");
    reply.Notification = std::make_shared<AreaDesignNotificationData>();
    const bool isNew = HasNewDesigns(transaction);
    reply.Notification->Official = isNew && reply.Type != "official";
    DataList<AreaDesignData> items;
    if (reply.Type == "official") {
      for (const DesignRow& row : ReadTables<DesignsRows>().Designs) {
        items.push_back(std::make_shared<AreaDesignData>());
        items.back()->Type = "official";
        items.back()->Code = row.Code;
        items.back()->Title = items.back()->Name = row.Name;
        items.back()->RawDescription = row.Description;
        items.back()->Order = int32_t(items.size());
      }
      items.front()->IsNew = isNew;
      MarkBadgeSeen(transaction, "designs", items.front()->Code);
    } else {
      for (int32_t number = 1; number <= Designs::COUNT; ++number) {
        items.push_back(ToItem(transaction.Read<Designs>(), number));
      }
    }
    Paginate(reply, std::move(items), command.Page, command.Size);
    return reply;
  });

  game.Add([](Transaction& transaction, const DesignPreviewCommand& command) {
    const Layout design = FindDesign(transaction, command.Type, command.Code);
    const Result result(transaction, design);
    DesignPreviewData reply;
    reply.Items = ListNeeds(transaction, design);
    reply.Notice = std::make_shared<DesignNoticeData>();
    reply.Notice->IsMissingFurniture = result.LacksFurniture;
    reply.Notice->RemoveSoil = result.LosesSoil;
    reply.Notice->RemovePlant = result.LosesPlants;
    const auto area = ToRecord(result.Land, result.Soils);
    reply.Portal = area->Portal;
    reply.Area = std::make_shared<AreaDesignAreaData>();
    reply.Area->Size = area->Size;
    reply.Area->Sky = area->Sky;
    reply.Area->Background = area->Background;
    reply.Area->Foreground = area->Foreground;
    reply.Area->Foundation = area->Foundation;
    reply.Soils = area->Soils;
    reply.Furnitures = area->Furnitures;
    return reply;
  });

  game.Add([](Transaction& transaction, const DesignReplaceCommand& command) {
    RequireHome(transaction);
    Result result(transaction, FindDesign(transaction, command.Type, command.Code));
    const OrderedMap<int32_t> before = CountPieces(transaction.Read<Garden>()), after = CountPieces(result.Land);
    const auto newSoils = int32_t(result.Soils.Soils.size()) - int32_t(transaction.Read<GardenSoils>().Soils.size());
    transaction.Change<Garden>() = std::move(result.Land);
    transaction.Change<GardenSoils>() = std::move(result.Soils);
    for (auto& [code, count] : after) {
      const int32_t* const old = before.Find(code);
      if (const int32_t placed = count - (old ? *old : 0); placed > 0)
        AddTaskProgress(transaction, "place", code, placed);
    }
    if (newSoils > 0) AddTaskProgress(transaction, "till", {}, newSoils);
    return PushAreaUpdate(transaction);
  });

  game.Add([&](Transaction& transaction, const DesignSaveCommand& command) {
    const int32_t number = SlotOf(command.StorageCode);
    Designs& designs = transaction.Change<Designs>();
    if (!designs.IsOpen(number)) throw Refused("design.closedStorage");
    Designs::Slot& slot = designs.At(number);
    slot.Title = CheckText(command.Title, MAX_DESIGN_TITLE_LENGTH);
    slot.Copy = std::make_shared<Layout>(LayoutOf(transaction.Read<Garden>(), transaction.Read<GardenSoils>()));
    SavePicture(game, transaction.Code, "design/" + std::to_string(number), command.Image);
    AddTaskProgress(transaction, "designSave");
  });
  game.Add([](Designs& designs, const DesignRemoveCommand& command) {
    Designs::Slot& slot = designs.At(SlotOf(command.StorageCode));
    if (!slot.Copy) throw Refused("design.notExist");
    slot.Copy.reset();
  });
  game.Add([](Transaction& transaction, const DesignStorageExpandCommand& command) {
    const int32_t number = SlotOf(command.StorageCode);
    Designs& designs = transaction.Change<Designs>();
    if (designs.IsOpen(number)) throw Refused("request.invalid");
    Buy(transaction, {.Kind = "design.storage.expand", .Name = "お庭帳", .Price = {{"tesselCoin", Designs::GEMS}}});
    designs.At(number).IsBought = true;
  });
}

}  // namespace Sandbox
