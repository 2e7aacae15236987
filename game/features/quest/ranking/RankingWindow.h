#pragma once
#include "game/features/quest/QuestTabPanel.h"
#include "game/features/quest/ranking/RankingGroupViews.h"
#include "game/features/quest/ranking/RankingMessageView.h"
#include "game/features/quest/ranking/RankingOverallViews.h"
#include "game/features/quest/ranking/RankingResultView.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Returns the player's own entry, or null.
std::shared_ptr<RankingGetRankData> OwnRank(const RankingGetData& data, std::string_view selfCode);

/// Panel of the event's ranking, with a tab for all players and one for the player's group. Shows one view at a time:
/// standings, result, rewards or a message.
class RankingWindow final : public QuestTabPanel {
 public:
  static constexpr const char *OVERALL = "overall", *GROUP = "group";

  Callback<void(const std::string& tab)> OnSelectTab;
  Callback<void()> OnTimeUp;  // called when the ranking that is shown has ended

  YRThickButton& FaqButton() const { return *_faqButton; }
  RankingOverallRunningView& OverallRunningView() const { return *_overallRunningView; }
  RankingResultView& ResultView() const { return *_resultView; }
  RankingOverallRewardListView& OverallRewardList() const { return *_overallRewardList; }

  void Initialize(WeakRef<ITextureLoader> loader) override;

  // ---- Contents. Each function also selects the tab
  void ShowData(const std::string& tab, const std::shared_ptr<RankingGetData>& data, const std::string& selfCode);
  void ShowOverallRewardList(const RankingRewardListData& data, bool showBackButton);
  void ShowGroupRewardList(const RankingRewardListData& data);
  void ShowErrorMode(const std::string& tab) { ShowOnly(tab, nullptr); }

  // ---- Balloon above the group's tab
  void SetGroupRequiredPointBalloon(int32_t requiredPoint);
  void SetGroupStartBalloon() { ShowGroupBalloon("はじまったよ！"); }
  void HideGroupBalloon() { _groupRankingStartBalloon->Hide(); }

  void Describe(auto& field) {
    QuestTabPanel::Describe(field);
    FIELDS(field, _tabsView, _faqButton, _disableContainer, _overallRunningView, _groupRunningView, _resultView,
           _overallRewardList, _groupRewardList, _groupRankingStartBalloon, _groupRankingStartBalloonText);
  }

 private:
  void ShowOnly(const std::string& tab, BaseUIComponent* view);
  void ShowStandings(const std::string& tab, const std::shared_ptr<RankingGetData>& data, const std::string& selfCode);
  void ShowGroupBalloon(std::string text);

  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<YRThickButton> _faqButton;
  WeakRef<RankingMessageView> _disableContainer;
  WeakRef<RankingOverallRunningView> _overallRunningView;
  WeakRef<RankingGroupRunningView> _groupRunningView;
  WeakRef<RankingResultView> _resultView;
  WeakRef<RankingOverallRewardListView> _overallRewardList;
  WeakRef<RankingGroupRewardListView> _groupRewardList;
  WeakRef<YRImage> _groupRankingStartBalloon;
  WeakRef<YRText> _groupRankingStartBalloonText;
  std::shared_ptr<RankingGetData> _overallData, _groupData;  // last standings that were shown
};

}  // namespace Halvo
