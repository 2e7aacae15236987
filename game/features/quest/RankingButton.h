#pragma once
#include "engine/motion/Motion.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Bookmark of the event's ranking. It has a frame while the ranking is shown.
class RankingButton final : public YRBaseButton {
 public:
  RankingButton& Initialize() override;
  void PlaySelectEffect(bool isSelect, bool isEffect);

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _selectFrameImage);
  }

 private:
  WeakRef<YRImage> _selectFrameImage;
};

}  // namespace Halvo
