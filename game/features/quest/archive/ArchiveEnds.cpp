// End of a past event. The player is asked about it as soon as no other screen is open.
#include "game/core/services/ModeUtility.h"
#include "game/features/quest/archive/ArchiveTerms.h"
#include "game/features/quest/archive/Archives.h"

namespace Halvo {

/// Checks whether the days are over. Locked while it runs, because closing a panel calls it again.
void Archives::OnCheckArchiveTimeUp() {
  const auto& event = Model().ArchiveData;
  if (_isLockCheckArchiveTimeUp || _offer == WeakRef<ArchiveOfferView>(_archiveContinueView) || !event) return;
  if (!event->Term || !HasEnded(*event->Term)) return;
  _isLockCheckArchiveTimeUp = true;
  if (IsWayFree() && !ShowEndIfCleared()) _request = Start(*this, OfferMoreDays(event->EventId));
  _isLockCheckArchiveTimeUp = false;
}

bool Archives::IsWayFree() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  const bool isQuestOpen = mode == SelectMode::Information && !Model().CurrentType.empty();
  if (mode != SelectMode::Normal && !isQuestOpen) return false;
  if (isQuestOpen) _panels->CloseQuestView(false, true);
  if (!Ask(ProjectScene::Area(), "IsEndAreaEnterProcess", false)) return false;
  const ProjectScene* const others[]{&ProjectScene::CookingBook(), &ProjectScene::CraftBook(),
                                     &ProjectScene::Setting(),     &ProjectScene::Profile(),
                                     &ProjectScene::Dressup(),     &ProjectScene::Faq(),
                                     &ProjectScene::Bbs(),         &ProjectScene::DedazavShop(),
                                     &ProjectScene::Fishing(),     &ProjectScene::FishingInformationUI()};
  return std::ranges::none_of(others, [this](auto* scene) { return Ask(*scene, "IsOpen", false); });
}

/// Offers more days. When several screens close at once, each of them calls this, so wait out the pause between two
/// requests.
Task<> Archives::OfferMoreDays(std::string eventId) {
  if (WasAskedJustNow()) {
    while (WasAskedJustNow()) co_await Seconds(0.2);
    if (!IsWayFree()) co_return;
  }
  const Conditions conditions = co_await RequestArchiveConditionGet(std::move(eventId));
  if (!conditions) co_return;
  if (conditions->Current) {
    if (conditions->Term && HasEnded(*conditions->Term))
      ShowArchiveEndView(conditions->Title, ArchiveEndReason::PeriodOver);
  } else if (conditions->IsFirst) {
    PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
  } else {
    _archiveContinueView->UpdateData(*conditions);
    ShowOffer(*_archiveContinueView, conditions, ScreenLock(SceneCanvas::Quest::Base, ModalOpener::DIM));
  }
}

bool Archives::ShowEndIfCleared() {
  const auto& event = Model().ArchiveData;
  if (!event || event->List.empty() || !event->List.back()->IsCleared) return false;
  ShowArchiveEndView(event->List.back()->Title, ArchiveEndReason::Cleared);
  return true;
}

void Archives::ShowArchiveEndView(const std::string& title, ArchiveEndReason end) {
  _archiveEndView->UpdateData(title, end);
  _question.Open(*_archiveEndView, SceneCanvas::Quest::Front);
}

Task<> Archives::RequestArchiveClose() {
  const LoadingScreenLock waiting(Main());
  CloseWindows();
  co_await Send(ArchiveCloseCommand());
  Model().SetArchiveData(nullptr);  // so that the player is not asked to extend it
  _panels->CloseQuestView(false, true);
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
}

}  // namespace Halvo
