// Past events, which players can reopen for some days.
#include "game/protocol/commands/ArchivedEvents.h"

#include "sandbox/Offers.h"
#include "sandbox/Places.h"
#include "sandbox/Tasks.h"

namespace Sandbox {
namespace {

struct DaysRow {
  int32_t Days = 0, Gems = 0, OriginalGems = 0;
  Amounts Needs;  // items to pay with instead of gems

  void Describe(auto& field) { FIELDS(field, Days, Gems, OriginalGems, Needs); }
};
struct PastEventsRows {
  std::vector<DaysRow> PastPrices;

  void Describe(auto& field) { FIELDS(field, PastPrices); }
};

constexpr int64_t SALE_LENGTH = HOUR;

/// Returns whether days cost less. The sale starts when the player first looks at the prices.
bool IsOnSale(Transaction& transaction) {
  const int64_t length = transaction.World.ScaledDuration(SALE_LENGTH);
  if (transaction.Read<Progress>().PastSaleEnd == 0)
    transaction.Change<Progress>().PastSaleEnd = transaction.Now + length;
  const int64_t left = transaction.Read<Progress>().PastSaleEnd - transaction.Now;
  return left > 0 && left <= length;  // a longer time was set while the clock was ahead
}

std::shared_ptr<ArchiveConditionSaleData> Prices(Transaction& transaction) {
  auto prices = std::make_shared<ArchiveConditionSaleData>();
  const bool isOnSale = IsOnSale(transaction);
  if (isOnSale) {
    prices->Term = TermFrom(0, transaction.Read<Progress>().PastSaleEnd);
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
  return SeriesOfQuest(Tables::First(Tables::Get().Quests, event.Place, &QuestRow::Place));
}
bool IsCleared(Transaction& transaction, const EventRow& event) {
  return std::ranges::all_of(StepsOf(event), [&](auto* step) { return IsOver(*step, StateOf(transaction, *step)); });
}

/// Closes the reopened event. Cleared steps stay, progress within the other steps is lost.
void Close(Transaction& transaction) {
  Progress& progress = transaction.Change<Progress>();
  if (const EventRow* const event = Tables::Find(Tables::Get().Events, progress.Past.Code)) {
    for (const QuestRow* const step : StepsOf(*event)) {
      if (!IsOver(*step, StateOf(transaction, *step))) progress.Quests.Remove(step->Code);
    }
  }
  progress.Past = {};
}

}  // namespace

COMMANDS(PastEvents) {
  game.Add([](Transaction& transaction, const ArchiveListCommand&) {
    ArchiveListData reply;
    reply.Sale = Prices(transaction);
    for (const EventRow& event : Tables::Get().Events) {
      if (!event.Past || IsCleared(transaction, event)) continue;
      reply.List.push_back(ToMap(transaction, *Tables::Find(Tables::Get().Places, event.Place)));
    }
    return reply;
  });

  game.Add([](Transaction& transaction, const ArchiveConditionGetCommand& command) {
    const EventRow& event = Find(command.EventId);
    const auto place = ToMap(transaction, *Tables::Find(Tables::Get().Places, event.Place));
    const Progress::PastEvent& past = transaction.Read<Progress>().Past;
    ArchiveConditionGetData reply;
    reply.EventId = event.Code;
    reply.Title = event.Title;
    reply.OpenTerm = place->OpenTerm;
    reply.Term = place->AreaTerm;
    reply.Sale = Prices(transaction);
    reply.IsFirst = past.Code != event.Code;
    const EventRow* const open = transaction.Now < past.End ? Tables::Find(Tables::Get().Events, past.Code) : nullptr;
    if (!open) return reply;
    reply.Current = std::make_shared<ArchiveCurrentData>();
    reply.Current->Code = past.Code;
    reply.Current->Title = open->Title;
    reply.Current->Term = TermFrom(past.Start, past.End);
    return reply;
  });

  game.Add([&](Transaction& transaction, const ArchiveOpenCommand& command) {
    const EventRow& event = Find(command.EventId);
    if (transaction.Read<Player>().IsTutorial) throw Refused("event.unavailable");
    if (IsCleared(transaction, event)) throw Refused("quest.completed");
    const auto& prices = ReadTables<PastEventsRows>().PastPrices;
    const auto row = std::ranges::find(prices, command.Days, &DaysRow::Days);
    if (row == prices.end()) throw Refused("request.invalid");
    // The reply may have been lost: don't charge again for an event that is still open.
    const bool isSame = transaction.Read<Progress>().Past.Code == event.Code;
    if (isSame && transaction.Now < transaction.Read<Progress>().Past.End) return;
    const int32_t gems = IsOnSale(transaction) ? row->Gems : row->OriginalGems;
    Buy(transaction, {.Kind = "archive.open",
                      .Code = event.Code,
                      .Name = event.Title,
                      .Price = command.IsTesselCoin ? Amounts{{"tesselCoin", gems}} : row->Needs});
    if (!isSame) Close(transaction);
    transaction.Change<Progress>().Past = {event.Code, transaction.Now,
                                           transaction.Now + game.ScaledDuration(command.Days * DAY)};
  });

  game.Add([](Transaction& transaction, const ArchiveCloseCommand&) { Close(transaction); });
}

}  // namespace Sandbox
