#pragma once
#include "game/framework/BaseView.h"
#include "game/protocol/commands/Abundance.h"
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Notice about an event that makes harvest times longer.
class AbundanceBonusView final : public BaseUIComponent {
 public:
  void UpdateData(const AbundanceDetailEventData& event);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _bonusTimeText, _termText);
  }

 private:
  WeakRef<YRText> _bonusTimeText, _termText;
};

/// Panel that shows the missing harvests or the remaining time, and starts a harvest time.
class AbundanceDetailView final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& StartButton() const { return *_startButton; }
  YRThickButton& HelpButton() const { return *_helpButton; }
  bool IsBonus() const { return _bonusView->IsActive(); }

  void ShowUIMotion();
  void UpdateData(const AbundanceDetailData& details);
  void UpdateStatus(const AbundanceData& status);
  void UpdateBonus(const AbundanceDetailData& details);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _startButton, _helpButton, _statusText, _termText, _bonusView, _activeLabel);
  }

 private:
  WeakRef<YRThickButton> _closeButton, _startButton, _helpButton;
  WeakRef<YRText> _statusText, _termText;
  WeakRef<AbundanceBonusView> _bonusView;
  WeakRef<YRImage> _activeLabel;
};

/// Animated title at the start of a harvest time.
class AbundanceStartDecorationView final : public BaseUIComponent {
 public:
  void ShowUIMotion();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title);
  }

 private:
  WeakRef<YRSkel> _title;
};

class AbundanceView final : public BaseView {
 public:
  AbundanceDetailView& DetailView() const { return *_detailView; }
  AbundanceStartDecorationView& StartDecorationView() const { return *_startDecorationView; }

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _detailView, _startDecorationView);
  }

 private:
  WeakRef<AbundanceDetailView> _detailView;
  WeakRef<AbundanceStartDecorationView> _startDecorationView;
};

/// Returns the milliseconds until `end` by the server's clock.
double TimeLeft(double end);
/// Returns a text like "2時間" or "59:59", or an empty one in the last minute.
std::string TimeLeftText(double milliseconds);

}  // namespace Halvo
