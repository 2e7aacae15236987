#pragma once
#include "game/features/hud/ChatViews.h"
#include "game/features/hud/HudTopic.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

/// Talking with those who are in the same garden: who may, what is typed, and what was said.
class Chat final : public HudTopic {
 public:
  void Initialize(IMainPresenter& main, Ref<ITextureLoader> loader) override;
  void Publish(Calls& calls) override;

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

  Ref<ChatTalkListView> _chatTalkListView;
  Ref<ChatInformationView> _chatInfoView;
  Ref<ChatAgreementView> _chatAgreementView;
  Ref<BaseUIComponent> _chatPopupLockLayer;
  Ref<BaseUIComponent> _frontArea;
  Ref<YRInputField> _input;
  Ref<Node> _full;                // says that the field is
  std::string _said, _givenBack;  // last
  SceneWindow _refusal;
  bool _isChatAgreed = false;
  Slot _asking, _unheard;
};

}  // namespace Halvo
