#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// Countdown of a bonus time that multiplies an item. A tap opens its details.
class MultipleTimeView final : public InteractiveUIComponent {
 public:
  using Event = std::shared_ptr<AbundanceEventMagnificationData>;
  Callback<void(Event)> ShowDetail;

  void Initialize(WeakRef<ITextureLoader> textureLoader);
  void UpdateData(Event data);
  bool NeedsShow() const { return _needsShow; }
  /// Returns an empty text unless a bonus time runs.
  std::string MultipleTimeTargetCode() const { return _needsShow && _tick.Active() ? _targetCode : ""; }
  /// Call this before the player changes areas: an ended bonus time isn't shown again.
  void CheckEndShowMultipleTimeView() { _needsShow = _needsShow && _tick.Active(); }

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _titleText, _termText, _itemThumbnail);
  }

 private:
  void UpdateCountDown();

  WeakRef<YRText> _titleText, _termText;
  WeakRef<ItemThumbnail> _itemThumbnail;
  WeakRef<ITextureLoader> _textureLoader;
  DateTime _endTime;
  bool _needsShow = false;
  std::string _targetCode;
  ScopedSubscription _tick;
};

}  // namespace Halvo
