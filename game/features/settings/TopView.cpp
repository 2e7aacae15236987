#include "game/features/settings/TopView.h"

#include <fmt/format.h>

#include "engine/device/Device.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/UserSettings.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

// ---- First page

void TopView::Initialize() {
  _bgmSwitch->OnChangedState = [this] { OnClickBgmSetting(!_bgmSwitch->IsSelectedLeft); };
  _seSwitch->OnChangedState = [this] { OnClickSeSetting(!_seSwitch->IsSelectedLeft); };
  _confortRadioButtonsController->OnSelect = [this](const std::string& key) { OnSelectConfortRadio(key); };
  _confortCustomButton->OnClick([this] {
    SetConfortRadio("custom");
    OnSelectConfortRadio("custom");
  });
  _scroll->SetContent(*_scrollContainer);
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);

  const std::pair<YRThickButton&, const Callback<void()>&> ways[]{
      {*_notificationSettingButton, OnClickNotificationSetting},
      {*_gameSettingButton, OnClickGameSetting},
      {*_questClearHistoryButton, OnClickQuestClearHistory},
      {*_purchaseHistoryButton, OnClickPurchaseHistory},
      {*_userInformationButton, OnClickUserInformation},
      {*_serviceInformationButton, OnClickServiceInformation},
      {*_inquiryButton, OnClickInquiry},
      {*_migrationButton, OnClickMigration},
      {*_bbsButton, OnClickBbs},
      {*_blockListButton, OnClickBlockList},
      {*_chatSettingButton, OnClickChatSetting},
      {*_faqButton, OnClickFaq},
      {*_zamuLinkButton, OnClickZamuLink},
  };
  for (auto& [button, event] : ways) button.OnClick([&event] { event(); });

  const bool isLinked = UserSettings::UserStatus == "zamu";
  _zamuLinkButton->SetText(isLinked ? "Zamu連携済み" : "Zamu連携");
  if (!isLinked) return _zamuLinkButton->Enable();
  _zamuLinkButton->Disable();
  _zamuLinkButton->SetTextColor(0xA8A8A8);
}

void TopView::OnSelectConfortRadio(const std::string& key) {
  if (key == "standard") OnSelectConfortStandard();
  else if (key == "energy_saving") OnSelectConfortEnergySaving();
  else if (key == "custom") OnSelectConfortCustom();
}

// ---- Player information

void UserInformationView::Initialize() {
  _scroll->SetContent(*_scrollContainer);
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
  _copyBalloonDefaultPos = {_copyBalloon->X(), _copyBalloon->Y()};
  _copyBalloon->Hide();
  _copyButton->OnClick([this] { CopyCode(); });
}

void UserInformationView::CopyCode() {
  constexpr double SECONDS = 1.4;
  Device::Current().SetClipboardText(_userCode->Text());
  _copyBalloon->SetPosition(_copyBalloonDefaultPos.x,
                            _copyBalloonDefaultPos.y + _scroll->ContentVerticalMoveDistance());
  _copyBalloon->Show();
  _copied = After(*this, SECONDS, [this] { _copyBalloon->Hide(); });
}

void UserInformationView::UpdateData(const UserInformationGetData& data) {
  const auto show = [](YRText& text, int amount) { text.SetText(StringUtility::Digit3Separator(amount)); };
  _userCode->SetText(data.ZovivuriId);
  if (data.BirthDate == 0) {
    _birthdayText->SetText("未設定");
  } else {
    const auto birth = Time::Split(Time::ToLocal(VeskClock::At(data.BirthDate)));
    _birthdayText->SetText(fmt::format("{:04}年{:02}月{:02}日", birth.Year, birth.Month, birth.Day));
  }
  if (data.TesselCoin) {
    const TesselCoinBreakdownData kinds =
        data.TesselCoin->Breakdown ? *data.TesselCoin->Breakdown : TesselCoinBreakdownData();
    show(*_tesselCoinText, data.TesselCoin->Balance);
    show(*_tesselCoinPaidText, kinds.PaidBalance + kinds.AdditionalBalance);
    show(*_tesselCoinEarnedText, kinds.EarnedBalance);
  }
  if (data.Coin) show(*_coinText, data.Coin->Balance);
  ShowRunes(data);
}

/// Shows how many runes expire at the end of which month. Runes expire at the end of the second month after they were
/// received.
void UserInformationView::ShowRunes(const UserInformationGetData& data) {
  if (!data.Lune) return;
  _luneText->SetText(StringUtility::Digit3Separator(data.Lune->Balance));
  struct Row {
    YRText &Label, &Value;
    const char* When;
  };
  const Row rows[]{{*_limitMonthLabel, *_limitMonthText, "月入手分（今月末失効）"},
                   {*_nextMonthLabel, *_nextMonthText, "月入手分（来月末失効）"},
                   {*_twoMonthLabel, *_twoMonthText, "月入手分（再来月末失効）"}};
  for (size_t i = 0; i < std::size(rows) && i < data.Lune->Details.size(); ++i) {
    const LuneDetailData& detail = *data.Lune->Details[i];
    const int deadline = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(detail.Deadline)).Month;
    const int month = deadline > 2 ? deadline - 2 : deadline + 10;
    rows[i].Label.SetText(StringUtility::join(month, rows[i].When));
    rows[i].Value.SetText(StringUtility::Digit3Separator(detail.Value));
  }
}

REGISTER_COMPONENT(TopView);
REGISTER_COMPONENT(UserInformationView);

}  // namespace Halvo
