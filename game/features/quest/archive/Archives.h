#pragma once
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/archive/ArchiveDialogs.h"
#include "game/features/quest/archive/ArchiveListView.h"

namespace Halvo {

/// Past events. Players reopen them for some days, for gems or time sand. When the days are over, they can buy more or
/// close the event.
class Archives final : public QuestSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void OnArchiveTimeUp() { OnCheckArchiveTimeUp(); }
  /// Closes all dialogs above the panels.
  void CloseWindows();
  void Close();

  void Describe(auto& field) {
    QuestSubPresenter::Describe(field);
    FIELDS(field, _panels, _archiveListView, _archiveEntryView, _archiveContinueView, _archiveEntryConfirmView,
           _archiveEndView, _archiveAttentionView);
  }

 private:
  using Conditions = std::shared_ptr<ArchiveConditionGetData>;

  void OnInitialize() override;
  void PrepareWindows();
  void OnBindUpdateUserStatus(const UserStatusData& status);

  // ---- Panels
  void OpenArchivePanel();
  void OpenArchiveListPanel();
  void OnTappedArchiveButton();
  Task<> LoadArchiveList();
  void ShowArchiveListPanel();

  // ---- Opening a past event
  void OnTappedArchiveItem(const AreaMapInfoData& event);
  bool WasAskedJustNow() const;
  /// Returns null if the last request was less than about a second ago.
  Task<Conditions> RequestArchiveConditionGet(std::string eventId);
  Task<> ShowArchiveEntryView(std::string eventId);
  void ShowOffer(ArchiveOfferView& offer, Conditions conditions, ScreenLock lock);
  void HideOffer(bool doMotion);
  void Confirm(ArchiveOrder order, bool isContinue);
  Task<> RequestArchiveOpen(ArchiveOrder order);
  void OnArchiveOpen() const;
  void ShowDedazavShop();

  // ---- End of a past event, see ArchiveEnds.cpp
  void OnCheckArchiveTimeUp();
  bool IsTimeUp() const;
  Task<> AskAboutEnd();
  bool IsWayFree();
  Task<> OfferMoreDays(std::string eventId);
  /// Shows the closing dialog if all steps are cleared. Returns whether it did.
  bool ShowEndIfCleared();
  void ShowArchiveEndView(const std::string& title, ArchiveEndReason end);
  Task<> RequestArchiveClose();

  void ShowAttention();
  void OpenFirstArchiveAttentionView();

  WeakRef<QuestPanels> _panels;
  WeakRef<ArchiveListView> _archiveListView;
  WeakRef<ArchiveEntryView> _archiveEntryView;
  WeakRef<ArchiveContinueView> _archiveContinueView;
  WeakRef<ArchiveConfirmView> _archiveEntryConfirmView;
  WeakRef<ArchiveEndView> _archiveEndView;
  WeakRef<ArchiveAttentionView> _archiveAttentionView;
  WeakRef<ArchiveOfferView> _offer;  // dialog that is open, or null
  ScreenLock _offerLock;
  ModalOpener _question, _attention;
  std::optional<double> _lastExcuteArchiveConditionGetCommandTime;
  ScopedSubscription _request;  // requests that are cancelled when the panel closes
  ScopedSubscription _asking;   // waits until the player can be asked about the end
};

}  // namespace Halvo
