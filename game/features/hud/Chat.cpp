#include "game/features/hud/Chat.h"

#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"
#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/UserKey.h"
#include "game/core/services/ErrorMessages.h"
#include "game/framework/GardenPanels.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr int TERMS_OF_SERVICE = 10, CHAT_SETTING = 19;  // pages of the settings, by SettingType
static constexpr int MAX_TALK_LENGTH = 16;                      // in UTF-16 units

void Chat::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, std::move(loader));
  _chatTalkListView->Initialize();
  _input = UIComponentFactory::Instance().CreateInputField(256, 32, "チャット入力", MAX_TALK_LENGTH);
  _input->SetAlignment(TextAnchor::Left);
  _input->AddTo(*_frontArea);
  _input->Host().ToBack();
  _input->SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f}).SetPivot({0.5f, 0.5f}).SetPosition(0, 100);
  _input->Hide();
  _input->OnEndEdit = [this](const std::string& message) { OnEndEdit(message); };
  _input->OnCancelEdit = [this] { EndTyping(); };
  _input->IsDraft = true;
  _input->OnValueChanged = [this](const std::string&) { UpdateFullHint(); };
  _fullHint = Template::Load("hud/ChatFull")->Clone(&_input->Host());
  BindWindows();
}

void Chat::BindWindows() {
  _chatTalkListView->CloseButton->OnClick([this] { HideTalkList(); });
  _chatTalkListView->AttentionButton->OnClick([this] { ShowAgreement(false); });
  _chatTalkListView->SettingButton->OnClick([this] { OpenSetting(CHAT_SETTING); });
  _chatTalkListView->HintButton->OnClick([this] {
    PlayGlitter(*_chatTalkListView->HintButton);
    PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", "chat", 0.24f);
  });

  for (auto& button : {_chatInfoView->SubmitButton, _chatInfoView->CancelButton}) {
    button->OnClick([this] { _refusal.Close(); });
  }
  for (auto& button : {_chatInfoView->TosButton, _chatAgreementView->TosButton}) {
    button->OnClick([this] { OpenSetting(TERMS_OF_SERVICE); });
  }
  for (auto& button : {_chatAgreementView->CancelButton, _chatAgreementView->CloseButton}) {
    button->OnClick([this] { HideAgreement(); });
  }
  _chatAgreementView->SubmitButton->OnClick([this] {
    Send(ChatAgreementAgreeCommand(), {*this, [this](auto& reply) {
                                         if (!reply->Agreed) return;
                                         _isChatAgreed = true;
                                         HideAgreement();
                                         ShowKeyboard();
                                       }});
  });
}

void Chat::Publish(MethodTable& methods) {
  methods.Add("UpdateChatTalkList", [this](std::shared_ptr<AreaUserTalkData> data) {
    if (!data) return;
    _chatTalkListView->UpdateData(*data);
    const auto self = Main().GetSelfAvatarData();
    if (!self || data->Code != ToUserKey(self->Code)) return;
    _echoTimeout.Cancel();
    _lastMessage.clear();
    const std::string back = std::exchange(_restoredMessage, {});  // the message arrived; another command was refused
    if (!back.empty() && _input->GetInputText() == back) _input->SetInputText("");
  });
  methods.Add("GiveBackTalk", *this, &Chat::GiveBack);
  methods.Add("OnBroadcastAreaTalkDelete", [this](std::shared_ptr<AreaTalkDeleteData> data) {
    if (data) _chatTalkListView->RemoveTalk(data->TalkId);
  });
}

void Chat::WillEnterArea() {
  _asking.Cancel();
  EndTyping();  // the text stays for the next area
  HideTalkList();
  _chatTalkListView->Reset();
}

// ---- Permission to chat

void Chat::OnClickChatButton() {
  CloseAllPanels(Main());  // panels would cover the input field
  if (_isChatAgreed) return ShowKeyboard();
  _asking = Start(*this, AskWhetherAllowed());
}

Task<> Chat::AskWhetherAllowed() {
  const auto status = co_await Send(ChatStatusCommand());
  if (status->IsAvailable && status->IsAgree) {
    _isChatAgreed = true;
    _chatAgreementView->HideButtons();
    co_return ShowKeyboard();
  }
  const std::string_view why = status->Detail ? std::string_view(status->Detail->Type) : "";
  if (status->IsAvailable || why == "noagreement") co_return ShowAgreement(true);
  if (why != "unavailable" && why != "suspended") co_return;
  _chatInfoView->UpdateData(*status->Detail);
  _refusal.Open(*_chatInfoView, BASE_CANVAS);
}

void Chat::ShowAgreement(bool canAgree) {
  canAgree ? _chatAgreementView->ShowButtons() : _chatAgreementView->HideButtons();
  OpenPopup(*_chatPopupLockLayer, *_chatAgreementView);
}

void Chat::HideAgreement() { ClosePopup(*_chatPopupLockLayer, *_chatAgreementView); }

// ---- Writing

void Chat::ShowKeyboard() {
  _input->Show();
  UpdateFullHint();
  _input->Focus();
  Pipe(ProjectScene::Area(), "ShowSelfChatTypingBalloon");
}

void Chat::UpdateFullHint() { _fullHint->SetActive(int(Utf16::Length(_input->GetInputText())) >= MAX_TALK_LENGTH); }

bool Chat::EndTyping() {
  if (!_input->IsActive()) return false;  // hiding the field also ends the editing, which calls this again
  _input->Hide();
  Pipe(ProjectScene::Area(), "HideSelfChatTypingBalloon");
  return true;
}

void Chat::OnEndEdit(const std::string& message) {
  if (!EndTyping() || message.empty() || Window::IsQuitting())
    return;  // closing the game must not send an unfinished text
  _input->SetInputText("");
  if (Unicode::IsBlank(message)) return ShowErrorToast(ErrorMessages::getMessage("friend.notEntered"));
  SendOnly(AreaUserTalkCommand{.Message = message});
  constexpr double TIMEOUT = 8;  // seconds: the server echoes each message to its writer, too
  _lastMessage = message;
  _echoTimeout = After(*this, TIMEOUT, [this] {
    GiveBack();
    ShowErrorToast("ことばが とどかなかったかも。\nもういちど おくって みてね");
  });
}

/// Puts a message that was refused or lost back into the input field, unless the player has typed something new.
void Chat::GiveBack() {
  _echoTimeout.Cancel();
  if (_lastMessage.empty() || !_input->GetInputText().empty()) return;
  _restoredMessage = std::exchange(_lastMessage, {});
  _input->SetInputText(_restoredMessage);
}

REGISTER_COMPONENT(Chat);

}  // namespace Halvo
