#pragma once
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Explains, asks and confirms each step of linking a garden to the player's account with the maker of the phone. It
/// only asks: whoever shows it does what the player has chosen.
class AccountLinkPopup final : public BaseUIComponent {
 public:
  using Action = Callback<void()>;
  Callback<void(bool overwrite, Action completeHandler)> OnPrepare;
  Action OnMigration, OnCreateNewUserIgnoreMigration, OnClose;

  // With showDescriptionFromSetting those who decline learn where they can still do it.
  void ShowDescription(bool showDescriptionFromSetting, Action selectedActionHandler, bool showLockImage);
  void ShowComfirmOverwritePrepare(Action selectedActionHandler, bool showLockImage);
  void ShowComfirmOverwriteMigration(bool showDescriptionFromSetting, bool showLockImage);
  void ShowComfirmMigration(bool showDescriptionFromSetting, Action cancelHandler, bool showLockImage);
  void ShowNeedPrepare(bool showLockImage);
  void ShowCompletePrepare(Action onClose, bool showLockImage);
  void ShowCompleteMigration(Action onClose, bool showLockImage);
  void ShowDescriptionFromSetting(Action onClose, bool showLockImage);
  YRThickButton& CloseButton() const { return *_closeButton; }
  /// While the first choice is carried out there is no second one.
  void SetBusy(bool isBusy);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("lockImage", _lockImage, Optional);
    FIELDS(field, _descriptionText, _excuteButton, _closeButton);
  }

 private:
  void Ask(std::string question, std::string yes, Action onYes, std::string no, Action onNo, bool showLockImage);
  void Tell(std::string news, Action onClose, bool showLockImage);
  void OnShow(std::string text, std::string close, Action onClose, bool showLockImage);
  /// Closes, and then does this.
  Action Closing(Action then) const;
  Action Declining(bool showDescriptionFromSetting, Action then, bool showLockImage);

  WeakRef<YRImage> _lockImage;
  WeakRef<YRText> _descriptionText;
  WeakRef<YRThickButton> _excuteButton, _closeButton;
};

}  // namespace Halvo
