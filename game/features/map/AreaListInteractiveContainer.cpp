#include "game/features/map/AreaListInteractiveContainer.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

AreaListMapIconView& AreaListInteractiveContainer::AddAreaIcon(Area area, WeakRef<ContentLoader> loader,
                                                               Callback<void()> imageFinished) {
  if (_usedIcons == _areaButtons.size()) _areaButtons.emplace_back(Clone(*_mapIconPrefab, &Host()));
  auto& icon = *_areaButtons[_usedIcons++];
  icon.Initialize(std::move(area), std::move(loader), std::move(imageFinished));
  return icon;
}

AreaListMapIconView& AreaListInteractiveContainer::AddMainIcon(Area area, WeakRef<ContentLoader> loader,
                                                               Callback<void()> imageFinished) {
  _mainIcon->Initialize(std::move(area), std::move(loader), std::move(imageFinished));
  _mainIcon->Show();
  return *_mainIcon;
}

void AreaListInteractiveContainer::CalLineData(const Curve& curve) {
  constexpr int STEPS = 20;
  _lineList.clear();
  _totalLineLength = 0;
  for (int i = 0; i <= STEPS; ++i) {
    const float down = float(i) / STEPS;
    const Vec2 point{curve.At(down), down}, way = _lineList.empty() ? Vec2() : point - _lineList.back().Position;
    _totalLineLength += std::hypot(way.x, way.y);
    _lineList.push_back({_totalLineLength, point});
  }
}

Vec2 AreaListInteractiveContainer::GetLinePosition(float length) const {
  const auto next = std::ranges::lower_bound(_lineList, length, {}, &LineInfoData::lineLength);
  if (next == _lineList.end()) return _lineList.back().Position;
  if (next == _lineList.begin()) return next->Position;
  const auto& before = *std::prev(next);
  const float part = (length - before.lineLength) / (next->lineLength - before.lineLength);
  return before.Position + (next->Position - before.Position) * std::clamp(part, 0.f, 1.f);
}

AreaListMapIconView* AreaListInteractiveContainer::FirstTarget() const {
  const auto found = std::ranges::find_if(_areaButtons, [](auto& icon) { return icon->IsQuestTarget(); });
  return found == _areaButtons.end() ? nullptr : found->Get();
}

void AreaListInteractiveContainer::SetInitialButtonPosition() {
  const auto target = std::ranges::find_if(_areaButtons, [](auto& icon) { return icon->IsQuestTarget(); });
  const float index = float(target - _areaButtons.begin());
  _moveLinePositionLength =
      target == _areaButtons.end() ? 0 : _shape.StartOffset - _shape.Gap * index * _totalLineLength;
  UpdateButtonPosition();
}

void AreaListInteractiveContainer::UpdateButtonPosition() {
  for (; _areaButtons.size() > _usedIcons; _areaButtons.pop_back()) _areaButtons.back()->Host().Destroy();
  if (_areaButtons.empty() || _lineList.empty()) return;
  for (size_t i = 0; i < _areaButtons.size(); ++i) {
    _areaButtons[i]->DefaultLinePositionLength = (_shape.First + _shape.Gap * float(i)) * _totalLineLength;
  }
  MoveTo(_moveLinePositionLength);
}

void AreaListInteractiveContainer::MoveTo(float offset) {
  const float lowest = (MaxDragPosition() - _shape.Gap * float(_areaButtons.size())) * _totalLineLength;
  _moveLinePositionLength = offset >= 0 ? 0 : std::max(offset, lowest);
  for (auto& icon : _areaButtons) {
    const float place = icon->LinePositionlength = icon->DefaultLinePositionLength + _moveLinePositionLength;
    const Vec2 point = GetLinePosition(place);
    icon->SetPosition(Width() * point.x, -_shape.Height * Height() * point.y);
    place > 0 && place < _totalLineLength ? icon->Show() : icon->Hide();
  }
}

/// Returns whether the movement `way` is forwards: to the right or downwards.
bool AreaListInteractiveContainer::IsForwards(Vec2 way, Vec2) const {
  const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  return angle >= -135 && angle <= 45;
}

void AreaListInteractiveContainer::OnDrag(const Pointer& pointer) {
  constexpr float PER_UNIT = 0.004f;
  const Vec2 from = std::exchange(_beforePosition, pointer.Position), way = pointer.Position - from;
  const float length = ViewConfiguration::ToCanvas(std::hypot(way.x, way.y)) * PER_UNIT;
  if (_areaButtons.size() >= 2) MoveTo(_moveLinePositionLength + (IsForwards(way, from) ? length : -length));
}

void AreaListInteractiveContainer::MinizouJump() {
  if (_mainIcon->IsQuestTarget()) _mainIcon->MinizouJump();
  if (AreaListMapIconView* const icon = FirstTarget()) icon->MinizouJump();
}

void AreaListInteractiveContainer::HideAreaOutSideButton() {
  constexpr float NEAR_START = 0.18f;
  for (auto& icon : _areaButtons) {
    if (icon->LinePositionlength <= NEAR_START) icon->Hide();
  }
}

// ---- The two lines

/// The line of the story areas bends, so in the lower half of the screen the directions are reversed.
bool BaseQuestAreaListInteractiveContainer::IsForwards(Vec2 way, Vec2 from) const {
  if (from.y > ViewConfiguration::ScreenHeight() / 2) return AreaListInteractiveContainer::IsForwards(way, from);
  const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  return angle < -45 || angle > 135;
}

void BaseQuestAreaListInteractiveContainer::MinizouJump() {
  if (_mainIcon->IsQuestTarget()) _mainIcon->MinizouJump();
  else AreaListInteractiveContainer::MinizouJump();
}

float EventAreaListInteractiveContainer::MaxDragPosition() const { return ViewConfiguration::IsNotch() ? 0.4f : 0.28f; }

REGISTER_COMPONENT(BaseQuestAreaListInteractiveContainer);
REGISTER_COMPONENT(EventAreaListInteractiveContainer);

}  // namespace Halvo
