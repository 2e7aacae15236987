#pragma once
#include "game/features/hud/ChatViews.h"
#include "game/features/hud/HudSubPresenter.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

/// Chat with the players in the same area: permission, input field and history.
class Chat final : public HudSubPresenter {
 public:
  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  /// Called when the menu's chat button is clicked. Asks the server for permission the first time.
  void OnClickChatButton();
  void ShowTalkList() { _chatTalkListView->Show(); }
  void HideTalkList() { _chatTalkListView->Hide(); }
  /// Clears the history and ends the editing before the player changes areas.
  void WillEnterArea();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _chatTalkListView, _chatInfoView, _chatAgreementView, _chatPopupLockLayer, _frontArea);
  }

 private:
  void BindWindows();
  Task<> AskWhetherAllowed();
  void ShowAgreement(bool canAgree);
  void HideAgreement();
  void ShowKeyboard();
  void UpdateFullHint();
  /// Hides the input field. Returns false if it wasn't shown.
  bool EndTyping();
  void OnEndEdit(const std::string& message);
  void GiveBack();
  void OpenSetting(int page) const { PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", page); }

  WeakRef<ChatTalkListView> _chatTalkListView;
  WeakRef<ChatInformationView> _chatInfoView;
  WeakRef<ChatAgreementView> _chatAgreementView;
  WeakRef<BaseUIComponent> _chatPopupLockLayer;
  WeakRef<BaseUIComponent> _frontArea;
  WeakRef<YRInputField> _input;
  WeakRef<Node> _fullHint;                     // hint that the maximum length is reached
  std::string _lastMessage, _restoredMessage;  // last message without an echo, and last one put back into the field
  ModalOpener _refusal;
  bool _isChatAgreed = false;
  ScopedSubscription _asking, _echoTimeout;
};

}  // namespace Halvo
