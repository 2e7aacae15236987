#pragma once
#include "game/features/information/InformationSubPresenter.h"

namespace Halvo {

/// Where each sign leads. A second tap closes what the first has opened.
class SignTaps final : public InformationSubPresenter {
 public:
  void Bind();
  void Publish(MethodTable& methods) override;

 private:
  void OnTapped(InformationIconKind sign);
  void OnTouched(InformationIconKind sign, bool isEnter);
  /// False if there is no story to be shown.
  bool OpenBase();
  void OpenBbs();
  /// What an event's sign stands for, unless something of it is open.
  void OpenQuestWindow();
  void Release(InformationIconKind sign);
  void ShowWhyLocked(InformationIconKind sign);
  void ClosePanels();
  void HideAllLockBalloon(bool isSelf);
  /// The server hears that the player has looked.
  void TakeNotice(InformationIconKind sign,
                  std::shared_ptr<NotificationBadgeData> NotificationInformationUIData::*notice);
  void ChangeSelectIcon(const std::string& key, bool isSelect, bool isEffect);
};

}  // namespace Halvo
