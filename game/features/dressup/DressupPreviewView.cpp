#include "game/features/dressup/DressupPreviewView.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

int DressupPreviewView::Order() const {
  return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::Dressup().ToString(),
                                                        int(SceneCanvas::Dressup::Middle));
}

void DressupPreviewView::Initialize() {
  _rotationButton->TakesDoubleClicks = true;
  _rotationButton->OnClick([this] { ChangeDirectionAvatar(); });
  SceneCanvasManager::Instance().OrderChanged.Subscribe(*this, [this] {
    if (_avatar) _avatar->UpdateSortingGroupOrder(Order());
  });
}

void DressupPreviewView::ChangeDirectionAvatar() {
  constexpr int DIRECTIONS = 4;
  if (!_avatar) return;
  _avatar->PlayAction("joy", false);
  _avatar->ChangeDirection((_avatar->GetDirection() + 1) % DIRECTIONS);
}

void DressupPreviewView::ShowFace() {
  const auto isBack = [](int direction) { return direction >= int(Direction::BackRight); };
  if (_avatar && isBack(_avatar->GetDirection())) _avatar->ChangeDirection(int(Direction::FrontLeft));
}

// ---- Loading

void DressupPreviewView::Prepare(const BodyData& body) {
  constexpr float OUT_OF_SIGHT = -3;
  std::string look = ToJson(body);
  if (_isWanted || (_next && look == _nextLook)) return;
  ForgetPrepared();
  _nextLook = std::move(look);
  Node& figure = Halvo::AvatarView::Make(&_avatarContainer->Host());
  if (_avatar) figure.SetPosition({0, OUT_OF_SIGHT * Height(), 0});
  _next = figure.Get<Halvo::AvatarView>();
  const auto data = std::make_shared<AvatarData>();  // no player's code is set, so that nothing is cached on the device
  data->Code = "dressup_preview";
  data->Body = body.Clone();
  _making = Start(*this, Make(_next, data));
}

void DressupPreviewView::ForgetPrepared() {
  if (_isWanted) return;
  _making.Cancel();
  _isNextReady = false;
  if (_next) _next->Host().Destroy();
  _next = nullptr;
}

Task<> DressupPreviewView::Make(WeakRef<Halvo::AvatarView> avatar, std::shared_ptr<AvatarData> data) {
  Node& container = _avatarContainer->Host();
  const auto created =
      co_await Try(UIAvatarView::Create(avatar->Host(), data, SortingLayerDefine::BaseUI, container, true, false));
  if (created.Error) LogError(created.Error, this);
  _isNextReady = true;
  if (_isWanted) Exchange();
}

void DressupPreviewView::UpdateAvatar(const BodyData& body, Callback<void()> onComplete) {
  if (_isWanted) return;
  Prepare(body);
  _isWanted = true;
  _onComplete = std::move(onComplete);
  if (_isNextReady) Exchange();
}

void DressupPreviewView::GiveUp() {
  if (!_isWanted) return;
  _making.Cancel();
  if (_next) _next->Host().Destroy();
  _next = nullptr;
  Exchange();
}

void DressupPreviewView::Exchange() {
  constexpr float USUAL_SCALE = 90;
  const WeakRef before = _avatar;
  _isWanted = _isNextReady = false;
  _isLatest = _next && _next->AvatarSpriteData();
  if (_isLatest) {
    _avatar = std::exchange(_next, nullptr);
    _avatar->UpdateSortingGroupOrder(Order());
    _avatar->UpdateScale(_avatarSize * float(_avatar->AvatarScale()) / USUAL_SCALE);
    _avatar->ChangeDirection(before ? before->GetDirection() : 0);
    _avatar->Host().SetPosition({});
    _avatar->ShowCurrentView();
    if (before) {
      before->Hide();
      before->Host().Destroy();
    }
  } else if (_next) {
    _next->Host().Destroy();
    _next = nullptr;
  }
  std::exchange(_onComplete, nullptr)();
}

// ---- pictures

Task<Base64Image> DressupPreviewView::Capture(int direction) {
  if (!_avatar || !_isLatest) throw std::runtime_error("the avatar in the mirror doesn't wear the saved look");
  const std::string text = co_await UIAvatarView::CapturePortrait(*_avatar, direction);
  co_return Base64Image{Base64::Decode(text).value()};
}

REGISTER_COMPONENT(DressupPreviewView);

}  // namespace Halvo
