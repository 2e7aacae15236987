#pragma once
#include "engine/ui/GraphicGroup.h"
#include "engine/ui/Text.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/hud/ChatViews.h"
#include "game/features/hud/HudSubPresenter.h"

namespace Halvo {

/// Slides out of the left edge when somebody comes or goes, and back after a while.
class AreaEnterUserNameView final : public BaseUIComponent {
 public:
  WeakRef<InteractiveUIComponent> NameButton;

  void ShowText(std::string text);
  void SetCommunicationEnable(bool isEnable) { _isCommunicationEnable = isEnable; }
  void OnUpdate(float) override { KeepClear(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, NameButton, _backgroundImage, _text);
  }

 private:
  void HideUIMotion();
  /// Of what stands there, also if furnishing begins or ends meanwhile.
  void KeepClear();

  WeakRef<YRImage> _backgroundImage;
  WeakRef<Text> _text;
  ScopedSubscription _hides;
  bool _isCommunicationEnable = false;
};

/// What the owner of a garden says to visitors.
class GardenMemoView final : public BaseUIComponent {
 public:
  void SetText(std::string text);
  void ShowUIMotion(float delay);
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _memoText);
  }

 private:
  GraphicGroup& Alpha() const { return GetOrAdd<GraphicGroup>(); }

  WeakRef<YRText> _memoText;
  ScopedSubscription _hides;
};

/// News about the garden where the player is.
class AreaNotices final : public HudSubPresenter {
 public:
  Callback<void()> OpenVisitorList;    // the name was touched
  Callback<void()> CancelPlayingMode;  // what the menu and the camera have of it
  Callback<void()> CloseChatAndVisitorList;

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void SetCommunicationEnable(bool isEnable) { _areaEnterUserNameView->SetCommunicationEnable(isEnable); }
  /// The owner's words go when something else takes their place.
  void SetMode(SelectMode mode);
  /// Whether the owner's picture is there, beside which the words stand.
  void SetOwnerPictureVisible(bool isThere);
  void HideMemo() { _gardenMemoView->HideUIMotion(false); }
  void Hide();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _areaEnterUserNameView, _gardenMemoView, _chatEnterErrorView, _areaRefreshView);
  }

 private:
  void OnClickName();
  void ShowConfirmAreaUpdateWindow();
  bool HideConfirmAreaUpdateWindow();
  bool CloseConfirmWindow();

  WeakRef<AreaEnterUserNameView> _areaEnterUserNameView;
  WeakRef<GardenMemoView> _gardenMemoView;
  WeakRef<ChatInformationView> _chatEnterErrorView, _areaRefreshView;
  ModalOpener _full, _refresh;
  bool _hasRoom = true;
};

}  // namespace Halvo
