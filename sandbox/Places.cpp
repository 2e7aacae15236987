#include "sandbox/Places.h"

#include "sandbox/Residents.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Garden.h"

namespace Sandbox {

std::string_view OwnerOf(std::string_view area) {
  constexpr std::string_view LAND = "land-";
  return area.starts_with(LAND) ? area.substr(LAND.size()) : std::string_view();
}

bool IsHome(const Transaction& transaction) { return OwnerOf(transaction.Client.Area) == transaction.Code; }

void RequireHome(const Transaction& transaction) {
  if (!IsHome(transaction)) throw Refused("area.mustInSelfArea");
}

// ---- contents of areas

static std::shared_ptr<AreaBridgeData> ToBridge(const BridgeRow& row) {
  auto bridge = std::make_shared<AreaBridgeData>();
  bridge->Type = row.Type;
  bridge->Message = row.Message;
  if (row.Type == "sell") bridge->SellCode = row.Opens;
  if (row.Type == "shop") bridge->ShopCode = row.Opens;
  if (row.Type == "exchange") bridge->ExchangeCode = row.Opens;
  if (row.Type == "gacha") bridge->GachaCode = row.Opens;
  const PersonRow* const person = Tables::Find(Tables::Get().People, row.Person);
  if (!person) return bridge;
  bridge->NpcCode = row.Person;
  bridge->Npc = std::make_shared<NpcBridgeData>();
  bridge->Npc->Type = person->Type;
  bridge->Npc->Name = person->Name;
  bridge->Npc->Resource = row.Person;
  bridge->Npc->Skin = row.Skin;
  return bridge;
}

static std::shared_ptr<AreaEnterAreaData> ShowPlace(const PlaceRow& row, int64_t now, double hurry) {
  auto area = ToRecord(Garden(row), GardenSoils(row, now, hurry));
  area->Name = row.Name;
  area->Description = row.Description;
  area->Type = row.Map;
  area->Portal = area->Position = std::make_shared<AreaPortalData>(row.Entry);
  for (const BridgeRow& bridge : row.Bridge) area->Bridge[bridge.Furniture] = ToBridge(bridge);
  return area;
}

std::shared_ptr<AreaEnterAreaData> DescribeArea(Transaction& transaction, std::string_view code) {
  const std::string_view owner = OwnerOf(code);
  std::shared_ptr<AreaEnterAreaData> area;
  if (owner.empty()) {
    const PlaceRow* const row = Tables::Find(Tables::Get().Places, code);
    if (!row) throw Refused("area.noArea");
    area = ShowPlace(*row, transaction.Now, transaction.World.SpeedFactor);
  } else {
    area = ToRecord(transaction.Read<Garden>(owner), transaction.Read<GardenSoils>(owner));
    area->Name = transaction.Read<Player>(owner).Name + "の お庭";
    area->UserCode = owner;
    area->Type = "user";
  }
  area->AreaId = code;
  return area;
}

AreaUpdateData PushAreaUpdate(Transaction& transaction) {
  AreaUpdateData news;
  news.Area = DescribeArea(transaction, transaction.Client.Area);
  news.PcFarmAnimal = AnimalOf(transaction, transaction.Code);
  transaction.PushToOthers("area.save", news);
  return news;
}

AreaUserLeaveData LeaveArea(Transaction& transaction, ConnectedClient& client) {
  AreaUserLeaveData news;
  news.Code = client.Player;
  transaction.PushJsonToArea(client.Area, AreaUserKickCommand::CommandName, ToJson(news));
  transaction.ChangeClient(client).Area.clear();
  return news;
}

std::shared_ptr<TermData> TermOf(const PlaceRow& place, int64_t now) {
  return place.Days > 0 ? TermOf(SeasonAt(now, place.Days)) : nullptr;
}

// ---- help

std::shared_ptr<HelpLeftData> HelpLeft(Transaction& transaction, std::string_view area) {
  constexpr int32_t A_HALF_DAY = 15, A_GARDEN = 3;
  const Diary& diary = transaction.Read<Diary>();
  const int64_t half = HalfDayOf(transaction.Now);
  const bool isNow = diary.HelpHalfDay == half, isToday = diary.HelpHalfDay / 2 == half / 2;
  const int32_t* const here = diary.HelpsIn.Find(area);
  auto left = std::make_shared<HelpLeftData>();
  left->Max = A_HALF_DAY;
  left->Today = A_HALF_DAY - (isNow ? diary.Helps : 0);
  // Only plants in gardens can be helped.
  left->Area = OwnerOf(area).empty() ? 0 : A_GARDEN - (isToday && here ? *here : 0);
  left->Daykey = int32_t(half / 2);
  left->Halfkey = int32_t(half % 2);
  left->FirstHelp = !diary.HasHelped;
  return left;
}

}  // namespace Sandbox
