#include "game/features/fishing/rod/FishingAvatarView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/names/Constant.h"
#include "game/core/services/SoundManager.h"
#include "game/features/fishing/water/FishingSwimFish.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static void PlaySe(const char* code) { SoundManager::Instance().PlaySe(code); }

std::vector<Vec3> FishingArc(Vec2 from, Vec2 to, std::initializer_list<Vec2> heights) {
  std::vector<Vec3> path;
  for (const Vec2 height : heights) path.emplace_back(from + (to - from) * height.x + Vec2{0, height.y});
  path.emplace_back(to);
  return path;
}

// ---- Avatar

void FishingAvatarView::Initialize(int sortingOrder) {
  _isLoaded = false;
  _lineRenderer->SetEnabled(false);
  _lineRenderer->Host().Layer = LayerDefine::UI;
  _lineRenderer->SortingLayer = SortingLayerDefine::BaseUI;
  UpdateAvatarSortingOrder(sortingOrder);
}

void FishingAvatarView::UpdateAvatarSortingOrder(int sortingOrder) {
  _sortingOrder = _lineRenderer->Order = sortingOrder;
  if (_avatar) _avatar->UpdateSortingGroupOrder(sortingOrder);
}

Task<> FishingAvatarView::SetAvatarData(std::shared_ptr<const AvatarData> data) {
  constexpr const char *ROD = "cloth_other_fishingrod_", *LENT = "cloth_other_fishingrod_standard";
  const auto angler = data->Clone();
  if (!angler->Body) angler->Body = std::make_shared<BodyData>();
  const auto isRod = [](const std::string& item) { return item.find(ROD) != item.npos; };
  if (std::ranges::none_of(angler->Body->Item, isRod)) {
    angler->Body->Item.push_back(LENT);
    angler->HasFishingTempRod = true;
  }
  _isLoaded = false;
  _avatarContainer->RemoveAllChildren();
  Node& node = AvatarView::Make(&_avatarContainer->Host());
  _avatar =
      co_await UIAvatarView::Create(node, angler, SortingLayerDefine::BaseUI, _avatarContainer->Host(), false, false);
  _avatar->UpdateSortingGroupOrder(_sortingOrder);
  _avatar->UpdateScale(float(_avatarSize * _avatar->AvatarScale()) / 90);
  _avatar->ShowCurrentView();
  _avatar->Host().SetPosition({});
  TakeRod();
  ShowLine();
  _isLoaded = true;
}

void FishingAvatarView::TakeRod() {
  const AvatarBaseView* const side = _avatar->FrontLeft();
  const Node* const hand = side ? side->GetBodyParts("f_rightHand") : nullptr;
  if (!hand || !hand->Parent()) return;
  _hand = hand->Parent();
  _rodTip = Node::Create("rodTip", _hand.Get());
  _rodTip->SetPosition({-0.97f, 0.53f});
}

void FishingAvatarView::Act(const std::string& action, const std::string& next) {
  if (!_avatar) return;
  if (next.empty()) {
    _avatar->PlayAction(action, false);
  } else {
    _avatar->PlayActionAndThen(action, [avatar = _avatar, next] { avatar->PlayAction(next, true); });
  }
}

// ---- Line and buoy

Vec2 FishingAvatarView::RodTip(float handTurn) const {
  if (!_avatar || !_hand) return _avatarContainer->Host().Position().Flat();
  const float size = float(_avatarSize * _avatar->AvatarScale()) / 90 * 0.01f;
  const Vec2 hand = _avatarContainer->Host().Position().Flat() + _hand->Position().Flat() * _avatar->Host().Scale();
  return hand + Affine::From({}, {size, size}, handTurn).TransformVector({-36, 18});
}

/// Draws the line after all other motion of the frame, so that it ends exactly at the buoy.
void FishingAvatarView::OnLateUpdate(float) {
  if (!_rodTip || !Buoy()) return;
  Node& buoy = Buoy()->Host();
  constexpr float BEHIND = 1;  // depth behind the avatar, whose hand can be in front of the face
  if (!_isCast) buoy.SetPosition({RodTip(_hand->Rotation()) - Vec2{0, 5}, BEHIND});
  DrawLine(_rodTip->WorldPosition().Flat(), buoy.WorldPosition().Flat());
}

void FishingAvatarView::DrawLine(Vec2 from, Vec2 to) {
  constexpr size_t COUNT = 30;
  constexpr float DEPTH = 100;
  const float sag = 40 * ViewConfiguration::CanvasScaleY();
  _lineRenderer->FromWidth = _lineRenderer->ToWidth = 0.7f * ViewConfiguration::CanvasScaleY();
  _lineRenderer->Points.resize(COUNT);
  for (size_t i = 0; i < COUNT; ++i) {
    const float part = float(i) / (COUNT - 1);
    _lineRenderer->Points[i] = {from + (to - from) * part - Vec2{0, sag * part * (1 - part)}, DEPTH};
  }
}

void FishingAvatarView::ShowLine() {
  _lineRenderer->SetEnabled(true);
  _buoyView->Show();
}

void FishingAvatarView::HideLine() {
  _lineRenderer->SetEnabled(false);
  _buoyView->Hide();
}

// ---- Walking

Task<> FishingAvatarView::MoveAvater(Vec2 to) {
  const TaskHandle walk = Start(*this, Walk(to));
  _walk = walk;
  co_await walk;
}

Task<> FishingAvatarView::Walk(Vec2 to) {
  constexpr float SECONDS_PER_UNIT = 0.28f / 32;
  Motion::Cancel(Host());
  if (_avatar) _avatar->Move();
  const float distance = (to - Host().Position().Flat()).Length();
  co_await Motion::MoveLocal(Host(), to, distance * SECONDS_PER_UNIT).With(Ease::OutSine);
  if (_avatar) _avatar->StopAction(false);
}

void FishingAvatarView::StopMoveAvater() {
  _walk.Cancel();
  Motion::Cancel(Host());
  if (_avatar) _avatar->StopAction(false);
}

// ---- Casting

Task<bool> FishingAvatarView::DoThrow(Vec2 to) {
  if (!_buoyView->IsLoaded()) co_return false;
  const TaskHandle cast = Start(*this, Throw(to));
  _line = cast;
  co_await cast;
  co_return true;
}

Task<> FishingAvatarView::Throw(Vec2 to) {
  constexpr float LEAVES = 0.93f;
  Node& buoy = Buoy()->Host();
  Motion::Cancel(buoy);
  const Vec2 from = buoy.Position().Flat(), end = to - Host().Position().Flat();
  const float flight = (end - from).Length() / 500 * 0.4f + 0.46f;
  Act("action_fishing_throw", "action_fishing_wait");
  if (_avatar && _avatar->AvatarEffectManager()) _avatar->AvatarEffectManager()->SetWait();
  _buoyView->Throw(LEAVES + flight);
  _buoyView->Splash({}, end - Vec2{20, 0});

  co_await Seconds(LEAVES);
  PlaySe(SoundConstant::SoundSorceFishingRod);
  _isCast = true;
  auto path = FishingArc(from, end, {{0.23f, 100}, {0.5f, 115}, {0.8f, 70}});
  path.insert(path.end() - 1, path.back() - Vec3{0, 0.1f});
  co_await Motion::Path(buoy, std::move(path), flight).With(Ease::OutCirc);

  Motion::MoveLocal(buoy, end - Vec2{0, 5}, 1.2f, Channel::Y).With(Ease::InOutSine).Loops(0);
  PlaySe(SoundConstant::SoundSorceFishingSink);
  _buoyView->Glitter();
}

// ---- Fish at the buoy

void FishingAvatarView::DoInvestigate() {
  _buoyView->Investigate();
  Act("action_fishing_investigate", "action_fishing_wait");
}

void FishingAvatarView::DoBite() {
  _buoyView->Bite();
  Act("action_fishing_bite");
}

void FishingAvatarView::DoPullUpAction(FishingProcess process) {
  if (process == FishingProcess::BITE) Act("action_fishing_bite");
}

// ---- Pulling in the line

Task<> FishingAvatarView::DoPullUp(FishingProcess process, WeakRef<FishingSwimFish> fish,
                                   std::shared_ptr<FishingAbundanceFish> second) {
  const TaskHandle pull = Start(*this, PullUp(process, fish, std::move(second)));
  _line = pull;
  co_await pull;
}

Task<> FishingAvatarView::PullUp(FishingProcess process, WeakRef<FishingSwimFish> fish,
                                 std::shared_ptr<FishingAbundanceFish> second) {
  const bool isBite = process == FishingProcess::BITE, isEscape = process == FishingProcess::ESCAPE;
  const float lead = isEscape ? 0.05f : 0.3f;
  if (isEscape || process == FishingProcess::INVESTIGATE) PlaySe(SoundConstant::SoundSorceCancel);
  if (isBite && fish) fish->DoPullUp();
  Act(isEscape ? "action_fishing_escape" : isBite ? "action_fishing_pullup_jump" : "action_fishing_pullup");

  ScopedSubscription splash, ready;
  if (!isBite) splash = After(*this, lead - 0.1f, [this] { _buoyView->Splash("watersurface_pullup_empty"); });
  ready = After(*this, lead - 0.05f, [this] { _buoyView->ReturnToRod(); });
  co_await Seconds(lead);

  const FishingSwimFish::Sign sign = fish ? fish->SignData() : nullptr;
  if (Buoy()) {
    constexpr float HAND_TURN = 353.0888f;  // turn of the hand at the end of the animation
    const Vec2 end = RodTip(HAND_TURN) - Vec2{0, 15};
    if (isBite) PlaySe(SoundConstant::SoundSorceFishingSplash2);
    if (fish) DoMotionPullUpFish(*fish, end);
    if (fish && second) DoMotionPullUpAbundanceFish(*second, end);
    co_await PullBack(end);
  }
  if (isBite && sign) ResultAction(sign->Rarity, sign->IsKingSize);
  else Act(isEscape || process == FishingProcess::INVESTIGATE ? "action_sad" : "wait");
  _isCast = false;
}

Task<> FishingAvatarView::PullBack(Vec2 end) {
  Node& buoy = Buoy()->Host();
  Motion::Cancel(buoy);
  PlaySe(SoundConstant::SoundSorceFishingRod);
  _buoyView->Glitter();
  Motion::Scale(buoy, {1, 1}, 1.14f).With(Ease::OutExpo);
  Motion::Turn(buoy, -80, 0.2f).With(Ease::OutCirc).OnEnd([&buoy] {
    Motion::Turn(buoy, 0, 0.3f).Delay(0.4f).With(Ease::OutBack);
  });
  co_await Motion::Path(buoy, FishingPullArc(buoy.Position().Flat(), end), 1.2f).With(Ease::OutQuart);
}

void FishingAvatarView::ResultAction(std::string_view rarity, bool isKingSize) {
  const bool isBest = isKingSize || rarity == "ultraRare";
  Act(isBest                  ? "levelup"
      : rarity == "superRare" ? "npc_honorine2"
      : rarity == "highRare"  ? "commu_clap"
                              : "action_commu_nod");
  PlaySe(isBest ? SoundConstant::SoundSorceClearQuest : SoundConstant::SoundSorceSplash);
}

// ---- Leaving

void FishingAvatarView::RestartPreparation() {
  for (ScopedSubscription* const going : {&_walk, &_line, &_fishDisp, &_abundanceFishDisp}) going->Cancel();
  Motion::Cancel(Host());
  if (_avatar) _avatar->StopAction(false);
  _buoyView->RestartPreparation();
  _lineRenderer->Points.clear();
  _isCast = false;
  for (auto* const image : {&_getFishImage, &_getAbundanceFishImage}) {
    if (*image) std::exchange(*image, {})->Host().Destroy();
  }
}

void FishingAvatarView::OnCloseScene() {
  RestartPreparation();
  _isLoaded = false;
  _avatarContainer->RemoveAllChildren();
}

REGISTER_COMPONENT(FishingAvatarView);

}  // namespace Halvo
