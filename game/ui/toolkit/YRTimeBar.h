#pragma once
#include "game/core/records/SharedData.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Shows the remaining part of a term as a text and as a bar.
class YRTimeBar final : public BaseUIComponent {
 public:
  Callback<void()> OnComplete;  // called once when the term has ended

  void UpdateData(const TermData& term) { SetRestTime(term); }
  void SetRestTime(const TermData& term);
  void UpdateRestTime();
  void StartTimer();
  void StopTimer() { _timer.Cancel(); }
  void SetEndStrFontSize(int size) { _endStrFontSize = size; }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("bar", _statusBar);
    field("text", _statusText);
  }

 private:
  WeakRef<YRImage> _statusBar;
  WeakRef<YRText> _statusText;
  DateTime _start, _end;
  int _endStrFontSize = 8;
  ScopedSubscription _timer;
};

}  // namespace Halvo
