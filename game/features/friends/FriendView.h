#pragma once
#include "game/features/friends/FriendFrame.h"
#include "game/protocol/commands/Friends.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Somebody on a list. Requests are shown as people too.
using Friend = std::shared_ptr<FriendData>;

/// Tells of taps also while it is disabled, so that the card can say why nothing happens.
class FriendActionButton final : public YRThickButton {
 public:
  using YRThickButton::OnClick;
  void OnClick(const Pointer& pointer) override;

 private:
  void PrepareTap() override;
};

/// A card: who it is, how they are, and a button that does what the list is for.
class FriendView final : public BaseUIComponent {
 public:
  enum class Kind { Person, Helper, Request };

  Callback<void()> OnClickAction;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateUserData(const FriendData& data, Kind kind, bool isSelf);
  void UpdateHelpIcon(int helpLeft);
  /// To the canvases as they lie now.
  void UpdateLayer();
  /// A touch on the face.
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
  WeakRef<Canvas> _canvas;  // of all that lies before the frame
  WeakRef<YRImage> _tag, _badge, _onlineStatus, _onlineStatusImage, _onlineStatusOutlineImage;
  WeakRef<ITextureLoader> _textureLoader;
  FriendFrame _frame{SceneCanvas::Friends::BackSkel, SceneCanvas::Friends::FrontSkel};
  ScopedSubscription _balloonHides;
};

}  // namespace Halvo
