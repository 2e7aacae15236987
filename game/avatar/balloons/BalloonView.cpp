#include "game/avatar/balloons/BalloonView.h"

#include "engine/base/Strings.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ResourceLoader.h"

namespace Halvo {

namespace {

struct Shape {
  std::string_view Type;
  float X;     // position of the balloon at which its tail points at the speaker
  float Tail;  // end of the tail, measured from the centre of the picture
};
constexpr Shape SHAPES[]{{"normal_s", -0.62f, 63}, {"heart_s", -0.4f, 63},  {"surprise_s", -0.5f, 63},
                         {"normal_m", -0.62f, 94}, {"heart_m", -0.4f, 74},  {"surprise_m", -0.35f, 65},
                         {"normal_l", -0.2f, 38},  {"heart_l", -0.35f, 65}, {"surprise_l", -0.24f, 45}};
constexpr float HEIGHT = 1.4f;

const Shape* Find(std::string_view type) {
  const auto shape = std::ranges::find(SHAPES, type, &Shape::Type);
  return shape == std::end(SHAPES) ? nullptr : shape;
}

}  // namespace

void BalloonView::Initialize() { UpdateBalloon(_type, false); }

void BalloonView::UpdateBalloon(std::string_view type, bool adjustPosition) {
  _type = Find(type) ? type : "normal_l";
  _background->Image = Resources::Get<Sprite>("avatar/talk_" + _type);
  UpdateNamePosition();
  UpdateTail();
  if (adjustPosition) UpdatePosition();
}

void BalloonView::UpdatePosition() { Host().SetPosition({Find(_type)->X, HEIGHT}); }

/// Keeps the end of the tail at the same place for all sizes.
void BalloonView::UpdateTail() {
  if (!_background->Image) return;
  const float x = Find(_type)->Tail, y = -_background->Image->Size().y / 2;
  const Vec2 beyond = _body->Scale() - Vec2(1, 1);
  _body->SetPosition({-beyond.x * (_background->FlipX ? -x : x), -beyond.y * y});
}

/// The label is at the upper left corner.
void BalloonView::UpdateNamePosition() {
  if (!_background->Image) return;
  const Vec2 room = _background->Image->Size() - _nameBackground->DrawnSize;
  _nameBackground->Host().SetPosition({-room.x / 2, room.y / 2});
}

// ---- Text

void BalloonView::SetText(const std::string& text) {
  _talkText->Set(text);
  _talkTextRound->Set(text);
}

void BalloonView::SetName(const std::optional<std::string>& name) {
  constexpr size_t MAX_LENGTH = 6;  // in characters
  if (!name || name->empty()) return HideName();
  const bool isLong = Utf8::Length(*name) > MAX_LENGTH;
  const std::string shown = isLong ? std::string(Utf8::Cut(*name, MAX_LENGTH)) + "…" : *name;
  _nameText->Set(shown);
  _nameTextRound->Set(shown);
  _nameBackground->Host().SetActive(true);
}

void BalloonView::HideName() { _nameBackground->Host().SetActive(false); }

void BalloonView::SetNameLabelColor(std::string_view colorStr) {
  constexpr std::pair<std::string_view, uint32_t> COLOURS[]{
      {"pink", 0xFFA6A0}, {"green", 0x7AD6B7}, {"blue", 0x8CC2F4}, {"yellow", 0xEFC177}, {"purple", 0xBCABF5}};
  if (colorStr.empty()) return;
  const auto known = std::ranges::find(COLOURS, colorStr, [](const auto& entry) { return entry.first; });
  SetNameLabelColor(known == std::end(COLOURS) ? COLOURS[0].second : known->second);
}

void BalloonView::SetNameLabelColor(std::optional<uint32_t> color) {
  if (color) _nameBackground->Tint = Colour::Rgb(*color);
}

void BalloonView::Reverse(bool isReverse) {
  _background->FlipX = isReverse;
  UpdateTail();
}

void BalloonView::ShowFonts(bool round) {
  _nameText->Host().SetActive(!round);
  _talkText->Host().SetActive(!round);
  _nameTextRound->Host().SetActive(round);
  _talkTextRound->Host().SetActive(round);
}

// ---- Draw order

void BalloonView::SetSortingLayer(const std::string& layer) {
  _background->SortingLayer = _nameBackground->SortingLayer = layer;
  for (auto* const text : {&_nameText, &_nameTextRound, &_talkText, &_talkTextRound}) (*text)->SortingLayer = layer;
}

void BalloonView::SetSortingOrder(int order) {
  _background->Order = order;
  _nameBackground->Order = _talkText->Order = _talkTextRound->Order = order + 1;
  _nameText->Order = _nameTextRound->Order = order + 2;
}

// ---- Visibility

void BalloonView::ShowBalloon() {
  constexpr float RISE = 0.1f, TIME = 0.26f;
  Motion::Complete(Host());  // an earlier motion may still be running
  const Vec3 place = Host().Position();
  Host().SetPosition(place - Vec3(0, RISE));
  Host().SetActive(true);
  Motion::MoveLocal(Host(), place.Flat(), TIME, Channel::Y).With(Ease::OutQuad);
}

void BalloonView::HideBalloon() {
  Motion::Complete(Host());  // otherwise the next motion would start from a wrong position
  Host().SetActive(false);
}

REGISTER_COMPONENT(BalloonView);

}  // namespace Halvo
