#pragma once
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Two banks of mist that come together over the screen and part again. Meanwhile the screen below can change. Lies on
/// a canvas with "mistRect" and two ui/Mist:
///
///   co_await _curtain->Close();
///   ...
///   co_await _curtain->Open();
class MistCurtain final : public Component {
 public:
  /// The task ends after so many seconds; the last wisps may still move then.
  Task<> Close(double seconds = 0.74);
  Task<> Open(double seconds = 0.8);

  void Describe(auto& field) { FIELDS(field, _mistRect, _mistL, _mistR); }

 private:
  struct Bank {
    BaseUIComponent& All;
    YRImage& Picture;
    float Side;  // -1 is the left one
  };
  std::array<Bank, 2> Banks() const;

  WeakRef<YRImage> _mistRect;
  WeakRef<BaseUIComponent> _mistL, _mistR;
};

}  // namespace Halvo
