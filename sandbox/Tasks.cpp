#include "sandbox/Tasks.h"

#include <set>

#include "sandbox/Fair.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"

namespace Sandbox {
namespace {

/// Returns the number of the day, week or fair in which the quest can be done once.
int64_t PeriodOf(const QuestRow& quest, int64_t now) {
  if (const int32_t days = DaysOf(quest); days > 0) return SeasonAt(now, days).Number;
  const PlaceRow* const place = quest.Label == "event" ? Tables::Find(Tables::Get().Places, quest.Place) : nullptr;
  return place && place->Days > 0 ? SeasonAt(now, place->Days).Number : 0;
}

bool IsStep(const QuestRow& quest) { return std::ranges::count(STEP_LABELS, quest.Label) > 0; }

QuestCompleteData& AddCompletion(Transaction& transaction, const QuestRow& quest) {
  const auto push = std::make_shared<QuestCompleteData>();
  push->UserCode = transaction.Code;
  push->QuestId = quest.Code;
  push->Label = LabelOf(quest);
  const auto series = SeriesOfQuest(quest);
  push->Step = int32_t(std::ranges::find(series, &quest) - series.begin()) + 1;
  push->Total = int32_t(series.size());
  // A film of another area waits until the player enters that area.
  if (!quest.Film.empty() && quest.Place == transaction.Client.Area) {
    push->Cinema = std::make_shared<QuestCinemaData>();
    push->Cinema->End = quest.Film;
    push->Cinema->IsPrevious = quest.FilmFirst;
  }
  transaction.Lists.QuestComplete.push_back(push);
  return *push;
}

}  // namespace

bool MatchesPattern(std::string_view pattern, std::string_view code) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return pattern.empty() || pattern == code;
  return code.starts_with(pattern.substr(0, star)) && code.ends_with(pattern.substr(star + 1));
}

std::vector<const QuestRow*> SeriesOfQuest(const QuestRow& quest) {
  if (!IsStep(quest)) return {&quest};
  // Steps of the story belong to the chapter in their code, steps of events to the event's area.
  const auto series = [](const QuestRow& row) {
    return row.Label == "base" ? TypeOf(row.Code) : std::string_view(row.Place);
  };
  std::vector<const QuestRow*> steps;
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Label == quest.Label && series(row) == series(quest)) steps.push_back(&row);
  }
  return steps;
}

Progress::Quest StateOf(Transaction& transaction, const QuestRow& quest) {
  const Progress::Quest* const saved = transaction.Read<Progress>().Quests.Find(quest.Code);
  Progress::Quest state = saved ? *saved : Progress::Quest();
  if (const int64_t period = PeriodOf(quest, transaction.Now); state.Period != period) {
    state.Period = period;
    state.Counts.clear();
    state.Runs = 0;
  }
  state.Counts.resize(quest.Tasks.size());
  return state;
}

bool IsOver(const QuestRow& quest, const Progress::Quest& state) {
  return quest.Type == "repeat" ? quest.Limit > 0 && state.Runs >= quest.Limit : state.Runs > 0;
}

bool IsOpen(Transaction& transaction, const QuestRow& quest) {
  if (quest.Label == "archive") {
    const Progress::PastEvent& past = transaction.Read<Progress>().Past;
    const EventRow* const event = Tables::Find(Tables::Get().Events, past.Code);
    return event && event->Place == quest.Place && transaction.Now < past.End;
  }
  const int64_t period = PeriodOf(quest, transaction.Now);
  if (quest.Label != "spot" || period == 0) return true;
  std::vector<const QuestRow*> others;
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Label == quest.Label && row.Type == quest.Type && row.Days == quest.Days) others.push_back(&row);
  }
  return others[size_t(period) % others.size()] == &quest;
}

std::vector<const QuestRow*> RunningQuests(Transaction& transaction) {
  const bool isTutorial = transaction.Read<Player>().IsTutorial;
  std::vector<const QuestRow*> running;
  std::set<std::string_view> found;  // labels of series whose current step was found
  for (const QuestRow& row : Tables::Get().Quests) {
    if (found.contains(row.Label) || (isTutorial && row.Label != "base")) continue;
    if (!IsOpen(transaction, row) || IsOver(row, StateOf(transaction, row))) continue;
    running.push_back(&row);
    if (IsStep(row)) found.insert(row.Label);
  }
  return running;
}

/// Counts towards one run of a quest. Returns the count that is left for its next run, or 0 if the quest is not
/// finished.
static int32_t Count(Transaction& transaction, const QuestRow& quest, TaskType type, std::string_view code,
                     int32_t count) {
  Progress::Quest state = StateOf(transaction, quest);
  int32_t most = 0;
  bool isDone = true;
  for (size_t i = 0; i < quest.Tasks.size(); ++i) {
    const TaskRow& task = quest.Tasks[i];
    if (task.Type == type.Name && MatchesPattern(task.Code, code) && state.Counts[i] < task.Count) {
      const int32_t counted = std::min(count, task.Count - state.Counts[i]);
      state.Counts[i] += counted;
      most = std::max(most, counted);
      auto push = std::make_shared<QuestProceedData>();
      push->QuestId = quest.Code;
      push->Label = LabelOf(quest);
      push->Task = std::make_shared<QuestProceedTaskData>();
      push->Task->Code = task.Code;
      push->Task->Type = task.Type;
      push->Task->Progress = state.Counts[i];
      transaction.Lists.QuestProceed.push_back(std::move(push));
    }
    isDone &= state.Counts[i] >= task.Count;
  }
  if (most == 0) return 0;
  transaction.Change<Progress>().Quests[quest.Code] = state;
  if (!isDone) return 0;
  ClearQuest(transaction, quest);
  return count - most;
}

void AddTaskProgress(Transaction& transaction, TaskType type, std::string_view code, int32_t count) {
  if (transaction.Client.IsBot) return;
  for (const QuestRow* const quest : RunningQuests(transaction)) {
    int32_t left = count;  // the rest counts towards the next run of a repeatable quest
    while (left > 0 && !IsOver(*quest, StateOf(transaction, *quest)))
      left = Count(transaction, *quest, type, code, left);
  }
}

void ClearQuest(Transaction& transaction, const QuestRow& quest) {
  Progress::Quest state = StateOf(transaction, quest);
  state.Cleared = transaction.Now;
  ++state.Runs;
  if (quest.Type == "repeat") state.Counts.clear();
  transaction.Change<Progress>().Quests[quest.Code] = state;
  auto& unannounced = transaction.Change<Progress>().Untold;
  if (!std::ranges::count(unannounced, quest.Code)) unannounced.push_back(quest.Code);
  AddCompletion(transaction, quest).Drops = Give(transaction, quest.Gives);
  GiveEarlyRewards(transaction, quest);
  AddTaskProgress(transaction, "questComplete", quest.Code);
}

void Game::ClearDeliveredResults(Transaction& transaction) {
  if (!transaction.Client.ExpectsReply) return;
  const DataList<QuestCompleteData>& quests = transaction.Client.LastResults.QuestComplete;
  const DataList<UserLevelupData>& levels = transaction.Client.LastResults.UserLevelup;
  if (quests.empty() && levels.empty()) return;
  auto& progress = transaction.Change<Progress>();
  if (!levels.empty()) progress.KnownLevel = 0;
  for (const auto& announced : quests) {
    const std::string& code = announced->QuestId;
    std::erase(progress.Untold, code);
    const QuestRow* const quest = Tables::Find(Tables::Get().Quests, code);
    if (quest && !quest->Film.empty() && !std::ranges::count(progress.Unseen, code)) progress.Unseen.push_back(code);
  }
}

void Game::ConfirmOldResults(ConnectedClient& client) {
  constexpr int64_t ON_THE_WAY = 5'000;
  if (client.Player.empty() || Now() < client.LastResultsTime + ON_THE_WAY) return;
  try {
    Transaction transaction(*this, client);
    ClearDeliveredResults(transaction);
    transaction.Commit();
    client.LastResults = {};
  } catch (const std::exception& e) {  // as on a full disk; the next heartbeat tries it again
    LogThrottled(LogLevel::Error, std::string("can't save that the last results have arrived: ") + e.what());
  }
}

void MarkFilmSeen(Transaction& transaction, std::string_view film) {
  std::erase_if(transaction.Change<Progress>().Unseen, [&](const std::string& code) {
    const QuestRow* const quest = Tables::Find(Tables::Get().Quests, code);
    return !quest || quest->Film == film;
  });
}

void ResendUnseenResults(Transaction& transaction, bool isComing) {
  const Progress progress = transaction.Read<Progress>();
  if (progress.KnownLevel > 0) ShowLevel(transaction);
  bool hasFilm = false;
  const auto announce = [&](const std::string& code, bool isKnown) {
    const QuestRow* const quest = Tables::Find(Tables::Get().Quests, code);
    const auto& announced = transaction.Lists.QuestComplete;  // quests that this reply already reports
    if (!quest || std::ranges::count(announced, code, [](auto& one) { return one->QuestId; })) return;
    const bool hasFilmHere =
        // Quests that have started again since aren't over, so their film doesn't play.
        quest->Place == transaction.Client.Area && IsOver(*quest, StateOf(transaction, *quest));
    if (!quest->Film.empty() && (!hasFilmHere || std::exchange(hasFilm, true))) return;
    if (isKnown && !isComing) return;  // the client may be playing the film right now
    QuestCompleteData& push = AddCompletion(transaction, *quest);
    if (isKnown) push.Label = "film";
  };
  for (const std::string& code : progress.Unseen) announce(code, true);
  for (const std::string& code : progress.Untold) announce(code, false);
}

}  // namespace Sandbox
