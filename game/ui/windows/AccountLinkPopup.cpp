#include "game/ui/windows/AccountLinkPopup.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {
namespace {

// Positions of the close button: alone, and beside another button.
constexpr Vec2 IN_THE_MIDDLE{75, 17}, BESIDE{29, 17};
constexpr std::string_view S = Constant::ACCOUNT_LINK_SERVICE_NAME;

template <class... A> std::string Join(const A&... parts) { return StringUtility::join(parts...); }

}  // namespace

// ---- shared parts

void AccountLinkPopup::OnShow(std::string text, std::string close, Action onClose, bool showLockImage) {
  _descriptionText->SetText(std::move(text));
  _closeButton->SetText(std::move(close));
  _closeButton->OnClick(std::move(onClose));
  if (_lockImage) showLockImage ? _lockImage->Show() : _lockImage->Hide();
  SetBusy(false);
  Show();
}

void AccountLinkPopup::Ask(std::string question, std::string yes, Action onYes, std::string no, Action onNo,
                           bool showLockImage) {
  _excuteButton->SetText(std::move(yes));
  _excuteButton->OnClick(std::move(onYes));
  _excuteButton->Show();
  _closeButton->SetPosition(BESIDE);
  OnShow(std::move(question), std::move(no), std::move(onNo), showLockImage);
}

void AccountLinkPopup::Tell(std::string news, Action onClose, bool showLockImage) {
  _excuteButton->Hide();
  _closeButton->SetPosition(IN_THE_MIDDLE);
  OnShow(std::move(news), "とじる", std::move(onClose), showLockImage);
}

void AccountLinkPopup::SetBusy(bool isBusy) {
  for (auto& button : {_excuteButton, _closeButton}) isBusy ? button->Disable() : button->Enable();
}

AccountLinkPopup::Action AccountLinkPopup::Closing(Action then) const {
  return [close = OnClose, then = std::move(then)] {
    close();
    then();
  };
}

AccountLinkPopup::Action AccountLinkPopup::Declining(bool showDescriptionFromSetting, Action then, bool showLockImage) {
  const Action close = Closing(std::move(then));
  if (!showDescriptionFromSetting) return close;
  return [this, close, showLockImage] { ShowDescriptionFromSetting(close, showLockImage); };
}

// ---- questions

void AccountLinkPopup::ShowDescription(bool showDescriptionFromSetting, Action selectedActionHandler,
                                       bool showLockImage) {
  Ask(
      Join(
          "<color=#FF7C79>", S,
          "</color>に連携しておくと\n次のような場合にデータを復元すること\nができます。\n\n・新しい端末に変更する場合\n"
          "・端末を紛失した場合\n\nアカウントを連携しますか？"),
      "連携する", [this, selectedActionHandler] { OnPrepare(false, selectedActionHandler); }, "やめる",
      Declining(showDescriptionFromSetting, selectedActionHandler, showLockImage), showLockImage);
}

void AccountLinkPopup::ShowComfirmOverwritePrepare(Action selectedActionHandler, bool showLockImage) {
  Ask(
      Join(S,
           "アカウントは\n他端末のトブヴェスクと連携済みです\n\n<color=#FF7C79><size=8>"
           "※以前、他のトブと連携したデータがある場合は、\nそのトブのデータとの連携は解除され、\n"
           "今のトブのデータが連携されます。\n※異なるOS間では",
           S, "アカウントで\nデータ移行はできません。</size></color>"),
      "連携する", [this, selectedActionHandler] { OnPrepare(true, selectedActionHandler); }, "やめる",
      Closing(selectedActionHandler), showLockImage);
}

void AccountLinkPopup::ShowComfirmOverwriteMigration(bool showDescriptionFromSetting, bool showLockImage) {
  Ask(
      Join("現在のトブヴェスク情報は削除され、\n", S,
           "アカウントに\n連携されている情報が移行されます。\n\nよろしいですか？"),
      "移行する", [this] { OnMigration(); }, "やめる", Declining(showDescriptionFromSetting, {}, showLockImage),
      showLockImage);
}

void AccountLinkPopup::ShowComfirmOverwriteById(Action onMigrate, bool showLockImage) {
  Ask("現在のトブヴェスク情報は削除され、\n機種変更IDの\nトブヴェスク情報が移行されます。\n\nよろしいですか？",
      "移行する", Closing(std::move(onMigrate)), "やめる", Closing({}), showLockImage);
}

/// Declining always continues with a new player; the callback argument is ignored.
void AccountLinkPopup::ShowComfirmMigration(bool showDescriptionFromSetting, Action, bool showLockImage) {
  Ask(
      Join(S,
           "アカウントに\nすでに連携されている\nトブヴェスク情報があります。\n\n"
           "連携されているトブではじめますか？"),
      "移行する", [this] { OnMigration(); }, "いいえ",
      Declining(
          showDescriptionFromSetting, [this] { OnCreateNewUserIgnoreMigration(); }, showLockImage),
      showLockImage);
}

// ---- messages

void AccountLinkPopup::ShowNeedPrepare(bool showLockImage) {
  Tell(Join(S,
            "アカウントに\n連携されたトブヴェスク情報がありません。\n\nオプション内の<color=#FF7C79>【データ移行】"
            "</color>から\n<color=#FF7C79>移行前の事前準備</color>を行ってください。"),
       Closing({}), showLockImage);
}
void AccountLinkPopup::ShowCompletePrepare(Action onClose, bool showLockImage) {
  Tell(Join(S, "アカウントの連携が\n完了しました。"), Closing(std::move(onClose)), showLockImage);
}
void AccountLinkPopup::ShowCompleteMigration(Action onClose, bool showLockImage) {
  Tell(Join(S, "アカウントでの移行が\n完了しました。"), Closing(std::move(onClose)), showLockImage);
}
void AccountLinkPopup::ShowDescriptionFromSetting(Action onClose, bool showLockImage) {
  Tell(Join(S, "連携は、\nオプション内の<color=#FF7C79>［データ移行］</color>\nからも行えます"), std::move(onClose),
       showLockImage);
}

REGISTER_COMPONENT(AccountLinkPopup);

}  // namespace Halvo
