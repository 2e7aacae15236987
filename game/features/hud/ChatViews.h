#pragma once
#include "game/protocol/commands/Visitors.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Window that says why the player can't chat, or asks something about the area.
class ChatInformationView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> SubmitButton, CancelButton;
  WeakRef<YRBaseButton> TosButton;  // opens the terms of service

  void UpdateData(const ChatStatusDetailData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _text, SubmitButton, CancelButton, TosButton);
  }

 private:
  WeakRef<YRText> _text;
};

/// Rules of the chat, to which the player agrees before the first message.
class ChatAgreementView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> SubmitButton, CancelButton, CloseButton;
  WeakRef<YRBaseButton> TosButton;

  void ShowButtons() { SetButtons(true); }
  void HideButtons() { SetButtons(false); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, SubmitButton, CancelButton, CloseButton, TosButton);
  }

 private:
  void SetButtons(bool isShown);
};

/// Messages of the current area, newest first.
class ChatTalkListView final : public BaseUIComponent {
 public:
  static constexpr size_t HISTORY_MAX_COUNT = 100;

  WeakRef<YRThickButton> HintButton, SettingButton, AttentionButton, CloseButton;

  void Initialize();
  void UpdateData(const AreaUserTalkData& data);
  /// Replaces a message by a notice that the operators deleted it.
  void RemoveTalk(const std::string& talkId);
  void Reset();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, HintButton, SettingButton, AttentionButton, CloseButton, _scroll, _scrollContainerFrame,
           _scrollContainer);
    field("chatText", _chatText);
  }

 private:
  struct Line {
    std::string TalkId, Text;
  };
  void ShowLines(bool resizes);

  WeakRef<YRScroll> _scroll;
  WeakRef<YRImage> _scrollContainerFrame, _scrollContainer;
  WeakRef<YRText> _chatText;
  std::vector<Line> _lines;
};

}  // namespace Halvo
