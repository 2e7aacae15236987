#pragma once
#include "game/features/storage/StorageItem.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Category button whose picture, place and colour change while it is selected.
class StorageTabButton final : public BaseUIComponent {
 public:
  void Select() { Show(_selectImage, _selectPositon, _selectTextColor); }
  void Unselect() { Show(_unselectImage, _unselectPositon, _unselectTextColor); }
  void SetLabel(const std::string& label) { _button->SetText(label); }
  void ApplyLabelRotate(float degrees) { _button->BaseLabel->Host().SetRotation(degrees); }
  void OnClick(Callback<void()> action) { _button->OnClick(std::move(action)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _selectImage, _unselectImage, _selectTextColor, _unselectTextColor);
    field("selectPositon", _selectPositon, Optional);
    field("unselectPositon", _unselectPositon, Optional);
  }

 private:
  using BaseUIComponent::Show;
  void Show(const SpriteRef& image, Vec2 position, Colour text);

  WeakRef<YRBaseButton> _button;
  SpriteRef _selectImage, _unselectImage;
  Vec2 _selectPositon, _unselectPositon;
  Colour _selectTextColor, _unselectTextColor;
};

/// The main panel: two tabs, categories, a long row of things, and buttons to move them.
class StorageRoomView final : public BaseUIComponent {
 public:
  Callback<void(const StoredThingRef&)> OnClickItem, OnFavoriteItem;
  Callback<void(std::string key, std::string label)> OnTappedMenuButton;
  Callback<void(std::string keyword)> OnKeywordSearch;
  Callback<void()> OnLoadPage;  // called when the next page is needed

  StorageTabButton& PushTab() const { return *_pushTabButton; }
  StorageTabButton& PullTab() const { return *_pullTabButton; }
  YRThickButton& ApplyButton() const { return *_applyButton; }
  YRThickButton& ApplyAllButton() const { return *_applyAllButton; }
  YRBaseButton& CloseButton() const { return *_closeButton; }
  YRBaseButton& HintButton() const { return *_hintButton; }
  YRBaseButton& DetailButton() const { return *_detailButton; }

  void Initialize(WeakRef<ITextureLoader> loader);
  void ApplyFormat(const std::string& type);
  /// Selects a tab and creates its category buttons.
  void SelectTab(bool isPull);
  void UpdateMenuButton(const std::string& key, bool isPositionReset);
  /// Shows a page of the list. Page 1 replaces everything; with `keepsPlace` the list stays where it was scrolled to.
  void SetPage(const StoredThings& page, bool keepsPlace);
  void ShowMarks();
  void ForgetPage() { _itemScroll->ForgetRequest(); }
  void SetItemName(const std::string& name) { _itemNameText->SetText(name); }
  void ShowUIMotion();
  void HideUIMotion(bool doMotion, Callback<void()> complete = {});

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closetLook, _closetWall, _trunkroomLook, _trunkroomWall, _pullTabButton, _pushTabButton,
           _cloudBackground, _gradientFrameBackground, _pushCheck, _pullCheck, _categoryScroll, _categoryLayout,
           _itemScroll, _searchContainer, _searchInputField, _searchDeleteButton, _descriptionText, _itemNameText,
           _kindCountText, _detailButton, _applyAllButton, _applyButton, _hintButton, _closeButton);
  }

 private:
  void MakeMenu(const char* button);
  void Build(const StoredThings& first);

  WeakRef<BaseUIComponent> _closetLook, _closetWall, _trunkroomLook, _trunkroomWall, _pushCheck, _pullCheck,
      _searchContainer;
  WeakRef<StorageTabButton> _pullTabButton, _pushTabButton;
  WeakRef<YRImage> _cloudBackground, _gradientFrameBackground;
  WeakRef<YRScroll> _categoryScroll;
  WeakRef<YRHorizontalLayout> _categoryLayout;
  WeakRef<YRFixedItemHScrollView> _itemScroll;
  WeakRef<YRInputField> _searchInputField;
  WeakRef<YRBaseButton> _searchDeleteButton, _detailButton, _hintButton, _closeButton;
  WeakRef<YRText> _descriptionText, _itemNameText, _kindCountText;
  WeakRef<YRThickButton> _applyAllButton, _applyButton;
  WeakRef<ITextureLoader> _textureLoader;
  std::string _type;
  bool _isPull = false;
  Vec2 _rowEnd;                                        // right edge of the categories while there is no search field
  OrderedMap<WeakRef<StorageTabButton>> _menuButtons;  // buttons by category
};

/// Window that asks before things are moved.
class StorageConfirmView final : public BaseUIComponent {
 public:
  YRThickButton& ApplyButton() const { return *_applyButton; }
  YRThickButton& CancelButton() const { return *_cancelButton; }
  void ApplyFormat(const std::string& type) { _typeLabel = type == "closet" ? "着用中" : "使用中"; }
  /// `count`: number of selected things, or none for the whole category.
  void UpdateData(bool isPull, const std::string& categoryName, std::optional<int> count);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _descriptionText, _warnText, _applyButton, _cancelButton);
  }

 private:
  WeakRef<YRImage> _background;
  WeakRef<YRText> _descriptionText, _warnText;
  WeakRef<YRThickButton> _applyButton, _cancelButton;
  std::string _typeLabel;
};

class StorageView final : public BaseView {
 public:
  StorageRoomView& Room() const { return *_room; }
  StorageConfirmView& Confirm() const { return *_confirmView; }
  void Initialize(const std::string& sceneName) override {
    BaseView::Initialize(sceneName);
    _room->Initialize(UITextureLoader());
  }

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _room, _confirmView);
  }

 private:
  WeakRef<StorageRoomView> _room;
  WeakRef<StorageConfirmView> _confirmView;
};

}  // namespace Halvo
