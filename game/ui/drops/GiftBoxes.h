#pragma once
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// The boxes that bounce down beside the avatar when a step of a quest is done. They lie on the whole canvas, from its
/// upper left corner.
class GiftBoxes final : public Component {
 public:
  // The avatar's place is one of the screen, to the right and down.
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
