#pragma once
#include "game/features/quest/QuestSubPresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// What has been cleared at once, and where the player was then.
struct ClearedQuests {
  double StartDelay = 0;
  const ProjectScene* ScreenToClose = nullptr;  // that must have gone first
  bool IsEnteringArea = false;                  // so must the way into a garden
  bool IsSeriesComplete = false;                // a series is at its end
  bool IsBase = false, IsEvent = false, IsSpot = false, IsTutorialEnd = false;
  std::string PresentChanceType;
  std::string PastEvent;  // the name of one that has come to its end
  DataList<DropData> Drops;
  DataList<QuestCompleteData> Stories;
  DataList<SpotQuestData> Spots;
  std::shared_ptr<QuestCinemaData> Cinema;

  /// Nothing is left to celebrate. Perhaps it was at home, and the film is still to come.
  bool IsEmpty() const { return !IsBase && !IsEvent && !IsSpot; }
};

/// Celebrates the end of a step: the label falls, the player jumps for joy, the presents burst out of their box. Films
/// tell how the story goes on.
class QuestClear final : public QuestSubPresenter {
 public:
  Callback<void()> CloseQuestView;

  void Publish(MethodTable& methods) override;
  void Celebrate(ClearedQuests quests);
  /// What the signs have asked for is there.
  void OnUpdateInformation() { _isWaitUpdateInfo = false; }

 private:
  class Stage;
  Task<> Direct(ClearedQuests quests);
  Task<> AwaitReady(const ClearedQuests& quests);
  Task<> ShowClear(const ClearedQuests& quests, Stage& stage);
  Task<> Refresh(const ClearedQuests& quests, Stage& stage);
  Task<> AwaitInformation(MethodName request);
  Task<> ShowFilm(std::string code);
  Task<> EndTutorial();
  bool HasFilm(const ClearedQuests& quests, bool isBefore) const;
  void ClosePanels() const;
  void CollectDrops() const { Pipe(ProjectScene::GlobalUI(), "CollectAllDrops"); }
  void Report(const ClearedQuests& quests) const;

  int _playing = 0;  // how many run
  bool _isWaitLevelUp = false, _isPlayCinema = false, _isWaitUpdateInfo = false;
};

}  // namespace Halvo
