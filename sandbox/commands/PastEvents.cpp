// Past events, which players can open again for some days.
#include "game/protocol/commands/ArchivedEvents.h"

#include "sandbox/Offers.h"
#include "sandbox/Places.h"
#include "sandbox/Tasks.h"

namespace Sandbox {
namespace {

struct DaysRow {
  int32_t Days = 0, Gems = 0, OriginalGems = 0;
  Amounts Needs;  // in place of gems

  void Describe(auto& field) { FIELDS(field, Days, Gems, OriginalGems, Needs); }
};
struct PastEventsRows {
  std::vector<DaysRow> PastPrices;

  void Describe(auto& field) { FIELDS(field, PastPrices); }
};

constexpr int64_t SALE_LENGTH = HOUR;

/// Days cost less for a while after the first look at them.
bool IsOnSale(Transaction& deed) {
  const int64_t length = deed.World.Span(SALE_LENGTH);
  if (deed.Read<Progress>().PastSaleEnd == 0) deed.Change<Progress>().PastSaleEnd = deed.Now + length;
  const int64_t left = deed.Read<Progress>().PastSaleEnd - deed.Now;
  return left > 0 && left <= length;  // more: the clock was ahead
}

std::shared_ptr<ArchiveConditionSaleData> Prices(Transaction& deed) {
  auto prices = std::make_shared<ArchiveConditionSaleData>();
  const bool isOnSale = IsOnSale(deed);
  if (isOnSale) {
    prices->Term = TermFrom(0, deed.Read<Progress>().PastSaleEnd);
  }
  for (const DaysRow& row : ReadTables<PastEventsRows>().PastPrices) {
    auto& days = *prices->List.emplace_back(std::make_shared<ArchiveConditionSaleListData>());
    days.Days = row.Days;
    days.Item = MakeItem(row.Needs.begin()->first);
    days.Item->Value = row.Needs.begin()->second;
    days.Price = std::make_shared<PriceData>();
    days.Price->TesselCoin = isOnSale ? row.Gems : row.OriginalGems;
    days.Price->OriginalPrice = row.OriginalGems;
  }
  return prices;
}

const EventRow& Find(const std::optional<std::string>& code) {
  const EventRow* const event = Tables::Find(Tables::Get().Events, code.value_or(""));
  if (!event) throw Refused("event.noEvent");
  if (!event->Past) throw Refused("event.archiveInTerm");
  return *event;
}

std::vector<const QuestRow*> StepsOf(const EventRow& event) {
  return SeriesOf(Tables::First(Tables::Get().Quests, event.Place, &QuestRow::Place));
}
bool IsCleared(Transaction& deed, const EventRow& event) {
  return std::ranges::all_of(StepsOf(event), [&](auto* step) { return IsOver(*step, StateOf(deed, *step)); });
}

/// What was done of a step that isn't cleared is lost; the steps before it stay.
void Close(Transaction& deed) {
  Progress& progress = deed.Change<Progress>();
  if (const EventRow* const event = Tables::Find(Tables::Get().Events, progress.Past.Code)) {
    for (const QuestRow* const step : StepsOf(*event)) {
      if (!IsOver(*step, StateOf(deed, *step))) progress.Quests.Remove(step->Code);
    }
  }
  progress.Past = {};
}

}  // namespace

COMMANDS(PastEvents) {
  game.Add([](Transaction& deed, const ArchiveListCommand&) {
    ArchiveListData reply;
    reply.Sale = Prices(deed);
    for (const EventRow& event : Tables::Get().Events) {
      if (!event.Past || IsCleared(deed, event)) continue;
      reply.List.push_back(ToMap(deed, *Tables::Find(Tables::Get().Places, event.Place)));
    }
    return reply;
  });

  game.Add([](Transaction& deed, const ArchiveConditionGetCommand& asked) {
    const EventRow& event = Find(asked.EventId);
    const auto place = ToMap(deed, *Tables::Find(Tables::Get().Places, event.Place));
    const Progress::PastEvent& past = deed.Read<Progress>().Past;
    ArchiveConditionGetData reply;
    reply.EventId = event.Code;
    reply.Title = event.Title;
    reply.OpenTerm = place->OpenTerm;
    reply.Term = place->AreaTerm;
    reply.Sale = Prices(deed);
    reply.IsFirst = past.Code != event.Code;
    const EventRow* const open = deed.Now < past.End ? Tables::Find(Tables::Get().Events, past.Code) : nullptr;
    if (!open) return reply;
    reply.Current = std::make_shared<ArchiveCurrentData>();
    reply.Current->Code = past.Code;
    reply.Current->Title = open->Title;
    reply.Current->Term = TermFrom(past.Start, past.End);
    return reply;
  });

  game.Add([&](Transaction& deed, const ArchiveOpenCommand& asked) {
    const EventRow& event = Find(asked.EventId);
    if (deed.Read<Player>().IsTutorial) throw Refused("event.unavailable");
    if (IsCleared(deed, event)) throw Refused("quest.completed");
    const auto& prices = ReadTables<PastEventsRows>().PastPrices;
    const auto row = std::ranges::find(prices, asked.Days, &DaysRow::Days);
    if (row == prices.end()) throw Refused("request.invalid");
    // Who asks again because the answer was lost has it already.
    const bool isSame = deed.Read<Progress>().Past.Code == event.Code;
    if (isSame && deed.Now < deed.Read<Progress>().Past.End) return;
    const int32_t gems = IsOnSale(deed) ? row->Gems : row->OriginalGems;
    Buy(deed, {.Kind = "archive.open",
               .Code = event.Code,
               .Name = event.Title,
               .Price = asked.IsTesselCoin ? Amounts{{"tesselCoin", gems}} : row->Needs});
    if (!isSame) Close(deed);
    deed.Change<Progress>().Past = {event.Code, deed.Now, deed.Now + game.Span(asked.Days * DAY)};
  });

  game.Add([](Transaction& deed, const ArchiveCloseCommand&) { Close(deed); });
}

}  // namespace Sandbox
