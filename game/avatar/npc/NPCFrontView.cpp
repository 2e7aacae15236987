#include "game/avatar/npc/NPCFrontView.h"

#include "engine/base/Log.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

NPCFrontLayerConfiguration::NPCFrontLayerConfiguration() {
  _type = "front";
  _actionLayer = AvatarFrontLayerConfiguration::Shared()->ActionLayer();
  _childPartDic = {{"f_head", {"f_frontHairs", "f_backHairs", "f_headOutOutFront"}},
                   {"f_body", {"f_allbodyOutFront", "f_bodyOutFront", "f_bodyOutBack", "f_bodyOutOutBack"}},
                   {"f_rightHand", {"f_rightHandOutFront", "f_rightHandOutBack"}}};
  const auto add = [this](const char* layer, Vec2 at, std::initializer_list<const char*> inside) {
    const std::string path = std::string(layer) + "/";
    _list.push_back({layer, at});
    for (const char* const one : inside) _list.push_back({one, {}, path});
  };
  add("f_shadow", {}, {"f_shadow_tex"});
  add("f_layerBack", {}, {"f_layerBack_tex"});
  add("f_bodyOutOutBack", {}, {"f_bodyOutOutBack_tex"});
  add("f_backHairs", {0, 0.432f}, {"f_backHairBack", "f_backHairs_tex", "f_backHair"});
  add("f_bodyOutBack", {0.0125f, 0.2925f}, {"f_bodyOutBack_tex"});
  add("f_rightArmUpper", {-0.0285f, 0.4245f}, {"f_rightArmUpper_tex"});
  add("f_rightArmLower", {-0.114f, 0.336f}, {"f_rightArmLower_tex"});
  add("f_rightHandOutBack", {-0.1535f, 0.261f}, {"f_rightHandOutBack_tex"});
  add("f_rightHand", {-0.1535f, 0.261f}, {"f_rightHand_tex"});
  add("f_rightHandOutFront", {}, {"f_rightHandOutFront_tex"});
  add("f_rightLeg", {-0.0515f, 0.1985f}, {"f_rightLeg_tex"});
  add("f_body", {0.0125f, 0.2925f}, {"f_body_tex"});
  _list.back().position = {-0.105f, 0.1535f};
  add("f_leftLeg", {0.0725f, 0.1915f}, {"f_leftLeg_tex"});
  add("f_bodyOutFront", {0.0125f, 0.2925f}, {"f_bodyOutFront_tex"});
  add("f_head", {0, 0.432f}, {"f_head_tex", "f_aspect", "f_headOutFront"});
  add("f_frontHairs", {0, 0.432f}, {"f_frontHairs_tex", "f_frontHair", "f_frontHairFront"});
  add("f_leftArmUpper", {0.0505f, 0.421f}, {"f_leftArmUpper_tex"});
  add("f_leftArmLower", {0.137f, 0.3335f}, {"f_leftArmLower_tex"});
  add("f_leftHand", {0.186f, 0.2415f}, {"f_leftHand_tex", "f_leftHand_opt"});
  add("f_allbodyOutFront", {0.0125f, 0.2925f}, {"f_allbodyOutFront_tex"});
  add("f_headOutOutFront", {0, 0.433f}, {"f_headOutOutFront_tex"});
  add("f_layerFront", {}, {"f_layerFront_tex"});
}

const std::shared_ptr<const IAvatarConfiguration>& NPCFrontLayerConfiguration::Shared() {
  static const std::shared_ptr<const IAvatarConfiguration> shared = std::make_shared<NPCFrontLayerConfiguration>();
  return shared;
}

// ---- Faces

namespace {

/// A part of the face that is animated, and the pause between two passes.
struct MovingPart {
  std::string_view Label;
  size_t Count;
  double Pause;  // seconds between two passes
};
constexpr MovingPart MOVING[]{
    {"blink", 10, 5}, {"talk", 6, 0}, {"trouble_talk", 6, 0}, {"angry_talk", 6, 0}, {"sad_talk", 6, 0}};

const MovingPart* MovingPartOf(std::string_view label) {
  const auto found = std::ranges::find(MOVING, label, &MovingPart::Label);
  return found == std::end(MOVING) ? nullptr : found;
}

/// Reorders the frames, if all of them exist.
void Rewrite(SpriteList* frames, std::initializer_list<size_t> order) {
  if (!frames) return;
  SpriteList rewritten;
  for (const size_t frame : order) rewritten.push_back((*frames)[frame]);
  *frames = std::move(rewritten);
}

}  // namespace

void NPCFrontView::SetSprite(const SpriteList& spriteList) {
  for (const auto& data : spriteList) {
    if (data->FrameNum != 0 && !data->Label.empty()) {
      const MovingPart* const moving = MovingPartOf(data->Label);
      const size_t count = moving ? moving->Count : 1;
      if (data->FrameNum < 1 || size_t(data->FrameNum) > count) {
        Engine::Log::Warning("a face has a frame " + data->Label + " " + std::to_string(data->FrameNum));
        continue;
      }
      if (moving) {
        SpriteList& frames = _frameDic[data->Label];
        frames.resize(count);
        frames[size_t(data->FrameNum - 1)] = data;
      }
    }
    if (!data->Label.empty()) _labelDic[data->Label] = data;
  }
  Rewrite(_frameDic.Find("blink"), {0, 1, 2, 1, 0, 0, 1, 2, 1, 0});
  Rewrite(_frameDic.Find("talk"), {0, 0, 0, 1, 1, 1});
  AvatarFrontView::SetSprite(spriteList);
}

void NPCFrontView::UpdateAspect(const std::string& label) {
  if (const auto* const face = _labelDic.Find(label)) UpdateSprite("f_aspect", *face);
}

void NPCFrontView::EyeBlink() {
  if (_currentLabel == "talk" && _faces.Active()) return;
  _currentLabel = "blink";
  Action();
}

void NPCFrontView::Talk(const std::string& talkCode) {
  if (talkCode.empty()) return;
  _currentLabel = talkCode;
  Action();
}

void NPCFrontView::Action() {
  _faces.Cancel();
  const MovingPart* const moving = MovingPartOf(_currentLabel);
  const SpriteList* const frames = moving ? _frameDic.Find(_currentLabel) : nullptr;
  if (frames) _faces = StartRoutine(*this, PlayFaces(*frames, moving->Pause));
  else if (!moving) UpdateAspect(_currentLabel);
}

Task<> NPCFrontView::PlayFaces(SpriteList frames, double pause) {
  constexpr double FRAME = 1 / 24.0;
  for (;;) {
    if (pause > 0) co_await Seconds(pause);
    for (const auto& frame : frames) {
      co_await Seconds(FRAME);
      UpdateSprite("f_aspect", frame);
    }
  }
}

REGISTER_COMPONENT(NPCFrontView);

}  // namespace Halvo
