#pragma once
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Dialogs for linking a garden to the player's account with the maker of the phone: explanations, questions and
/// confirmations. The caller carries out what the player chooses.
class AccountLinkPopup final : public BaseUIComponent {
 public:
  using Action = Callback<void()>;
  Callback<void(bool overwrite, Action completeHandler)> OnPrepare;
  Action OnMigration, OnCreateNewUserIgnoreMigration, OnClose;

  // With `showDescriptionFromSetting`, players who decline are shown where they can link the garden later.
  void ShowDescription(bool showDescriptionFromSetting, Action selectedActionHandler, bool showLockImage);
  void ShowComfirmOverwritePrepare(Action selectedActionHandler, bool showLockImage);
  void ShowComfirmOverwriteMigration(bool showDescriptionFromSetting, bool showLockImage);
  /// Asks before a garden that is fetched by its ID replaces the one on this phone.
  void ShowComfirmOverwriteById(Action onMigrate, bool showLockImage);
  void ShowComfirmMigration(bool showDescriptionFromSetting, Action cancelHandler, bool showLockImage);
  void ShowNeedPrepare(bool showLockImage);
  void ShowCompletePrepare(Action onClose, bool showLockImage);
  void ShowCompleteMigration(Action onClose, bool showLockImage);
  void ShowDescriptionFromSetting(Action onClose, bool showLockImage);
  YRThickButton& CloseButton() const { return *_closeButton; }
  /// Disables the buttons while the player's choice is being carried out.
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
  /// Returns an action that closes the dialog and then calls `then`.
  Action Closing(Action then) const;
  Action Declining(bool showDescriptionFromSetting, Action then, bool showLockImage);

  WeakRef<YRImage> _lockImage;
  WeakRef<YRText> _descriptionText;
  WeakRef<YRThickButton> _excuteButton, _closeButton;
};

}  // namespace Halvo
