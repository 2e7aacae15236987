#include "game/avatar/npc/SkelNPCView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/AvatarTemplates.h"
#include "game/avatar/npc/NPCView.h"
#include "game/core/names/Constant.h"
#include "game/protocol/records/BalloonProperty.h"

namespace Halvo {

Node& SkelNPCView::Make(Node* parent) { return AvatarTemplates::Instance().SkelNpc->Clone(parent); }

Task<> SkelNPCView::Create(std::string code, std::string skin, bool useUpdateAddByte) {
  constexpr std::string_view RABBIT = "spine_npc_rabbit", PREFIX = "spine_npc_";
  const bool isRabbit = code.starts_with(RABBIT);
  _code = code;
  _skin = isRabbit ? "yw" : skin;
  _fullCode = _skin.empty() ? _code : _code + "_" + _skin;
  if (_balloon) _balloon->Initialize();
  const std::string key = isRabbit ? code.substr(PREFIX.size()) : code;
  co_await _front->Initialize(key, useUpdateAddByte);
  if (!_skin.empty()) _front->SetSkin(_skin, true);
  Stand(false, false);
}

void SkelNPCView::Initialize(uint32_t serialKey) {
  _serialKey = serialKey;
  HideBalloon();
  ChangeDirection(0);
}

Box SkelNPCView::TouchArea() const {
  const bool isPixy = _code.starts_with("spine_npc_pixy");
  const Vec2 middle = isPixy ? Vec2{0, 0.9f} : Vec2{-0.15f, 0.7f}, size = isPixy ? Vec2{1.3f, 2.4f} : Vec2{1.7f, 2};
  return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

// ---- Actions

void SkelNPCView::PlayRandomAnimations(const char* key) {
  _front->StopAction();
  _front->SetRandomAnimation(key);
}

void SkelNPCView::PlayRunAnimation() {
  _front->StopAction();
  _front->SetAnimation("run", true);
}

/// Plays an action, then returns to the idle animations.
AsyncResult<ActionResult> SkelNPCView::PlayAction(const std::string& actionCode, bool isLoop) {
  _front->StopAction();
  const AsyncResult<ActionResult> end = _front->PlayAnimation(actionCode, isLoop);
  end.Then(*this, [this, isLoop](const ActionResult& how) {
    if (how == ActionResult::Unsupported || (how == ActionResult::Played && !isLoop)) Stand(false, true);
  });
  return end;
}

void SkelNPCView::Leave() {
  _talking.Cancel();
  if (_isTalking) EndTalk();
  _talkCompletion.Complete(ActionResult::Removed);
  _faceCompletion.Complete(ActionResult::Removed);
  _front->Leave();
}

void SkelNPCView::ChangeDirection(int dir) {
  if (dir == _directionNum) return;
  if (dir >= 0 && dir <= 3) _front->FlipX(dir == 1 || dir == 2);
  _directionNum = dir;
}

// ---- Faces and speech

AsyncResult<ActionResult> SkelNPCView::Talk(std::string message, const std::string& talkExpressionCode,
                                            double displayMS) {
  if (!_balloon) return ActionCompletion::Completed(ActionResult::Unsupported);
  _isTalking = true;
  _balloon->SetText(message);
  _balloon->ShowBalloon();
  _front->PlayAnimation(talkExpressionCode, false).Then(*this, [this, talkExpressionCode](const ActionResult& how) {
    if (how == ActionResult::Played) EndExpression(talkExpressionCode);
  });
  _talking = After(*this, displayMS / 1000, [this] {
    EndTalk();
    _talkCompletion.Complete(ActionResult::Played);
  });
  return _talkCompletion.Begin();
}

void SkelNPCView::EndTalk() {
  _isTalking = false;
  HideBalloon();
}

AsyncResult<ActionResult> SkelNPCView::ChangeFace(const std::string& code, double displayMs) {
  if (code.find("talk") != std::string::npos) _front->PlayAnimation(code, false);
  else if (code != "face_normal") _front->SetAnimation(code, false);
  _showing = After(*this, displayMs / 1000, [this] { _faceCompletion.Complete(ActionResult::Played); });
  return _faceCompletion.Begin();
}

void SkelNPCView::EndExpression(const std::string& expressionCode) {
  if (!expressionCode.empty()) ResetTrackAnimation(expressionCode);
}

void SkelNPCView::ResetTrackAnimation(const std::string& code) {
  const auto track = _front->GetAnimationTrack(code);
  if (track == SkelNPCFrontView::Face) ResetFace();
  else if (track == SkelNPCFrontView::Body) Stand(false, false);
}

// ---- Position and visibility

static SortingGroup& GroupOf(const Node& node) {
  auto* const group = node.Get<SortingGroup>();
  return group ? *group : const_cast<Node&>(node).Add<SortingGroup>();
}

void SkelNPCView::UpdateScale(float size) {
  Host().SetScale({size, size});
  _balloon.UpdateScale(Host());
  _balloon.UpdatePosition(Host());
}

void SkelNPCView::UpdateSortingGroupLayer(std::string_view name) { GroupOf(Host()).SortingLayer = name; }

void SkelNPCView::UpdateSortingGroupOrder(int order) {
  GroupOf(Host()).Order = order;
  if (_balloon.IsDetached() && _balloon) _balloon->SetSortingOrder(order);
}

// ---- Speech balloon

void SkelNPCView::SetAreaAvatarMode() { _balloon.Detach(Host(), false); }

void SkelNPCView::UpdateAreaAvatarBalloonPosition() { _balloon.UpdatePosition(Host()); }

void SkelNPCView::HideAreaAvatarBalloon() {
  if (_balloon.IsDetached() && _balloon) _balloon->Host().SetActive(false);
}

void SkelNPCView::SetBalloonFont(std::string_view font) { _balloon.SetFont(font); }

void SkelNPCView::SetCustomBalloon(const BalloonProperty* property) {
  constexpr float UNIT = 1.8f;  // default places are made for characters with a scale of 180
  if (!property) return;
  BalloonProperty unscaled = *property;
  unscaled.Scale.reset();
  _balloon.Customize(unscaled, Host(), UNIT);
}

void SkelNPCView::SetBalloonName(const std::string& displayName) {
  if (_balloon) _balloon->SetName(displayName);
}

void SkelNPCView::HideBalloon() {
  if (!_balloon) return;
  _balloon->Host().SetActive(false);
  _balloon->SetText("");
}

// ---- Name plate

void SkelNPCView::SetNameLabel(const TextureRef& texture) {
  constexpr std::pair<std::string_view, float> HEIGHTS[]{{"spine_npc_non", 1.88f}, {"spine_npc_pixy_dividud", 2.28f}};
  constexpr float USUAL = 2;
  NameLabel::Set(_npcIcon, texture);
  if (!_npcIcon || !_npcIcon->Image) return;
  const auto own = std::ranges::find(HEIGHTS, _code, &std::pair<std::string_view, float>::first);
  _npcIcon->Host().SetPosition({0, own == std::end(HEIGHTS) ? USUAL : own->second});
  if (!_newIcon) return;
  const float width = _npcIcon->Image->Size().x * _npcIcon->Host().Scale().x;
  _newIcon->Host().SetPosition(_npcIcon->Host().Position() + Vec3(width / 2, 0.03f, 0));
}

void SkelNPCView::ShowNameLabel() { NameLabel::Show(_npcIcon, true); }
void SkelNPCView::HideNameLabel() { NameLabel::Show(_npcIcon, false); }

void SkelNPCView::ShowNewIcon() {
  static constexpr Vec2 LARGE{0.0033f, 0.0033f}, SMALL{0.003f, 0.003f};
  if (!_newIcon) return;
  Node& icon = _newIcon->Host();
  icon.SetActive(true);
  Motion::Cancel(icon);
  icon.SetScale({});
  Motion::Scale(icon, LARGE, 0.16f)
      .With(Ease::OutCubic)
      .Delay(0.04f)
      .OnEnd({icon, [&icon] { Motion::Scale(icon, SMALL, 0.6f).With(Ease::InOutSine).Loops(0); }});
}

void SkelNPCView::HideNewIcon() {
  if (!_newIcon) return;
  Motion::Cancel(_newIcon->Host());
  _newIcon->Host().SetActive(false);
}

void SkelNPCView::OnDestroy() {
  if (_balloon.IsDetached() && _balloon) _balloon->Host().Destroy();  // in areas the balloon is no child of this node
  Component::OnDestroy();
}

REGISTER_COMPONENT(SkelNPCView);

}  // namespace Halvo
