#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/core/names/EnumType.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRElastic.h"

namespace Halvo {

/// Round icon button of the garden editor, with its own pictures for pressed and disabled.
class EditModeButton final : public YRBaseButton {
 public:
  using YRBaseButton::OnDown;
  using YRBaseButton::OnUp;

  GraphicGroup& CanvasGroup() const { return GetOrAdd<GraphicGroup>(); }
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  void Enable() override;
  void Disable() override;
  void SetStatus(bool enabled) { enabled ? Enable() : Disable(); }

  void OnDown(const Pointer& pointer) override;
  void OnUp(const Pointer& pointer) override;
  void OnWake() override;
  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _iconImage, _normalBackgroundImage, _disableBackgroundImage, _tappedBackgroundImage,
           _disableIconImage);
  }

 private:
  void ApplyStatus();
  void FadeIn();

  WeakRef<YRImage> _iconImage;
  SpriteRef _normalBackgroundImage, _disableBackgroundImage, _tappedBackgroundImage;
  SpriteRef _enableIconImage, _disableIconImage;  // `_enableIconImage` is taken from the icon in the layout
  float _enableIconImageRotate = 0;               // rotation of that icon
  bool _isHiding = false;
};

/// Entry of the menu that selects how furniture is moved.
class EditModePullDownItem final : public YRBaseButton {
 public:
  using YRBaseButton::OnDown;
  using YRBaseButton::OnUp;

  Callback<void(bool isSelected)> OnUpArrow, OnDownArrow;

  void SetOnPointUp(Callback<void()> onUp) { _onPointUp = std::move(onUp); }
  void Open();
  void ShowSelected(bool useHilight);
  void HideSelectedLight();
  void Select() override;
  void Unselect() override;
  void Enable() override;
  void Disable() override;

  void OnDown(const Pointer& pointer) override;
  void OnUp(const Pointer& pointer) override;
  void OnWake() override;
  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _openImage, _iconImage, _selectableBackgroundImage, _disableBackgroundImage, _selectedBackgroundImage,
           _disableIconImage);
  }

 private:
  void ApplyStatus();

  WeakRef<YRElasticImage> _openImage;
  WeakRef<YRImage> _iconImage;
  SpriteRef _selectableBackgroundImage, _disableBackgroundImage, _selectedBackgroundImage;
  SpriteRef _enableIconImage, _disableIconImage;
  Callback<void()> _onPointUp;
};

/// Menu that shows its selected entry. A tap unfolds the other entries above it.
class EditModePullDown final : public BaseUIComponent {
 public:
  bool Opened() const { return _opened; }
  void Open();
  void SelectedButton(EditModePullDownItem& selected, bool useSelectedHilight);
  /// Folds the menu and keeps its selection.
  void SetNowButton(bool useSelectedHilight) { SelectedButton(*_selectedButton, useSelectedHilight); }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _upImage, _downImage, _buttons, _arrow);
  }

 private:
  static void MoveTo(EditModePullDownItem& item, float y, Callback<void()> arrived = {});
  void ShowOpened(bool opened);

  SpriteRef _upImage, _downImage;
  std::vector<WeakRef<EditModePullDownItem>> _buttons;  // entries from bottom to top; the first is selected initially
  WeakRef<YRImage> _arrow;
  WeakRef<EditModePullDownItem> _selectedButton;
  float _marginY = 0;
  bool _opened = false;
};

/// Menu of the editing modes, with buttons that rotate and remove the held piece.
class ActionControllerView final : public BaseUIComponent {
 public:
  Callback<void()> OnSelectHorizontalMoveButton, OnSelectVerticalMoveButton, OnSelectFreeMoveButton,
      OnSelectContinuousPutButton, OnSelectBulkRmoveButton, OnSelectRotateButton, OnSelectRemoveButton;
  Callback<void()> OpenModeSelector;

  void Initialize();
  void SetOnPointUp(const Callback<void()>& onUp);
  bool IsOpen() const { return _modePulldown->Opened(); }
  void CloseUIModePulldown();
  void ShowUIModeButton();
  void HideUIModeButton(bool doMotion);
  void ShowUIHandButtons();
  void HideUIHandButtons(bool doMotion);
  void ApplyEditMovementRestriction(bool rotation, bool remove);
  void SetMode(const EditModeType& type);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _modePulldown, _horizontalMoveButton, _verticalMoveButton, _freeMoveButton, _bulkRemoveButton,
           _continuousPutButton, _rotateButton, _removeButton);
  }

 private:
  struct Entry {
    WeakRef<EditModePullDownItem> Button;
    const EditModeType& Type;
    Callback<void()> ActionControllerView::*Event;
  };
  std::array<Entry, 5> Entries() const;

  WeakRef<EditModePullDown> _modePulldown;
  WeakRef<EditModePullDownItem> _horizontalMoveButton, _verticalMoveButton, _freeMoveButton, _bulkRemoveButton,
      _continuousPutButton;
  WeakRef<EditModeButton> _rotateButton, _removeButton;
};

/// Buttons for removing many pieces at once: select all, cancel, remove.
class BulkRemoveModeView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickedAllSelectButton, OnClickedBackButton, OnClickedDecideButton;

  void Initialize();
  void SetOnPointUp(const Callback<void()>& onUp);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  /// Enables the button that removes the marked pieces.
  void SetDecideEnabled(bool isAny) { _decideButton->SetStatus(isAny); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _allSelectButton, _backButton, _decideButton);
  }

 private:
  std::array<WeakRef<EditModeButton>, 3> Buttons() const { return {_allSelectButton, _backButton, _decideButton}; }

  WeakRef<EditModeButton> _allSelectButton, _backButton, _decideButton;
};

}  // namespace Halvo
