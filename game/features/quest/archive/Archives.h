#pragma once
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/archive/ArchiveDialogs.h"
#include "game/features/quest/archive/ArchiveListView.h"

namespace Halvo {

/// Past events come back for some days, for gems or for the sand of time. When the days are over, the player can have
/// more of them, or end it.
class Archives final : public QuestSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void OnArchiveTimeUp() { OnCheckArchiveTimeUp(); }
  /// All that lies over the panels.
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

  // ---- panels
  void OpenArchivePanel();
  void OpenArchiveListPanel();
  void OnTappedArchiveButton();
  Task<> LoadArchiveList();
  void ShowArchiveListPanel();

  // ---- to open one
  void OnTappedArchiveItem(const AreaMapInfoData& event);
  bool WasAskedJustNow() const;
  /// Nothing then.
  Task<Conditions> RequestArchiveConditionGet(std::string eventId);
  Task<> ShowArchiveEntryView(std::string eventId);
  void ShowOffer(ArchiveOfferView& offer, Conditions conditions, ScreenLock lock);
  void HideOffer(bool doMotion);
  void Confirm(ArchiveOrder order, bool isContinue);
  Task<> RequestArchiveOpen(ArchiveOrder order);
  void OnArchiveOpen() const;
  void ShowDedazavShop();

  // ---- its end: ArchiveEnds.cpp
  void OnCheckArchiveTimeUp();
  bool IsWayFree();
  Task<> OfferMoreDays(std::string eventId);
  /// True: nobody wants more days of it.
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
  WeakRef<ArchiveOfferView> _offer;  // the one that is open
  ScreenLock _offerLock;
  ModalOpener _question, _attention;
  std::optional<double> _lastExcuteArchiveConditionGetCommandTime;
  bool _isLockCheckArchiveTimeUp = false;
  ScopedSubscription _asking;  // for what a closed panel needs no more
};

}  // namespace Halvo
