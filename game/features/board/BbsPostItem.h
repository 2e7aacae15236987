#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Bbs.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Shows a player's face in a round button.
void ShowBbsFace(YRImage& image, const std::string& player, const WeakRef<ITextureLoader>& loader);

/// Callbacks for the buttons of a post, the same for all lists.
struct BbsPostCallbacks {
  using Post = std::shared_ptr<BbsPostData>;

  Callback<void(const Post&)> Reply, Report, Delete;
  Callback<void(const std::string& postId, int count)> ShowLikes;  // called for the player's own posts
  Callback<void(const std::string& postId, bool isLiked)> Like;    // `isLiked`: the state before the tap
  Callback<void(const std::string& userCode)> User;
};

/// Balloon with the buttons that report and delete a post.
class BbsPostOptionBalloon final : public BaseUIComponent {
 public:
  YRBaseButton& ReportButton() const { return *_reportButton; }
  YRBaseButton& DeleteButton() const { return *_deleteButton; }
  void UpdateStatus(bool enableReport, bool enableDelete);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reportButton, _deleteButton, _line);
  }

 private:
  WeakRef<YRBaseButton> _reportButton, _deleteButton;
  WeakRef<YRImage> _line;
};

/// A post. Long texts are folded, or scroll if the layout has a scroll for them.
class BbsPostItem final : public BaseUIComponent {
 public:
  BbsPostCallbacks Callbacks;
  Callback<void()> OnResized;  // called when the player has folded or unfolded the text
  Callback<void()> OnOptionOpened;

  const std::string& Id() const { return _id; }
  bool IsOpen() const { return _isOpen; }

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const std::string& selfCode, bool isOwnTimeline, std::shared_ptr<BbsPostData> post);
  /// Replaces the text by a notice that the post was deleted.
  void RemoveMessage();
  void HideActionButton() { ShowActions(false); }
  void HideOptionBalloon() { _optionBalloon->Hide(); }

  // Likes are shown at once. While locked, the button ignores taps until the server has answered.
  void UpdateLike(bool isLiked);
  void UpdateLike(bool isLiked, int count);
  void LockRequestLike(bool on) { _isLikeLocked = on; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _returnButton, _likeButton, _optionButton, _optionBalloon, _userButton, _userThumbnail, _nameText,
           _termText, _messageMask, _messageText, _moreButton, _moreButtonArrow, _deleteText, _selectImage,
           _unselectImage);
    field("scroll", _scroll, Optional);
  }

 private:
  void ShowParts(bool on);
  void ShowActions(bool on);
  void ShowMessage(const BbsPostData& post);
  void UpdateMessageSize();
  void Fold(bool isOpen);
  float GetTextPreferredHeight() const;
  void OnLike();
  void ShowLiked(bool isLiked, int count);

  WeakRef<YRThickButton> _returnButton, _userButton, _moreButton;
  WeakRef<YRBaseButton> _likeButton, _optionButton;
  WeakRef<BbsPostOptionBalloon> _optionBalloon;
  WeakRef<YRImage> _userThumbnail, _messageMask, _moreButtonArrow;
  WeakRef<YRText> _nameText, _termText, _messageText, _deleteText;
  WeakRef<YRScroll> _scroll;
  SpriteRef _selectImage, _unselectImage;  // pictures of the like button
  WeakRef<ITextureLoader> _textureLoader;
  std::shared_ptr<BbsPostData> _data;
  std::string _id;
  bool _isOwn = false, _isOpen = false, _isLikeLocked = false;
  float _defaultHeight = 0, _defaultMessageHeight = 0;  // sizes of a folded post
};

/// Window that shows a single post.
class BbsPostDetailWindow final : public BaseUIComponent {
 public:
  BbsPostItem& PostContainer() const { return *_postContainer; }
  YRThickButton& CloseButton() const { return *_closeButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _postContainer, _closeButton);
  }

 private:
  WeakRef<BbsPostItem> _postContainer;
  WeakRef<YRThickButton> _closeButton;
};

}  // namespace Halvo
