#pragma once
#include "game/features/friends/FriendFrame.h"
#include "game/protocol/commands/Friends.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// A player in one of the lists. Friend requests are converted to this type, too.
using Friend = std::shared_ptr<FriendData>;

/// Button that reports clicks even while it is disabled, so that the card can explain why.
class FriendActionButton final : public YRThickButton {
 public:
  using YRThickButton::OnClick;
  void OnClick(const Pointer& pointer) override;

 private:
  void PrepareTap() override;
};

/// Card of a player, with a button that visits them or answers their request.
class FriendView final : public BaseUIComponent {
 public:
  enum class Kind { Person, Helper, Request };

  Callback<void()> OnClickAction;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateUserData(const FriendData& data, Kind kind, bool isSelf);
  void UpdateHelpIcon(int helpLeft);
  /// Moves the card to the current sorting orders of its canvases.
  void UpdateLayer();
  /// Sets what a click on the portrait does.
  void OnClick(Callback<void()> action);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _userThumbnail, _exLevel, _levelText, _userName, _helpContainer, _receivedHelpContainer,
           _receivedHelpCount, _actionButton, _helpTime, _balloonImage, _balloonText, _canvas, _tag, _badge);
    FIELDS(field, _onlineStatus, _onlineStatusImage, _onlineStatusOutlineImage);
  }

 private:
  void UpdateHelpTime(double time);
  void UpdateBadge(const std::vector<std::string>& badges);
  void UpdateOnlineStatus(bool isAllowOnline, bool isOnline);

  WeakRef<SelfUserThumbnail> _userThumbnail;
  WeakRef<BaseUIComponent> _exLevel, _helpContainer, _receivedHelpContainer;
  WeakRef<YRText> _levelText, _userName, _receivedHelpCount, _helpTime;
  WeakRef<FriendActionButton> _actionButton;
  WeakRef<YRElasticImage> _balloonImage;
  WeakRef<YRElasticText> _balloonText;
  WeakRef<Canvas> _canvas;  // canvas with everything that lies in front of the frame
  WeakRef<YRImage> _tag, _badge, _onlineStatus, _onlineStatusImage, _onlineStatusOutlineImage;
  WeakRef<ITextureLoader> _textureLoader;
  FriendFrame _frame{SceneCanvas::Friends::BackSkel, SceneCanvas::Friends::FrontSkel};
  ScopedSubscription _balloonHides;
};

}  // namespace Halvo
