#pragma once
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Boxes that bounce down beside the avatar when a quest step is completed. Their canvas covers the screen; positions
/// are relative to its upper left corner.
class GiftBoxes final : public Component {
 public:
  // `dropX` and `dropY`: screen position of the avatar, measured right and down.
  void ShowGiftBox(float dropX, float dropY);
  void ShowPresentBox(float dropX, float dropY, std::string_view presentChanceType);
  void ShowSpotGiftBox(float dropX, float dropY, bool hasNormalBox, bool hasPresentBox);
  void HideGiftBox();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _giftBox, _presentBox, _spotBox, _normalPresentBoxSprite, _firstComePresentBoxSprite);
  }

 private:
  void Drop(YRImage& box, Vec2 from, Vec2 to, float delay);

  WeakRef<YRImage> _giftBox, _presentBox, _spotBox;
  SpriteRef _normalPresentBoxSprite, _firstComePresentBoxSprite;
};

}  // namespace Halvo
