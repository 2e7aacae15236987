#include "game/ui/drops/GiftBoxes.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void GiftBoxes::Drop(YRImage& box, Vec2 from, Vec2 to, float delay) {
  Node& node = box.Host();
  Motion::Cancel(node);
  box.SetPosition(from);
  node.SetScale({0.8f, 0.8f});
  box.Hide();
  Motion::Scale(node, {1, 1}, 0.5f).Delay(delay).With(Ease::OutCubic).OnStart([&box] { box.Show(); });
  Motion::MoveY(node, to.y, 1).Delay(delay).With(Ease::OutBounce);
  Motion::MoveX(node, to.x, 1).Delay(delay).With(Ease::OutExpo);
}

void GiftBoxes::ShowGiftBox(float dropX, float dropY) {
  const Vec2 at = ViewConfiguration::ToCanvas(Vec2{dropX, dropY});
  const float w = _giftBox->Width(), h = _giftBox->Height();
  Drop(*_giftBox, {at.x - w - 10, h - at.y + 10}, {at.x - w - 30, 20 - at.y}, 0);
}

void GiftBoxes::ShowPresentBox(float dropX, float dropY, std::string_view presentChanceType) {
  const Vec2 at = ViewConfiguration::ToCanvas(Vec2{dropX, dropY});
  const float w = _presentBox->Width(), h = _presentBox->Height();
  _presentBox->SetImage(presentChanceType == "previous" ? _normalPresentBoxSprite : _firstComePresentBoxSprite);
  Drop(*_presentBox, {at.x - w + 22, h - at.y + 6}, {at.x - w, 4 - at.y}, 0.14f);
}

/// Falls beside and below the other boxes.
void GiftBoxes::ShowSpotGiftBox(float dropX, float dropY, bool hasNormalBox, bool hasPresentBox) {
  const Vec2 at = ViewConfiguration::ToCanvas(Vec2{dropX, dropY});
  const float w = _spotBox->Width(), h = _spotBox->Height();
  const Vec2 start = hasPresentBox  ? Vec2{64, -8}
                     : hasNormalBox ? Vec2{32, -4}
                                    : Vec2(),
             end = hasPresentBox  ? Vec2{60, -32}
                   : hasNormalBox ? Vec2{30, -16}
                                  : Vec2();
  Drop(*_spotBox, start + Vec2{at.x - w - 10, h - at.y + 10}, end + Vec2{at.x - w - 30, 20 - at.y},
       hasPresentBox  ? 0.28f
       : hasNormalBox ? 0.14f
                      : 0);
}

void GiftBoxes::HideGiftBox() {
  for (auto& box : {_giftBox, _presentBox, _spotBox}) {
    Motion::Cancel(box->Host());
    box->Hide();
  }
}

REGISTER_COMPONENT(GiftBoxes);

}  // namespace Halvo
