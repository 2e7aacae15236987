#include "game/features/hud/ChatViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static void ShowIf(BaseUIComponent& element, bool isShown) { isShown ? element.Show() : element.Hide(); }

void ChatInformationView::UpdateData(const ChatStatusDetailData& data) {
  const bool isSuspended = data.Type == "suspended", isForSomeTime = isSuspended && data.Expired >= 1;
  if (!isSuspended && data.Type != "unavailable") return;
  if (isForSomeTime) {
    SetSize(354, 284);
    _text->SetText(
        StringUtility::join("利用規約で禁止している内容の書き込みを発見したため、\n現在、お客様のチャットの利用を制限し"
                            "ております。\n\nチャットの利用再開【",
                            DateUtility::EndTerm(double(data.Expired), 12, "頃", true),
                            "】\n\nなお、警告に関わらず改善されない場合は、\nチャットの利用を永久に停止させていただきま"
                            "すのでご注意ください。"));
  } else {
    SetSize(280, 230);
    _text->SetText(isSuspended
                       ? "警告に関わらず利用規約違反をしているため、お客様のチャットの利用を停止させていただきました。"
                       : "現在、チャット機能をご利用いただけません。今しばらくお待ち下さい。");
  }
  ShowIf(*SubmitButton, isSuspended);
  ShowIf(*CancelButton, !isSuspended);
  ShowIf(*TosButton, isSuspended && !isForSomeTime);
}

void ChatAgreementView::SetButtons(bool isShown) {
  ShowIf(*SubmitButton, isShown);
  ShowIf(*CancelButton, isShown);
}

// ---- History

void ChatTalkListView::Initialize() {
  SetSize(Width(), ViewConfiguration::CanvasHeight());
  if (ViewConfiguration::IsNotch()) {
    const float left = ViewConfiguration::SafeAreaLeft(), bottom = ViewConfiguration::SafeAreaBottom();
    SetPosition(X() + left, Y());
    for (auto& button : {SettingButton, AttentionButton, HintButton})
      button->SetPosition(button->X(), button->Y() + bottom);
    for (BaseUIComponent* part :
         std::initializer_list<BaseUIComponent*>{&*_scrollContainerFrame, &*_scrollContainer, &*_scroll}) {
      part->SetOffsetMin(part->UIRect().OffsetMin().x, part->UIRect().OffsetMin().y + bottom);
    }
  }
  Reset();
}

/// Adds a message. Markup in names and messages is shown literally.
void ChatTalkListView::UpdateData(const AreaUserTalkData& data) {
  if (_lines.size() >= HISTORY_MAX_COUNT) _lines.pop_back();
  const std::string text =
      StringUtility::join("<color=#78DBAD>", Text::Escape(data.Name), "：</color>", Text::Escape(data.Message));
  _lines.insert(_lines.begin(), {data.TalkId, text});
  ShowLines(true);
}

void ChatTalkListView::RemoveTalk(const std::string& talkId) {
  const auto line = std::ranges::find(_lines, talkId, &Line::TalkId);
  if (line == _lines.end()) return;
  line->Text = "<color=#FF7C79>運営により削除されました</color>";
  ShowLines(false);
}

void ChatTalkListView::Reset() {
  _lines.clear();
  ShowLines(true);
}

void ChatTalkListView::ShowLines(bool resizes) {
  std::string all;
  for (const Line& line : _lines) all.append(all.empty() ? "" : "\n").append(line.Text);
  _chatText->SetText(std::move(all));
  if (!resizes) return;
  const float height = std::trunc(_chatText->TextPreferredHeight() + 20);
  _chatText->SetSize(180, height);
  _scroll->SetViewportSize(180, height, true);
}

REGISTER_COMPONENT(ChatInformationView);
REGISTER_COMPONENT(ChatAgreementView);
REGISTER_COMPONENT(ChatTalkListView);

}  // namespace Halvo
