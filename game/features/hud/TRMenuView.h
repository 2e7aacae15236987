#pragma once
#include "engine/data/Curve.h"
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// The round buttons at the upper right. In playing mode two more appear at the left.
class TRMenuView final : public BaseUIComponent {
 public:
  WeakRef<YRBaseButton> PlayingModeButton, ChatButton, CameraButton, SettingButton, FaqButton;
  WeakRef<YRBaseButton> AreaUserListButton, ChatListButton;

  void Initialize();
  void ShowTRMenuMotion(float delay, float duration, const Curve& ease);
  void HideTRMenuMotion(float duration, const Curve& ease);

  // ---- Playing with others
  /// Shows the buttons for visitors and chat in playing mode.
  void FollowMode();
  /// Shows whether the button begins or ends playing mode.
  void ChangePlayingButtonImage();
  void ShowAreaPlayingModeButton();
  void HideAreaPlayingModeButton();
  void SetAreaUserCount(int count);
  void SetCommunicationEnable(bool isEnable);

  // ---- Owner's chat setting
  void ChangeChatUI(int setting);
  void ShowChatUIBalloon(float delay);
  void HideChatUIBalloon();

  // ---- Balloon that suggests sharing a completed event
  void ShowEventClearShareBalloon();
  void HideEventClearShareBalloon();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, PlayingModeButton, ChatButton, CameraButton, SettingButton, FaqButton, AreaUserListButton,
           ChatListButton, _uiOpenImage, _uiCloseImage, _uiChatNormal, _uiChatGray, _uiChatSettingBalloon,
           _uiChatSettingFriend, _uiChatSettingProhibition, _eventClearShareBalloon, _areaUserListCountText,
           _areaUserListCountUnitText);
  }

 private:
  enum ChatSetting { FRIENDS = 1, NOBODY = 2 };
  struct Place {
    YRBaseButton& Button;
    float Shown, Away;  // x when shown and hidden, from the safe area's edge
  };
  std::array<Place, 4> Places() const;
  GraphicGroup& BalloonAlpha() const { return *_uiChatSettingBalloon->Host().Get<GraphicGroup>(); }
  bool IsChatLimited() const { return _settingChat == FRIENDS || _settingChat == NOBODY; }

  WeakRef<YRImage> _uiOpenImage, _uiCloseImage, _uiChatSettingBalloon, _eventClearShareBalloon;
  WeakRef<YRText> _areaUserListCountText, _areaUserListCountUnitText;
  SpriteRef _uiChatNormal, _uiChatGray, _uiChatSettingFriend, _uiChatSettingProhibition;
  int _settingChat = 0;
  ScopedSubscription _chatUIBalloonDisposer;
  bool _showEventClearShareBalloon = false;
};

}  // namespace Halvo
