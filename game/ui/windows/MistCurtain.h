#pragma once
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Transition between two screens: mist comes in from both sides, covers the screen and clears again. The screen can be
/// replaced while it is covered. The node needs a child "mistRect" and two ui/Mist templates.
///
///   co_await _curtain->Close();
///   ...
///   co_await _curtain->Open();
class MistCurtain final : public Component {
 public:
  /// The tasks end after this time, while the last mist may still be moving.
  Task<> Close(double seconds = 0.74);
  Task<> Open(double seconds = 0.8);

  void Describe(auto& field) { FIELDS(field, _mistRect, _mistL, _mistR); }

 private:
  struct MistLayer {
    BaseUIComponent& All;
    YRImage& Picture;
    float Side;  // -1 for the left side, 1 for the right side
  };
  std::array<MistLayer, 2> Layers() const;

  WeakRef<YRImage> _mistRect;
  WeakRef<BaseUIComponent> _mistL, _mistR;
};

}  // namespace Halvo
