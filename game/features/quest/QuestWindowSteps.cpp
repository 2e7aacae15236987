// Step icons of QuestWindow: turning the pages, and moving on to the next step.
#include "game/core/services/SoundManager.h"
#include "game/features/quest/QuestWindow.h"

namespace Halvo {

static constexpr uint32_t DONE = 0x60C3A4, TO_COME = 0xDDDDDD;

QuestStepIconView* QuestWindow::Icon(int index) const {
  return index >= 0 && size_t(index) < _stepIconList.size() ? _stepIconList[size_t(index)].Get() : nullptr;
}

void QuestWindow::UpdateCurrentIcon(int now, int last, bool doMotion) {
  const int mark = now == last + 1 ? last : now;
  for (int i = 0; i < int(_stepIconList.size()); ++i) {
    QuestStepIconView& icon = *_stepIconList[size_t(i)];
    const bool isDone = i < mark;
    if (i == mark) icon.SetCurrentImage(FormatOf(Label()), doMotion);
    else icon.UnsetCurrentImage(isDone ? DONE : TO_COME, isDone, doMotion && i == mark - 1, doMotion);
  }
}

// ---- Turning pages

void QuestWindow::TurnTo(int index) {
  MakePagesAround(index);
  if (auto* const before = Icon(_currentStep)) before->Unselect(true);
  _currentStep = index;
  if (auto* const icon = Icon(index)) icon->Select(true);
}

void QuestWindow::OnClickNavi(int index) {
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceTap);
  ShowPage(index, false);
}

void QuestWindow::ShowPage(int index, bool force) {
  TurnTo(index);
  _pageView->ShowPage(index);
  if (force && Icon(index)) _stepView->SetHorizontalScrollPositionByItemIndex(index);
  if (auto* const page = TaskPage(index)) page->ShowAppeal(0);
  Actions.OnUpdatePresentchanceView(index, force);
}

void QuestWindow::MoveStepNavigation(int index) {
  TurnTo(index);
  if (Icon(index)) _stepView->SetHorizontalScrollPositionByItemIndex(index, true, 0.3f, Ease::OutCubic);
  if (auto* const page = TaskPage(index)) page->ShowAppeal(0);
}

void QuestWindow::SetStepUpBeforeNavi(int index) {
  for (int i = 0; i < int(_stepIconList.size()); ++i) {
    QuestStepIconView& icon = *_stepIconList[size_t(i)];
    if (i == index) {
      icon.SetCurrentImage(FormatOf(Label()), false);
      icon.Select(true);
    } else {
      icon.UnsetCurrentImage(i < index ? DONE : TO_COME, i < index, false, false);
      icon.Unselect(true);
    }
  }
}

// ---- Moving on to the next step

void QuestWindow::LockSteps(bool isLocked) {
  isLocked ? _pageView->Lock() : _pageView->UnLock();
  isLocked ? _stepView->Lock() : _stepView->UnLock();
  for (auto& icon : _stepIconList) isLocked ? icon->Disable() : icon->Enable();
}

void QuestWindow::StartStepUp(const StepUp& step, double seconds) {
  LockSteps(true);
  if (auto* const next = TaskPage(step.Next)) next->SetCurrent();
  _stepUp = After(*this, seconds, [this, step] { MoveUp(step); });
}

void QuestWindow::MoveUp(const StepUp& step) {
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceClearQuest);
  if (auto* const before = Icon(step.Before)) before->Unselect(false);
  if (auto* const next = Icon(step.Next)) next->Select(false);
  UpdateCurrentIcon(step.Next, step.Last, true);
  if (step.Turns) {
    MakePagesAround(step.Next);
    _pageView->ShowNextPage(true, 0.8f, Ease::InOutCubic);
  }
  LockSteps(false);
  if (auto* const page = TaskPage(step.Next)) page->ShowAppeal(0.66f);
}

void QuestWindow::UpdateProgressData(const QuestProceedData& data, bool doMotion) {
  if (auto* const page = TaskPage(PageOf(data.QuestId))) page->UpdateProgressData(data, doMotion);
}

void QuestWindow::UpdateCompleteData(const QuestCompleteData& data, bool doMotion) {
  auto* const page = TaskPage(PageOf(data.QuestId));
  if (!page) return;
  page->UpdateCompleteData(doMotion);
  if (!doMotion) return;
  _playingStep = data.Step + 1;
  StartStepUp({data.Step, data.Step + 1, data.Total, data.Step != data.Total}, _stepUpScrollTime);
}

void QuestWindow::StepUpMotion(const std::string& questId, int step, int total) {
  if (PageOf(questId) > 0) StartStepUp({step, step + 1, total, step != total}, _stepUpScrollTime);
}

void QuestWindow::StepUpDokanMotion() {
  constexpr double SECONDS = 0.8;
  if (!_questIds.empty()) StartStepUp({0, 1, int(_questIds.size()), true}, SECONDS);
}

}  // namespace Halvo
