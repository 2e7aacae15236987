#pragma once
#include "game/core/services/UserSettings.h"
#include "game/features/board/BbsPostItem.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRPulldown.h"

namespace Halvo {

/// A post in the making. What was written stays while it is for the same topic and answers the same post.
class BbsWriteWindow final : public BaseUIComponent {
 public:
  struct Draft {
    std::string Text, TopicId, ReplyToPostId;  // the last one is empty for a post that answers none
    std::string Writer = UserSettings::UserCode;
    bool operator==(const Draft&) const = default;
  };

  YRThickButton& ExecuteButton() const { return *_executeButton; }
  YRThickButton& EditButton() const { return *_editButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRInputField& InputField() const { return *_inputField; }

  void StartEdit(const std::string& replyToPostId, const std::string& topicId);
  Draft Written() const { return {_inputField->GetInputText(), _topicId, _replyToPostId}; }
  /// Nothing can be done with it until the server has answered.
  void SetSending(bool on);
  void Reset();
  /// What was written is there again when the board has been away.
  void Keep() const;
  /// What it answered is gone, but it can still be posted.
  void ForgetReply() { AnswerTo(""); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _executeButton, _editButton, _closeButton, _inputField);
  }

 private:
  void AnswerTo(const std::string& postId);

  Ref<YRText> _title;
  Ref<YRThickButton> _executeButton, _editButton, _closeButton;
  Ref<YRInputField> _inputField;
  std::string _topicId, _replyToPostId;
};

/// Tells those who look after the game about a post.
class BbsReportWindow final : public BaseUIComponent {
 public:
  YRPulldown& ResultPulldown() const { return *_resultPulldown; }
  YRInputField& Input() const { return *_input; }
  YRCheckBox& Check() const { return *_check; }
  BbsPostItem& PostContainer() const { return *_postContainer; }
  YRThickButton& ExcuteButton() const { return *_excuteButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }

  void Initialize(const Ref<ITextureLoader>& loader);
  /// For the same post again, all stays as it was.
  void UpdateData(const std::shared_ptr<BbsPostData>& post);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContent, _resultPulldown, _input, _check, _postContainer, _excuteButton,
           _closeButton);
  }

 private:
  void Clear();
  void Fit(bool toTop);

  Ref<YRScroll> _scroll;
  Ref<BaseUIComponent> _scrollContent;
  Ref<YRPulldown> _resultPulldown;
  Ref<YRInputField> _input;
  Ref<YRCheckBox> _check;
  Ref<BbsPostItem> _postContainer;
  Ref<YRThickButton> _excuteButton, _closeButton;
  float _defaultHeight = 0, _defaultPostHeight = 0;
};

/// The rules. Before the first time the player has to agree.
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
  Ref<YRBaseButton> _termOfServiceButton;
  Ref<YRThickButton> _confirmButton, _cancelButton, _closeButton;
};

/// Why there is no board now.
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
  Ref<YRScroll> _massageScroll;
  Ref<YRText> _massage;
  Ref<BaseUIComponent> _imageContainer;
  Ref<YRThickButton> _termOfServiceButton, _blogButton, _cancelButton;
};

/// One message.
class BbsWindow final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void UpdateText(std::string message) { _text->SetText(std::move(message)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _text, _closeButton);
  }

 private:
  Ref<YRText> _text;
  Ref<YRThickButton> _closeButton;
};

}  // namespace Halvo
