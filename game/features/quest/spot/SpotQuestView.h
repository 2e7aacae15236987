#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Layout.h"
#include "game/features/quest/QuestPanel.h"
#include "game/features/quest/spot/SpotQuestItem.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Notice board with the short quests that vav asks for, one card each.
class SpotQuestView final : public QuestPanel {
 public:
  YRThickButton& FaqButton() const { return *_faqButton; }
  YRThickButton& HistoryButton() const { return *_historyButton; }

  void Initialize(WeakRef<ITextureLoader> loader) override;
  void HideTaskHint() override;
  void UpdateData(std::shared_ptr<InformationSpotData> spots);
  void UpdateSpotProgressData(const QuestProceedData& data);
  /// Lets the history button pop, to show where cleared quests can be found.
  void AnimateHistoryButton();

  void Describe(auto& field) {
    QuestPanel::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _faqButton, _historyButton, _emptyContainer);
    field("card", _spotQuestItemTemplate);
  }

 private:
  void OnShow() override;
  void OnHide() override;
  Task<> MakeCards(std::shared_ptr<InformationSpotData> spots);
  void AddCard(const SpotQuestData& quest);

  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _scrollContainer;
  WeakRef<YRThickButton> _faqButton, _historyButton;
  WeakRef<BaseUIComponent> _emptyContainer;
  std::shared_ptr<Template> _spotQuestItemTemplate;
  std::map<std::string, WeakRef<SpotQuestItem>, std::less<>> _spotTaskDic;
  bool _isShown = false;
  ScopedSubscription _making;
};

}  // namespace Halvo
