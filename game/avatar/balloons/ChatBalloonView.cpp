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

void ChatBalloonView::UpdatePosition(int balloonNo, const StackPlacement& stand) {
  constexpr float CLOSE = 0.95f;  // messages overlap slightly
  // A message that is too long for one side moves to the other side.
  const float half = _size.x / LINE * stand.Unit / 2;
  const float aside = half > stand.LeftMargin    ? half - stand.LeftMargin
                      : half > stand.RightMargin ? stand.RightMargin - half
                                                 : 0;
  const float up = _size.y / LINE * float(balloonNo) * stand.Unit * CLOSE;
  const Vec3 mirrored = AreaCamera::Get()->ToWorld({stand.Screen.x - aside, stand.Screen.y - up, 0});
  const Vec2 place = (stand.List - mirrored).Flat() / stand.Scale;
  Host().SetPosition(place);
  if (balloonNo != 0) return;

  // The arrow points at the speaker.
  const float reach = _size.x / 2 - LINE / 2;
  const Vec3 middle = _background->Host().Position();
  Node& arrow = _arrow->Host();
  arrow.SetPosition({std::clamp(middle.x - place.x, -reach, reach), middle.y});
  const Vec2 from = stand.List.Flat() + (place + arrow.Position().Flat()) * stand.Scale;
  const Vec2 way = stand.Head.Flat() - from;
  arrow.SetRotation(float(std::atan2(way.y, way.x) * 180 / std::numbers::pi) + 90);
}

REGISTER_COMPONENT(ChatBalloonView);

// ---- Messages of an avatar

/// Returns all avatars with messages, in the order in which they started to talk.
static std::vector<WeakRef<ChatBalloonListView>>& Speaking() {
  static std::vector<WeakRef<ChatBalloonListView>> all;
  std::erase_if(all, [](auto& one) { return !one || one->Balloons().empty(); });
  return all;
}

void ChatBalloonListView::SetText(const std::string& text) {
  constexpr size_t MAX = 3;
  if (text.empty()) return;
  if (auto& all = Speaking(); !std::ranges::count(all, WeakRef(*this))) all.emplace_back(*this);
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
  _hasMoved = true;
}

void ChatBalloonListView::OnLateUpdate(float) {
  if (!std::exchange(_hasMoved, false) || !AreaCamera::Get()) return;
  for (auto& one : Speaking()) one->Place();
}

/// Moves the messages above those of earlier speakers, if there is space.
void ChatBalloonListView::GiveWay(ChatBalloonView::StackPlacement& stand, float highest) {
  float length = 0;
  for (auto& line : _chatBalloonList) length = std::max(length, line->Length());
  const Vec2 size = Vec2{length, float(_chatBalloonList.size())} * stand.Unit;
  const float least = stand.Screen.x - stand.LeftMargin, most = stand.Screen.x + stand.RightMargin - size.x;
  _covered = {std::max(least, std::min(stand.Screen.x - size.x / 2, most)), stand.Screen.y - stand.Unit / 2, size.x,
              size.y};
  const auto& all = Speaking();
  for (size_t i = 0; i < all.size() && &*all[i] != this;) {
    const Box& taken = all[i]->ScreenBounds();
    const bool isBeside = _covered.Max().x <= taken.x || taken.Max().x <= _covered.x,
               isAbove = _covered.Max().y <= taken.y || taken.Max().y <= _covered.y;
    const float up = taken.Max().y - _covered.y;
    if (isBeside || isAbove || !all[i]->Host().ActiveInTree() || stand.Screen.y + up > highest) {
      ++i;
      continue;
    }
    stand.Screen.y += up;
    _covered.y = taken.Max().y;
    i = 0;  // it may overlap another one now
  }
}

void ChatBalloonListView::Place() {
  constexpr float SCALE = 250, MARGIN = 10, ABOVE = 1.4f, FACE = 0.6f;
  const auto& camera = AreaCamera::Get();
  const float top = _balloonPosY * _avatarScale.y;
  const Vec3 above = _avatar + Vec3(_balloonPosX, top);
  ChatBalloonView::StackPlacement stand{.Head = _avatar + Vec3(0, top * FACE), .Scale = Zoom() * SCALE};
  Host().SetScale({stand.Scale, stand.Scale});
  const Vec3 head = camera->ToScreen(above);
  stand.Unit = camera->ToScreen(above + Vec3(LINE * stand.Scale, 0)).x - head.x;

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
  const auto keep = [](float at, float least, float most) { return at <= least ? least : std::min(at, most); };
  const float highest = height - stand.Unit * ABOVE - margin;
  stand.Screen.y = keep(head.y, bottom, highest);
  if (ModeUtility::CurrentAreaMode == SelectMode::Normal) {
    // Size of the UI in the upper corners, in canvas units.
    constexpr Vec2 SIGNS{124, 250}, GAUGES{138, 220}, BUTTONS{172, 26};  // a single message fits below these buttons
    constexpr float NEAR = 16;
    const float top = (height - stand.Screen.y) / pixel - float(_chatBalloonList.size()) * stand.Unit / pixel;
    const auto clear = [&](float edge, float inset, Vec2 part) {
      return std::lerp(edge, pixel * (inset + part.x), std::clamp((part.y - top) / NEAR + 1, 0.f, 1.f));
    };
    left = clear(left, View::SafeAreaLeft(), SIGNS);
    right = std::max(clear(right, View::SafeAreaRight(), GAUGES), clear(right, View::SafeAreaRight(), BUTTONS));
  }
  stand.Screen.x = keep(head.x, left, width - right);
  stand.LeftMargin = stand.Screen.x - left;
  stand.RightMargin = width - right - stand.Screen.x;
  GiveWay(stand, highest);
  stand.List = camera->ToWorld({stand.Screen.x, stand.Screen.y, 0});
  Host().SetPosition(stand.List.Flat());
  for (size_t i = 0; i < _chatBalloonList.size(); ++i) _chatBalloonList[i]->UpdatePosition(int(i), stand);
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
