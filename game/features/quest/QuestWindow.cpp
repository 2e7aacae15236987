#include "game/features/quest/QuestWindow.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/QuestConstant.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- First page

void QuestTopPage::Initialize(const std::string& topic, WeakRef<ITextureLoader> loader) {
  if (topic.empty()) return;
  Pictures::Show(*_topicImage, {URLConfiguration::GetInformationImageURL(topic, "pickup")}, std::move(loader),
                 {*this, [this] { _topicImage->Show(); }});
}

// ---- Initialisation

void QuestWindow::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float ROW_Y = -54, ROW_HEIGHT = 46;
  QuestTabPanel::Initialize(std::move(loader));
  _container = UIComponentFactory::Instance().CreateHorizontalLayout(YRAlignment::Middle, false, false);
  _container->SetAnchor({0, 1}, {0, 1}).SetPivot({0, 1});
  _container->SetHeight(ROW_HEIGHT);
  _container->SetPadding({.Left = 5, .Right = 22, .Paddings = {10}});
  _stepView->SetContent(*_container);
  _container->SetPosition(0, ROW_Y);

  _questPresentchanceView->Initialize(_textureLoader);
  _questPresentchanceView->Hide();
  _questPresentchanceView->OnTappedRewardItem = [this](const std::shared_ptr<BaseItemData>& item) {
    Actions.OnTappedRewardItem(item);
  };
  _questPresentchanceView->FaqButton().OnClick([this] { Actions.OnTappedFaqButton(); });
  _pageView->OnStartNextPage = _pageView->OnStartPrevPage = [this](int page) {
    MoveStepNavigation(page);
    Actions.OnUpdatePresentchanceView(page, false);
  };
}

// ---- Filling

void QuestWindow::Clean() {
  _making.Cancel();
  if (_stepUp.Active()) LockSteps(false);
  _stepUp.Cancel();
  // The old pages are destroyed later, one per frame.
  for (auto& page : std::exchange(_pageView->PageList, {})) {
    if (!page) continue;
    page->Hide();
    page->AddTo(*this);
    _oldPages.push_back(page);
  }
  _pageView->Clean();
  _questIds.clear();
  _seriesTypes.clear();
}

std::optional<int> QuestWindow::UpdateData(const std::shared_ptr<IQuestData>& quests, Callback<void()> onTimeUp) {
  Clean();
  _quests = quests;
  const auto list = quests->GetList();
  _currentStep = _playingStep = quests->Step + 1;
  const int now = quests->Step == 0 ? 0 : _currentStep;  // marker on the first page until the player has seen it

  std::string seriesType;
  for (const auto& quest : list) {
    _questIds.push_back(quest->QuestId);
    const auto make =
        std::ranges::find_if(quest->Tasks, [](auto& task) { return task->Type == QuestConstant::TASK_TYPE_MAKE; });
    if (seriesType.empty() && make != quest->Tasks.end())
      seriesType = (*make)->Code.starts_with("cooking_") ? "cooking" : "craft";
    _seriesTypes.push_back(seriesType);
  }
  _pageView->PageList.resize(list.size() + 1);
  AddIcons(now);
  ShowTitle(list);
  ShowTerm(list.empty() ? nullptr : quests->Term,
           Label() == QuestLabel::Archive ? std::move(onTimeUp) : Callback<void()>());
  UpdatePresentChance(*quests);
  UpdateCurrentIcon(now, quests->Total, false);
  _making = Start(*this, MakePages());
  return now == _currentStep ? std::nullopt : std::optional(now);
}

/// Creates the icons. Reuses them if the former series had as many steps.
void QuestWindow::AddIcons(int now) {
  constexpr float STRIP_HEIGHT = 100;
  if (_stepIconList.size() == _questIds.size() + 1) {
    for (auto& icon : _stepIconList) {
      icon->UnsetPresentChanceTarget();
      icon->Unselect(true);
    }
    return _stepView->SetHorizontalScrollPosition(0);
  }
  _container->ResetAll();
  _stepIconList.clear();
  auto& top = *_questTopIconViewTemplate->Clone().Get<QuestTopIconView>();
  const bool isEvent = FormatOf(Label()).StepDescription == "EventDescription";
  top.Background().SetImage(QuestSprite(isEvent ? "quest-top-event" : "quest-top-base"));
  top.BackgroundSelected().SetImage(QuestSprite(isEvent ? "quest-top-event-on" : "quest-top-base-on"));
  _stepIconList.push_back(top);
  _container->AddBottom(top);
  if (_questIds.empty()) {
    top.HideSelectIcon();
    top.HideNextLine();
  }
  for (int step = 1; step <= int(_questIds.size()); ++step) AddIcon(step, step < now);
  for (int page = 0; page < int(_stepIconList.size()); ++page) {
    _stepIconList[size_t(page)]->OnTappedHandler = [this, page] { OnClickNavi(page); };
  }
  _questIds.empty() ? _stepView->Lock() : _stepView->UnLock();
  _container->Refresh();
  _stepView->SetViewportSize(_container->Width(), STRIP_HEIGHT, true);
}

/// Adds the icon of a step. Icons lie alternately low and high.
void QuestWindow::AddIcon(int step, bool isDone) {
  auto& icon = *_questStepIconViewTemplate->Clone().Get<QuestStepIconView>();
  const bool isLow = step % 2 == 1;
  if (!isDone) icon.SetStepColor(0xDDDDDD);
  icon.SetStep(step);
  icon.InitNextLineType(!isLow);
  if (step == int(_questIds.size())) icon.HideNextLine();
  _stepIconList.push_back(icon);
  isLow ? _container->AddBottom(icon) : _container->AddMiddle(icon);
}

void QuestWindow::ShowTitle(const DataList<EventData>& list) {
  if (!list.empty()) return SetTitle(list.front()->Title);
  if (!_quests->Term) return;
  const LocalDateTime start = DateTimeUtility::ToJSTDateTimeFromUTCMillisec(_quests->Term->Start);
  const auto day = std::chrono::floor<std::chrono::days>(start);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(start - day);
  SetTitle(StringUtility::join(unsigned(date.month()), "月", unsigned(date.day()), "日 ", int(time.hours().count()),
                               "時", int(time.minutes().count()), "分より開催"));
}

// ---- Pages

/// Creates the pages one at a time, and destroys the old pages first. Each panel uses other frames, so that no frame
/// takes long.
Task<> QuestWindow::MakePages() {
  constexpr int PANELS = 3;
  co_await NextFrame(Label() == QuestLabel::Base ? 2 : Label() == QuestLabel::Event ? 3 : 4);
  TaskPage(_currentStep);
  for (; !_oldPages.empty(); _oldPages.pop_back()) {
    co_await NextFrame(PANELS);
    if (_oldPages.back()) _oldPages.back()->Host().Destroy();
  }
  const int pages = int(_pageView->PageList.size());
  for (int page = 0; page < pages; ++page) {
    if (_pageView->PageList[size_t(page)]) continue;
    co_await NextFrame(PANELS);
    page == 0 ? MakeTopPage() : void(TaskPage(page));
  }
}

void QuestWindow::MakePagesAround(int index) {
  for (const int page : {index - 1, index, index + 1}) page == 0 ? MakeTopPage() : void(TaskPage(page));
}

void QuestWindow::MakeTopPage() {
  auto& place = _pageView->PageList.front();
  if (place) return;
  auto& page = *_topPage->Clone(&_pageView->Host()).Get<QuestTopPage>();
  page.SetPosition(_pageView->Width(), 0);  // outside the visible area, until the pager places it
  page.Initialize(_quests->AnnounceLpCode, _textureLoader);
  place = page;
}

QuestTaskView* QuestWindow::TaskPage(int index) {
  if (index < 1 || index > int(_questIds.size())) return nullptr;
  auto& place = _pageView->PageList[size_t(index)];
  if (place) return static_cast<QuestTaskView*>(place.Get());
  const auto quest = _quests->GetList()[size_t(index - 1)];
  auto& page = *_questTaskViewTemplate->Clone(&_pageView->Host()).Get<QuestTaskView>();
  page.SetPosition(_pageView->Width(), 0);
  const bool unattained = index - 1 > _quests->Step && !quest->IsCleared && !quest->IsNow;
  page.Initialize(_textureLoader, FormatOf(Label()), quest, unattained, _seriesTypes[size_t(index - 1)]);
  page.OnTappedItem = [this](const std::shared_ptr<BaseItemData>& item) { Actions.OnTappedRewardItem(item); };
  page.OnTappedShortcutButton = [this](const std::string& type, const std::string& code, const std::string& series) {
    Actions.OnTappedShortcutButton(type, code, series);
  };
  page.OnTappedRewardsListButton = [this] { Actions.OnTappedRewardsListButton(); };
  page.SetDecoration(_quests->PresentList.empty());
  place = page;
  return &page;
}

int QuestWindow::PageOf(std::string_view questId) const {
  const auto found = std::ranges::find(_questIds, questId);
  return found == _questIds.end() ? 0 : int(found - _questIds.begin()) + 1;
}

void QuestWindow::UpdateArchiveTime(const IQuestData& quests, Callback<void()> onTimeUp) {
  ShowTerm(quests.GetList().empty() ? nullptr : quests.Term, std::move(onTimeUp));
}

void QuestWindow::UpdateTaskData(const std::shared_ptr<IQuestData>& quests) {
  _quests = quests;
  for (const auto& quest : quests->GetList()) {
    const int page = PageOf(quest->QuestId);
    if (page > 0 && _pageView->PageList[size_t(page)]) TaskPage(page)->UpdateTaskData(*quest);
  }
}

void QuestWindow::HideTaskHint() {
  for (size_t i = 1; i < _pageView->PageList.size(); ++i) {
    if (_pageView->PageList[i]) static_cast<QuestTaskView&>(*_pageView->PageList[i]).HideHint();
  }
}

// ---- Bonus rewards

static bool IsCurrent(const std::shared_ptr<PresentchanceData>& chance) { return chance->Status == "current"; }

void QuestWindow::UpdatePresentChance(const IQuestData& quests) {
  _questPresentchanceView->Hide();
  const auto& chances = quests.PresentList;
  const bool hasCurrent = std::ranges::any_of(chances, IsCurrent);
  bool isShown = false;
  for (const auto& chance : chances) {
    const int page = PageOf(chance->QuestId);
    if (page > 0) _stepIconList[size_t(page)]->SetPresentChanceTarget(chance->Status, chance->Type);
    if (isShown || page < _currentStep) continue;
    isShown = true;
    _questPresentchanceView->UpdateData(
        chance, {_playingStep, page, _currentStep, chance == chances.back(), hasCurrent}, false);
  }
}

void QuestWindow::ShowPresentChance(int index, const IQuestData& quests, bool doMotion) {
  const auto& chances = quests.PresentList;
  const bool hasCurrent = std::ranges::any_of(chances, IsCurrent);
  for (const auto& chance : index > 0 ? chances : DataList<PresentchanceData>()) {
    const int page = PageOf(chance->QuestId);
    if (page < index || (page > index && chance->Status == "finished")) continue;
    const QuestPresentchanceView::StepState place{_playingStep, page, _currentStep, chance == chances.back(),
                                                  hasCurrent};
    return _questPresentchanceView->UpdateData(chance, place, doMotion);
  }
  _questPresentchanceView->UpdateData(nullptr, {}, false);
}

REGISTER_COMPONENT(QuestTopPage);
REGISTER_COMPONENT(QuestWindow);

}  // namespace Halvo
