#pragma once
// The windows that any screen may need. They say what has happened; what their buttons do is bound by the presenter.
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

/// The connection is gone.
struct ReloadView final : BaseUIComponent {
  WeakRef<YRThickButton> ReloadButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ReloadButton);
  }
};

/// The game is being looked after.
struct MaintenanceView final : BaseUIComponent {
  WeakRef<YRThickButton> BlogButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, BlogButton);
  }
};

/// The account may not play. All that is left is to ask why.
struct AccountStoppedView final : BaseUIComponent {
  WeakRef<YRThickButton> FaqButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton);
  }
};

/// This version can't go on.
struct ForceUpdateWindow final : BaseUIComponent {
  WeakRef<YRThickButton> ExecuteButton;
  WeakRef<YRBaseButton> UpdateManualButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ExecuteButton, UpdateManualButton);
  }
};

/// Where help is found.
struct InquiryView final : BaseUIComponent {
  WeakRef<YRThickButton> FaqButton, MailButton, BlogButton, CloseButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton, MailButton, BlogButton, CloseButton);
  }
};

/// Before much is loaded.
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

/// This device is short of something.
struct SystemRequirementsAlertWindow final : BaseUIComponent {
  WeakRef<YRThickButton> DetailButton, AgreeButton;
  /// What this run has found out.
  void UpdateText();
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reasonText, _descriptionText, DetailButton, AgreeButton);
  }

 private:
  WeakRef<YRText> _reasonText, _descriptionText;
};

/// The garden has reached a level, and the player's avatar jumps for joy.
struct LevelUpView final : BaseUIComponent {
  WeakRef<YRThickButton> CloseButton;
  /// Takes a moment, so it begins before the window opens.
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
  WeakRef<AvatarView> _avatar;  // one that waits for the window
  ScopedSubscription _creation, _showing;
};

/// One item that has come over from the computer.
struct PCItemTransferItem final : BaseUIComponent {
  void UpdateData(const std::string& name, int quantity);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _quantityText);
  }

 private:
  WeakRef<YRText> _nameText, _quantityText;
};

/// All that has come over from the computer.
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
