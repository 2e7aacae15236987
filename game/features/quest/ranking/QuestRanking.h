#pragma once
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/ranking/RankingWindow.h"
#include "game/framework/ModalOpener.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// The ranking of the event: its panel, what is known of who has most points, and the certificate at its end.
class QuestRanking final : public QuestSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  /// It may be another one, or have gone on.
  void OnEventChange();
  /// What lies over the panel goes, and nobody waits for what was to come.
  void OnClose();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _panels, _shareView);
    field("window", _windowTemplate);
  }

 private:
  /// What the server has said of all players, or of the player's group.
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

  // ---- the panel
  void OpenRankingPanel();
  Task<> Open();
  void ShowRankingView();
  /// The newest one counts.
  void ShowTab(const std::string& tab) { _showing = Start(*this, Show(tab)); }
  Task<> Show(std::string tab);
  Task<> ShowAllRewards();
  void ShowRewards(const std::string& tab);
  void ShowStandings(const std::string& tab);

  // ---- what is known
  /// Asks the server if need be.
  Task<> Learn(std::string tab);
  Task<> LearnRewards(std::string tab);
  bool HasGoneOn(std::string_view tab);
  /// Once what is shown has, while somebody looks on.
  Task<> AskAgain();
  void Forget();

  // ---- balloons that invite
  Task<> UpdateBalloons();
  void UpdateGroupBalloon();
  /// None if the group has begun, or the player is in it.
  std::optional<int32_t> PointsToJoin() const;

  // ---- the certificate
  void ShowShareView();
  void HideShareView();
  Task<> SaveRankingResultImage();
  Task<> ShareRankingResultImage();

  WeakRef<QuestPanels> _panels;
  WeakRef<RankingShareView> _shareView;
  std::shared_ptr<Template> _windowTemplate;
  WeakRef<RankingWindow> _window;  // from the first opening on
  Standings _overall, _group;
  std::string _tab = RankingWindow::OVERALL;
  std::string _eventId, _eventState;  // to which they belong
  int32_t _selfRankingPoint = 0;
  ScopedSubscription _showing, _balloons, _askingAgain;
  ModalOpener _sharing;
  std::shared_ptr<ShareGetData> _shareData;
};

}  // namespace Halvo
