#include "game/avatar/npc/NPCView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/AvatarTemplates.h"
#include "game/protocol/records/BalloonProperty.h"

namespace Halvo {

// ---- Name plates

void NameLabel::Set(const WeakRef<SpriteRenderer>& plate, const TextureRef& texture) {
  constexpr float PER_UNIT = 560;  // two pixels per world unit at the scale of NPCs, 280
  if (plate) plate->Image = texture ? Sprite::FromTexture(texture, {0.5f, 0.5f}, PER_UNIT) : nullptr;
}

void NameLabel::Show(const WeakRef<SpriteRenderer>& plate, bool on) {
  if (plate && plate->Image) plate->Host().SetActive(on);
}

// ---- Creation

Node& NPCView::Make(Node* parent) { return AvatarTemplates::Instance().Npc->Clone(parent); }

void NPCView::Create(const std::string& code) {
  _code = code;
  _frontConfig = NPCFrontLayerConfiguration::Shared();
  _views = {_npcFrontLeft, _npcFrontRight};
  _npcFrontLeft->Initialize(_frontConfig, "left");
  _npcFrontRight->Initialize(_frontConfig, "right");
  ForAllViews([](AvatarBaseView& view) { view.Host().SetActive(false); });
  _current = _npcFrontLeft;
}

void NPCView::Initialize(uint32_t serialKey, std::shared_ptr<AvatarData> data, SpriteList sprites, SpriteList,
                         AvatarFlag flag) {
  _serialKey = serialKey;
  _data = std::move(data);
  _isPrepared = true;
  ForAllViews([&](AvatarBaseView& view) { view.SetSprite(sprites); });
  HideBalloon();
  _flag = flag;
  ChangeDirection(0);
  if (_balloon) _balloon->Initialize();
}

void NPCView::ChangeDirection(int dir) {
  if (dir == _directionNum) return;
  ForAllViews([](AvatarBaseView& view) { view.Host().SetActive(false); });
  if (dir >= 0 && dir <= 3) {
    _current = dir == 1 || dir == 2 ? _npcFrontRight : _npcFrontLeft;
    _current->Host().SetActive(true);
    Current()->EyeBlink();
  }
  if (auto* const effect = AvatarEffectManager()) effect->ChangeDirection(dir);
  _directionNum = dir;
}

YRLayeredSkel::LayerDic NPCView::GetLayerOrderDictionary() const {
  const auto orderOf = [this](std::string_view layer) {
    const Node* const node = _npcFrontLeft->GetRenderer(layer);
    return node ? node->Get<SpriteRenderer>()->Order + 1 : 0;
  };
  return {{"frontOver", orderOf("f_layerFront")}, {"frontUnder", orderOf("f_layerBack")}};
}

// ---- Faces and speech

AsyncResult<ActionResult> NPCView::ChangeFace(const std::string& code, double displayMs) {
  NPCFrontView* const view = Current();
  if (!view) return ActionCompletion::Completed(ActionResult::Unsupported);
  if (code.find("talk") != std::string::npos) {
    view->Talk(code);
  } else {
    view->StopExpressionAction();
    view->UpdateAspect(code);
  }
  _showing = After(*this, displayMs / 1000, [this] { _faceCompletion.Complete(ActionResult::Played); });
  return _faceCompletion.Begin();
}

void NPCView::EndExpression(const std::string&) {
  StopExpressionAction();
  Normal();
}

AsyncResult<ActionResult> NPCView::Talk(std::string message, const std::string& talkExpressionCode, double displayMS) {
  if (!_balloon) return ActionCompletion::Completed(ActionResult::Unsupported);
  _isTalking = true;
  _balloon->SetText(message);
  _balloon->ShowBalloon();
  if (NPCFrontView* const view = Current()) view->Talk(talkExpressionCode);
  _talking = After(*this, displayMS / 1000, [this] {
    EndTalk();
    _talkCompletion.Complete(ActionResult::Played);
  });
  return _talkCompletion.Begin();
}

void NPCView::EndTalk() {
  EndExpression({});
  _isTalking = false;
  HideBalloon();
}

void NPCView::HideBalloon() {
  if (!_balloon) return;
  _balloon->Host().SetActive(false);
  _balloon->SetText("");
}

void NPCView::StopAction(bool immediate) {
  StopExpressionAction();
  AvatarView::StopAction(immediate);
  Stand(false, false);
}

void NPCView::StopExpressionAction() {
  if (NPCFrontView* const view = Current()) view->StopExpressionAction();
}

void NPCView::SetCustomBalloon(const BalloonProperty* property) {
  if (!property) return;
  BalloonProperty placed = *property;
  placed.Scale = {};  // keeps the size set by the template
  AvatarView::SetCustomBalloon(&placed);
}

// ---- Name plate

void NPCView::SetNameLabel(const TextureRef& texture) {
  NameLabel::Set(_npcIcon, texture);
  SetNameLabelScaleAndPosition();
}

void NPCView::SetNameLabelScaleAndPosition() {
  constexpr float SIZE = 280, HEIGHT = 180;
  if (!_npcIcon) return;
  Node& plate = _npcIcon->Host();
  const Vec2 own = Host().Scale();
  plate.SetScale({SIZE / own.x, SIZE / own.y});
  plate.SetPosition({plate.Position().x, HEIGHT / own.y});
}

void NPCView::ShowNameLabel() {
  SetNameLabelScaleAndPosition();
  NameLabel::Show(_npcIcon, true);
}

REGISTER_COMPONENT(NPCView);

}  // namespace Halvo
