#pragma once
#include "game/features/garden/EditButtons.h"
#include "game/features/garden/FurnitureItemListView.h"
#include "game/features/garden/PositionControllerView.h"
#include "game/features/garden/SelectedItemBalloon.h"
#include "game/ui/toolkit/YRItemWindow.h"

namespace Halvo {

/// Interface of the garden editor. Shows the controls that belong to the current editing mode.
class EditModeView final : public BaseUIComponent {
 public:
  Callback<void()> OnShowItemList;

  YRThickButton& SubmitButton() const { return *_submitButton; }
  YRThickButton& ModeHintButton() const { return *_modeHintButton; }
  YRBaseButton& TrunkRoomButton() const { return *_trunkRoomButton; }
  Halvo::SelectedItemBalloon& SelectedItemBalloon() const { return *_selectedItemBalloon; }
  FurnitureItemListView& ItemList() const { return *_itemList; }
  ActionControllerView& ActionController() const { return *_actionController; }
  PositionControllerView& PositionController() const { return *_positionController; }
  Halvo::BulkRemoveModeView& BulkRemoveModeView() const { return *_bulkRemoveModeView; }

  void Initialize(WeakRef<ITextureLoader> loader);
  void ShowUIMotion(bool hasNotification, bool firstAutoFaq);
  void HideUIMotion(bool doMotion);
  /// Current editing mode; null while the editor is hidden.
  const EditModeType* Type() const { return _type; }
  void SetMode(const EditModeType& type);
  void BlocksRaycasts(bool val) { GetOrAdd<GraphicGroup>().TakesTouches = val; }

  // ---- The held piece
  void OnStartManipulation();
  void OnFinishManipulation();
  void ApplyEditMovementRestriction(const AreaEditOperationRestriction& restriction);

  // ---- The furniture list, and the piece selected in it
  void ShowItemList();
  void OnCompleteCloseFurnitureList();
  void UpdateSelectedItem(const std::shared_ptr<FurnitureData>& data, int usableQuantity, int enableQuantity,
                          float showDelay);
  void UpdateSelectedItemUsableQuantity(int usableQuantity, int enableQuantity) {
    _selectedItemBalloon->UpdateUsableQuantity(usableQuantity, enableQuantity);
  }
  void HideSelectedItemBalloon(bool doMotion);

  // ---- Numbers of placed pieces. `count`: how many more can be placed
  void SetFurnitureCountText(int count, int max) {
    SetPutCountText(*_furnitureCountMaxText, *_furnitureCountText, count, max);
  }
  void SetSoilCountText(int count, int max) { SetPutCountText(*_soilCountMaxText, *_soilCountText, count, max); }

  /// Slides the hint out of the screen. `hide`: also deactivates it.
  void HideDescription(bool hide);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _descriptionContainer, _descriptionLabelImage, _submitButton, _modeHintButton, _furnitureListButton,
           _trunkRoomButton, _selectedItemBalloon, _itemList, _actionController, _positionController,
           _bulkRemoveModeView, _furnitureCountText, _furnitureCountMaxText, _soilCountText, _soilCountMaxText,
           _countTextContainer);
  }

 private:
  Task<> SlideIn(bool hasNotification, bool firstAutoFaq);
  void OnHide();
  void Reset(bool doMotion);
  void ShowModeUI();
  void ShowItemListButton();
  void HideItemListButton(bool doMotion);
  void ShowSelectedItemBalloon(float delay);
  void ShowDescription(const std::string& description);
  static void SetPutCountText(YRText& maxText, YRText& countText, int count, int max);
  static float LeftEdge();

  WeakRef<BaseUIComponent> _descriptionContainer, _countTextContainer;
  WeakRef<YRLabelImage> _descriptionLabelImage;
  WeakRef<YRThickButton> _submitButton, _modeHintButton, _furnitureListButton;
  WeakRef<YRBaseButton> _trunkRoomButton;
  WeakRef<Halvo::SelectedItemBalloon> _selectedItemBalloon;
  WeakRef<FurnitureItemListView> _itemList;
  WeakRef<ActionControllerView> _actionController;
  WeakRef<PositionControllerView> _positionController;
  WeakRef<Halvo::BulkRemoveModeView> _bulkRemoveModeView;
  WeakRef<YRText> _furnitureCountText, _furnitureCountMaxText, _soilCountText, _soilCountMaxText;

  const EditModeType* _type = nullptr;
  bool _hasManipulation = false;
  bool _isHideMotionDescription = false;
  ScopedSubscription _showing, _hiding;
};

}  // namespace Halvo
