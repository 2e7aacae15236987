#pragma once
#include "game/features/selling/DeliveryPopups.h"
#include "game/framework/BaseView.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRWindow.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// A thing that can be sold here, with the number that the player has.
class DeliveryListItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const SellListItemData& goods, const WeakRef<ITextureLoader>& loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _item, _lockIcon, _lockLayer, _button, _nameText, _hasNumText, _questTaskContainer, _questTaskText);
  }

 private:
  std::string _code;
  WeakRef<ItemThumbnail> _item;
  WeakRef<YRImage> _lockIcon, _lockLayer;
  WeakRef<YRBaseButton> _button;
  WeakRef<YRText> _nameText, _hasNumText, _questTaskText;
  WeakRef<BaseUIComponent> _questTaskContainer;
};

/// A crate with everything that can be sold here, and its windows.
class DeliveryView final : public BaseView {
 public:
  Callback<void(const Goods&)> OnSelectItem;
  Callback<void()> OnNearEnd;

  YRWindow& Window() const { return *_window; }
  YRBaseButton& ModeHintButton() const { return *_modeHintButton; }
  DeliveryPopup& Popup() const { return *_deliveryPopup; }
  DeliveryConfirmPopup& ConfirmPopup() const { return *_confirmPopup; }
  DeliveryCompletePopup& CompletePopup() const { return *_completePopup; }

  void Initialize(const std::string& sceneName) override;
  void UpdateCurrency(const UserStatusData& status);
  void ResetList() {
    _list.Clear();
    _behind.clear();
  }
  /// Reorders a page of the server's list so that shown things keep their place. The server lists sold-out things last.
  /// Things without a place take free ones, or come with the next page. `isFirst`: the page replaces everything that is
  /// shown.
  void KeepPlaces(DataList<SellListItemData>& goods, bool isFirst);
  /// Shows a page. Things that are already shown are updated, also in the open window.
  void SetPage(const SellListData& page);
  void ShowUIMotion(Callback<void()> complete);
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _goods, _deliveryPopup, _confirmPopup, _completePopup, _divurBar, _modeTitlePanel,
           _modeHintButton);
  }

 private:
  WeakRef<YRWindow> _window;
  WeakRef<YRFixedItemHScrollView> _goods;
  WeakRef<DeliveryPopup> _deliveryPopup;
  WeakRef<DeliveryConfirmPopup> _confirmPopup;
  WeakRef<DeliveryCompletePopup> _completePopup;
  WeakRef<YRStatusBar> _divurBar;
  WeakRef<YRImage> _modeTitlePanel;
  WeakRef<YRBaseButton> _modeHintButton;
  VirtualGrid<DeliveryListItemView, SellListItemData> _list;
  DataList<SellListItemData> _behind;  // things that don't have a place in the list yet
};

}  // namespace Halvo
