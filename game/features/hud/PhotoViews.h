#pragma once
#include "engine/scene/Layout.h"
#include "game/protocol/commands/Profile.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Button for a gesture of the avatar, with an icon and a balloon that names it. The last chosen one is green.
class AreaCameraActionButton final : public YRBaseButton {
 public:
  void SetData(const UserActionData& action, WeakRef<ITextureLoader> loader);
  /// Does nothing if the icon was loaded before or is loading.
  void LoadPicture();
  void Select() override;
  void Unselect() override;

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _backImage, _balloon, _balloonText, _outlineImage, _shadowImage);
  }

 private:
  Task<> Load(std::string url, WeakRef<ITextureLoader> loader);

  WeakRef<YRImage> _backImage, _balloon;
  WeakRef<YRText> _balloonText;
  SpriteRef _outlineImage, _shadowImage;
  std::string _pictureUrl;  // empty once the icon was loaded
  WeakRef<ITextureLoader> _textureLoader;
  ScopedSubscription _loading;
};

/// Controls of photo mode.
class AreaCameraView final : public BaseUIComponent {
 public:
  Callback<void()> OnShutter, OnClose;
  Callback<void(std::string code)> OnAction;
  Callback<void(bool isOpen)> OnActionList;  // called when the player opens or closes the list of gestures

  void Initialize(WeakRef<ITextureLoader> loader);
  // The list of gestures stays as it is, since playing mode shows it, too.
  void Show() override;
  void Hide() override;
  bool IsOpen() const { return _isOpen; }
  void ShowUI();
  void HideUI();

  // ---- Gestures
  void UpdateActionList(const UserActionListData& data);
  void OpenActionList();
  void CloseActionList();
  void ShowActionListButton();
  void HideActionListButton(bool doMotion);
  BaseUIComponent& ActionListBackground() const { return *_actionListBackground; }

  // ---- Ribbon in the picture that names a completed event
  void SetEventClearText(int64_t clearDate, std::string eventTitle);
  void ResetEventClearCapture();
  bool IsEventClearShare() const { return _isEventClearShare; }

  void OnDestroy() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _eventClearFrame, _eventClearText, _uiContainer, _shutterButton, _eventClearFrameButton,
           _actionListButton, _actionListBackground, _actionsBeside, _closeButton);
    field("action", _actionButtonTemplate);
  }

 private:
  void SetEventClearFrame(bool isChosen);
  void ShowEventClearFrame();
  void ToggleActionList();
  void MoveActionList(float height, Callback<Vec2(size_t)> place, Callback<void()> end);
  float FoldedY() const;

  WeakRef<BaseUIComponent> _eventClearFrame, _uiContainer;
  WeakRef<YRText> _eventClearText;
  WeakRef<YRBaseButton> _shutterButton, _eventClearFrameButton, _actionListButton;
  WeakRef<YRImage> _actionListBackground;
  WeakRef<BaseUIComponent> _actionsBeside;  // second column of the list of gestures
  WeakRef<YRThickButton> _closeButton;
  std::shared_ptr<Template> _actionButtonTemplate;
  std::vector<WeakRef<AreaCameraActionButton>> _actions;
  float _actionListHeight = 0;
  size_t _actionRows = 1;
  bool _isOpen = false, _isEventClearShare = false;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Window with the picture that was just taken.
class AreaCameraPopup final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> SaveButton, BackButton, CloseButton;
  WeakRef<YRBaseButton> ShareButton, FaqButton;

  void UpdateAreaImage(TextureRef picture);
  const TextureRef& AreaPicture() const { return _areaTex; }
  /// Deletes the picture.
  void Reset() { UpdateAreaImage(nullptr); }
  void Hide() override;

  void OnDestroy() override { Reset(); }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, SaveButton, BackButton, CloseButton, ShareButton, FaqButton, _areaImage);
  }

 private:
  WeakRef<YRImage> _areaImage;
  TextureRef _areaTex;
};

}  // namespace Halvo
