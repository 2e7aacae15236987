#pragma once
#include "game/framework/BaseView.h"
#include "game/protocol/commands/Abundance.h"
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Tells that harvest times last longer for a while.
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

/// How many harvests are missing, or how much time is left.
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

/// The title that announces a harvest time.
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

/// Milliseconds from now, on the server's clock.
double TimeLeft(double end);
/// "2時間" or "59:59". None in the last minute.
std::string TimeLeftText(double milliseconds);

}  // namespace Halvo
