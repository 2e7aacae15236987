#include "game/features/board/BbsWindows.h"

#include "engine/render/text/Markup.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SetVisible.h"
#include "game/ui/windows/ReportReasons.h"

namespace Halvo {

// ---- Writing

/// Draft that outlives the board's scene, which closes when the player changes areas.
static BbsWriteWindow::Draft savedDraft;

void BbsWriteWindow::SaveDraft() const {
  // Drops a draft that is being sent, or the player might send it twice.
  const bool isSending = !_executeButton->Enabled();
  if (!_topicId.empty()) savedDraft = isSending ? Draft() : CurrentDraft();
}

void BbsWriteWindow::Reset() {
  savedDraft = {};
  StartEdit("", "");
}

void BbsWriteWindow::StartEdit(const std::string& replyToPostId, const std::string& topicId) {
  if (topicId != _topicId || replyToPostId != _replyToPostId) {
    const bool isUnsent = savedDraft == Draft{savedDraft.Text, topicId, replyToPostId};
    _inputField->SetInputText(isUnsent ? savedDraft.Text : "");
  }
  _topicId = topicId;
  SetReplyTarget(replyToPostId);
}

void BbsWriteWindow::SetReplyTarget(const std::string& postId) {
  _replyToPostId = postId;
  _title->SetText(postId.empty() ? "けいじばんに かく" : "へんじを かく");
}

void BbsWriteWindow::SetSending(bool on) {
  for (auto& button : {_executeButton, _editButton, _closeButton}) on ? button->Disable() : button->Enable();
}

// ---- Reports

void BbsReportWindow::Initialize(const WeakRef<ITextureLoader>& loader) {
  _defaultHeight = _scrollContent->Height();
  _defaultPostHeight = _postContainer->Height();
  _postContainer->Initialize(loader);
  _postContainer->OnResized = [this] { Fit(false); };
  _check->OnClick([this] { _check->IsSelected() ? _excuteButton->Enable() : _excuteButton->Disable(); });
  _input->SetDragEventReceiver(*_scroll);
  Clear();
}

void BbsReportWindow::UpdateData(const std::shared_ptr<BbsPostData>& post) {
  if (_postContainer->Id() == post->PostId) return;
  Clear();
  // A copy, so that changes to the listed post don't show here.
  _postContainer->UpdateData("", false, std::make_shared<BbsPostData>(*post));
  _postContainer->HideActionButton();
  Fit(true);
}

void BbsReportWindow::Clear() {
  ReportReasons::FillPulldown(*_resultPulldown);
  _input->SetInputText("");
  _check->Unselect();
  _excuteButton->Disable();
}

void BbsReportWindow::Fit(bool toTop) {
  _scrollContent->SetSize(_scrollContent->Width(), _defaultHeight + _postContainer->Height() - _defaultPostHeight);
  _scroll->SetViewportSize(_scrollContent->Width(), _scrollContent->Height(), toTop);
}

// ---- Unavailable boards

static std::string WithEnd(const std::string& reason, int64_t expired) {
  constexpr int SIZE = 10;
  if (expired < 1) return reason;
  const std::string end = DateUtility::EndTerm(double(expired), SIZE, "から", true);
  return StringUtility::join(reason, "\n", StringUtility::SizeTag(SIZE, "掲示板利用再開：" + end));
}

void BbsInformationWindow::UpdateData(const std::shared_ptr<BbsCheckAvailableDetailData>& detail) {
  const BbsCheckAvailableDetailData why = detail ? *detail : BbsCheckAvailableDetailData();
  const bool isSuspended = why.Type == "suspended";
  std::string text = why.Reason;
  if (!isSuspended) {
    if (text.empty()) text = "現在、掲示板機能はご利用いただけません。\n再開まで今しばらくお待ちください。";
    text = WithEnd(text, why.Expired);
  } else if (text.empty()) {
    text = why.Expired < 1
               ? "利用規約で禁止している内容の書き込みを発見したため、お客様の掲示板の利用を停止いたしました。"
                 "掲示板の閲覧、及び書き込みはできませんのでご了承ください。"
               : WithEnd(
                     "利用規約で禁止している内容の書き込みを発見したため、現在、お客様の掲示板の利用を"
                     "制限しております。",
                     why.Expired);
  }
  SetVisible(*_termOfServiceButton, isSuspended);
  SetVisible(*_blogButton, !isSuspended);
  SetVisible(*_imageContainer, !isSuspended);
  _blogButton->OnClick([this, url = why.Blog] { OpenLink(url); });
  _massage->SetText(text);
  _massage->SetSize(_massage->Width(), _massage->TextPreferredHeight());
  _massageScroll->SetViewportSize(_massage->Width(), _massage->Height(), true);
  _massageScroll->SetDirection(_massage->Height() > _massageScroll->Height() ? "vertical" : "none");
}

REGISTER_COMPONENT(BbsWriteWindow);
REGISTER_COMPONENT(BbsReportWindow);
REGISTER_COMPONENT(BbsRuleWindow);
REGISTER_COMPONENT(BbsInformationWindow);
REGISTER_COMPONENT(BbsWindow);

}  // namespace Halvo
