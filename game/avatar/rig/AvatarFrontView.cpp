#include "game/avatar/rig/AvatarFrontView.h"

#include "engine/base/Random.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void AvatarFrontView::OnWake() {
  _directionPrefix = "f";
  for (const char* code : {"f_eye", "f_eye_close_up", "f_eye_close_down"}) _eyes[code];
  for (const char* code : {"f_eyebrow", "f_eyebrow_angry", "f_eyebrow_sad"}) _eyebrows[code];
  for (const char* code : {"f_mouth", "f_mouth_he", "f_mouth_smile", "f_mouth_open"}) _mouths[code];
  SetPoseLayers({"f_body", "f_bodyOutFront", "f_bodyOutBack", "f_allbodyOutFront", "f_leftArmUpper", "f_leftLeg",
                 "f_rightLeg", "f_backHair", "f_rightHandOutFront", "f_rightHandOutBack"});
  AvatarBaseView::OnWake();
}

void AvatarFrontView::SetSprite(const SpriteList& spriteList, bool hasKuwae) {
  _hasKuwae = hasKuwae;
  SetSprite(spriteList);
}

void AvatarFrontView::SetSprite(const SpriteList& spriteList) {
  if (const SpriteList lids = BlinkFrames(spriteList); lids.size() == 3) {
    _blinkDataFrames.clear();
    for (const size_t frame : {0, 1, 2, 1, 0, 0, 1, 2, 1, 0}) _blinkDataFrames.push_back(lids[frame]);
  }
  AvatarBaseView::SetSprite(spriteList);
  StartBlink();

  Node *const mouth = GetRenderer("f_mouth"), *const held = GetRenderer("f_kuwaeFront");
  if (!_hasKuwae || !mouth || !held) return;
  mouth->Get<SpriteRenderer>()->Order = held->Get<SpriteRenderer>()->Order;
  mouth->SetParent(held, true);
}

SpriteList AvatarFrontView::BlinkFrames(const SpriteList& sprites) const {
  SpriteList lids;
  auto open = std::ranges::find(sprites, "f_eye-frame", [](const auto& data) { return data->Code; });
  for (; open != sprites.end() && lids.size() < 3; ++open) lids.push_back(*open);
  return lids;
}

// ---- Faces

bool AvatarFrontView::ContainsMienLayerKey(std::string_view code) const {
  const auto has = [&](std::string_view layer) { return code.find(layer) != std::string_view::npos; };
  return has("f_eye") || has("f_mouth");  // "f_eye" also matches the eyebrows
}

bool AvatarFrontView::ContainsMienSubLayerKey(std::string_view code) const {
  return (_eyes.Has(code) && code != "f_eye") || (_eyebrows.Has(code) && code != "f_eyebrow") ||
         (_mouths.Has(code) && code != "f_mouth") || code == "f_mouth_close";  // this layer is never shown
}

void AvatarFrontView::SetSubLayer(const std::shared_ptr<SpriteData>& data) {
  for (Variants* const faces : {&_eyes, &_eyebrows, &_mouths}) {
    if (auto* const face = faces->Find(data->Code)) *face = data;
  }
}

void AvatarFrontView::EyeDefault() {
  if (!std::exchange(_areEyesClosedByAction, false)) return;  // otherwise the eyes are open or blinking
  UpdateSprite("f_eye", _eyes["f_eye"]);
}

void AvatarFrontView::EyeCloseUp() {
  _areEyesClosedByAction = true;
  UpdateSprite("f_eye", _eyes["f_eye_close_up"]);
}

void AvatarFrontView::EyeCloseDown() {
  _areEyesClosedByAction = true;
  UpdateSprite("f_eye", _eyes["f_eye_close_down"]);
}

void AvatarFrontView::ApplyMien(std::string_view flag) {
  if (flag == "eyeCloseDown") EyeCloseDown();
  else if (flag == "eyeCloseUp") EyeCloseUp();
  else if (flag == "mouthOpen") MouthOpen();
  else if (flag == "mouthSmile") MouthSmile();
  else if (flag == "mouthHe") MouthHe();
  else if (flag == "eyebrowAngry") EyebrowAngry();
  else if (flag == "eyebrowSad") EyebrowSad();
}

void AvatarFrontView::BeginAction() {
  MouthDefault();
  EyeDefault();
  EyebrowDefault();
}

void AvatarFrontView::EndAction(const std::string& code) {
  BeginAction();
  EyeBlink();
  AvatarBaseView::EndAction(code);
}

// ---- Blinking

void AvatarFrontView::StartBlink() { _blinking = Start(*this, Blink()); }

Task<> AvatarFrontView::Blink() {
  constexpr int MIN = 5, MAX = 9;  // seconds between two blinks
  constexpr double FRAME = 1 / 24.0;
  for (;;) {
    co_await Seconds(double(Random::Between(MIN, MAX)));
    for (size_t i = 0; i < _blinkDataFrames.size(); ++i) {
      // Actions that close the eyes interrupt blinking.
      if (!_isBlinkingEnabled || _areEyesClosedByAction) break;
      UpdateSprite("f_eye", _blinkDataFrames[i]);
      co_await Seconds(FRAME);
    }
  }
}

REGISTER_COMPONENT(AvatarFrontView);

}  // namespace Halvo
