#pragma once
#include "game/features/quest/archive/ArchiveOfferViews.h"

namespace Halvo {

/// Days of a past event that the player is about to buy.
struct ArchiveOrder {
  std::shared_ptr<ArchiveConditionGetData> Event;
  ArchiveDays Days;
  bool IsTesselCoin = false;  // paid with gems instead of time sand
};

class ArchiveConfirmView final : public BaseUIComponent {
 public:
  YRThickButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& SubmitButton() const { return *_submitButton; }

  /// `isOpenedArchive`: another past event is open and will be closed. `isContinue`: the same event is extended.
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
  PeriodOver,    // the event can't be played any more
  EndedByPlayer  // the player gives up the remaining days
};

/// Dialog that explains why a past event ends, or asks before the player ends it.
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

/// Notes about past events.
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
