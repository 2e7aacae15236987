#include "game/features/hud/PhotoViews.h"

#include "engine/async/AsyncResult.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

// ---- Gesture button

void AreaCameraActionButton::SetData(const UserActionData& action, WeakRef<ITextureLoader> loader) {
  _balloonText->SetText(action.Name);
  _pictureUrl = URLConfiguration::GetActionThumbnailURL(action.Code);
  _textureLoader = std::move(loader);
  LoadPicture();
}

void AreaCameraActionButton::LoadPicture() {
  if (!_pictureUrl.empty() && _textureLoader && !_loading.Active())
    _loading = Start(*this, Load(_pictureUrl, _textureLoader));
}

Task<> AreaCameraActionButton::Load(std::string url, WeakRef<ITextureLoader> loader) {
  ScopedTextureReference claim(url, loader);
  auto texture = co_await Try(loader->CreateLoadTask(url));
  if (!texture) co_return Log::Error("Failed ActionThumbnail : ", url);
  claim.Release();
  SetImage(*texture, url, loader);
  _pictureUrl.clear();
}

void AreaCameraActionButton::Unselect() {
  YRBaseButton::Unselect();
  _balloon->SetColor(0xFFFFFF, 0.9f);
  _balloonText->SetYRColor(YRColor::Brown99784C);
  _backImage->SetImage(_shadowImage).SetColor(0xFFFFFF).SetSize(32, 32).SetPosition(0, -2);
}

void AreaCameraActionButton::Select() {
  YRBaseButton::Select();
  constexpr uint32_t GREEN = 0x78DBAD;
  _balloon->SetColor(GREEN);
  _balloonText->SetColor(0xFFFFFF);
  _backImage->SetImage(_outlineImage).SetColor(GREEN).SetSize(36, 36).SetPosition(0, 0);
}

// ---- Controls

static constexpr float FOLDS = 0.15f;  // seconds to fold or unfold the list
static constexpr float ACTION_GAP = 43;

void AreaCameraView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _shutterButton->OnClick([this] { OnShutter(); });
  _closeButton->OnClick([this] { OnClose(); });
  _actionListButton->OnClick([this] { ToggleActionList(); });
  _eventClearFrameButton->OnClick([this] {
    const bool isShown = !IsEventClearShare();
    SetEventClearFrame(isShown);
    if (!isShown) LocalPreferences::SelectedEventClearShare.Set(false);
  });
  const float left = 0.6f * ViewConfiguration::SafeAreaLeft();
  _actionListButton->SetPosition(left + 52, 48);
  _actionListBackground->SetPosition(left + 34, 44).Hide();
}

void AreaCameraView::Show() {
  _isOpen = true;
  ShowUI();
  ShowEventClearFrame();
}

void AreaCameraView::Hide() {
  _isOpen = false;
  HideUI();
  ShowEventClearFrame();
}

void AreaCameraView::ShowUI() {
  _uiContainer->Show();
  _closeButton->Show();
}

void AreaCameraView::HideUI() {
  _uiContainer->Hide();
  _closeButton->Hide();
}

void AreaCameraView::OnDestroy() { Motion::Cancel(_actionListBackground->Host()); }

// ---- Gestures

void AreaCameraView::UpdateActionList(const UserActionListData& data) {
  const bool isWaitedFor = _actionListBackground->IsActive();  // the player has opened the list before it was loaded
  for (auto& action : _actions) action->Host().Destroy();
  _actions.clear();
  CloseActionList();
  if (data.List.empty()) return HideActionListButton(false);
  for (auto& action : data.List) {
    auto& button = *_actionButtonTemplate->Clone(&_actionListBackground->Host()).Get<AreaCameraActionButton>();
    _actions.push_back(button);
    button.SetData(*action, _textureLoader);
    button.SetPosition(0, FoldedY()).Hide();
    button.Unselect();
    button.OnClick([this, &button, code = action->Code] {
      OnAction(code);
      for (auto& other : _actions) other->Unselect();
      button.Select();
    });
  }
  const float button = _actions.back()->Height() + 1,
              room = ViewConfiguration::CanvasHeight() - _actionListBackground->Y() - button;
  _actionRows = std::min(_actions.size(), std::max(size_t(room / ACTION_GAP), size_t(1)));
  _actionListHeight = button + ACTION_GAP * float(_actionRows);
  if (!IsPerforming(ModeUtility::CurrentAreaMode)) return;  // the player has left photo and playing mode
  ShowActionListButton();
  if (isWaitedFor) OpenActionList();
}

/// Returns the y at which the folded list hides behind its button.
float AreaCameraView::FoldedY() const {
  return (_actions.front()->Height() + _actionListButton->Height()) / 2 + _actionListButton->Y() -
         _actionListBackground->Y();
}

void AreaCameraView::ToggleActionList() {
  if (!IsPerforming(ModeUtility::CurrentAreaMode)) return;
  const bool isOpen = !_actionListBackground->IsActive();
  isOpen ? OpenActionList() : CloseActionList();
  OnActionList(isOpen);
}

void AreaCameraView::MoveActionList(float height, Callback<Vec2(size_t)> place, Callback<void()> end) {
  Node& background = _actionListBackground->Host();
  Motion::Cancel(background);
  Motion::Resize(background, {_actionListBackground->Width(), height}, FOLDS).With(Ease::InOutQuad).OnEnd(end);
  for (size_t i = 0; i < _actions.size(); ++i) {
    Motion::Cancel(_actions[i]->Host());
    Motion::Move(_actions[i]->Host(), place(i), FOLDS).With(Ease::InOutQuad);
  }
}

void AreaCameraView::OpenActionList() {
  _actionListBackground->Show();
  for (auto& action : _actions) {
    action->Show();
    action->LoadPicture();
  }
  // Gestures that don't fit into the column go into a second one.
  const size_t beside = std::max(_actions.size(), _actionRows) - _actionRows;
  _actionsBeside->SetSize(_actionsBeside->Width(), ACTION_GAP * float(beside) - 3).Host().SetActive(beside > 0);
  const auto place = [this](size_t i) {
    constexpr float COLUMN = 142;
    return Vec2{COLUMN * float(i / _actionRows), -4 - ACTION_GAP * float(i % _actionRows)};
  };
  MoveActionList(_actionListHeight, place, {});
}

void AreaCameraView::CloseActionList() {
  _actionsBeside->Hide();
  MoveActionList(
      0,
      [this](size_t) {
        return Vec2{0, FoldedY()};
      },
      [this] {
        _actionListBackground->Hide();
        for (auto& action : _actions) action->Hide();
      });
}

void AreaCameraView::ShowActionListButton() {
  Node& button = _actionListButton->Host();
  Motion::Cancel(button);
  if (button.Active() && button.Scale() == Vec2{1, 1}) return;  // showing the button again would interrupt a touch
  _actionListButton->Hide();
  button.SetScale({0.8f, 0.8f});
  Motion::Scale(button, {1, 1}, 0.3f).Delay(0.2f).With(Ease::OutBack).BindTo(*this).OnStart([this] {
    _actionListButton->Show();
  });
}

void AreaCameraView::HideActionListButton(bool doMotion) {
  Node& button = _actionListButton->Host();
  Motion::Cancel(button);
  if (!doMotion) return _actionListButton->Hide();
  Motion::Scale(button, {0.6f, 0.6f}, 0.3f).With(Ease::InBack).BindTo(*this).OnEnd([this] {
    _actionListButton->Hide();
  });
}

// ---- Event ribbon

void AreaCameraView::SetEventClearText(int64_t clearDate, std::string eventTitle) {
  constexpr std::string_view EVENT = "イベント";
  if (eventTitle.ends_with(EVENT)) eventTitle.resize(eventTitle.size() - EVENT.size());
  const Time::Parts time = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(clearDate));
  const auto two = [](int number) { return StringUtility::Stuff0(number, 2); };
  _eventClearText->SetText(StringUtility::join(eventTitle, "\n", time.Year, "/", two(time.Month), "/", two(time.Day),
                                               " ", two(time.Hour), ":", two(time.Minute)));
  _eventClearFrameButton->Show();
  if (LocalPreferences::SelectedEventClearShare.Get()) SetEventClearFrame(true);
}

void AreaCameraView::ResetEventClearCapture() {
  _eventClearText->SetText("");
  _eventClearFrameButton->Hide();
  SetEventClearFrame(false);
}

void AreaCameraView::SetEventClearFrame(bool isChosen) {
  _isEventClearShare = isChosen;
  _eventClearFrameButton->SetText(isChosen ? "ON" : "OFF");
  isChosen ? _eventClearFrameButton->Select() : _eventClearFrameButton->Unselect();
  ShowEventClearFrame();
}

/// Shows the ribbon inside the 16:9 area that becomes the picture.
void AreaCameraView::ShowEventClearFrame() {
  const float cut = std::max(ViewConfiguration::CanvasHeight() - ViewConfiguration::CanvasWidth() * 9 / 16, 0.f) / 2;
  _eventClearFrame->UIRect().SetOffsets({0, cut}, {0, -cut});
  _isOpen&& _isEventClearShare ? _eventClearFrame->Show() : _eventClearFrame->Hide();
}

// ---- Photo

void AreaCameraPopup::UpdateAreaImage(TextureRef picture) {
  _areaImage->SetImage(picture);
  if (_areaTex) _areaTex->Destroy();
  _areaTex = std::move(picture);
}

void AreaCameraPopup::Hide() {
  BaseUIComponent::Hide();
  Reset();
}

REGISTER_COMPONENT(AreaCameraActionButton);
REGISTER_COMPONENT(AreaCameraView);
REGISTER_COMPONENT(AreaCameraPopup);

}  // namespace Halvo
