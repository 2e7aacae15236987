#pragma once
#include "game/features/quest/QuestSubPresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Quests that one server reply has cleared, with what their celebration needs to know.
struct ClearedQuests {
  double StartDelay = 0;
  const ProjectScene* ScreenToClose = nullptr;  // must have closed before the celebration starts; may be null
  bool IsEnteringArea = false;                  // the player is still on the way into an area
  bool IsSeriesComplete = false;                // the last step of a series was cleared
  bool IsBase = false, IsEvent = false, IsSpot = false, IsTutorialEnd = false;
  std::string PresentChanceType;
  std::string PastEvent;  // title of a past event that is finished now; empty if none is
  DataList<DropData> Drops;
  DataList<QuestCompleteData> Stories;
  DataList<SpotQuestData> Spots;
  std::shared_ptr<QuestCinemaData> Cinema;

  /// Returns whether no quest is to be celebrated. `Cinema` may still hold a film that is to be played.
  bool IsEmpty() const { return !IsBase && !IsEvent && !IsSpot; }
};

/// Celebrates cleared quests: a label drops in, the avatar cheers, and the rewards burst out of a gift box. Plays the
/// film of a story step before or after that.
class QuestClear final : public QuestSubPresenter {
 public:
  Callback<void()> CloseQuestView;

  void Publish(MethodTable& methods) override;
  void Celebrate(ClearedQuests quests);
  /// Called when the quest data that the celebration has requested is up to date.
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

  int _playing = 0;  // number of celebrations that are running
  bool _isWaitLevelUp = false, _isPlayCinema = false, _isWaitUpdateInfo = false;
};

}  // namespace Halvo
