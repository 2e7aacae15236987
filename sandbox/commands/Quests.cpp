// Quests and their progress.
#include "game/protocol/commands/Quests.h"

#include "sandbox/Fair.h"
#include "sandbox/News.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"

namespace Sandbox {
namespace {

/// Returns the task's icon: a name that clients know, or an item code whose picture they load.
std::string IconOf(const TaskRow& task) {
  constexpr std::pair<std::string_view, const char*> OTHERS[] = {{"abundance", "harvest"}, {"dressupSave", "dressup"},
                                                                 {"bodySave", "dressup"},  {"skinsetSave", "skinset"},
                                                                 {"sellCoin", "coin"},     {"designSave", "place"}};
  if (task.Type == "make") return TypeOf(task.Code) == "cooking" ? "cooking" : "craft";
  if (task.Type == "catch" || task.Type == "get" || task.Type == "use") return task.Code.substr(0, task.Code.find('*'));
  const auto other = std::ranges::find(OTHERS, task.Type, &std::pair<std::string_view, const char*>::first);
  return other == std::end(OTHERS) ? task.Type : other->second;
}

/// Returns the chapter of a story quest. Empty for other quests.
std::string ChapterOf(const QuestRow& row) { return row.Label == "base" ? std::string(TypeOf(row.Code)) : ""; }

void Fill(Transaction& transaction, EventData& step, const QuestRow& row) {
  const Progress::Quest state = StateOf(transaction, row);
  step.QuestId = row.Code;
  step.Title = row.Name;
  step.IsCleared = IsOver(row, state);
  for (size_t i = 0; i < row.Tasks.size(); ++i) {
    const TaskRow& task = row.Tasks[i];
    auto item = MakeItem<EventTaskData>(task.Code);
    item->Type = task.Type;
    item->Title = task.Title;
    item->Info = task.Info;
    item->Quantity = task.Count;
    item->Progress = step.IsCleared ? task.Count : state.Counts[i];
    item->Typeicon = item->Icon = IconOf(task);
    step.Tasks.push_back(std::move(item));
  }
  step.Rewards = MakeReward<QuestRewardData>(step.IsCleared ? row.Gives : WithoutOwnedUniques(transaction, row.Gives));
}

/// Returns all steps of a quest's series.
DataList<EventData> Steps(Transaction& transaction, const QuestRow& one) {
  DataList<EventData> steps;
  for (const QuestRow* const row : SeriesOfQuest(one)) {
    steps.push_back(std::make_shared<EventData>());
    Fill(transaction, *steps.back(), *row);
    steps.back()->Step = int32_t(steps.size());
  }
  for (const auto& step : steps) step->Total = int32_t(steps.size());
  const auto now = std::ranges::find(steps, false, [](auto& step) { return step->IsCleared; });
  if (now != steps.end()) (*now)->IsNow = true;
  return steps;
}

/// Returns the current step, or the last one if all are cleared.
const QuestRow& Present(Transaction& transaction, std::string_view label) {
  const QuestRow* last = nullptr;
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Label != label) continue;
    last = &row;
    if (!IsOver(row, StateOf(transaction, row))) break;
  }
  return *last;
}

/// Id for players who have finished the story. Clients show no more tips for beginners from chapter 4 on.
constexpr const char* AFTER_THE_STORY = "story04_00_v2";

std::shared_ptr<InformationBaseData> Story(Transaction& transaction) {
  const QuestRow& now = Present(transaction, "base");
  auto story = std::make_shared<InformationBaseData>();
  story->List = Steps(transaction, now);
  story->IsCleared = story->List.back()->IsCleared;
  story->QuestId = story->IsCleared ? AFTER_THE_STORY : now.Code;
  story->Thumbnail = ChapterOf(now);
  story->AnnounceLpCode = "topic_" + ChapterOf(now);
  story->Questnumber =
      std::to_string(std::ranges::find(story->List, now.Code, &EventData::QuestId) - story->List.begin() + 1);
  story->AreaCategory = now.Place;
  return story;
}

std::shared_ptr<InformationEventData> Fair(Transaction& transaction) {
  const EventRow& row = FairRow();
  auto event = std::make_shared<InformationEventData>();
  event->EventId = row.Code;
  event->AreaCategory = row.Place;
  event->Title = row.Title;
  event->Status = transaction.World.State.Fair;
  event->Term = FairTerm(transaction.Now);
  event->AnnounceLpCode = "topic_" + row.Code;
  event->IsLocked = transaction.Read<Player>().IsTutorial;
  if (event->Status != "notice" && !event->Status.empty()) {
    const QuestRow& now = Present(transaction, "event");
    event->List = Steps(transaction, now);
    event->PresentList = EarlyRewardsOf(transaction, row.Place);
    event->IsCleared = event->List.back()->IsCleared;
    if (event->IsCleared) event->ClearTime = StateOf(transaction, now).Cleared;
  }
  const RankingPhase contest(transaction.World);
  if (contest.State.empty() || event->Status.empty()) return event;
  event->Ranking = std::make_shared<InformationEventRankingData>();
  event->Ranking->State = contest.State;
  event->Ranking->Term = TermFrom(contest.Start, contest.Start + RankingPhase::RUNNING);
  return event;
}

/// Returns the reopened past event, or null. It stays after its days are over, so that the client can ask whether to
/// extend it.
std::shared_ptr<InformationArchiveData> PastEvent(Transaction& transaction) {
  const Progress::PastEvent& past = transaction.Read<Progress>().Past;
  const EventRow* const row = Tables::Find(Tables::Get().Events, past.Code);
  if (!row) return nullptr;
  auto event = std::make_shared<InformationArchiveData>();
  event->EventId = row->Code;
  event->AreaCategory = row->Place;
  event->AnnounceLpCode = "topic_" + row->Code;
  event->Term = TermFrom(past.Start, past.End);
  event->List = Steps(transaction, Tables::First(Tables::Get().Quests, row->Place, &QuestRow::Place));
  const auto now = std::ranges::find(event->List, true, &EventData::IsNow);
  event->QuestId = (now == event->List.end() ? event->List.back() : *now)->QuestId;
  return event;
}

/// Returns the time in which the quest is available. Null if it never starts again.
std::shared_ptr<TermData> TermOf(const QuestRow& row, int64_t now) {
  const int32_t days = DaysOf(row);
  return days > 0 ? TermOf(SeasonAt(now, days)) : nullptr;
}

std::shared_ptr<InformationSpotData> Spots(Transaction& transaction) {
  auto spot = std::make_shared<InformationSpotData>();
  spot->IsNew = HasNewSpots(transaction);
  for (const QuestRow& row : Tables::Get().Quests) {
    const Progress::Quest state = StateOf(transaction, row);
    if (row.Label != "spot" || IsOver(row, state) || !IsOpen(transaction, row)) continue;
    auto& quest = *spot->List.emplace_back(std::make_shared<SpotQuestData>());
    Fill(transaction, quest, row);
    quest.Step = quest.Total = 1;
    quest.Term = TermOf(row, transaction.Now);
    quest.Limit = std::max(0, row.Limit - state.Runs);
    // Clients say of a "repeat" quest with a limit of 1 that it can be repeated without end.
    quest.Type = row.Type == "repeat" && quest.Limit == 1 ? "normal" : row.Type;
    quest.Flags = row.Flags;
    quest.IsNow = true;
    quest.IsNew = spot->IsNew && state.Runs == 0 && std::ranges::count(state.Counts, 0) == std::ssize(state.Counts);
  }
  return spot;
}

/// Returns the event step that was cleared last.
std::shared_ptr<InformationProfileData> LastEvent(Transaction& transaction) {
  auto last = std::make_shared<InformationProfileEventLastCompleteData>();
  for (auto& [code, state] : transaction.Read<Progress>().Quests) {
    const QuestRow* const row = Tables::Find(Tables::Get().Quests, code);
    if (!row || LabelOf(*row) != "event" || double(state.Cleared) <= last->Time) continue;
    last->Code = code;
    last->Time = double(state.Cleared);
  }
  auto profile = std::make_shared<InformationProfileData>();
  profile->Event = std::make_shared<InformationProfileEventData>();
  if (last->Time > 0) profile->Event->LastComplete = std::move(last);
  return profile;
}

/// Returns whether a new fair's ranking must be left out of this reply. Clients announce a ranking only if the reply
/// before had none. Each connection counts on its own, because a reply right before the end of the day can be lost.
bool IsNextRanking(Transaction& transaction) {
  const auto fair = int64_t(FairTerm(transaction.Now)->Start);
  const int64_t known = transaction.Read<Progress>().KnownFair;
  if (known == fair) return false;
  const bool isFirst = known > 0 && std::exchange(transaction.ChangeClient().AnnouncedFair, fair) != fair;
  if (!isFirst) transaction.Change<Progress>().KnownFair = fair;
  return isFirst;
}

/// Schedules a push that makes the client request everything again when the first term in `information` ends.
void AskAgain(Transaction& transaction, const InformationGetData& information, bool isIncomplete) {
  constexpr int64_t SOON = 5 * SECOND;    // clients ignore a request that follows sooner
  constexpr int64_t A_LOOK = 2 * MINUTE;  // time to read the ranking's result, because the refresh closes its page
  double end = information.Event->Term->End;
  const auto ends = [&](const std::shared_ptr<TermData>& term) {
    if (term && term->End > double(transaction.Now)) end = std::min(end, term->End);
  };
  if (information.Archive) ends(information.Archive->Term);
  for (const auto& chance : information.Event->PresentList) ends(chance->Term);
  const int64_t start = RankingPhase(transaction.World).Start;
  ends(TermFrom(start, start + RankingPhase::RUNNING + RankingPhase::COUNTING + A_LOOK));
  for (const auto& quest : information.Spot->List) {
    // Daily and weekly quests change with the day, when clients log in again.
    if (quest->Type == "normal") ends(quest->Term);
  }
  transaction.PushAt(isIncomplete ? transaction.Now + SOON : int64_t(end), "call.request",
                     R"({"command":"information.get"})");
}

}  // namespace

COMMANDS(Quests) {
  game.Add([](Transaction& transaction, const InformationGetCommand&) {
    InformationGetData reply;
    RewardRanking(transaction);
    reply.News = BuildNewsPush(transaction);
    reply.Base = Story(transaction);
    reply.Event = Fair(transaction);
    reply.Archive = PastEvent(transaction);
    reply.Spot = Spots(transaction);
    reply.Profile = LastEvent(transaction);
    const bool isNext = reply.Event->Ranking && IsNextRanking(transaction);
    if (isNext) reply.Event->Ranking = nullptr;
    AskAgain(transaction, reply, isNext);
    transaction.PushTo(transaction.Code, "information.news", *reply.News);
    return reply;
  });
  game.Add([](Transaction& transaction, const InformationSpotGetCommand&) {
    InformationSpotGetData reply;
    reply.Spot = Spots(transaction);
    return reply;
  });
  game.Add([](Transaction& transaction, const InformationBaseGetCommand&) {
    InformationBaseGetData reply;
    const auto story = Story(transaction);
    reply.List = story->List;
    reply.AnnounceLpCode = story->AnnounceLpCode;
    return reply;
  });
  game.Add([](Transaction& transaction, const InformationEventGetCommand& command) {
    InformationEventGetData reply;
    const auto show = [&](const auto& event) {
      reply.EventId = event.EventId;
      reply.Term = event.Term;
      reply.List = event.List;
      reply.AnnounceLpCode = event.AnnounceLpCode;
    };
    const std::string& code = command.EventId;
    const EventRow* const row = Tables::Find(Tables::Get().Events, code);
    if (!row && !code.empty()) throw Refused("event.noEvent");
    const auto open = PastEvent(transaction);
    if (open && open->EventId == code) {
      show(*open);
    } else if (row && row->Past) {
      reply.EventId = code;
      reply.AnnounceLpCode = "topic_" + code;
      reply.List = Steps(transaction, Tables::First(Tables::Get().Quests, row->Place, &QuestRow::Place));
      for (const auto& step : reply.List) step->IsNow = false;
    } else {
      show(*Fair(transaction));
    }
    return reply;
  });
  game.Add([](Transaction& transaction, const PresentchanceListCommand& command) {
    const EventRow* const event = Tables::Find(Tables::Get().Events, command.EventId.value_or(""));
    if (!event) throw Refused("event.noEvent");
    PresentchanceListData reply;
    reply.List = EarlyRewardsOf(transaction, event->Place);
    return reply;
  });

  game.Add([](Transaction& transaction, const QuestHistoryListCommand&) {
    QuestHistoryListData reply;
    for (auto& [code, state] : transaction.Read<Progress>().Quests) {
      const QuestRow* const row = Tables::Find(Tables::Get().Quests, code);
      if (!row || state.Cleared == 0) continue;
      auto& item = *reply.List.emplace_back(std::make_shared<QuestHistoryItemData>());
      item.Code = code;
      item.Time = double(state.Cleared);
      item.Title = row->Name;
      item.Label = LabelOf(*row);
      item.Thumbnail = ChapterOf(*row);
      item.Rewards = MakeReward<QuestRewardData>(row->Gives);
      const auto series = SeriesOfQuest(*row);
      item.Total = int32_t(series.size());
      item.Step = int32_t(std::ranges::find(series, row) - series.begin()) + 1;
    }
    std::ranges::stable_sort(reply.List, std::greater(), [](auto& item) { return item->Time; });
    return reply;
  });
}

}  // namespace Sandbox
