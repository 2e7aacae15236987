#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// For a while an item comes in multiples: which one, how many times, and how long. A touch tells more.
class MultipleTimeView final : public InteractiveUIComponent {
 public:
  using Event = std::shared_ptr<AbundanceEventMagnificationData>;
  Callback<void(Event)> ShowDetail;

  void Initialize(WeakRef<ITextureLoader> textureLoader);
  void UpdateData(Event data);
  bool NeedsShow() const { return _needsShow; }
  /// Empty unless the time runs.
  std::string MultipleTimeTargetCode() const { return _needsShow && _tick.Active() ? _targetCode : ""; }
  /// One that has ended is not shown again.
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
