#pragma once
#include "engine/motion/Easing.h"
#include "engine/ui/GraphicGroup.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Window onto a larger area, with a scroll bar for each direction. Positions go from 0 to 1, to the right and upwards.
class YRScroll : public InteractiveUIComponent {
 public:
  Handler OnBeginDragHandler, OnDragHandler, OnEndDragHandler;
  Callback<void(Vec2)> OnValueChangedHandler;
  bool ScrollingByScript = false, ScrollingByInput = false;

  float ViewportWidth() const { return _viewportSize.x; }  // returns the size of the content
  float ViewportHeight() const { return _viewportSize.y; }

  YRScroll& SetSize(float width, float height, float scrollSize);
  using InteractiveUIComponent::SetSize;
  YRScroll& SetViewportSize(float width, float height, bool isPositionReset = false);
  void SetContent(BaseUIComponent& content);
  YRScroll& SetMaskImage(SpriteRef sprite);
  YRScroll& SetMaskImageType(Fill::Kind type);
  YRScroll& EnableViewPortMask() { return ClipContent(true); }
  YRScroll& DisableViewPortMask() { return ClipContent(false); }
  void SetVerticalScrollBarColor(uint32_t color, float alpha = 1);
  void SetHorizontalScrollBarColor(uint32_t color, float alpha = 1);

  /// `direction`: "horizontal", "vertical" or "none"; any other value allows both directions.
  void SetDirection(std::string direction);
  /// Locks scrolling. With `isOld`, the content can still be dragged, but no events are sent.
  void Lock(bool isOld = false);
  void UnLock(bool isOld = false);

  void SetScrollPosition(Vec2 pos, bool isAnimation = false, float duration = 0.3f, Easing ease = {});
  void SetVerticalScrollPosition(float pos, bool isAnimation = false, float duration = 0.3f, Easing ease = {});
  /// Changes the position after the call has returned.
  void SetHorizontalScrollPosition(float pos, bool isAnimation = false, float duration = 0.3f, Easing ease = {});
  /// Scrolls until the child with this index is visible.
  void SetHorizontalScrollPositionByItemIndex(int index, bool isAnimation = false, float duration = 0,
                                              Easing ease = {});
  Vec2 GetScrollPosition() const { return _scrollRect->Position(); }
  float GetHorizontalScrollPosition() const { return _scrollRect->Position().x; }
  // Scroll position from the upper left corner: 0 at the beginning, 1 at the end.
  float ContentHorizontalMoveRate() const;
  float ContentVerticalMoveRate() const;
  float ContentHorizontalMoveDistance() const { return ContentHorizontalMoveRate() * (ViewportWidth() - Width()); }
  float ContentVerticalMoveDistance() const { return ContentVerticalMoveRate() * (ViewportHeight() - Height()); }
  Vec2 ContentPosition() const { return _contentComponent->Position().Flat(); }
  void SetContentLocalPosition(float x, float y) { _contentComponent->SetPosition({x, y, 0}); }

  // Handle drags that began on another control.
  void ReceiveBeginDrag(const Pointer& pointer) { _scrollRect->BeginDrag(pointer); }
  void ReceiveDrag(const Pointer& pointer) { _scrollRect->Drag(pointer); }
  void ReceiveEndDrag(const Pointer& pointer) { _scrollRect->EndDrag(pointer); }

  unsigned HandledEvents() const override { return Tap | PointerListener::Drag; }
  /// Ignores touches that have moved by more than a pixel.
  void OnClick(const Pointer& pointer) override;
  void OnBeginDrag(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void OnWake() override;

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    field("scroll", _scrollRect);
    field("viewport", _viewportComponent);
    field("mask", _viewportMask);
    field("area", _contentComponent);
    field("horizontalTrack", _horizontalScrollBar);
    field("verticalTrack", _verticalScrollBar);
    field("horizontalHandle", _handleHorizontalComponent);
    field("verticalHandle", _handleVerticalComponent);
    field("direction", _direction);
  }

 private:
  YRScroll& ClipContent(bool on);
  void ShowBars(bool horizontal, bool vertical);
  void StopGlide();
  void Glide(Callback<float()> from, float to, float seconds, const Easing& ease, Callback<void(float)> set);

 protected:
  WeakRef<ScrollView> _scrollRect;
  WeakRef<Image> _viewportComponent;
  WeakRef<Mask> _viewportMask;
  WeakRef<Node> _contentComponent;
  WeakRef<BaseUIComponent> _container;
  WeakRef<ScrollBar> _horizontalScrollBar, _verticalScrollBar;
  WeakRef<Image> _handleHorizontalComponent, _handleVerticalComponent;

 private:
  std::string _direction;
  Vec2 _viewportSize;
  bool _isLock = false;
};

}  // namespace Halvo
