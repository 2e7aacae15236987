#pragma once
// Pages that list something, or say something.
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
  void UpdateData(const UserBlockUserData& user, Ref<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _unblockButton, _thumbnail, _nameText, _codeText);
  }

 private:
  Ref<YRThickButton> _unblockButton;
  Ref<YRImage> _thumbnail;
  Ref<YRText> _nameText, _codeText;
};

/// Whom the player doesn't want to hear.
class BlockListView final : public BaseUIComponent {
 public:
  Callback<void(std::string code, std::string name)> OnUnblock;

  void Initialize(Ref<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const UserBlockListData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _emptyText);
  }

 private:
  Ref<ITextureLoader> _textureLoader;
  Ref<YRScroll> _scroll;
  Ref<YRVerticalLayout> _scrollContainer;
  Ref<YRText> _emptyText;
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

  Ref<YRText> _typeText, _termText, _nameText, _quantityText, _separatorText;
  Ref<YRImage> _typeBackground;
};

/// The quests that were done, or what gems were spent on.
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

  Ref<YRScroll> _scroll;
  Ref<YRVerticalLayout> _scrollContainer;
  Ref<YRText> _noHistoryLabel;
};

/// The way to all that the law asks for.
class ServiceInformationView final : public BaseUIComponent {
 public:
  Ref<YRThickButton> TermsOfServiceButton, PrivacypolicyButton, ActOnSettlementButton, ApplicationCurrencyButton,
      SpecifiedCommercialTransactionsLawButton, LicenseButton;

  void Initialize() { _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true); }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, TermsOfServiceButton, PrivacypolicyButton, ActOnSettlementButton,
           ApplicationCurrencyButton, SpecifiedCommercialTransactionsLawButton, LicenseButton);
  }

 private:
  Ref<YRScroll> _scroll;
  Ref<YRVerticalLayout> _scrollContainer;
};

/// One such text.
class ServiceInformationItemView final : public BaseUIComponent {
 public:
  void Show() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _defaultText);
  }

 private:
  Ref<YRScroll> _scroll;
  Ref<YRText> _defaultText;
};

class SettingInquiryView final : public BaseUIComponent {
 public:
  Ref<YRThickButton> FaqButton, MailButton, BlogButton;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, FaqButton, MailButton, BlogButton);
  }
};

}  // namespace Halvo
