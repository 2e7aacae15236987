#include "game/features/quest/QuestProgress.h"

#include <set>

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/EnsureSuccess.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/AttributionManager.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

void QuestProgress::Publish(MethodTable& methods) {
  methods.Add("OnQuestProceed", *this, &QuestProgress::OnQuestProceed);
  methods.Add("OnQuestComplete", *this, &QuestProgress::OnQuestComplete);
  methods.Add("OnQuestCompleteTask", *this, &QuestProgress::OnQuestCompleteTask);
  methods.Add("CheckAndStartReserveSpotQuestComplete", *this, &QuestProgress::CheckAndStartReserveSpotQuestComplete);
}

static bool IsFishing(std::string_view label) { return label == "fishing" || label == "hiddenFishing"; }

void QuestProgress::MarkNew(const std::string& label) {
  if (label != QuestLabel::Event && label != QuestLabel::Archive) return;
  Pipe(ProjectScene::InformationUI(), "SetEventIconMode", label, false);
  View().SetTabNew(label, true);
}

// ---- Progress

/// Updates the quests. Each quest's icon glitters once, however many of its tasks have advanced.
void QuestProgress::OnQuestProceed(const DataList<QuestProceedData>& proceeds) {
  std::set<std::string_view> seen;
  for (const auto& proceed : proceeds) {
    const std::string label = Model().UpdateProceedData(proceed);
    if (label.empty() || IsFishing(label)) continue;
    MarkNew(label);
    const bool isFirst = seen.insert(proceed->QuestId).second;
    if (isFirst && !Main().IsLoadedScene(ProjectScene::Fishing())) {
      Pipe(ProjectScene::InformationUI(), "OnQuestInfoEffect", proceed->Label);
    }
    Pipe(ProjectScene::InformationUI(), "OnQuestProceed", proceed->Label);
  }
  if (Main().IsTutorial() && Model().IsBetweenTasks()) Pipe(ProjectScene::InformationUI(), "SetupBaseIconArrow");
}

void QuestProgress::OnQuestCompleteTask(const std::shared_ptr<QuestCompleteTaskData>& data) {
  const auto proceed = data ? Model().UpdateCompleteTaskData(*data) : nullptr;
  if (proceed) Pipe(ProjectScene::InformationUI(), "OnQuestInfoEffect", proceed->Label);
}

// ---- Cleared quests

/// Returns the seconds after which the result of a command has been shown in the area.
static double SecondsToShow(std::string_view command) {
  constexpr double OTHERWISE = 2.4, CLOSING = 0.48;
  constexpr std::pair<std::string_view, double> DELAYS[]{
      {"soil.plant", 2},          {"grids.water", 2},     {"grids.harvest", 2},         {"abundance.start", 3},
      {"recipe.make", 3.6},       {"gacha.buy", 0},       {"design.save", 0},           {"shop.item", CLOSING},
      {"exchange.item", CLOSING}, {"sell.item", CLOSING}, {"user.tobu.check", CLOSING}, {"information.get", CLOSING},
  };
  const auto* const delay = std::ranges::find(DELAYS, command, &std::pair<std::string_view, double>::first);
  return delay == std::end(DELAYS) ? OTHERWISE : delay->second;
}

void QuestProgress::HoldWhileFishing(DataList<QuestCompleteData>& quests, DataList<PresentchanceData>& chances) {
  if (!Main().IsLoadedScene(ProjectScene::Fishing()) || !Ask(ProjectScene::Fishing(), "IsOpen", false)) return;
  const auto held = std::ranges::stable_partition(quests, [](auto& quest) { return IsFishing(quest->Label); });
  std::ranges::move(held, std::back_inserter(_reserveSpotQuestComplete));
  quests.erase(held.begin(), held.end());
  std::ranges::move(std::exchange(chances, {}), std::back_inserter(_reservedChances));
}

void QuestProgress::CheckAndStartReserveSpotQuestComplete() {
  if (_reserveSpotQuestComplete.empty()) return;
  OnQuestComplete(std::exchange(_reserveSpotQuestComplete, {}), "reserveSpotQuestComplete",
                  std::exchange(_reservedChances, {}));
}

void QuestProgress::OnQuestComplete(DataList<QuestCompleteData> quests, const std::string& command,
                                    DataList<PresentchanceData> chances) {
  HoldWhileFishing(quests, chances);
  ClearedQuests all;
  for (const auto& quest : quests) {
    Pipe(ProjectScene::InformationUI(), "OnQuestComplete", quest);
    const std::string label = Model().UpdateCompleteData(quest);
    if (IsFishing(label)) continue;
    MarkNew(label);
    Take(*quest, all);
    const auto step = Model().FindQuest(label, quest->QuestId);
    if (step && label == QuestLabel::Archive && quest->Step == quest->Total) all.PastEvent = step->Title;
    if (quest->Label == QuestLabel::Base) all.Stories.push_back(quest);
  }
  // Without a celebration, which would animate the drops, their amounts are added to the counters at once.
  if (all.IsEmpty() && !all.Cinema) return Main().OnEndDropItem(all.Drops);
  for (const auto& chance : chances) {
    if (chance->Drops.empty()) continue;
    if (!chance->Type.empty()) all.PresentChanceType = chance->Type;
    std::ranges::copy(chance->Drops, std::back_inserter(all.Drops));
  }
  ResetLists();
  all.Begins = World::Now() + SecondsToShow(command);
  if (all.IsSeriesComplete && all.IsEvent) LocalPreferences::SelectedEventClearShare.Set(true);
  Celebrate(std::move(all));
}

void QuestProgress::Take(const QuestCompleteData& quest, ClearedQuests& all) {
  const bool isSpot = quest.Label == QuestLabel::Spot;
  all.IsBase |= quest.Label == QuestLabel::Base;
  all.IsEvent |= quest.Label == QuestLabel::Event;
  all.IsSpot |= isSpot;
  if (isSpot && Model().SpotData) {
    const auto& spots = Model().SpotData->List;
    const auto spot = std::ranges::find(spots, quest.QuestId, [](auto& one) { return one->QuestId; });
    if (spot != spots.end()) all.Spots.push_back(*spot);
  }
  std::ranges::copy_if(quest.Drops, std::back_inserter(all.Drops), [](auto& drop) { return drop->Type != "tips"; });
  if (quest.Cinema) all.Cinema = quest.Cinema;
  if (!isSpot && quest.Step == quest.Total) all.IsSeriesComplete = true;
  if (quest.QuestId == "story00_02_v2" || quest.QuestId == "story00_02") {
    all.IsTutorialEnd = true;
    EndTutorial();
  }
  if (quest.QuestId == "story03_11_v2" || quest.QuestId == "story03_10") AttributionManager::TrackEventUnlock();
  Track(quest);
}

void QuestProgress::Track(const QuestCompleteData& quest) {
  const auto parts = Strings::Split(quest.QuestId, '_');
  std::string series(parts.front());
  if (quest.Label == QuestLabel::Event) series = quest.QuestId.substr(0, quest.QuestId.rfind('_'));
  else if (quest.Label != QuestLabel::Base) return;
  else if (parts.size() > 2 && parts[2] == "v2") series += "v2";
  AnalyticsManager::Instance().SetUserProfile("クエスト_" + series + "のクエスト進捗", quest.Step);
}

/// Lets lists load again, since cleared quests can unlock goods and recipes.
void QuestProgress::ResetLists() const {
  Pipe(ProjectScene::DedazavShop(), "ResetShopRepetition");
  Pipe(ProjectScene::DivurShop(), "ResetShopRepetition");
  Pipe(ProjectScene::Exchange(), "ResetExchangeRepetition");
  Pipe(ProjectScene::Delivery(), "ResetDeliveryRepetition");
  Pipe(ProjectScene::CookingBook(), "ResetIdeaBookRepetition");
  Pipe(ProjectScene::CraftBook(), "ResetIdeaBookRepetition");
}

void QuestProgress::EndTutorial(bool isLate) {
  _areSignsLocked |= isLate;  // the signs may also have arrived while the answer is missing
  if (!_endingTutorial.Active()) _endingTutorial = Start(*this, RequestTutorialEnd());
}

Task<> QuestProgress::RequestTutorialEnd() {
  co_await EnsureSuccess(Send(UserTutorialEndCommand()), Main());
  Pipe(ProjectScene::Main(), "CompleteTutorial");
  if (std::exchange(_areSignsLocked, false)) {
    PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");  // unlocks the signs
  }
  AttributionManager::TrackTutorial();
  auto& analytics = AnalyticsManager::Instance();
  analytics.Track(AnalyticsManager::Event_Tutorial_Complete);
  analytics.SetUserProfile("チュートリアル_完了フラグ", 1);
}

REGISTER_COMPONENT(QuestProgress);

}  // namespace Halvo
