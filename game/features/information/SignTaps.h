#pragma once
#include "game/features/information/SignTopic.h"

namespace Halvo {

/// Where each sign leads. A second tap closes what the first has opened.
class SignTaps final : public SignTopic {
 public:
  void Bind();
  void Publish(Calls& calls) override;

 private:
  void OnTapped(Sign sign);
  void OnTouched(Sign sign, bool isEnter);
  /// False if there is no story to be shown.
  bool OpenBase();
  void OpenBbs();
  /// What an event's sign stands for, unless something of it is open.
  void OpenQuestWindow();
  void Release(Sign sign);
  void ShowWhyLocked(Sign sign);
  void ClosePanels();
  void HideAllLockBalloon(bool isSelf);
  /// The server hears that the player has looked.
  void TakeNotice(Sign sign, std::shared_ptr<NotificationBadgeData> NotificationInformationUIData::*notice);
  void ChangeSelectIcon(const std::string& key, bool isSelect, bool isEffect);
};

}  // namespace Halvo
