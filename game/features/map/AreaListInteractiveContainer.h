#pragma once
#include "game/features/map/AreaListMapIconView.h"

namespace Halvo {

/// Draggable area icons along a curve, with a large icon that doesn't move. Icons beyond the ends of the curve are
/// hidden.
class AreaListInteractiveContainer : public InteractiveUIComponent {
 public:
  using Area = std::shared_ptr<AreaMapInfoData>;

  /// Prepares for setting all icons again. Icons that exist are reused, so that they keep their pictures.
  void ResetAreaIcons() { _usedIcons = 0; }
  AreaListMapIconView& AddAreaIcon(Area area, WeakRef<ContentLoader> loader, Callback<void()> imageFinished);
  /// Sets up the large icon.
  AreaListMapIconView& AddMainIcon(Area area, WeakRef<ContentLoader> loader, Callback<void()> imageFinished);
  void HideMainIcon() { _mainIcon->Hide(); }
  /// Measures the curve. `curve` gives x for y, both in parts of the container's size.
  void CalLineData(const Curve& curve);
  /// Places the icons so that the first area with an open quest is in view.
  void SetInitialButtonPosition();
  /// Keeps the position to which the player has dragged the icons.
  void UpdateButtonPosition();
  virtual void MinizouJump();
  void HideAreaOutSideButton();

  unsigned HandledEvents() const override { return Tap | PointerListener::Drag; }
  void OnBeginDrag(const Pointer& pointer) override { _beforePosition = pointer.Position; }
  void OnDrag(const Pointer& pointer) override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _mapIconPrefab, _mainIcon);
  }

 protected:
  /// Positions in parts of the curve's length, except `Height`.
  struct Shape {
    float First, Gap;       // position of the first icon, and distance between icons
    float Height;           // height of the curve, in parts of the container's height
    float StartOffset = 0;  // added to a position when its icon is scrolled into view
  };
  explicit AreaListInteractiveContainer(Shape shape) : _shape(shape) {}
  /// Position to which the last icon can be dragged at most, in parts of the curve's length.
  virtual float MaxDragPosition() const = 0;
  virtual bool IsForwards(Vec2 way, Vec2 from) const;

  WeakRef<AreaListMapIconView> _mapIconPrefab, _mainIcon;

 private:
  struct LineInfoData {
    float lineLength;
    Vec2 Position;
  };
  Vec2 GetLinePosition(float length) const;
  void MoveTo(float offset);
  AreaListMapIconView* FirstTarget() const;

  const Shape _shape;
  std::vector<WeakRef<AreaListMapIconView>> _areaButtons;
  size_t _usedIcons = 0;
  std::vector<LineInfoData> _lineList;
  float _totalLineLength = 0, _moveLinePositionLength = 0;
  Vec2 _beforePosition;
};

class BaseQuestAreaListInteractiveContainer final : public AreaListInteractiveContainer {
 public:
  BaseQuestAreaListInteractiveContainer()
      : AreaListInteractiveContainer({.First = 0.4f, .Gap = 0.2f, .Height = 1, .StartOffset = 0.2f}) {}
  void MinizouJump() override;

 private:
  float MaxDragPosition() const override { return 0.4f; }
  bool IsForwards(Vec2 way, Vec2 from) const override;
};

class EventAreaListInteractiveContainer final : public AreaListInteractiveContainer {
 public:
  EventAreaListInteractiveContainer() : AreaListInteractiveContainer({.First = 0.43f, .Gap = 0.19f, .Height = 0.84f}) {}

 private:
  float MaxDragPosition() const override;
};

}  // namespace Halvo
