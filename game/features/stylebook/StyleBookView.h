#pragma once
#include "game/features/stylebook/StyleBookConfirmView.h"
#include "game/features/stylebook/StyleBookItemListView.h"
#include "game/features/stylebook/StyleBookItemView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// The style book's view: a row of slots that slides up.
class StyleBookView final : public BaseView {
 public:
  using Slot = StyleBookItemView::Slot;
  Callback<void(const Slot&)> OnTappedSetAvatarButton;  // called when the player taps an empty slot
  Callback<void(const Slot&)> OnTappedAvatarButton;     // called when the player taps a look
  Callback<void(const Slot&)> OnTappedAddSlotButton;    // called when the player taps a slot that must be bought
  Callback<void(const Slot&)> OnTappedInformationButton;
  Callback<void(const Slot&, const std::string& title)> OnUpdateTitle;

  YRBaseButton& CloseButton() const { return *_closeButton; }
  YRBaseButton& BackButton() const { return *_backButton; }
  YRBaseButton& HintButton() const { return *_hintButton; }
  YRBaseButton& ApplyButton() const { return *_applyButton; }
  YRBaseButton& RemoveButton() const { return *_removeButton; }
  StyleBookConfirmView& ConfirmView() const { return *_confirmView; }
  StyleBookItemListView& ItemList() const { return *_styleBookItemListView; }

  void Initialize(const std::string& sceneName) override;
  void UpdateCoordinateList(const DataList<CoordinateItemData>& slots);
  void UpdateCoordinateItem(const Slot& slot);
  void UpdateCoordinateItemThumbnail(const Slot& slot, const TextureRef& picture);
  /// Marks the selected slot; null for none.
  void SelectItem(const Slot& slot);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion, Callback<void()> completed = {});

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _background, _closeButton, _backButton, _hintButton, _applyButton, _removeButton, _scroll);
    FIELDS(field, _scrollContainer, _confirmView, _styleBookItemListView, _titleText, _styleBookItemViewTemplate);
  }

 private:
  void OnTap(const Slot& slot);

  WeakRef<YRImage> _background;
  WeakRef<YRBaseButton> _closeButton, _backButton, _hintButton, _applyButton, _removeButton;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _scrollContainer;
  WeakRef<StyleBookConfirmView> _confirmView;
  WeakRef<StyleBookItemListView> _styleBookItemListView;
  WeakRef<YRText> _titleText;
  WeakRef<StyleBookItemView> _styleBookItemViewTemplate;
  OrderedMap<WeakRef<StyleBookItemView>> _itemDic;  // views by slot code
};

}  // namespace Halvo
