#pragma once
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Round picture of a possible quest reward. Can be tapped, and has a mark for received rewards.
class PresentchanceItemThumbnail final : public ItemThumbnail {
 public:
  Callback<void()> OnClick;

  YRImage& GetIcon() const { return *_getIcon; }
  void Initialize() override;

  void Describe(auto& field) {
    ItemThumbnail::Describe(field);
    FIELDS(field, _button, _getIcon, _circleTemplate);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _getIcon;
  SpriteRef _circleTemplate;
};

}  // namespace Halvo
