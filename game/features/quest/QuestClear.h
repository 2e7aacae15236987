#pragma once
#include "game/features/quest/QuestSubPresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Quests that one server reply has cleared, with what their celebration needs to know.
struct ClearedQuests {
  double Begins = 0;              // on the game's clock; until then the action that has cleared them is shown
  std::string Area;               // where the player was, or was going; the film plays only there
  bool IsSeriesComplete = false;  // the last step of a series was cleared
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
  Task<> CelebrateAll();
  Task<> Direct(ClearedQuests quests);
  Task<std::unique_ptr<Stage>> Enter(double begins);
  bool IsAreaSeen() const;
  Task<> ShowClear(const ClearedQuests& quests, Stage& stage);
  Task<> Refresh(const ClearedQuests& quests, Stage& stage);
  Task<> AwaitInformation(MethodName request);
  Task<> ShowFilm(std::string code);
  Task<> EndTutorial();
  Task<> NotifyAndReport(ClearedQuests quests);
  bool HasFilm(const ClearedQuests& quests, bool isBefore) const;
  std::string CurrentArea() const;
  void ClosePanels() const;
  void CollectDrops() const { Pipe(ProjectScene::GlobalUI(), "CollectAllDrops"); }
  void Report(const ClearedQuests& quests) const;

  std::vector<ClearedQuests> _waiting;
  TaskHandle _celebrating;
  bool _isWaitLevelUp = false, _isPlayCinema = false, _isWaitUpdateInfo = false;
};

}  // namespace Halvo
