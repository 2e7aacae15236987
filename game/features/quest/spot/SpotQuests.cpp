#include "game/features/quest/spot/SpotQuests.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

void SpotQuests::OnInitialize() {
  Hints::Connect(_spotQuestView->FaqButton(), Main(), "spot_quest", SceneCanvas::Quest::Base);
  _spotQuestView->HistoryButton().OnClick([this] {
    constexpr int QUEST_HISTORY = 5;
    PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", QUEST_HISTORY);
  });
}

void SpotQuests::Publish(MethodTable& methods) { methods.Add("OpenSpotPanel", *this, &SpotQuests::OpenSpotPanel); }

void SpotQuests::OnSpotGet() {
  View().SetPanel(QuestLabel::Spot, *_spotQuestView);
  _spotQuestView->UpdateData(Model().SpotData);
  _spotQuestView->Show();  // active but outside the screen, so that countdowns continue
  if (Model().SpotData->IsNew) Pipe(ProjectScene::InformationUI(), "OnStandbyNoti", std::string(QuestLabel::Spot));
}

void SpotQuests::OpenSpotPanel() {
  if (!_panels->TogglePanel(QuestLabel::Spot) || !Model().SpotData) return;
  View().SetCurrentType(QuestLabel::Spot);
  ShowNews();
  _spotQuestView->ShowUIMotion();
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Quest_Raraz);
}

void SpotQuests::ShowNews() {
  const QuestStack stack = std::exchange(Model().Stack(QuestLabel::Spot), {});
  for (const auto& proceed : stack.Proceeds) _spotQuestView->UpdateSpotProgressData(*proceed);
  if (!stack.Completes.empty()) _spotQuestView->AnimateHistoryButton();
}

REGISTER_COMPONENT(SpotQuests);

}  // namespace Halvo
