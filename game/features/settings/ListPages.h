#pragma once
// Pages with lists or long texts.
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Payment.h"
#include "game/protocol/commands/Profile.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

class BlockItemView final : public BaseUIComponent {
 public:
  YRThickButton& UnblockButton() const { return *_unblockButton; }
  void UpdateData(const UserBlockUserData& user, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _unblockButton, _thumbnail, _nameText, _codeText);
  }

 private:
  WeakRef<YRThickButton> _unblockButton;
  WeakRef<YRImage> _thumbnail;
  WeakRef<YRText> _nameText, _codeText;
};

/// List of the players whom the player has blocked.
class BlockListView final : public BaseUIComponent {
 public:
  Callback<void(std::string code, std::string name)> OnUnblock;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const UserBlockListData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _emptyText);
  }

 private:
  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<YRText> _emptyText;
};

class SettingHistoryItem final : public BaseUIComponent {
 public:
  void UpdateData(const QuestHistoryItemData& quest);
  void UpdateData(const PaymentHistoryData& payment);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _typeText, _typeBackground, _termText, _nameText, _quantityText, _separatorText);
  }

 private:
  void UpdateData(std::string_view label, std::string name, double time);
  void SetTypeLabel(std::string_view label);

  WeakRef<YRText> _typeText, _termText, _nameText, _quantityText, _separatorText;
  WeakRef<YRImage> _typeBackground;
};

/// List of completed quests, or of purchases with gems.
class SettingHistoryView final : public BaseUIComponent {
 public:
  void UpdateData(const QuestHistoryListData& data);
  void UpdateData(const PaymentHistoryListData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _noHistoryLabel);
  }

 private:
  void Fill(const auto& list);

  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<YRText> _noHistoryLabel;
};

/// Buttons to the terms of service and other legal texts.
class ServiceInformationView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> TermsOfServiceButton, PrivacypolicyButton, ActOnSettlementButton, ApplicationCurrencyButton,
      SpecifiedCommercialTransactionsLawButton, LicenseButton;

  void Initialize() { _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true); }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, TermsOfServiceButton, PrivacypolicyButton, ActOnSettlementButton,
           ApplicationCurrencyButton, SpecifiedCommercialTransactionsLawButton, LicenseButton);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
};

/// Page with one legal text.
class ServiceInformationItemView final : public BaseUIComponent {
 public:
  void Show() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _defaultText);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<YRText> _defaultText;
};

class SettingInquiryView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> FaqButton, MailButton, BlogButton;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton, MailButton, BlogButton);
  }
};

}  // namespace Halvo
