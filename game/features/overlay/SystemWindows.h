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
  Ref<YRThickButton> ReloadButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ReloadButton);
  }
};

/// The game is being looked after.
struct MaintenanceView final : BaseUIComponent {
  Ref<YRThickButton> BlogButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, BlogButton);
  }
};

/// The account may not play. All that is left is to ask why.
struct AccountStoppedView final : BaseUIComponent {
  Ref<YRThickButton> FaqButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton);
  }
};

/// This version can't go on.
struct ForceUpdateWindow final : BaseUIComponent {
  Ref<YRThickButton> ExecuteButton;
  Ref<YRBaseButton> UpdateManualButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ExecuteButton, UpdateManualButton);
  }
};

/// Where help is found.
struct InquiryView final : BaseUIComponent {
  Ref<YRThickButton> FaqButton, MailButton, BlogButton, CloseButton;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton, MailButton, BlogButton, CloseButton);
  }
};

/// Before much is loaded.
struct ResourceDownLoadConfirmWindow final : BaseUIComponent {
  Ref<YRThickButton> ExecuteButton, CancelButton;
  void UpdateSize(std::string_view size);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _sizeText, ExecuteButton, CancelButton);
  }

 private:
  Ref<YRText> _sizeText;
};

/// This device is short of something.
struct SystemRequirementsAlertWindow final : BaseUIComponent {
  Ref<YRThickButton> DetailButton, AgreeButton;
  /// What this run has found out.
  void UpdateText();
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reasonText, _descriptionText, DetailButton, AgreeButton);
  }

 private:
  Ref<YRText> _reasonText, _descriptionText;
};

/// The garden has reached a level, and the player's avatar jumps for joy.
struct LevelUpView final : BaseUIComponent {
  Ref<YRThickButton> CloseButton;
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

  Ref<YRText> _levelText, _updateStaminaText;
  Ref<BaseUIComponent> _avatarContainer;
  Ref<YRImage> _updateStaminaView;
  Ref<AvatarView> _avatar;  // one that waits for the window
  Slot _creation, _showing;
};

/// One item that has come over from the computer.
struct PCItemTransferItem final : BaseUIComponent {
  void UpdateData(const std::string& name, int quantity);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _quantityText);
  }

 private:
  Ref<YRText> _nameText, _quantityText;
};

/// All that has come over from the computer.
struct PCItemTransferView final : BaseUIComponent {
  Ref<YRThickButton> CloseButton, CancelButton, DetailLinkButton;
  void Initialize();
  void UpdateData(const PcMigrateCompleteData& data);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CloseButton, _itemTotalText, _itemScroll, _divurTotalText, _divurIcon, _exchangefleurBackground,
           CancelButton, DetailLinkButton);
    field("item", _itemTemplate);
  }

 private:
  Ref<YRText> _itemTotalText, _divurTotalText;
  Ref<YRScroll> _itemScroll;
  Ref<YRVerticalLayout> _itemScrollContainer;
  Ref<YRImage> _divurIcon, _exchangefleurBackground;
  std::shared_ptr<Template> _itemTemplate;
};

}  // namespace Halvo
