#pragma once
#include "game/features/hud/ChatViews.h"
#include "game/features/hud/HudSubPresenter.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

/// Talking with those who are in the same garden: who may, what is typed, and what was said.
class Chat final : public HudSubPresenter {
 public:
  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  /// The menu's chat button. The first time the server is asked whether the player may.
  void OnClickChatButton();
  void ShowTalkList() { _chatTalkListView->Show(); }
  void HideTalkList() { _chatTalkListView->Hide(); }
  /// Another garden, another talk.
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
  void TellWhenFull();
  /// Tells whether anything could be typed.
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
  WeakRef<Node> _full;            // says that the field is
  std::string _said, _givenBack;  // last
  ModalOpener _refusal;
  bool _isChatAgreed = false;
  ScopedSubscription _asking, _unheard;
};

}  // namespace Halvo
