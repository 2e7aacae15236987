#include "game/avatar/balloons/ChatBalloonView.h"

#include <numbers>

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/SharedCamera.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr float LINE = 0.28f;  // height of a message, in units of the stack

// ---- Single message

void ChatBalloonView::SetText(const std::string& text, Callback<void(ChatBalloonView&)> complete) {
  constexpr double SHOWN = 8;
  _talkText->Set(text);
  _size = {_talkText->Area().w * _talkText->Host().Scale().x + LINE, LINE};
  _background->DrawnSize = _size / _background->Host().Scale();
  _disposer = After(*this, SHOWN, [this, done = std::move(complete)] { done(*this); });
}

void ChatBalloonView::SetSortingOrder(int order) {
  _arrow->Order = 0;
  _background->Order = 1;
  _talkText->Order = 2;
  Host().Get<SortingGroup>()->Order = order;
}

void ChatBalloonView::SetSortingLayer(const std::string& layer) { Host().Get<SortingGroup>()->SortingLayer = layer; }

float ChatBalloonView::Length() const { return _size.x / LINE; }

void ChatBalloonView::UpdatePosition(int balloonNo, const StackPlacement& placement) {
  constexpr float CLOSE = 0.95f;  // messages overlap slightly
  // A message that is too long for one side moves to the other side.
  const float half = _size.x / LINE * placement.Unit / 2;
  const float aside = half > placement.LeftMargin    ? half - placement.LeftMargin
                      : half > placement.RightMargin ? placement.RightMargin - half
                                                     : 0;
  const float up = _size.y / LINE * float(balloonNo) * placement.Unit * CLOSE;
  const Vec3 mirrored = AreaCamera::Get()->ToWorld({placement.Screen.x - aside, placement.Screen.y - up, 0});
  const Vec2 place = (placement.List - mirrored).Flat() / placement.Scale;
  Host().SetPosition(place);
  if (balloonNo != 0) return;

  // The arrow points at the speaker.
  const float reach = _size.x / 2 - LINE / 2;
  const Vec3 middle = _background->Host().Position();
  Node& arrow = _arrow->Host();
  arrow.SetPosition({std::clamp(middle.x - place.x, -reach, reach), middle.y});
  const Vec2 from = placement.List.Flat() + (place + arrow.Position().Flat()) * placement.Scale;
  const Vec2 offset = placement.Head.Flat() - from;
  arrow.SetRotation(float(std::atan2(offset.y, offset.x) * 180 / std::numbers::pi) + 90);
}

REGISTER_COMPONENT(ChatBalloonView);

// ---- Messages of an avatar

/// Returns all avatars with messages, in the order in which they started to talk.
static std::vector<WeakRef<ChatBalloonListView>>& SpeakingAvatars() {
  static std::vector<WeakRef<ChatBalloonListView>> all;
  std::erase_if(all, [](auto& one) { return !one || one->Balloons().empty(); });
  return all;
}

void ChatBalloonListView::SetText(const std::string& text) {
  constexpr size_t MAX = 3;
  if (text.empty()) return;
  if (auto& all = SpeakingAvatars(); !std::ranges::count(all, WeakRef(*this))) all.emplace_back(*this);
  auto& balloon = *_chatBalloonViewTemplate->Clone(&Host()).Get<ChatBalloonView>();
  balloon.Host().SetActive(true);
  balloon.SetText(text, {*this, [this](ChatBalloonView& old) { DeleteText(old); }});
  balloon.SetSortingLayer(Group().SortingLayer);
  _chatBalloonList.insert(_chatBalloonList.begin(), balloon);
  if (_chatBalloonList.size() > MAX) DeleteText(*_chatBalloonList.back());
  for (size_t i = 0; i < _chatBalloonList.size(); ++i) {
    _chatBalloonList[i]->SetShowArrow(i == 0);
    _chatBalloonList[i]->SetSortingOrder(int(_chatBalloonList.size() - i));
  }
}

void ChatBalloonListView::DeleteText(ChatBalloonView& balloon) {
  if (std::erase(_chatBalloonList, WeakRef(balloon)) == 0) return;
  balloon.Host().Destroy();
  if (_chatBalloonList.empty()) HideBalloon();
}

void ChatBalloonListView::Clean() {
  for (const auto& balloon : std::exchange(_chatBalloonList, {})) balloon->Host().Destroy();
  HideBalloon();
}

void ChatBalloonListView::SetSortingLayer(const std::string& layer) {
  FloatingBalloon::SetSortingLayer(layer);
  for (const auto& balloon : _chatBalloonList) balloon->SetSortingLayer(layer);
}

void ChatBalloonListView::UpdatePosition(Vec3 localPosition, Vec2 localScale) {
  _avatar = localPosition;
  _avatarScale = localScale;
  _isLayoutOutdated = true;
}

void ChatBalloonListView::OnLateUpdate(float) {
  if (!std::exchange(_isLayoutOutdated, false) || !AreaCamera::Get()) return;
  for (auto& one : SpeakingAvatars()) one->UpdateLayout();
}

/// Moves the messages above those of earlier speakers, if there is space.
void ChatBalloonListView::AvoidOverlap(ChatBalloonView::StackPlacement& placement, float highest) {
  float length = 0;
  for (auto& line : _chatBalloonList) length = std::max(length, line->Length());
  const Vec2 size = Vec2{length, float(_chatBalloonList.size())} * placement.Unit;
  const float min = placement.Screen.x - placement.LeftMargin,
              max = placement.Screen.x + placement.RightMargin - size.x;
  _screenBounds = {std::max(min, std::min(placement.Screen.x - size.x / 2, max)),
                   placement.Screen.y - placement.Unit / 2, size.x, size.y};
  const auto& all = SpeakingAvatars();
  for (size_t i = 0; i < all.size() && &*all[i] != this;) {
    const Box& taken = all[i]->ScreenBounds();
    const bool isBeside = _screenBounds.Max().x <= taken.x || taken.Max().x <= _screenBounds.x,
               isAbove = _screenBounds.Max().y <= taken.y || taken.Max().y <= _screenBounds.y;
    const float up = taken.Max().y - _screenBounds.y;
    if (isBeside || isAbove || !all[i]->Host().ActiveInTree() || placement.Screen.y + up > highest) {
      ++i;
      continue;
    }
    placement.Screen.y += up;
    _screenBounds.y = taken.Max().y;
    i = 0;  // the messages may now overlap those of another speaker, so all are checked again
  }
}

void ChatBalloonListView::UpdateLayout() {
  constexpr float SCALE = 250, MARGIN = 10, ABOVE = 1.4f, FACE = 0.6f;
  const auto& camera = AreaCamera::Get();
  const float top = _balloonPosY * _avatarScale.y;
  const Vec3 above = _avatar + Vec3(_balloonPosX, top);
  ChatBalloonView::StackPlacement placement{.Head = _avatar + Vec3(0, top * FACE), .Scale = Zoom() * SCALE};
  Host().SetScale({placement.Scale, placement.Scale});
  const Vec3 head = camera->ToScreen(above);
  placement.Unit = camera->ToScreen(above + Vec3(LINE * placement.Scale, 0)).x - head.x;

  // Keeps the messages on the screen and out of the notch.
  using View = ViewConfiguration;
  const float width = View::ScreenWidth(), height = View::ScreenHeight();
  const float pixel = width / View::CanvasWidth(), margin = pixel * MARGIN;
  float left = margin, right = margin, bottom = 0;
  if (View::IsNotch()) {
    left = pixel * View::SafeAreaLeft();
    right = pixel * View::SafeAreaRight() / 2;
    bottom = height / View::CanvasHeight() * View::SafeAreaBottom() / 2;
  }
  const auto keep = [](float at, float min, float max) { return at <= min ? min : std::min(at, max); };
  const float highest = height - placement.Unit * ABOVE - margin;
  placement.Screen.y = keep(head.y, bottom, highest);
  if (ModeUtility::CurrentAreaMode == SelectMode::Normal) {
    // Size of the UI in the upper corners, in canvas units.
    constexpr Vec2 SIGNS{124, 250}, GAUGES{138, 220}, BUTTONS{172, 26};  // a single message fits below these buttons
    constexpr float NEAR = 16;
    const float top = (height - placement.Screen.y) / pixel - float(_chatBalloonList.size()) * placement.Unit / pixel;
    const auto clear = [&](float edge, float inset, Vec2 part) {
      return std::lerp(edge, pixel * (inset + part.x), std::clamp((part.y - top) / NEAR + 1, 0.f, 1.f));
    };
    left = clear(left, View::SafeAreaLeft(), SIGNS);
    right = std::max(clear(right, View::SafeAreaRight(), GAUGES), clear(right, View::SafeAreaRight(), BUTTONS));
  }
  placement.Screen.x = keep(head.x, left, width - right);
  placement.LeftMargin = placement.Screen.x - left;
  placement.RightMargin = width - right - placement.Screen.x;
  AvoidOverlap(placement, highest);
  placement.List = camera->ToWorld({placement.Screen.x, placement.Screen.y, 0});
  Host().SetPosition(placement.List.Flat());
  for (size_t i = 0; i < _chatBalloonList.size(); ++i) _chatBalloonList[i]->UpdatePosition(int(i), placement);
}

REGISTER_COMPONENT(ChatBalloonListView);

// ---- Typing indicator

void ChatTypingBalloonView::UpdatePosition(Vec3 localPosition, Vec2 localScale) {
  constexpr float SCALE = 100;
  Host().SetScale({Zoom() * SCALE, Zoom() * SCALE});
  Host().SetPosition(localPosition + Vec3(_balloonPosX, _balloonPosY * localScale.y));
}

void ChatTypingBalloonView::StopAnime() {
  for (const auto& dot : {_dot0, _dot1, _dot2}) Motion::Cancel(*dot);
}

void ChatTypingBalloonView::StartAnime() {
  constexpr float PALE = 0.3f, TIME = 0.4f, LATER = 0.35f;
  StopAnime();
  float delay = 0;
  for (const auto& dot : {_dot0, _dot1, _dot2}) {
    dot->Tint = _dot0->Tint.WithAlpha(PALE);
    Tween pulse = Motion::Fade(*dot, 1, TIME).Loops(2).Delay(delay);
    if (dot == _dot2) pulse.OnEnd([this] { StartAnime(); }).BindTo(*this);
    delay += LATER;
  }
}

void ChatTypingBalloonView::Show() {
  StartAnime();
  FloatingBalloon::Show();
}

void ChatTypingBalloonView::Hide() {
  StopAnime();
  FloatingBalloon::Hide();
}

REGISTER_COMPONENT(ChatTypingBalloonView);

}  // namespace Halvo
