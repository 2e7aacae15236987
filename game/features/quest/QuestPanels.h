#pragma once
#include "game/features/quest/QuestSubPresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Takes in all that there is to do, and opens the panels that show it, one at a time.
class QuestPanels final : public QuestSubPresenter {
 public:
  Callback<void()> OnArchiveTimeUp;  // the days for which a past event was opened are over
  Callback<void()> OnSpotChange;
  Callback<void()> OnEventChange;  // for its ranking
  Callback<void()> OnRefreshed;    // everything is up to date
  Callback<void()> WillClose;      // also when none is open: what lies over the panels goes

  void Publish(MethodTable& methods) override;
  /// The same label again closes it.
  void OpenPanel(const std::string& label);
  void CloseQuestView(bool doMotion, bool doResetSelfMode);

  // ---- for panels of other topics
  /// Closes what is open, and the notices beside it. False: it was this one, and the player has closed it.
  bool TogglePanel(const std::string& label);
  /// The ranking's bookmark shrinks if this panel has taken its place.
  void ShrinkRankingButton(QuestTabPanel& panel) const;
  /// Shows the steps, and what has happened since the last time.
  void ShowSeries(const std::string& label);
  /// Its bookmarks, by what there is now.
  void InitializeTab(QuestTabPanel& panel) const;
  /// A new series, or only news of the one that is shown.
  void RefreshWindow(const std::string& label, Callback<void()> onTimeUp = {});
  int SeriesNumber() const;

 private:
  void OnInitialize() override;

  // ---- what comes in
  void OnRequestInformationGet(const std::shared_ptr<InformationGetData>& data);
  void OnRequestPresentchanceList(const std::shared_ptr<InformationEventData>& event);
  void TakeEvent(const std::shared_ptr<InformationEventData>& event);
  void TakeArchive(const std::shared_ptr<InformationArchiveData>& archive);
  void TakeSpots(const std::shared_ptr<InformationSpotData>& spots);
  void KeepEvent(const std::shared_ptr<InformationEventData>& event);
  void TakeStory(const std::shared_ptr<InformationBaseData>& story);
  void UpdateTabs();
  void MemCleanWindow();

  // ---- what has happened since a panel was shown
  void UpdateStackData(const std::string& label);
  void StepUpMotion(const std::string& label, int before);

  // ---- on the panels
  void ShowRewardsList();
  void UpdatePresentChance(int page, bool doMotion);

  // ---- answers
  void PublishAnswers(MethodTable& methods);
  DataList<EventTaskData> TasksOfNow(const std::string& type) const;

  ModalOpener _rewards;
  bool _hasReplaced = false;  // the panel that is open has taken another one's place
};

}  // namespace Halvo
