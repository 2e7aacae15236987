#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/PhotoViews.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// Photo mode: takes pictures of the area, and saves and shares them.
class PhotoMode final : public HudSubPresenter {
 public:
  // Callbacks to the rest of the HUD.
  Callback<void()> OnBeforeOpen;     // hides chat history and share balloon
  Callback<void()> OnEventOver;      // the event whose photo could be shared is over
  Callback<void()> OnBeforeCapture;  // hides notices, so that they aren't in the picture
  Callback<void()> ShowAreaPlayingModeButton, HideAreaPlayingModeButton;  // buttons for visitors and chat

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  /// Called when the menu's camera button is clicked.
  void OnClickCameraButton();
  /// Shows the controls for photos in photo mode, and the list of gestures in photo and playing mode.
  void FollowMode();
  /// Ends photo mode, even while a picture is being taken.
  void WillEnterArea();

  void RequestUserActionList();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _areaCameraView, _areaCameraPopup);
  }

 private:
  void HideActionList(bool doMotion);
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
