#pragma once
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/ranking/RankingWindow.h"
#include "game/framework/ModalOpener.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// Ranking of the event: its panel, the invitations to take part, and the certificate at the end.
class QuestRanking final : public QuestSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  /// Discards the standings if the event or the state of its ranking has changed.
  void OnEventChange();
  /// Closes the certificate, and stops loading the tab that was requested.
  void OnClose();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _panels, _shareView);
    field("window", _windowTemplate);
  }

 private:
  /// Standings of all players, or of the player's group.
  struct Standings {
    std::shared_ptr<RankingGetData> Data;
    std::shared_ptr<RankingRewardListData> Rewards;
    bool IsFresh = false;
    ScopedSubscription Ages;
  };

  void OnInitialize() override;
  RankingWindow& Window();
  Standings& Of(std::string_view tab) { return tab == RankingWindow::GROUP ? _group : _overall; }
  bool IsOpen() const { return Model().CurrentType == QuestLabel::Ranking; }
  bool IsAnnounced() const { return Model().EventData && Model().EventData->Status == "notice"; }
  std::string SelfCode() const;

  // ---- Panel
  void OpenRankingPanel();
  Task<> Open();
  void ShowRankingView();
  /// Loads and shows a tab. Cancels the tab that is still loading.
  void ShowTab(const std::string& tab) { _showing = Start(*this, Show(tab)); }
  Task<> Show(std::string tab);
  Task<> ShowAllRewards();
  void ShowRewards(const std::string& tab);
  void ShowStandings(const std::string& tab);

  // ---- Loading
  /// Requests the standings, unless they are up to date.
  Task<> Learn(std::string tab);
  Task<> LearnRewards(std::string tab);
  bool HasGoneOn(std::string_view tab);
  /// Waits until the shown phase of the ranking is over, and then loads the tab again. Ends when the panel closes.
  Task<> AskAgain();
  void Forget();

  // ---- Balloons that invite the player
  Task<> UpdateBalloons();
  void UpdateGroupBalloon();
  /// Returns nothing if the player already takes part, or the group ranking has begun.
  std::optional<int32_t> PointsToJoin() const;

  // ---- Certificate
  void ShowShareView();
  void HideShareView();
  Task<> SaveRankingResultImage();
  Task<> ShareRankingResultImage();

  WeakRef<QuestPanels> _panels;
  WeakRef<RankingShareView> _shareView;
  std::shared_ptr<Template> _windowTemplate;
  WeakRef<RankingWindow> _window;  // null until the panel is opened for the first time
  Standings _overall, _group;
  std::string _tab = RankingWindow::OVERALL;
  std::string _eventId, _eventState;  // event and ranking phase that the standings belong to
  int32_t _selfRankingPoint = 0;
  ScopedSubscription _showing, _balloons, _refresh;
  ModalOpener _sharing;
  std::shared_ptr<ShareGetData> _shareData;
};

}  // namespace Halvo
