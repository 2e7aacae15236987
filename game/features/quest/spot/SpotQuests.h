#pragma once
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/spot/SpotQuestView.h"

namespace Halvo {

/// Short quests beside the story. Some start again every day or week, others can be repeated.
class SpotQuests final : public QuestSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void OnSpotGet();

  void Describe(auto& field) {
    QuestSubPresenter::Describe(field);
    FIELDS(field, _panels, _spotQuestView);
  }

 private:
  void OnInitialize() override;
  void OpenSpotPanel();
  void ShowNews();

  WeakRef<QuestPanels> _panels;
  WeakRef<SpotQuestView> _spotQuestView;
};

}  // namespace Halvo
