#include "game/features/board/BbsView.h"

#include "engine/base/Unicode.h"
#include "engine/motion/Motion.h"
#include "engine/render/text/Markup.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/features/board/BbsText.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

// ---- Tabs

void BbsTabButton::Select() {
  constexpr float X = 3, OUTLINE = 3;
  YRTab::Select();
  SetPosition(X, Y());
  SetTitleOutline(0xFFFFFF, OUTLINE, OUTLINE);
  SetTitleFontSize(10);
}

void BbsTabButton::Unselect() {
  constexpr float X = 13;
  YRTab::Unselect();
  SetPosition(X, Y());
  UnsetTitleOutline();
  SetTitleFontSize(9);
}

void BbsTabButton::UpdateNotification(int count) {
  constexpr int MAX = 99;
  SetVisible(*_notification, count > 0);
  _count->SetText(count > MAX ? "" : std::to_string(count));
}

// ---- Board

void BbsView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  AvoidNotch();
  _container->SetPosition(_container->Width(), 0);
  for (auto& tab : {_globalBbsTab, _selfBbsTab, _notificationTab}) tab->Initialize();

  const WeakRef<ITextureLoader> loader = UITextureLoader();
  _globalBbsContainer->Initialize(loader);
  _selfBbsContainer->Initialize(loader);
  _notificationContainer->Initialize(loader);
  _postDetailWindow->PostContainer().Initialize(loader);
  _likeList->Initialize(loader);
  _reportWindow->Initialize(loader);
  _deleteConfirmWindow->Initialize();
  _titleInput->OnEndEdit = [this](const std::string& title) {
    if (title != _titleInput->InputField().TextBefore()) EditTitle(title);
  };
}

void BbsView::AvoidNotch() {
  if (!ViewConfiguration::IsNotch()) return;
  const float inset = ViewConfiguration::SafeAreaRight();
  AnchoredRect& panel = _container->UIRect();
  panel.SetSize({panel.Size().x + inset, panel.Size().y});
  for (auto* button : std::initializer_list<BaseUIComponent*>{_closeButton.Get(), _hintButton.Get(),
                                                              _settingButton.Get(), _ruleButton.Get()}) {
    button->SetPosition(button->X() - inset, button->Y());
  }
}

void BbsView::ShowUIMotion(Callback<void()> complete) {
  constexpr float NOTCH_SECONDS = 0.06f;
  const MotionParameter& motion = MotionParameter::Instance();
  _isOpen = true;
  Motion::Cancel(_container->Host());
  Motion::MoveX(_container->Host(), 0, motion.UIBbsShowDuration + (ViewConfiguration::IsNotch() ? NOTCH_SECONDS : 0))
      .With(motion.UIBbsShowEase)
      .OnEnd(std::move(complete));
}

float BbsView::GetHideDuration() const {
  constexpr float NOTCH_SECONDS = 0.0333f;
  return MotionParameter::Instance().UIBbsHideDuration + (ViewConfiguration::IsNotch() ? NOTCH_SECONDS : 0);
}

void BbsView::HideUIMotion() {
  _isOpen = false;
  Motion::Cancel(_container->Host());
  Motion::MoveX(_container->Host(), _container->Width(), GetHideDuration())
      .With(MotionParameter::Instance().UIBbsHideEase);
}

/// Shows a title in brown on paper, or in white on wood.
void BbsView::ShowTitleText(const std::string& text, bool isOnPaper, bool hasButton) {
  constexpr float BESIDE_BUTTON = 102, ALONE = 66, OUTLINE = 1;
  _titleText->SetText(EscapeMarkup(text)).SetPosition(isOnPaper || hasButton ? BESIDE_BUTTON : ALONE, _titleText->Y());
  _titleText->SetColor(isOnPaper ? 0x99784C : 0xFFFFFF);
  if (isOnPaper) _titleText->UnsetOutline();
  else _titleText->SetOutline(0x6D5738, OUTLINE, OUTLINE);
}

void BbsView::SetWaiting(bool on) {
  constexpr float NOTICED = 0.4f;
  _waiting.Cancel();
  _waitingText->Hide();
  if (on) _waiting = After(*this, NOTICED, [this] { _waitingText->Show(); });
}

void BbsView::UpdateTitle(const Title& title) {
  const bool isOwn = title.IsBoard && title.IsEditable, isOthers = title.IsBoard && !title.IsEditable;
  std::string text = BbsText::DecodeHtml(title.Text);
  if (title.IsBoard && Unicode::IsBlank(text)) text = title.Name + "の掲示板";
  if (isOwn) _titleInput->InputField().Refresh(text);
  else ShowTitleText(text, isOthers, title.HasBackButton);
  SetVisible(*_titleInputBackground, isOwn);
  SetVisible(*_titleText, !isOwn);
  SetVisible(*_otherTitleBackground, isOthers);
  SetVisible(*_otherDesign, isOthers);
  SetVisible(*_backButton, title.HasBackButton);
  SetVisible(*_userButton, !title.OwnerCode.empty());
  if (title.OwnerCode.empty()) return;
  ShowBbsFace(*_userThumbnail, title.OwnerCode, UITextureLoader());
  _userButton->OnClick([this, code = title.OwnerCode] { OnTappedUserButton(code); });
}

REGISTER_COMPONENT(BbsTabButton);
REGISTER_COMPONENT(BbsView);

}  // namespace Halvo
