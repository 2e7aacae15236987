#include "game/features/quest/ranking/RankingWindow.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

std::shared_ptr<RankingGetRankData> OwnRank(const RankingGetData& data, std::string_view selfCode) {
  const auto own =
      std::ranges::find(data.Ranking, selfCode, [](auto& rank) { return std::string_view(rank->UserCode); });
  return own == data.Ranking.end() ? nullptr : *own;
}

void RankingWindow::Initialize(WeakRef<ITextureLoader> loader) {
  QuestTabPanel::Initialize(loader);
  const auto pictures = std::make_shared<RankingPictures>(
      loader, Callback<void(const RankingPictures::Item&)>(
                  *this, [this](const RankingPictures::Item& item) { Actions.OnTappedRewardItem(item); }));
  _overallRunningView->Initialize(pictures);
  _groupRunningView->Initialize(pictures);
  _resultView->Initialize(pictures);
  _overallRewardList->Initialize(pictures);
  _groupRewardList->Initialize(pictures);

  OrderedMap<std::string> titles;
  titles[OVERALL] = "全体ランキング";
  titles[GROUP] = "グループランキング";
  _tabsView->SetTabList(titles);
  _tabsView->OnSelectTab = [this](const std::string& tab, const std::string&) { OnSelectTab(tab); };
  ShowErrorMode(OVERALL);
}

void RankingWindow::ShowOnly(const std::string& tab, BaseUIComponent* view) {
  constexpr float WIDTH = 126, SELECTED = 22, OTHER = 20;
  _tabsView->UpdateSelectTab(tab);
  for (const char* const one : {OVERALL, GROUP})
    _tabsView->GetTab(one).SetTitleSize(WIDTH, tab == one ? SELECTED : OTHER);
  ShowTerm(nullptr, {});
  const std::initializer_list<BaseUIComponent*> all{_disableContainer.Get(),  _overallRunningView.Get(),
                                                    _groupRunningView.Get(),  _resultView.Get(),
                                                    _overallRewardList.Get(), _groupRewardList.Get()};
  for (BaseUIComponent* const one : all) one == view ? one->Show() : one->Hide();
}

void RankingWindow::ShowData(const std::string& tab, const std::shared_ptr<RankingGetData>& data,
                             const std::string& selfCode) {
  const bool isGroup = tab == GROUP;
  const std::string& state = data->State;
  const auto own = OwnRank(*data, selfCode);
  if (state == "result") {
    if (!own) return ShowErrorMode(tab);
    isGroup ? _resultView->UpdateGroupResultData(*own) : _resultView->UpdateOverallResultData(*own);
    return ShowOnly(tab, _resultView.Get());
  }
  if (state == "running" && (isGroup || (own && own->Point > 0))) return ShowStandings(tab, data, selfCode);

  if (state == "aggregate") _disableContainer->ShowCounting(isGroup, data->Term.get());
  else if (state == "expired" && isGroup) _disableContainer->ShowMissed();
  else if (state == "prepare" && isGroup) _disableContainer->ShowPreparing(data->Term.get());
  else if (state == "running") _disableContainer->ShowInvitation();
  else return ShowErrorMode(tab);
  ShowOnly(tab, _disableContainer.Get());
}

void RankingWindow::ShowStandings(const std::string& tab, const std::shared_ptr<RankingGetData>& data,
                                  const std::string& selfCode) {
  const bool isGroup = tab == GROUP;
  if (isGroup) ShowOnly(tab, _groupRunningView.Get());
  else ShowOnly(tab, _overallRunningView.Get());
  const auto term = data->Term ? data->Term->Ranking : nullptr;
  // The server still sends "running" after the end.
  const bool isOver = term && VeskClock::At(term->End) <= VeskClock::UtcNow();
  ShowTerm(term, isOver ? Callback<void()>() : Callback<void()>([this] { OnTimeUp(); }));
  if (std::exchange(isGroup ? _groupData : _overallData, data) == data) return;  // keeps the scroll position
  if (isGroup) _groupRunningView->UpdateGroupData(*data, selfCode);
  else _overallRunningView->UpdateOverallData(*data, selfCode);
}

void RankingWindow::ShowOverallRewardList(const RankingRewardListData& data, bool showBackButton) {
  _overallRewardList->UpdateData(data, showBackButton);
  ShowOnly(OVERALL, _overallRewardList.Get());
}

void RankingWindow::ShowGroupRewardList(const RankingRewardListData& data) {
  _groupRewardList->UpdateData(data);
  ShowOnly(GROUP, _groupRewardList.Get());
}

// ---- Balloon

void RankingWindow::SetGroupRequiredPointBalloon(int32_t requiredPoint) {
  ShowGroupBalloon(StringUtility::join("あと", std::max(0, requiredPoint), "ptで参加"));
}

void RankingWindow::ShowGroupBalloon(std::string text) {
  constexpr float INSET = 35, TO_THE_LEFT = 2;
  YRText& label = *_groupRankingStartBalloonText;
  YRImage& balloon = *_groupRankingStartBalloon;
  label.SetText(std::move(text)).SetSize(label.TextPreferredWidth() + 2, label.Height());
  balloon.SetSize(label.Width() + INSET, balloon.Height());
  const YRTab& tab = _tabsView->GetTab(GROUP);
  balloon.SetPosition(_tabsView->X() + tab.X() + (tab.Width() - balloon.Width()) / 2 - TO_THE_LEFT, balloon.Y());
  balloon.Show();
}

REGISTER_COMPONENT(RankingWindow);

}  // namespace Halvo
