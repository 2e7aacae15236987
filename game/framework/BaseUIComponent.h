#pragma once
#include "engine/ui/Canvas.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// The root of everything that a screen consists of: an element with a rectangle that can be placed, shown and filled
/// with others.
class BaseUIComponent : public Component {
 public:
  AnchoredRect& UIRect() const { return Host().Rectangle(); }
  virtual float Width() const { return UIRect().Size().x; }
  virtual float Height() const { return UIRect().Size().y; }
  float X() const { return UIRect().Position().x; }
  float Y() const { return UIRect().Position().y; }
  bool IsActive() const { return Host().Active(); }  // parents do not count
  bool IsStretchComponent() const;

  /// Not for what stretches with its parent: offsets are for that.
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
  /// They move to the root of the scene.
  virtual void DetachChildren();
  virtual void RemoveChild(BaseUIComponent& child);
  virtual void RemoveAllChildren();
  virtual void HideAllChildren();
  /// Destroys what is active below, one after the other, the last first, down to the one at the start index, which
  /// counts this element as 0. Then it calls. One at a time.
  virtual void SerializeDestroyChildren(Callback<void()> onDestroyCompleted, int startIndex);

  /// Derived classes call it first.
  void OnWake() override;

 protected:
  /// The component of this class on its node, which is made if there is none.
  template <class T> T& GetOrAdd() const {
    T* const found = Host().Get<T>();
    return found ? *found : Host().Add<T>();
  }

 private:
  void AddTo(Node& parent, bool worldPositionStays);
};

}  // namespace Halvo
