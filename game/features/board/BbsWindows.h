#pragma once
#include "game/core/services/UserSettings.h"
#include "game/features/board/BbsPostItem.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRPulldown.h"

namespace Halvo {

/// Window in which a post is written. Keeps the text as long as topic and replied post are the same.
class BbsWriteWindow final : public BaseUIComponent {
 public:
  struct Draft {
    std::string Text, TopicId, ReplyToPostId;  // `ReplyToPostId` is empty unless it is a reply
    std::string Writer = UserSettings::UserCode;
    bool operator==(const Draft&) const = default;
  };

  YRThickButton& ExecuteButton() const { return *_executeButton; }
  YRThickButton& EditButton() const { return *_editButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRInputField& InputField() const { return *_inputField; }

  void StartEdit(const std::string& replyToPostId, const std::string& topicId);
  Draft CurrentDraft() const { return {_inputField->GetInputText(), _topicId, _replyToPostId}; }
  /// Locks text and buttons while the post is sent.
  void SetSending(bool on);
  void Reset();
  /// Saves the draft, so that it is restored after the board was closed.
  void SaveDraft() const;
  /// Turns the reply into a post of its own, if the post that it answered no longer exists.
  void ClearReplyTarget() { SetReplyTarget(""); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _executeButton, _editButton, _closeButton, _inputField);
  }

 private:
  void SetReplyTarget(const std::string& postId);

  WeakRef<YRText> _title;
  WeakRef<YRThickButton> _executeButton, _editButton, _closeButton;
  WeakRef<YRInputField> _inputField;
  std::string _topicId, _replyToPostId;
};

/// Window that reports a post to the operators.
class BbsReportWindow final : public BaseUIComponent {
 public:
  YRPulldown& ResultPulldown() const { return *_resultPulldown; }
  YRInputField& Input() const { return *_input; }
  YRCheckBox& Check() const { return *_check; }
  BbsPostItem& PostContainer() const { return *_postContainer; }
  YRThickButton& ExcuteButton() const { return *_excuteButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }

  void Initialize(const WeakRef<ITextureLoader>& loader);
  /// Sets the post to report. Does nothing if it is still the same, so that the player's text stays.
  void UpdateData(const std::shared_ptr<BbsPostData>& post);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContent, _resultPulldown, _input, _check, _postContainer, _excuteButton,
           _closeButton);
  }

 private:
  void Clear();
  void Fit(bool toTop);

  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent;
  WeakRef<YRPulldown> _resultPulldown;
  WeakRef<YRInputField> _input;
  WeakRef<YRCheckBox> _check;
  WeakRef<BbsPostItem> _postContainer;
  WeakRef<YRThickButton> _excuteButton, _closeButton;
  float _defaultHeight = 0, _defaultPostHeight = 0;
};

/// The rules of the board, to which the player agrees before the first use.
class BbsRuleWindow final : public BaseUIComponent {
 public:
  YRBaseButton& TermOfServiceButton() const { return *_termOfServiceButton; }
  YRThickButton& ConfirmButton() const { return *_confirmButton; }
  YRThickButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  void HideConfirmButton() {
    _confirmButton->Hide();
    _cancelButton->Hide();
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _termOfServiceButton, _confirmButton, _cancelButton, _closeButton);
  }

 private:
  WeakRef<YRBaseButton> _termOfServiceButton;
  WeakRef<YRThickButton> _confirmButton, _cancelButton, _closeButton;
};

/// Window that says why the board is unavailable.
class BbsInformationWindow final : public BaseUIComponent {
 public:
  Callback<void(const std::string& url)> OpenLink;

  YRThickButton& TermOfServiceButton() const { return *_termOfServiceButton; }
  YRThickButton& CancelButton() const { return *_cancelButton; }
  void UpdateData(const std::shared_ptr<BbsCheckAvailableDetailData>& detail);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _massageScroll, _massage, _imageContainer, _termOfServiceButton, _blogButton, _cancelButton);
  }

 private:
  WeakRef<YRScroll> _massageScroll;
  WeakRef<YRText> _massage;
  WeakRef<BaseUIComponent> _imageContainer;
  WeakRef<YRThickButton> _termOfServiceButton, _blogButton, _cancelButton;
};

/// Window with a single message.
class BbsWindow final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void UpdateText(std::string message) { _text->SetText(std::move(message)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _text, _closeButton);
  }

 private:
  WeakRef<YRText> _text;
  WeakRef<YRThickButton> _closeButton;
};

}  // namespace Halvo
