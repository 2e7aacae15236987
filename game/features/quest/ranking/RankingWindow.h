#pragma once
#include "game/features/quest/QuestTabPanel.h"
#include "game/features/quest/ranking/RankingGroupViews.h"
#include "game/features/quest/ranking/RankingMessageView.h"
#include "game/features/quest/ranking/RankingOverallViews.h"
#include "game/features/quest/ranking/RankingResultView.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// The player's own, or null.
std::shared_ptr<RankingGetRankData> OwnRank(const RankingGetData& data, std::string_view selfCode);

/// The panel of the event's ranking: a tab for all players and one for the player's group. Below them lies one view,
/// or a message, or nothing.
class RankingWindow final : public QuestTabPanel {
 public:
  static constexpr const char *OVERALL = "overall", *GROUP = "group";

  Callback<void(const std::string& tab)> OnSelectTab;
  Callback<void()> OnTimeUp;  // the ranking that is shown has ended

  YRThickButton& FaqButton() const { return *_faqButton; }
  RankingOverallRunningView& OverallRunningView() const { return *_overallRunningView; }
  RankingResultView& ResultView() const { return *_resultView; }
  RankingOverallRewardListView& OverallRewardList() const { return *_overallRewardList; }

  void Initialize(WeakRef<ITextureLoader> loader) override;

  // ---- what a tab shows, which is the present one from then on
  void ShowData(const std::string& tab, const std::shared_ptr<RankingGetData>& data, const std::string& selfCode);
  void ShowOverallRewardList(const RankingRewardListData& data, bool showBackButton);
  void ShowGroupRewardList(const RankingRewardListData& data);
  void ShowErrorMode(const std::string& tab) { ShowOnly(tab, nullptr); }

  // ---- a balloon over the tab of the group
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
  std::shared_ptr<RankingGetData> _overallData, _groupData;  // with which the standings were filled
};

}  // namespace Halvo
