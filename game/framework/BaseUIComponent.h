#pragma once
#include "engine/ui/Canvas.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// Base class of all UI elements: a rectangle that can be positioned, shown, hidden and filled with other elements.
class BaseUIComponent : public Component {
 public:
  AnchoredRect& UIRect() const { return Host().Rectangle(); }
  virtual float Width() const { return UIRect().Size().x; }
  virtual float Height() const { return UIRect().Size().y; }
  float X() const { return UIRect().Position().x; }
  float Y() const { return UIRect().Position().y; }
  bool IsActive() const { return Host().Active(); }  // true even if a parent is inactive
  bool IsStretchComponent() const;

  /// Has no effect on an element that stretches with its parent: use SetOffsetMin() and SetOffsetMax() there.
  virtual BaseUIComponent& SetSize(float width, float height);
  BaseUIComponent& SetOffsetMin(float x, float y);
  BaseUIComponent& SetOffsetMax(float x, float y);
  BaseUIComponent& SetPosition(float x, float y) { return SetPosition(Vec2{x, y}); }
  virtual BaseUIComponent& SetPosition(Vec2 position);
  BaseUIComponent& SetAnchor(Vec2 min, Vec2 max);
  BaseUIComponent& SetPivot(Vec2 pivot);
  virtual void SetForcePivot(Vec2 pivot) { SetPivot(pivot); }
  virtual void SetForceAnchor(Vec2 min, Vec2 max) { SetAnchor(min, max); }

  virtual void Show();
  virtual void Hide();

  void AddTo(const BaseUIComponent& parent, bool worldPositionStays = false) {
    AddTo(parent.Host(), worldPositionStays);
  }
  void AddTo(const Canvas& canvas, bool worldPositionStays = false) { AddTo(canvas.Host(), worldPositionStays); }
  /// Moves the children to the root of the scene.
  virtual void DetachChildren();
  virtual void RemoveChild(BaseUIComponent& child);
  virtual void RemoveAllChildren();
  virtual void HideAllChildren();
  /// Destroys this element and all active ones below it, one after the other from last to first, and then calls
  /// `onDestroyCompleted`. Elements before `startIndex` stay; 0 is this element itself, 1 its first child.
  virtual void SerializeDestroyChildren(Callback<void()> onDestroyCompleted, int startIndex);

  /// An override calls that of its base class first.
  void OnWake() override;

 protected:
  /// Returns the node's component of this class, and adds it if there is none.
  template <class T> T& GetOrAdd() const {
    T* const found = Host().Get<T>();
    return found ? *found : Host().Add<T>();
  }

 private:
  void AddTo(Node& parent, bool worldPositionStays);
};

}  // namespace Halvo
