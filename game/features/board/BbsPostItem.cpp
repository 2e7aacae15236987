#include "game/features/board/BbsPostItem.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/board/BbsText.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void ShowBbsFace(YRImage& image, const std::string& player, const WeakRef<ITextureLoader>& loader) {
  constexpr float EMPTY = 30, SCALE = 0.1f, UP = 3;  // values with which the head fills the circle
  image.SetPosition(0, 0);
  const auto place = [&image] { image.SetPosition(0, UP); };
  Pictures::ShowFace(image, player, loader, {.EmptySize = EMPTY, .Scale = SCALE, .Shown = {image, place}});
}

void BbsPostOptionBalloon::UpdateStatus(bool enableReport, bool enableDelete) {
  constexpr float ONE = 44, TWO = 84, HEIGHT = 52;
  const bool both = enableReport && enableDelete;
  SetSize(both ? TWO : ONE, HEIGHT);
  SetVisible(*_reportButton, enableReport);
  SetVisible(*_deleteButton, enableDelete);
  SetVisible(*_line, both);
}

void BbsPostItem::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _defaultHeight = Height();
  _defaultMessageHeight = _messageMask->Height();
  if (_scroll) _scroll->SetContent(*_messageText);
  _returnButton->OnClick([this] { Callbacks.Reply(_data); });
  _likeButton->OnClick([this] { OnLike(); });
  _userButton->OnClick([this] {
    if (_data->User) Callbacks.User(_data->User->Code);
  });
  _optionButton->OnClick([this] {
    SetVisible(*_optionBalloon, !_optionBalloon->IsActive());
    OnOptionOpened();
  });
  _optionBalloon->ReportButton().OnClick([this] { Callbacks.Report(_data); });
  _optionBalloon->DeleteButton().OnClick([this] { Callbacks.Delete(_data); });
  _moreButton->OnClick([this] {
    Fold(!_isOpen);
    OnResized();
  });
  HideOptionBalloon();
}

void BbsPostItem::UpdateData(const std::string& selfCode, bool isOwnTimeline, std::shared_ptr<BbsPostData> post) {
  const bool isNew = !_data || _id != post->PostId;
  _data = std::move(post);
  _id = _data->PostId;
  _termText->SetText(BbsText::FormatDate(_data->CreatedAt)).SetPosition(_termText->X(), 0);
  if (!_data->DeletedBy.empty()) return RemoveMessage();

  ShowParts(true);
  SetVisible(*_messageMask, !_scroll);
  _deleteText->Hide();
  if (isNew) _isLikeLocked = false;
  if (!_isLikeLocked) ShowLiked(_data->Liked, _data->LikeCount);  // otherwise the server may not know the new like yet
  if (!isNew) return;
  const BbsUserData user = _data->User ? *_data->User : BbsUserData();
  _isOwn = user.Code == selfCode;
  _optionBalloon->UpdateStatus(!_isOwn, _isOwn || isOwnTimeline);
  ShowBbsFace(*_userThumbnail, user.Code, _textureLoader);
  _nameText->SetText(BbsText::FormatName(_data->ScreenId, user.Name));
  ShowMessage(*_data);
}

void BbsPostItem::RemoveMessage() {
  constexpr float HEIGHT = 30, DATE_Y = -3;
  ShowParts(false);
  _messageMask->Hide();
  _moreButton->Hide();
  HideOptionBalloon();
  _deleteText->Show();
  _termText->SetPosition(_termText->X(), DATE_Y);
  SetSize(Width(), HEIGHT);
}

void BbsPostItem::ShowParts(bool on) {
  ShowActions(on);
  SetVisible(*_userButton, on);
  SetVisible(*_nameText, on);
}

void BbsPostItem::ShowActions(bool on) {
  SetVisible(*_returnButton, on);
  SetVisible(*_likeButton, on);
  SetVisible(*_optionButton, on);
}

// ---- Text

void BbsPostItem::ShowMessage(const BbsPostData& post) {
  const auto& to = post.ReplyUserTo;
  const std::string addressee =
      to && !to->Name.empty() ? "> " + BbsText::FormatName(to->ScreenId, to->Name) + "\n" : "";
  _messageText->SetText(addressee + BbsText::ToPlainMarkup(post.Body));
  UpdateMessageSize();
}

/// Returns the text's height, rounded up to whole lines plus some space below.
float BbsPostItem::GetTextPreferredHeight() const {
  constexpr float LINE = 15.5f, FIRST = 14;
  const float height = _messageText->TextPreferredHeight();
  const float rest = 2 * LINE - std::fmod(height - FIRST, 2 * LINE);
  return height + (rest > LINE ? rest - LINE : rest);
}

void BbsPostItem::UpdateMessageSize() {
  const float width = _messageText->Width(), height = GetTextPreferredHeight();
  _messageText->SetSize(width, height);
  if (_scroll) {
    _scroll->SetViewportSize(width, height, true);
    _scroll->SetDirection(height < _scroll->Height() ? "none" : "vertical");
    _moreButton->Hide();
    _messageMask->Hide();
    return;
  }
  const bool isLong = height > _defaultMessageHeight;
  SetVisible(*_moreButton, isLong);
  if (isLong) return Fold(false);
  _messageMask->SetSize(_messageMask->Width(), height);
  SetSize(Width(), _defaultHeight + height - _defaultMessageHeight - _moreButton->Height());
}

void BbsPostItem::Fold(bool isOpen) {
  _isOpen = isOpen;
  const float height = isOpen ? _messageText->Height() : _defaultMessageHeight;
  _messageMask->SetSize(_messageMask->Width(), height);
  SetSize(Width(), _defaultHeight + height - _defaultMessageHeight);
  _moreButton->SetText(isOpen ? "戻す" : "続きを見る");
  _moreButtonArrow->Host().SetScale({isOpen ? -1.f : 1.f, 1});
}

// ---- Likes

void BbsPostItem::OnLike() {
  if (_isOwn) return Callbacks.ShowLikes(_id, _data->LikeCount);
  if (!_isLikeLocked) Callbacks.Like(_id, _likeButton->IsSelected());
}

/// Shows a like and the count that follows from it. `_data` keeps what the server has sent.
void BbsPostItem::UpdateLike(bool isLiked) {
  ShowLiked(isLiked, _data->LikeCount + (_data->Liked ? 0 : 1) - (isLiked ? 0 : 1));
}

void BbsPostItem::UpdateLike(bool isLiked, int count) {
  _data->Liked = isLiked;
  _data->LikeCount = count;
  ShowLiked(isLiked, count);
}

void BbsPostItem::ShowLiked(bool isLiked, int count) {
  constexpr float SECONDS = 0.05f, LARGE = 1.2f;
  _likeButton->SetText(StringUtility::Digit3Separator(std::max(0, count)));
  if (_likeButton->IsSelected() == isLiked) return;
  isLiked ? _likeButton->Select() : _likeButton->Unselect();
  YRImage& heart = *_likeButton->BaseImage;
  Motion::Cancel(heart.Host());
  Motion::Scale(heart.Host(), {LARGE, LARGE}, SECONDS)
      .With(Ease::InOutCubic)
      .OnEnd([&heart, image = isLiked ? _selectImage : _unselectImage] {
        heart.SetImage(image);
        Motion::Scale(heart.Host(), {1, 1}, SECONDS).With(Ease::InOutCubic);
      });
}

REGISTER_COMPONENT(BbsPostOptionBalloon);
REGISTER_COMPONENT(BbsPostItem);
REGISTER_COMPONENT(BbsPostDetailWindow);

}  // namespace Halvo
