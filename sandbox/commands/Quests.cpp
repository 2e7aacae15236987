// What the player can do now.
#include "game/protocol/commands/Quests.h"

#include "sandbox/News.h"
#include "sandbox/Tables.h"

namespace Sandbox {
namespace {

void Fill(EventData& step, const QuestRow& row) {
  step.QuestId = row.Code;
  step.Title = row.Name;
  for (const TaskRow& task : row.Tasks) {
    auto item = Named<EventTaskData>(task.Code);
    item->Type = task.Type;
    item->Title = task.Title;
    item->Info = task.Info;
    item->Quantity = task.Count;
    item->Typeicon = item->Icon = "task_" + task.Type;
    step.Tasks.push_back(std::move(item));
  }
  for (auto& [code, count] : row.Gives) {
    step.Rewards.push_back(Named<QuestRewardData>(code));
    step.Rewards.back()->Value = step.Rewards.back()->Quantity = count;
  }
}

template <class T = EventData> DataList<T> Steps(std::string_view label, std::string_view series = {}) {
  DataList<T> steps;
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Label != label || !row.Code.starts_with(series)) continue;
    steps.push_back(std::make_shared<T>());
    Fill(*steps.back(), row);
    steps.back()->Step = int32_t(steps.size());
  }
  for (const auto& step : steps) step->Total = int32_t(steps.size());
  if (!steps.empty()) steps.front()->IsNow = true;
  return steps;
}

std::shared_ptr<InformationSpotData> Spots() {
  auto spot = std::make_shared<InformationSpotData>();
  spot->List = Steps<SpotQuestData>("spot");
  return spot;
}

}  // namespace

COMMANDS(Quests) {
  game.Add([](Deed& deed, const InformationGetCommand&) {
    const bool isTutorial = deed.Read<Player>().IsTutorial;
    InformationGetData reply;
    reply.News = AllNews(deed);
    reply.Base = std::make_shared<InformationBaseData>();
    reply.Base->List = Steps("base", isTutorial ? "story00" : "story01");
    reply.Base->QuestId = reply.Base->List.front()->QuestId;
    reply.Event = std::make_shared<InformationEventData>();
    reply.Event->EventId = reply.Event->AreaCategory = "event_turnipfair";
    reply.Event->Title = Tables::Find(Tables::Get().Places, "event_turnipfair")->Name;
    reply.Event->Status = "start";
    reply.Event->IsLocked = isTutorial;
    reply.Event->List = Steps("event");
    reply.Spot = Spots();
    deed.Tell(deed.Code, "information.news", *reply.News);
    return reply;
  });
  game.Add([](const Player&, const InformationSpotGetCommand&) {
    InformationSpotGetData reply;
    reply.Spot = Spots();
    return reply;
  });
}

}  // namespace Sandbox
