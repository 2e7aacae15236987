#include "game/features/hud/TRMenuView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static bool IsPlaying() { return ModeUtility::CurrentAreaMode == SelectMode::Playing; }

// ---- Showing and hiding

std::array<TRMenuView::Place, 4> TRMenuView::Places() const {
  return {
      {{*PlayingModeButton, -132, 45}, {*ChatButton, -91, 83}, {*CameraButton, -51, 123}, {*SettingButton, -12, 162}}};
}

void TRMenuView::Initialize() {
  for (auto& [button, shown, away] : Places()) button.UIRect().SetX(ViewConfiguration::SafeAreaRight() + away);
  for (auto& button : {AreaUserListButton, ChatListButton}) button->Hide();
  FaqButton->Hide();
  ChangePlayingButtonImage();
}

void TRMenuView::ShowTRMenuMotion(float delay, float duration, const Curve& ease) {
  ChangePlayingButtonImage();
  for (auto& [button, shown, away] : Places()) {
    SetTouchBlocked(button, false);
    Motion::Cancel(button.Host());
    const float x = ViewConfiguration::SafeAreaFeelingRight() + shown;
    const Tween move = Motion::MoveX(button.Host(), x, duration).With(ease).Delay(delay);
    if (&button != CameraButton.Get()) continue;
    Tween(move).BindTo(*this).OnEnd([this] {
      if (_showEventClearShareBalloon) _eventClearShareBalloon->Show();
    });
  }
}

void TRMenuView::HideTRMenuMotion(float duration, const Curve& ease) {
  _eventClearShareBalloon->Hide();
  for (auto& [button, shown, away] : Places()) {
    SetTouchBlocked(button, true);
    Motion::Cancel(button.Host());
    Motion::MoveX(button.Host(), ViewConfiguration::SafeAreaRight() + away, duration).With(ease);
  }
}

// ---- Playing with others

void TRMenuView::FollowMode() {
  ChangePlayingButtonImage();
  IsPlaying() ? ShowAreaPlayingModeButton() : HideAreaPlayingModeButton();
}

void TRMenuView::ChangePlayingButtonImage() {
  const bool ends = IsPlaying() || ModeUtility::BeforeAreaMode == SelectMode::Playing;  // boards may cover playing mode
  _uiOpenImage->Host().SetActive(!ends);
  _uiCloseImage->Host().SetActive(ends);
}

void TRMenuView::ShowAreaPlayingModeButton() {
  if (!IsPlaying()) return;
  const auto& motion = MotionParameter::Instance();
  const auto come = [&](YRBaseButton& button, float x, float later) {
    Motion::Cancel(button.Host());
    button.Show();
    Motion::MoveX(button.Host(), ViewConfiguration::SafeAreaLeft() + x, motion.UIShowDuration + later)
        .With(motion.UIShowEase);
  };
  come(*AreaUserListButton, 60, 0);
  come(*ChatListButton, 74, 0.06f);
}

void TRMenuView::HideAreaPlayingModeButton() {
  const auto& motion = MotionParameter::Instance();
  const auto go = [&](YRBaseButton& button, float x, float later) {
    Motion::Cancel(button.Host());
    Motion::MoveX(button.Host(), x, motion.UIHideDuration + later).With(motion.UIHideEase).OnEnd([&button] {
      button.Hide();
    });
  };
  go(*AreaUserListButton, -60, 0.06f);
  go(*ChatListButton, -5, 0);
}

void TRMenuView::SetAreaUserCount(int count) {
  constexpr int MAX = 5;
  const bool isFull = count >= MAX;
  _areaUserListCountText->SetText(isFull ? "満員" : std::to_string(count) + "/5");
  _areaUserListCountUnitText->Host().SetActive(!isFull);
}

void TRMenuView::SetCommunicationEnable(bool isEnable) {
  for (auto& button : {ChatButton, PlayingModeButton}) button->Host().SetActive(isEnable);
}

// ---- Owner's chat setting

void TRMenuView::ChangeChatUI(int setting) {
  _settingChat = setting;
  ChatButton->SetImage(setting == NOBODY ? _uiChatGray : _uiChatNormal);
  if (IsChatLimited()) {
    _uiChatSettingBalloon->SetImage(setting == FRIENDS ? _uiChatSettingFriend : _uiChatSettingProhibition);
  }
  _uiChatSettingBalloon->Hide();
}

void TRMenuView::ShowChatUIBalloon(float delay) {
  constexpr float SECONDS = 0.28f;
  Node& balloon = _uiChatSettingBalloon->Host();
  Motion::Cancel(balloon);
  Motion::Cancel(BalloonAlpha());
  _chatUIBalloonDisposer.Cancel();
  if (!IsChatLimited()) return _uiChatSettingBalloon->Hide();
  BalloonAlpha().Alpha = 0;
  _uiChatSettingBalloon->UIRect().SetY(-15);
  _uiChatSettingBalloon->Show();
  Motion::Fade(BalloonAlpha(), 1, SECONDS).Delay(delay);
  Motion::MoveY(balloon, -18, SECONDS).With(Ease::OutCubic).Delay(delay);
  _chatUIBalloonDisposer = After(*this, delay + SECONDS + 5, [this] { HideChatUIBalloon(); });
}

void TRMenuView::HideChatUIBalloon() {
  constexpr float SECONDS = 0.28f;
  Node& balloon = _uiChatSettingBalloon->Host();
  Motion::Cancel(balloon);
  Motion::Cancel(BalloonAlpha());
  _chatUIBalloonDisposer.Cancel();
  if (!_uiChatSettingBalloon->IsActive()) return;
  Motion::Fade(BalloonAlpha(), 0, SECONDS);
  Motion::MoveY(balloon, -15, SECONDS).With(Ease::OutCubic).BindTo(*this).OnEnd([this] {
    _uiChatSettingBalloon->Hide();
  });
}

// ---- Completed event

void TRMenuView::ShowEventClearShareBalloon() {
  _showEventClearShareBalloon = true;
  _eventClearShareBalloon->Show();
}

void TRMenuView::HideEventClearShareBalloon() {
  _showEventClearShareBalloon = false;
  _eventClearShareBalloon->Hide();
}

REGISTER_COMPONENT(TRMenuView);

}  // namespace Halvo
