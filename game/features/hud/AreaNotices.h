#pragma once
#include "engine/ui/GraphicGroup.h"
#include "engine/ui/Text.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/hud/ChatViews.h"
#include "game/features/hud/HudSubPresenter.h"

namespace Halvo {

/// Notice at the left edge that a player has arrived or left. It hides after some seconds.
class AreaEnterUserNameView final : public BaseUIComponent {
 public:
  WeakRef<InteractiveUIComponent> NameButton;

  void ShowText(std::string text);
  void SetCommunicationEnable(bool isEnable) { _isCommunicationEnable = isEnable; }
  void OnUpdate(float) override { AvoidOtherControls(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, NameButton, _backgroundImage, _text);
  }

 private:
  void HideUIMotion();
  /// Moves the notice away from other controls, which depend on the area's mode.
  void AvoidOtherControls();

  WeakRef<YRImage> _backgroundImage;
  WeakRef<Text> _text;
  ScopedSubscription _hides;
  bool _isCommunicationEnable = false;
};

/// Balloon with the owner's message to visitors.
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

/// Shows notices about the current area: visitors, the owner's message, and changes of the garden.
class AreaNotices final : public HudSubPresenter {
 public:
  Callback<void()> OpenVisitorList;  // called when the name in the notice is clicked
  Callback<void()> CloseChatAndVisitorList;

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void SetCommunicationEnable(bool isEnable) { _areaEnterUserNameView->SetCommunicationEnable(isEnable); }
  /// Hides the owner's message if the mode needs its place.
  void SetMode(SelectMode mode);
  /// Sets whether the owner's picture is visible. The owner's message appears only beside it.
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
  ModalOpener _fullHint, _refresh;
  bool _isOwnerPictureVisible = true;
};

}  // namespace Halvo
