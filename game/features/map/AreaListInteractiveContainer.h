#pragma once
#include "game/features/map/AreaListMapIconView.h"

namespace Halvo {

/// Small places strung on a curve, along which they can be dragged, and a large one that stays. Those beyond the ends
/// are hidden.
class AreaListInteractiveContainer : public InteractiveUIComponent {
 public:
  using Area = std::shared_ptr<AreaMapInfoData>;

  AreaListMapIconView& AddAreaIcon(Area area, WeakRef<ContentLoader> loader, Callback<void()> imageFinished);
  /// The large one.
  AreaListMapIconView& AddMainIcon(Area area, WeakRef<ContentLoader> loader, Callback<void()> imageFinished);
  /// Measures the line, whose x is a curve of its way down.
  void CalLineData(const Curve& curve);
  /// With the first place where a quest waits in view.
  void SetInitialButtonPosition();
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
  /// In parts of the line's length.
  struct Shape {
    float First, Gap;       // where the first place hangs, and how far the next one is
    float Height;           // of the line, in that of the container
    float StartOffset = 0;  // added when a place is brought into view
  };
  explicit AreaListInteractiveContainer(Shape shape) : _shape(shape) {}
  /// How far up the places may be dragged, but for what they take themselves.
  virtual float LowestPart() const = 0;
  virtual bool GoesOn(Vec2 way, Vec2 from) const;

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
  float LowestPart() const override { return 0.4f; }
  bool GoesOn(Vec2 way, Vec2 from) const override;
};

class EventAreaListInteractiveContainer final : public AreaListInteractiveContainer {
 public:
  EventAreaListInteractiveContainer() : AreaListInteractiveContainer({.First = 0.43f, .Gap = 0.19f, .Height = 0.84f}) {}

 private:
  float LowestPart() const override;
};

}  // namespace Halvo
