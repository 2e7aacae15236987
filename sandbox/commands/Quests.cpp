// What the player can do now, and what was done.
#include "game/protocol/commands/Quests.h"

#include "sandbox/News.h"
#include "sandbox/Places.h"
#include "sandbox/Tasks.h"

namespace Sandbox {
namespace {

DataList<QuestRewardData> RewardsOf(const QuestRow& row) {
  DataList<QuestRewardData> rewards;
  for (auto& [code, count] : row.Gives) {
    rewards.push_back(Named<QuestRewardData>(code));
    rewards.back()->Value = rewards.back()->Quantity = count;
  }
  return rewards;
}

void Fill(Deed& deed, EventData& step, const QuestRow& row) {
  const Progress::Quest state = StateOf(deed, row);
  step.QuestId = row.Code;
  step.Title = row.Name;
  step.IsCleared = IsOver(row, state);
  for (size_t i = 0; i < row.Tasks.size(); ++i) {
    const TaskRow& task = row.Tasks[i];
    auto item = Named<EventTaskData>(task.Code);
    item->Type = task.Type;
    item->Title = task.Title;
    item->Info = task.Info;
    item->Quantity = task.Count;
    item->Progress = step.IsCleared ? task.Count : state.Counts[i];
    item->Typeicon = item->Icon = "task_" + task.Type;
    step.Tasks.push_back(std::move(item));
  }
  step.Rewards = RewardsOf(row);
}

/// All steps of that one's series.
DataList<EventData> Steps(Deed& deed, const QuestRow& one) {
  DataList<EventData> steps;
  for (const QuestRow* const row : SeriesOf(one)) {
    steps.push_back(std::make_shared<EventData>());
    Fill(deed, *steps.back(), *row);
    steps.back()->Step = int32_t(steps.size());
  }
  for (const auto& step : steps) step->Total = int32_t(steps.size());
  const auto now = std::ranges::find(steps, false, [](auto& step) { return step->IsCleared; });
  if (now != steps.end()) (*now)->IsNow = true;
  return steps;
}

/// The step that runs, or the last one once all are done.
const QuestRow& Present(Deed& deed, std::string_view label) {
  const QuestRow* last = nullptr;
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Label != label) continue;
    last = &row;
    if (!IsOver(row, StateOf(deed, row))) break;
  }
  return *last;
}

std::shared_ptr<InformationBaseData> Story(Deed& deed) {
  const QuestRow& now = Present(deed, "base");
  auto story = std::make_shared<InformationBaseData>();
  story->List = Steps(deed, now);
  story->QuestId = now.Code;
  story->AreaCategory = now.Place;
  story->IsCleared = story->List.back()->IsCleared;
  return story;
}

std::shared_ptr<InformationEventData> Fair(Deed& deed) {
  const EventRow& row = *std::ranges::find(Tables::Get().Events, false, &EventRow::Past);
  auto event = std::make_shared<InformationEventData>();
  event->EventId = row.Code;
  event->AreaCategory = row.Place;
  event->Title = row.Title;
  event->Status = deed.World.State.Fair;
  event->Term = TermOf(*Tables::Find(Tables::Get().Places, row.Place), deed.Now);
  event->IsLocked = deed.Read<Player>().IsTutorial;
  if (event->Status != "notice" && !event->Status.empty()) event->List = Steps(deed, Present(deed, "event"));
  event->IsCleared = !event->List.empty() && event->List.back()->IsCleared;
  if (const std::string& ranking = deed.World.State.Ranking; !ranking.empty()) {
    event->Ranking = std::make_shared<InformationEventRankingData>();
    event->Ranking->State = ranking;
    event->Ranking->Term = event->Term;
  }
  return event;
}

std::shared_ptr<InformationSpotData> Spots(Deed& deed) {
  auto spot = std::make_shared<InformationSpotData>();
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Label != "spot") continue;
    auto& quest = *spot->List.emplace_back(std::make_shared<SpotQuestData>());
    Fill(deed, quest, row);
    quest.Step = quest.Total = 1;
    quest.Type = row.Type;
    quest.Limit = row.Limit;
    quest.Flags = row.Flags;
    quest.IsNow = !quest.IsCleared;
  }
  return spot;
}

}  // namespace

COMMANDS(Quests) {
  game.Add([](Deed& deed, const InformationGetCommand&) {
    InformationGetData reply;
    reply.News = AllNews(deed);
    reply.Base = Story(deed);
    reply.Event = Fair(deed);
    reply.Spot = Spots(deed);
    deed.Tell(deed.Code, "information.news", *reply.News);
    return reply;
  });
  game.Add([](Deed& deed, const InformationSpotGetCommand&) {
    InformationSpotGetData reply;
    reply.Spot = Spots(deed);
    return reply;
  });
  game.Add([](Deed& deed, const InformationBaseGetCommand&) {
    InformationBaseGetData reply;
    reply.List = Story(deed)->List;
    return reply;
  });
  game.Add([](Deed& deed, const InformationEventGetCommand&) {
    const auto event = Fair(deed);
    InformationEventGetData reply;
    reply.EventId = event->EventId;
    reply.Term = event->Term;
    reply.List = event->List;
    return reply;
  });

  game.Add([](Deed& deed, const QuestHistoryListCommand&) {
    QuestHistoryListData reply;
    for (auto& [code, state] : deed.Read<Progress>().Quests) {
      const QuestRow* const row = Tables::Find(Tables::Get().Quests, code);
      if (!row || state.Cleared == 0) continue;
      auto& item = *reply.List.emplace_back(std::make_shared<QuestHistoryItemData>());
      item.Code = code;
      item.Time = double(state.Cleared);
      item.Title = row->Name;
      item.Label = row->Label;
      item.Rewards = RewardsOf(*row);
      const auto series = SeriesOf(*row);
      item.Total = int32_t(series.size());
      item.Step = int32_t(std::ranges::find(series, row) - series.begin()) + 1;
    }
    std::ranges::stable_sort(reply.List, std::greater(), [](auto& item) { return item->Time; });
    return reply;
  });
}

}  // namespace Sandbox
