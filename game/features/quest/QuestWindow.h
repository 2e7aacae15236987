#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/QuestPresentchanceView.h"
#include "game/features/quest/QuestTabPanel.h"
#include "game/features/quest/QuestTaskView.h"
#include "game/ui/toolkit/YRHSwipeView.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// First page of a series, with an introductory picture.
class QuestTopPage final : public BaseUIComponent {
 public:
  void Initialize(const std::string& topic, WeakRef<ITextureLoader> loader);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _topicImage);
  }

 private:
  WeakRef<YRImage> _topicImage;
};

/// Window of a quest series: a row of step icons, and below it a page for each step. Page 0 introduces the series, so
/// steps count from 1. Pages are created one per frame, beginning with the current one.
class QuestWindow final : public QuestTabPanel {
 public:
  int CurrentStep() const { return _currentStep; }  // index of the visible page
  int PlayingStep() const { return _playingStep; }
  const std::vector<std::string>& QuestIds() const { return _questIds; }  // entry 0 belongs to page 1
  YRHSwipeView& PageView() const { return *_pageView; }
  /// Returns 0 if the series has no such quest.
  int PageOf(std::string_view questId) const;

  void Initialize(WeakRef<ITextureLoader> loader) override;

  // ---- Contents
  /// Fills the window with a new series. Returns the page to show before the window turns to the first step, or nothing
  /// if the player was already past that page.
  std::optional<int> UpdateData(const std::shared_ptr<IQuestData>& quests, Callback<void()> onTimeUp);
  void UpdateArchiveTime(const IQuestData& quests, Callback<void()> onTimeUp);
  /// Stores newer data of the same series.
  void UpdateTaskData(const std::shared_ptr<IQuestData>& quests);
  void UpdateProgressData(const QuestProceedData& data, bool doMotion);
  /// Shows a cleared step. With `doMotion`, the window then turns to the next step.
  void UpdateCompleteData(const QuestCompleteData& data, bool doMotion);

  // ---- Pages
  void ShowPage(int index, bool force);
  /// Updates the step icons when the player swipes to page `index`.
  void MoveStepNavigation(int index);
  /// Sets the icons back to step `index`, before the change to the next step is animated.
  void SetStepUpBeforeNavi(int index);
  void StepUpMotion(const std::string& questId, int step, int total);
  /// Animates the change from the introduction to the first step.
  void StepUpDokanMotion();
  void HideTaskHint() override;

  // ---- Bonus rewards
  void UpdatePresentChance(const IQuestData& quests);
  void ShowPresentChance(int index, const IQuestData& quests, bool doMotion);
  void HidePresentChance() { _questPresentchanceView->Hide(); }

  void Describe(auto& field) {
    QuestTabPanel::Describe(field);
    FIELDS(field, _stepView, _pageView, _questPresentchanceView, _stepUpScrollTime);
    field("topPage", _topPage);
    field("taskPage", _questTaskViewTemplate);
    field("stepIcon", _questStepIconViewTemplate);
    field("topIcon", _questTopIconViewTemplate);
  }

 private:
  struct StepUp {
    int Before, Next, Last;
    bool Turns;
  };

  // ---- Creating icons and pages
  void Clean();
  void AddIcons(int now);
  void AddIcon(int step, bool isDone);
  Task<> MakePages();
  /// Returns the page of a step, and creates it if needed. Null if `index` is not the page of a step.
  QuestTaskView* TaskPage(int index);
  void MakeTopPage();
  void MakePagesAround(int index);
  void ShowTitle(const DataList<EventData>& list);

  // ---- Step icons, see QuestWindowSteps.cpp
  QuestStepIconView* Icon(int index) const;
  void UpdateCurrentIcon(int now, int last, bool doMotion);
  void TurnTo(int index);
  void OnClickNavi(int index);
  void LockSteps(bool isLocked);
  void StartStepUp(const StepUp& step, double seconds);
  void MoveUp(const StepUp& step);

  WeakRef<YRScroll> _stepView;
  WeakRef<YRHSwipeView> _pageView;
  WeakRef<QuestPresentchanceView> _questPresentchanceView;
  std::shared_ptr<Template> _topPage, _questTaskViewTemplate, _questStepIconViewTemplate, _questTopIconViewTemplate;
  WeakRef<YRHorizontalLayout> _container;  // row of the icons
  std::vector<WeakRef<QuestStepIconView>> _stepIconList;
  std::vector<WeakRef<BaseUIComponent>> _oldPages;  // pages of the former series, destroyed one per frame
  std::vector<std::string> _questIds;
  std::vector<std::string> _seriesTypes;  // "cooking", "craft" or empty, by quest
  std::shared_ptr<IQuestData> _quests;
  int _currentStep = 0, _playingStep = 0;
  float _stepUpScrollTime = 0.6f;
  ScopedSubscription _making, _stepUp;
};

}  // namespace Halvo
