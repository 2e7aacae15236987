#pragma once
// Windows that any scene may need. CommonUIPresenter binds their buttons.
#include "engine/scene/Layout.h"
#include "game/avatar/AvatarView.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

struct AvatarData;
struct PcMigrateCompleteData;
struct UserLevelupData;

/// Says that the connection was lost, with a button to reload.
struct ReloadView final : BaseUIComponent {
  WeakRef<YRThickButton> ReloadButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ReloadButton);
  }
};

/// Buttons for players who wait for the content host.
struct SilenceView final : BaseUIComponent {
  WeakRef<YRThickButton> RepeatButton, CancelButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, RepeatButton, CancelButton);
  }
};

/// Says that the servers are under maintenance.
struct MaintenanceView final : BaseUIComponent {
  WeakRef<YRThickButton> BlogButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, BlogButton);
  }
};

/// Says that the account was suspended, with a link to the help pages.
struct AccountStoppedView final : BaseUIComponent {
  WeakRef<YRThickButton> FaqButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton);
  }
};

/// Says that the player must install an update.
struct ForceUpdateWindow final : BaseUIComponent {
  WeakRef<YRThickButton> ExecuteButton;
  WeakRef<YRBaseButton> UpdateManualButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ExecuteButton, UpdateManualButton);
  }
};

/// Lists the ways to get help.
struct InquiryView final : BaseUIComponent {
  WeakRef<YRThickButton> FaqButton, MailButton, BlogButton, CloseButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton, MailButton, BlogButton, CloseButton);
  }
};

/// Asks before a large download.
struct ResourceDownLoadConfirmWindow final : BaseUIComponent {
  WeakRef<YRThickButton> ExecuteButton, CancelButton;
  void UpdateSize(std::string_view size);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _sizeText, ExecuteButton, CancelButton);
  }

 private:
  WeakRef<YRText> _sizeText;
};

/// Says that the device doesn't meet the requirements.
struct SystemRequirementsAlertWindow final : BaseUIComponent {
  WeakRef<YRThickButton> DetailButton, AgreeButton;
  /// Shows which requirements this device doesn't meet.
  void UpdateText();
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reasonText, _descriptionText, DetailButton, AgreeButton);
  }

 private:
  WeakRef<YRText> _reasonText, _descriptionText;
};

/// Congratulates the player on a new garden level, with the player's avatar.
struct LevelUpView final : BaseUIComponent {
  WeakRef<YRThickButton> CloseButton;
  /// Starts loading the avatar, so that it is ready when the window opens.
  void PrepareAvatar(std::shared_ptr<AvatarData> avatarData);
  void UpdateData(const UserLevelupData& data, std::shared_ptr<AvatarData> avatarData);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _levelText, CloseButton, _avatarContainer, _updateStaminaView, _updateStaminaText);
  }

 private:
  Task<> CreateAvatar(std::shared_ptr<AvatarData> avatarData);
  Task<> ShowAvatar();

  WeakRef<YRText> _levelText, _updateStaminaText;
  WeakRef<BaseUIComponent> _avatarContainer;
  WeakRef<YRImage> _updateStaminaView;
  WeakRef<AvatarView> _avatar;  // loaded before the window opens
  ScopedSubscription _creation, _showing;
};

/// Row with an item that was transferred from the PC version.
struct PCItemTransferItem final : BaseUIComponent {
  void UpdateData(const std::string& name, int quantity);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _quantityText);
  }

 private:
  WeakRef<YRText> _nameText, _quantityText;
};

/// Lists everything that was transferred from the PC version.
struct PCItemTransferView final : BaseUIComponent {
  WeakRef<YRThickButton> CloseButton, CancelButton, DetailLinkButton;
  void Initialize();
  void UpdateData(const PcMigrateCompleteData& data);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CloseButton, _itemTotalText, _itemScroll, _divurTotalText, _divurIcon, _exchangefleurBackground,
           CancelButton, DetailLinkButton);
    field("item", _itemTemplate);
  }

 private:
  WeakRef<YRText> _itemTotalText, _divurTotalText;
  WeakRef<YRScroll> _itemScroll;
  WeakRef<YRVerticalLayout> _itemScrollContainer;
  WeakRef<YRImage> _divurIcon, _exchangefleurBackground;
  std::shared_ptr<Template> _itemTemplate;
};

}  // namespace Halvo
