#pragma once
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Suggests an item when stamina has run out. Appears after 3 seconds, and at most every 3 minutes.
class StaminaRecoveryView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<UserItemData>;

  bool IsAllowShow = true;
  bool IsRecoveryLock = true;  // while true, no suggestion is shown
  Callback<void(Item)> OnClickUseButton;
  Callback<void()> OnClickPocketButton, OnClickShopButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Suggests the first item, or the shop if there are none.
  void SetItemData(const std::vector<Item>& items);
  void Show() override;
  void Hide() override;
  /// Allows the next suggestion at once.
  void Reset();
  void HideForFixedTime();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemThumbnail, _itemName, _useButton, _pocketButton, _shopButton, _closeButton);
  }

 private:
  WeakRef<ItemThumbnail> _itemThumbnail;
  WeakRef<YRText> _itemName;
  WeakRef<YRThickButton> _useButton, _pocketButton, _shopButton, _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
  Item _recommendItemData;
  ScopedSubscription _delay, _timer;
};

/// Window with the remaining time of unlimited stamina.
class UnlimitedStaminaPopup final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> CloseButton;

  void UpdateData(const UnlimitedStaminaData& data);
  bool IsEnd() const { return _isEnd; }
  void Show() override;
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CloseButton, _leftTimeLabel, _leftTimeText, _lessTimeText);
  }

 private:
  void ShowLeftTime(std::string text);
  void ShowWords(std::string text);

  WeakRef<YRText> _leftTimeLabel, _leftTimeText, _lessTimeText;
  bool _isEnd = true;
};

}  // namespace Halvo
