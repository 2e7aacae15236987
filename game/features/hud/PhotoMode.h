#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/PhotoViews.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// Takes pictures of the garden, and saves and shares them.
class PhotoMode final : public HudSubPresenter {
 public:
  // What the menu does around it.
  Callback<void()> OnBeforeOpen;     // talk list and share balloon go, the playing button gets its size again
  Callback<void()> OnEventOver;      // whose photo the share balloon asks for
  Callback<void()> OnBeforeCapture;  // notices go, which come whenever they like
  Callback<void()> ShowTRMenuMotion;
  Callback<void()> ShowAreaPlayingModeButton, HideAreaPlayingModeButton;  // those for visitors and talks

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  /// The menu's camera button.
  void OnClickCameraButton();
  /// Also while pictures are taken: a visit ends with the line, or by the owner's will.
  void WillEnterArea();

  // While the player plays with others, the list of actions is there too.
  void ShowActionListButton() { _areaCameraView->ShowActionListButton(); }
  void HideActionList(bool doMotion);
  void RequestUserActionList();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _areaCameraView, _areaCameraPopup);
  }

 private:
  void FoldActionList() {
    if (_areaCameraView->ActionListBackground().IsActive()) _areaCameraView->CloseActionList();
  }
  void BindPopup();
  void OnClose();
  Task<> OnAreaCameraShutter();
  Task<> Save();
  Task<> Share();

  WeakRef<AreaCameraView> _areaCameraView;
  WeakRef<AreaCameraPopup> _areaCameraPopup;
  std::shared_ptr<UserActionListData> _actionListData;
  std::shared_ptr<ShareGetData> _areaShareData;
  ModalOpener _print;
};

}  // namespace Halvo
