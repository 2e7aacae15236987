#pragma once
#include "game/protocol/commands/Visitors.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// What is done to somebody.
enum class Conduct { RequestFriend, RemoveFriend, UserBlock, UserUnblock, UserKick, UserReport };

/// Asks before it is done.
class ChatUserConductView final : public BaseUIComponent {
 public:
  Ref<YRThickButton> SubmitButton, CancelButton, HintButton;

  void Initialize(Ref<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(Conduct conduct, const AreaUserProfileGetData& user);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, SubmitButton, CancelButton, HintButton, _titleText, _nameText, _userThumbnail, _blockWarnContainer);
  }

 private:
  Ref<YRText> _titleText, _nameText;
  Ref<YRImage> _userThumbnail, _blockWarnContainer;
  Ref<ITextureLoader> _textureLoader;
};

/// Tells that it is done.
class ChatUserConductCompleteView final : public BaseUIComponent {
 public:
  Ref<YRThickButton> CancelButton;

  void UpdateData(Conduct conduct);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CancelButton, _text);
  }

 private:
  Ref<YRText> _text;
};

/// Tells those who look after the game about somebody: why, in the player's own words, and that it is true.
class ChatReportWindow final : public BaseUIComponent {
 public:
  Ref<YRThickButton> ExcuteButton, CloseButton;

  void Initialize(Ref<ITextureLoader> loader);
  /// For the same person again, all stays as it was.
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

  Ref<YRScroll> _scroll;
  Ref<BaseUIComponent> _scrollContent;
  Ref<YRPulldown> _resultPulldown;
  Ref<YRInputField> _input;
  Ref<YRCheckBox> _check;
  Ref<YRText> _nameText;
  Ref<YRImage> _userThumbnail;
  Ref<ITextureLoader> _textureLoader;
  std::string _code;
};

}  // namespace Halvo
