#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/YRArrow.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Button of an item for plants, with its count. Items that expire have a ribbon, and a balloon that shows the date.
class UsableItemButton final : public YRBaseButton {
 public:
  void Initialize(WeakRef<ITextureLoader> textureLoader);
  void UpdateData(std::shared_ptr<UserItemData> item);
  void ShowBalloon();
  void HideBalloon(bool doMotion);

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _thumbnail, _quantityText, _limitedRibbon, _limitedBalloon, _limitedBalloonText);
  }

 private:
  using YRBaseButton::Initialize;
  GraphicGroup& Balloon() const { return *_limitedBalloon->Host().Get<GraphicGroup>(); }

  WeakRef<YRImage> _thumbnail;
  WeakRef<YRText> _quantityText;
  WeakRef<YRImage> _limitedRibbon, _limitedBalloon;
  WeakRef<YRText> _limitedBalloonText;
  WeakRef<ITextureLoader> _textureLoader;
  Vec2 _balloonPosition;
  ScopedSubscription _hideTimer;
};

/// Items that can be used while watering or harvesting. Arrows point at those that a quest needs.
class UsableItemsView final : public BaseUIComponent {
 public:
  Callback<void(std::shared_ptr<UserItemData>)> DecideUseItem;

  void Initialize(WeakRef<ITextureLoader> textureLoader);
  /// `items`: one of each kind, in the order boost, luck, shizukusan.
  void SetUsableItemData(const DataList<UserItemData>& items);
  void SetupArrow(const DataList<EventTaskData>& tasks);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _boostButton, _luckButton, _shizukusanButton);
  }

 private:
  std::array<WeakRef<UsableItemButton>, 3> Buttons() const { return {_boostButton, _luckButton, _shizukusanButton}; }

  WeakRef<UsableItemButton> _boostButton, _luckButton, _shizukusanButton;
  std::array<WeakRef<YRArrow>, 3> _arrows;  // arrows, each created when first needed
};

}  // namespace Halvo
