#pragma once
#include "game/protocol/commands/Visitors.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Action of the player that concerns another player.
enum class Conduct { RequestFriend, AcceptFriend, RemoveFriend, UserBlock, UserUnblock, UserKick, UserReport };

/// Window that asks for confirmation.
class ChatUserConductView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> SubmitButton, CancelButton, HintButton;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(Conduct conduct, const AreaUserProfileGetData& user);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, SubmitButton, CancelButton, HintButton, _titleText, _nameText, _userThumbnail, _blockWarnContainer);
  }

 private:
  WeakRef<YRText> _titleText, _nameText;
  WeakRef<YRImage> _userThumbnail, _blockWarnContainer;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Window that confirms that the action was carried out.
class ChatUserConductCompleteView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> CancelButton;

  void UpdateData(Conduct conduct);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CancelButton, _text);
  }

 private:
  WeakRef<YRText> _text;
};

/// Window in which the player reports another player to the operators, with a reason and a comment.
class ChatReportWindow final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> ExcuteButton, CloseButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Does nothing if `user` is still the same player, so that a comment in progress stays.
  void UpdateData(const AreaUserProfileGetData& user);
  const std::string& Code() const { return _code; }
  const std::string& Reason() const { return _resultPulldown->SelectedKay(); }
  std::string Comment() const { return _input->GetInputText(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ExcuteButton, CloseButton, _scroll, _scrollContent, _resultPulldown, _input, _check, _nameText,
           _userThumbnail);
  }

 private:
  void Clear();
  void InputValidate();

  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent;
  WeakRef<YRPulldown> _resultPulldown;
  WeakRef<YRInputField> _input;
  WeakRef<YRCheckBox> _check;
  WeakRef<YRText> _nameText;
  WeakRef<YRImage> _userThumbnail;
  WeakRef<ITextureLoader> _textureLoader;
  std::string _code;
};

}  // namespace Halvo
