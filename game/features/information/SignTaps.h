#pragma once
#include "game/features/information/InformationSubPresenter.h"

namespace Halvo {

/// Opens the screen of an icon when it is clicked, and closes it at the second click.
class SignTaps final : public InformationSubPresenter {
 public:
  void Bind();
  void Publish(MethodTable& methods) override;

 private:
  void OnTapped(InformationIconKind sign);
  void OnTouched(InformationIconKind sign, bool isEnter);
  /// Returns false if there is no story to show.
  bool OpenBase();
  void OpenBbs();
  /// Opens what the event's icon stands for now: quests, ranking or the list of past events. Closes it if it is open.
  void OpenQuestWindow();
  void Release(InformationIconKind sign);
  void ExplainLock(InformationIconKind sign);
  void ClosePanels();
  void HideAllLockBalloon(bool isSelf);
  /// Hides a message of the server and reports it as seen.
  void MarkNoticeSeen(InformationIconKind sign,
                      std::shared_ptr<NotificationBadgeData> NotificationInformationUIData::*notice);
  void ChangeSelectIcon(const std::string& key, bool isSelect, bool isEffect);
};

}  // namespace Halvo
