#pragma once
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/spot/SpotQuestView.h"

namespace Halvo {

/// Favours beside the story: some come again each day or week, others can be done several times.
class SpotQuests final : public QuestTopic {
 public:
  void Publish(Calls& calls) override;
  void OnSpotGet();

  void Describe(auto& field) {
    QuestTopic::Describe(field);
    FIELDS(field, _panels, _spotQuestView);
  }

 private:
  void OnInitialize() override;
  void OpenSpotPanel();
  void ShowNews();

  Ref<QuestPanels> _panels;
  Ref<SpotQuestView> _spotQuestView;
};

}  // namespace Halvo
