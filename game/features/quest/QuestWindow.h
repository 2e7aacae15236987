#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/QuestPresentchanceView.h"
#include "game/features/quest/QuestTabPanel.h"
#include "game/features/quest/QuestTaskView.h"
#include "game/ui/toolkit/YRHSwipeView.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// What a series is about, as a picture.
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

/// A series of quests: the way through it on top, and below that a page for each step. Page 0 tells what it is about,
/// so the steps count from 1. Pages are made one after the other, the one that the player needs first.
class QuestWindow final : public QuestTabPanel {
 public:
  int CurrentStep() const { return _currentStep; }  // the page that is shown
  int PlayingStep() const { return _playingStep; }
  const std::vector<std::string>& QuestIds() const { return _questIds; }  // of page 1 and on
  YRHSwipeView& PageView() const { return *_pageView; }
  /// 0: it has none.
  int PageOf(std::string_view questId) const;

  void Initialize(WeakRef<ITextureLoader> loader) override;

  // ---- what it shows
  /// A new series. Gives the page from which the panel turns on when it opens for the first time.
  std::optional<int> UpdateData(const std::shared_ptr<IQuestData>& quests, Callback<void()> onTimeUp);
  void UpdateArchiveTime(const IQuestData& quests, Callback<void()> onTimeUp);
  /// The same series, as the server knows it now.
  void UpdateTaskData(const std::shared_ptr<IQuestData>& quests);
  void UpdateProgressData(const QuestProceedData& data, bool doMotion);
  /// With motion it turns on to the next step.
  void UpdateCompleteData(const QuestCompleteData& data, bool doMotion);

  // ---- pages
  void ShowPage(int index, bool force);
  /// The player turns the pages.
  void MoveStepNavigation(int index);
  /// As it was before the step up that follows.
  void SetStepUpBeforeNavi(int index);
  void StepUpMotion(const std::string& questId, int step, int total);
  /// The series is opened for the first time.
  void StepUpDokanMotion();
  void HideTaskHint() override;

  // ---- presents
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

  // ---- building
  void Clean();
  void AddIcons(int now);
  void AddIcon(int step, bool isDone);
  Task<> MakePages();
  /// Null beyond the last one. It is made if need be.
  QuestTaskView* TaskPage(int index);
  void MakeTopPage();
  void MakePagesAround(int index);
  void ShowTitle(const DataList<EventData>& list);

  // ---- the way: QuestWindowSteps.cpp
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
  WeakRef<YRHorizontalLayout> _container;  // of the icons
  std::vector<WeakRef<QuestStepIconView>> _stepIconList;
  std::vector<WeakRef<BaseUIComponent>> _oldPages;  // still to be destroyed
  std::vector<std::string> _questIds;
  std::vector<std::string> _seriesTypes;  // "cooking" or "craft", by quest
  std::shared_ptr<IQuestData> _quests;
  int _currentStep = 0, _playingStep = 0;
  float _stepUpScrollTime = 0.6f;
  ScopedSubscription _making, _stepUp;
};

}  // namespace Halvo
