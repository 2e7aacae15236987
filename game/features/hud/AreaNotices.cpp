#include "game/features/hud/AreaNotices.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Input.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr double STAYS = 6;  // seconds until a notice hides

// ---- Notice about players who arrive or leave

void AreaEnterUserNameView::ShowText(std::string text) {
  if (!_isCommunicationEnable) return;
  Show();
  NameButton->Show();
  _text->Set(std::move(text));
  constexpr float MARGIN = 12, HEIGHT = 24;
  AvoidOtherControls();
  const float x = ViewConfiguration::SafeAreaLeft() + MARGIN, width = _text->PreferredSize().x;
  AnchoredRect& words = _text->Host().Rectangle();
  words.SetX(x);
  words.SetWidth(width);
  NameButton->SetSize(width + x + MARGIN, HEIGHT);
  _backgroundImage->SetSize((width + x + MARGIN) * 2, HEIGHT);
  Motion::Cancel(NameButton->Host());
  NameButton->SetPosition(-_backgroundImage->Width(), NameButton->Y());
  Motion::MoveX(NameButton->Host(), 0, 0.5f).With(Ease::OutCubic);
  _hides = After(*this, STAYS, [this] { HideUIMotion(); });
}

void AreaEnterUserNameView::AvoidOtherControls() {
  // The y of the notice in normal mode, and while the garden is being furnished.
  constexpr float ABOVE_THE_SIGNS = -89, BELOW_THE_COUNTERS = -114;
  SetPosition(X(), IsFurnishing(ModeUtility::CurrentAreaMode) ? BELOW_THE_COUNTERS : ABOVE_THE_SIGNS);
}

void AreaEnterUserNameView::HideUIMotion() {
  Motion::Cancel(NameButton->Host());
  Motion::MoveX(NameButton->Host(), -_backgroundImage->Width(), 0.6f).With(Ease::OutCubic).OnEnd([this] {
    NameButton->Hide();
  });
}

// ---- Message of the garden's owner

static float MemoX() { return ViewConfiguration::SafeAreaFeelingLeft() + 71; }

void GardenMemoView::SetText(std::string text) {
  _memoText->SetText(Text::Escape(text));
  SetSize(std::min(_memoText->TextPreferredWidth() + 44 + 50, 230.f), 42);
}

void GardenMemoView::ShowUIMotion(float delay) {
  Show();
  Motion::Cancel(Host());
  Motion::Cancel(Alpha());
  Alpha().Alpha = 0;
  SetPosition(MemoX() - 10, -28);
  Motion::MoveX(Host(), MemoX(), 0.4f).Delay(delay).With(Ease::OutQuad);
  Motion::Fade(Alpha(), 1, 0.3f).Delay(delay);
  _hides = After(*this, STAYS, [this] { HideUIMotion(true); });
}

void GardenMemoView::HideUIMotion(bool doMotion) {
  _hides.Cancel();
  Motion::Cancel(Host());
  Motion::Cancel(Alpha());
  if (!doMotion) return Hide();
  Motion::MoveX(Host(), MemoX() - 5, 0.3f).With(Ease::OutQuad);
  Motion::Fade(Alpha(), 0, 0.3f).OnEnd([this] { Hide(); });
}

// ---- AreaNotices

static bool HasRoomForMemo(SelectMode mode) {
  return mode == SelectMode::Normal || mode == SelectMode::Select || mode == SelectMode::Help;
}

void AreaNotices::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, std::move(loader));
  _areaEnterUserNameView->Hide();
  _areaEnterUserNameView->NameButton->OnTappedHandler = [this] { OnClickName(); };
  _chatEnterErrorView->CancelButton->OnClick([this] { _fullHint.Close(); });
  _areaRefreshView->SubmitButton->OnClick([this] {
    CloseConfirmWindow();
    Pipe(ProjectScene::Area(), "OtherUserAreaUpdate");
  });
}

void AreaNotices::Publish(MethodTable& methods) {
  methods.Add("ShowAreaEnterText", [this](std::string text) { _areaEnterUserNameView->ShowText(std::move(text)); });
  methods.Add("ShowGardenMemoView", [this](std::string text, float delay) {
    const bool isWriting = Input::Focus() != nullptr;
    if (!_isOwnerPictureVisible || isWriting || !HasRoomForMemo(ModeUtility::CurrentAreaMode)) return;
    _gardenMemoView->SetText(std::move(text));
    _gardenMemoView->ShowUIMotion(delay);
  });
  methods.Add("HideGardenMemoView", [this](bool doMotion) { _gardenMemoView->HideUIMotion(doMotion); });
  methods.Add("ShowAreaFullPeople", [this] { _fullHint.Open(*_chatEnterErrorView, BASE_CANVAS); });
  methods.Add("IsShowConfirmAreaUpdateWindow", [this] { return _refresh.IsOpen(); });
  methods.Add("ShowConfirmAreaUpdateWindow", *this, &AreaNotices::ShowConfirmAreaUpdateWindow);
  methods.Add("HideConfirmAreaUpdateWindow", *this, &AreaNotices::HideConfirmAreaUpdateWindow);
  methods.Add("CloseConfirmAreaUpdateWindow", *this,
              &AreaNotices::CloseConfirmWindow);  // keeps the owner's new garden for later
  methods.Add("CancelPlayingModeFromOtherUserAreaSave", [this] {
    CloseChatAndVisitorList();
    Pipe(ProjectScene::Area(), "SetNormalMode");
  });
}

void AreaNotices::SetMode(SelectMode mode) {
  const bool begins = mode == SelectMode::Help;  // help mode shows instructions in place of the owner's message
  if (begins || !HasRoomForMemo(mode)) HideMemo();
}

void AreaNotices::SetOwnerPictureVisible(bool isThere) {
  _isOwnerPictureVisible = isThere;
  if (!isThere) HideMemo();
}

void AreaNotices::Hide() {
  _areaEnterUserNameView->Hide();
  HideMemo();
}

void AreaNotices::OnClickName() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  if (mode >= SelectMode::SelectFurniture && mode <= SelectMode::EditBulkRemove) {
    return ShowErrorToast("模様替え中は、お庭にいるトブ一覧をひらけません。");
  }
  if (mode == SelectMode::Camera) return ShowErrorToast("カメラ中は、お庭にいるトブ一覧をひらけません。");
  OpenVisitorList();
}

// ---- Question after the owner has changed the garden

void AreaNotices::ShowConfirmAreaUpdateWindow() {
  if (_refresh.IsOpen()) return;
  CloseAllPanels(Main());  // panels would cover the question
  _refresh.Open(*_areaRefreshView, BASE_CANVAS);
}

/// Returns whether the question was open.
bool AreaNotices::HideConfirmAreaUpdateWindow() {
  Pipe(ProjectScene::Area(), "ResetOtherUserAraSaveData");
  return CloseConfirmWindow();
}

bool AreaNotices::CloseConfirmWindow() {
  const bool wasOpen = _refresh.IsOpen();
  _refresh.Close();
  return wasOpen;
}

REGISTER_COMPONENT(AreaEnterUserNameView);
REGISTER_COMPONENT(GardenMemoView);
REGISTER_COMPONENT(AreaNotices);

}  // namespace Halvo
