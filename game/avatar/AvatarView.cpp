#include "game/avatar/AvatarView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/AvatarTemplates.h"
#include "game/core/names/Constant.h"

namespace Halvo {

// ---- Creation

Node& AvatarView::Make(Node* parent) { return AvatarTemplates::Instance().Avatar->Clone(parent); }

void AvatarView::Create(bool showIndicator) {
  if (showIndicator) ShowLoading();
  _frontConfig = AvatarFrontLayerConfiguration::Shared();
  _backConfig = AvatarBackLayerConfiguration::Shared();
  _views = {_frontLeft, _frontRight, _backRight, _backLeft};
  _frontLeft->Initialize(_frontConfig, "left");
  _frontRight->Initialize(_frontConfig, "right");
  _backRight->Initialize(_backConfig, "right");
  _backLeft->Initialize(_backConfig, "left");
  ForAllViews([](AvatarBaseView& view) { view.Host().SetActive(false); });
  _current = _views[0];
}

void AvatarView::Initialize(uint32_t serialKey, std::shared_ptr<AvatarData> data, SpriteList sprites,
                            SpriteList backSprites, AvatarFlag flag) {
  _serialKey = serialKey;
  _data = std::move(data);
  _code = _data->Code;
  _frontLeft->SetSprite(sprites, flag.Kuwae);
  _frontRight->SetSprite(sprites, flag.Kuwae);
  _backRight->SetSprite(backSprites);
  _backLeft->SetSprite(backSprites);
  _flag = flag;
  ChangeDirection(0);
  _avatarSpriteData = std::make_shared<const Halvo::AvatarSpriteData>(
      Halvo::AvatarSpriteData{std::move(sprites), std::move(backSprites), std::move(flag)});
  if (_balloon) _balloon->Initialize();
  HideLoading();
}

void AvatarView::OnDestroy() {
  if (_isAreaAvatar) {
    // In areas the balloons are not children of the avatar.
    if (_balloon) _balloon->Host().Destroy();
    ForFloatingBalloons([](FloatingBalloon& balloon) { balloon.Host().Destroy(); });
  }
  Component::OnDestroy();
}

// ---- Position and visibility

SortingGroup& AvatarView::Group() const {
  auto* const group = Host().Get<SortingGroup>();
  return group ? *group : Host().Add<SortingGroup>();
}

void AvatarView::UpdateScale(float size) {
  Host().SetScale({size, size});
  UpdateAreaAvatarBalloonScale(true);
}

void AvatarView::FlipHorizontal(bool defaultDir) {
  const Vec2 scale = Host().Scale();
  Host().SetScale({defaultDir ? scale.x : -scale.x, scale.y});
}

void AvatarView::UpdateSortingGroupLayer(std::string_view name) { Group().SortingLayer = name; }

void AvatarView::UpdateSortingGroup(std::string_view name, int order) {
  UpdateSortingGroupLayer(name);
  UpdateSortingGroupOrder(order);
}

void AvatarView::ShowCurrentView() {
  if (_current) _current->Host().SetActive(true);
}

void AvatarView::HideCurrentView() {
  if (_current) _current->Host().SetActive(false);
}

void AvatarView::ShowLoading() {
  constexpr float SIZE = 1 / 180.f;  // compensates the avatar's scale, since the icon is made for areas
  if (!_loading) {
    _loading = LoadingIndicatorBehaviour::Create();
    _loading->Host().SetParent(&Host());
    _loading->Host().Layer = Host().Layer;
  }
  _loading->Host().SetActive(true);
  _loading->Host().SetPosition({0, 0.5f});
  _loading->Host().SetScale({SIZE, SIZE});
  _loading->StartLoading();
}

void AvatarView::HideLoading() {
  if (!_loading) return;
  _loading->KillLoading();
  _loading->Host().Destroy();
  _loading = nullptr;
}

void AvatarView::ShowShadow() {
  ForAllViews([](AvatarBaseView& view) { view.ShowShadow(); });
}

void AvatarView::HideShadow() {
  ForAllViews([](AvatarBaseView& view) { view.HideShadow(); });
}

void AvatarView::TintAll(Colour colour) {
  for (SpriteRenderer* const renderer : Host().FindAllInSubtree<SpriteRenderer>()) renderer->Tint = colour;
}

// ---- Direction and poses

void AvatarView::ChangeDirection(int dir) {
  if (dir == _directionNum) return;
  dir = dir < 0 ? 3 : dir > 3 ? 0 : dir;
  ForAllViews([](AvatarBaseView& view) { view.Host().SetActive(false); });
  if (const auto& view = _views[size_t(dir)]) {
    _current = view;
    _current->Host().SetActive(true);
    if (auto* const front = dynamic_cast<AvatarFrontView*>(_current.Get())) front->EyeBlink();
  }
  if (_avatarEffectManager) _avatarEffectManager->ChangeDirection(dir);
  _directionNum = dir;
}

static bool IsOption(const ITimelineActionInformation& action) { return action.GetActionCode().starts_with("option_"); }

void AvatarView::MoveParts(const ITimelineActionInformation& action) const {
  ForAllViews([&](AvatarBaseView& view) {
    IsOption(action) ? view.UpdateOptionPartsPosition(action)
                     : view.UpdatePartsPosition(action.GetData(), size_t(action.GetIndex()));
  });
}

void AvatarView::UpdatePartsPosition(const ITimelineActionInformation& action) {
  MoveParts(action);
  const TimelineActionFrame* const front = action.GetFrontFrame();
  if (IsOption(action) || !front) return;

  constexpr std::pair<size_t, int> TURNS[]{{6, 1}, {10, -1}, {12, 2}};
  for (const auto& [flag, steps] : TURNS) {
    if (flag < front->Flags.size() && front->Flags[flag] == 1) ChangeDirection(_directionNum + steps);
  }
}

void AvatarView::EndAction(const std::string& code) {
  ForAllViews([&](AvatarBaseView& view) { view.EndAction(code); });
  if (!_isSit) PlayIdle();
}

void AvatarView::PlayIdle() { OnIdle ? OnIdle() : Stand(false, true); }

void AvatarView::Clean() {
  if (_current) _current->Clean();
}

void AvatarView::SetWorkingParts() {
  if (_current) _current->SetWorkingParts();
}

void AvatarView::SetOrdinaryParts() {
  if (_current) _current->SetOrdinaryParts();
}

REGISTER_COMPONENT(AvatarView);

}  // namespace Halvo
