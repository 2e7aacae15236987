#pragma once
#include "game/features/quest/QuestSubPresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Keeps the quest data that the server sends, and opens the panels that show it. Only one panel is open at a time.
class QuestPanels final : public QuestSubPresenter {
 public:
  Callback<void()> OnArchiveTimeUp;  // called when the days bought for a past event are over
  Callback<void()> OnSpotChange;
  Callback<void()> OnEventChange;  // also called when only the event's ranking has changed
  Callback<void()> OnRefreshed;    // all requested quest data was received
  Callback<void()> WillClose;      // called even if no panel is open, so that windows above the panels close, too

  void Publish(MethodTable& methods) override;
  /// Opens a panel. Closes it if it is open already.
  void OpenPanel(const std::string& label);
  void CloseQuestView(bool doMotion, bool doResetSelfMode);

  // ---- For the other sub-presenters
  /// Closes the open panel and makes `label` the current one. Returns false if `label` was the open panel, which is
  /// then only closed.
  bool TogglePanel(const std::string& label);
  /// Animates the ranking's bookmark back to its normal size if `panel` has replaced the ranking.
  void ShrinkRankingButton(QuestTabPanel& panel) const;
  /// Shows the steps of a series and animates the progress made since the panel was last open.
  void ShowSeries(const std::string& label);
  /// Shows the bookmarks of the event and its ranking if these exist now.
  void InitializeTab(QuestTabPanel& panel) const;
  /// Fills a series' window with new data, and discards progress that was not animated yet.
  void RefreshWindow(const std::string& label, Callback<void()> onTimeUp = {});
  int SeriesNumber() const;

 private:
  void OnInitialize() override;

  // ---- Data from the server
  void OnRequestInformationGet(const std::shared_ptr<InformationGetData>& data);
  void OnRequestPresentchanceList(const std::shared_ptr<InformationEventData>& event);
  void TakeEvent(const std::shared_ptr<InformationEventData>& event);
  void TakeArchive(const std::shared_ptr<InformationArchiveData>& archive);
  void TakeSpots(const std::shared_ptr<InformationSpotData>& spots);
  void KeepEvent(const std::shared_ptr<InformationEventData>& event);
  void TakeStory(const std::shared_ptr<InformationBaseData>& story);
  void UpdateTabs();
  void MemCleanWindow();

  // ---- Progress since the panel was last open
  void UpdateStackData(const std::string& label);
  void StepUpMotion(const std::string& label, int before);

  // ---- Parts of the panels
  void ShowRewardsList();
  void UpdatePresentChance(int page, bool doMotion);

  // ---- Values that other scenes ask for
  void PublishAnswers(MethodTable& methods);
  DataList<EventTaskData> TasksOfNow(const std::string& type) const;

  ModalOpener _rewards;
  bool _hasReplaced = false;  // the open panel has replaced another one
};

}  // namespace Halvo
