#pragma once
#include "game/features/dressup/CreateListView.h"
#include "game/features/dressup/DressupListView.h"
#include "game/features/dressup/DressupPreviewView.h"
#include "game/features/dressup/Outfit.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/SmallViews.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// View of the screen: a mirror, and lists of clothes and face parts.
class DressupView final : public BaseView {
 public:
  DressupPreviewView& Preview() const { return *_preview; }
  DressupListView& List() const { return *_list; }
  CreateListView& CreateList() const { return *_createList; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& SaveButton() const { return *_saveButton; }
  YRThickButton& RemoveAllButton() const { return *_removeAllButton; }
  YRCheckBox& ShareCheckBox() const { return *_shareCheckBox; }
  YRWoodSelectButton& DressupButton() const { return *_dressupButton; }
  YRWoodSelectButton& AvatarMakeButton() const { return *_avatarMakeButton; }
  YRBaseButton& PreviewButton() const { return *_previewButton; }
  YRBaseButton& StyleBookButton() const { return *_styleBookButton; }
  YRBaseButton& StorageButton() const { return *_storageButton; }
  YRToggleThickButton& ChangeClothesButton() const { return *_changeClothesButton; }
  YRSelectThickButton& PositionUpButton() const { return *_positionUpButton; }
  YRSelectThickButton& PositionResetButton() const { return *_positionResetButton; }
  YRSelectThickButton& PositionDownButton() const { return *_positionDownButton; }
  AlertView& AlertWindow() const { return *_alertWindow; }
  YRConfirmWindow& ShowSceneConfirmWindow() const { return *_showSceneConfirmWindow; }

  void Initialize(const std::string& sceneName) override;
  void HideAll() { HideCanvas(); }
  /// Shows the list of face parts or the one of clothes.
  void ShowList(bool isFace);
  void SetLimitAlert(Outfit::Limit limit);
  void UpdateChangeClothesButton(bool isNaked);
  /// Updates the buttons for a part's vertical position. `value` is null if the part can't be moved.
  void SelectPositionButton(const int32_t* value);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _preview, _list, _createList, _closeButton, _saveButton, _removeAllButton, _shareCheckBox);
    FIELDS(field, _dressupButton, _avatarMakeButton, _previewButton, _styleBookButton, _storageButton);
    FIELDS(field, _changeClothesButton, _positionText, _positionLine, _positionUpButton, _positionResetButton);
    FIELDS(field, _positionDownButton, _alertWindow, _showSceneConfirmWindow);
  }

 private:
  WeakRef<DressupPreviewView> _preview;
  WeakRef<DressupListView> _list;
  WeakRef<CreateListView> _createList;
  WeakRef<YRThickButton> _closeButton, _saveButton, _removeAllButton;
  WeakRef<YRCheckBox> _shareCheckBox;
  WeakRef<YRWoodSelectButton> _dressupButton, _avatarMakeButton;
  WeakRef<YRBaseButton> _previewButton, _styleBookButton, _storageButton;
  WeakRef<YRToggleThickButton> _changeClothesButton;
  WeakRef<YRText> _positionText;
  WeakRef<YRImage> _positionLine;
  WeakRef<YRSelectThickButton> _positionUpButton, _positionResetButton, _positionDownButton;
  WeakRef<AlertView> _alertWindow;
  WeakRef<YRConfirmWindow> _showSceneConfirmWindow;
};

}  // namespace Halvo
