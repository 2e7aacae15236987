#pragma once
#include "game/features/quest/archive/ArchiveOfferViews.h"

namespace Halvo {

/// Before days are paid for.
struct ArchiveOrder {
  std::shared_ptr<ArchiveConditionGetData> Event;
  ArchiveDays Days;
  bool IsTesselCoin = false;  // in place of sand
};

class ArchiveConfirmView final : public BaseUIComponent {
 public:
  YRThickButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& SubmitButton() const { return *_submitButton; }

  /// Another event may be open, or the same for longer.
  void UpdateData(const ArchiveOrder& order, bool isOpenedArchive, bool isContinue);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleText, _daysText, _noticeText, _cancelButton, _submitButton);
  }

 private:
  WeakRef<YRText> _titleText, _daysText, _noticeText;
  WeakRef<YRThickButton> _cancelButton, _submitButton;
};

enum class ArchiveEndReason {
  Cleared,
  PeriodOver,    // the event itself is gone
  EndedByPlayer  // the player gives up the rest
};

/// A past event comes to its end.
class ArchiveEndView final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& SubmitButton() const { return *_submitButton; }
  YRThickButton& BackButton() const { return *_backButton; }

  void UpdateData(const std::string& title, ArchiveEndReason end);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleText, _noticeText, _closeButton, _submitButton, _backButton, _attentionContainer,
           _completeImage);
  }

 private:
  WeakRef<YRText> _titleText, _noticeText;
  WeakRef<YRThickButton> _closeButton, _submitButton, _backButton;
  WeakRef<BaseUIComponent> _attentionContainer, _completeImage;
};

/// What one should know before.
class ArchiveAttentionView final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton);
  }

 private:
  WeakRef<YRThickButton> _closeButton;
};

}  // namespace Halvo
