#pragma once
#include "game/avatar/AvatarView.h"
#include "game/avatar/npc/NPCFrontView.h"

namespace Halvo {

/// Name plate of an NPC.
class NameLabel {
 public:
  /// Shows the texture, centred and in its own size.
  static void Set(const WeakRef<SpriteRenderer>& plate, const TextureRef& texture);
  static void Show(const WeakRef<SpriteRenderer>& plate, bool on);
};

/// NPC that is composed like an avatar, but has complete faces instead of separate eyes and mouths. It is only visible
/// from the front.
class NPCView final : public AvatarView {
 public:
  /// Returns a new copy of the template.
  static Node& Make(Node* parent = nullptr);

  using AvatarView::Create;
  void Create(const std::string& code);
  void Initialize(uint32_t serialKey, std::shared_ptr<AvatarData> data, SpriteList sprites, SpriteList backSprites,
                  AvatarFlag flag) override;
  void ChangeDirection(int dir) override;
  /// Ignores turns, since there is no back view.
  void UpdatePartsPosition(const ITimelineActionInformation& action) override { MoveParts(action); }

  // ---- Faces
  void Normal() { ShowFace("normal"); }
  void Smile1() { Normal(); }
  void Smile2() { ShowFace("smile2"); }
  void Wink() { ShowFace("wink"); }
  void Surprise() { Normal(); }
  void Trouble1() { ShowFace("trouble1"); }
  void Trouble2() { ShowFace("trouble2"); }
  void Angry1() { Normal(); }
  void Angry2() { ShowFace("angry2"); }
  void Sad1() { ShowFace("sad1"); }
  void Sad2() { ShowFace("sad2"); }
  AsyncResult<ActionResult> ChangeFace(const std::string& code, double displayMs) override;
  void EndExpression(const std::string& expressionCode) override;
  AsyncResult<ActionResult> Talk(std::string message, const std::string& talkExpressionCode, double displayMS) override;
  void StopAction(bool immediate) override;
  void StopExpressionAction();
  void SetCustomBalloon(const BalloonProperty* property) override;
  void HideBalloon();

  // ---- Name plate
  void SetNameLabel(const TextureRef& texture);
  /// The plate has the same size and height for all NPCs.
  void SetNameLabelScaleAndPosition();
  void ShowNameLabel();
  void HideNameLabel() { NameLabel::Show(_npcIcon, false); }

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _npcFrontLeft, _npcFrontRight);
    field("npcIcon", _npcIcon, Optional);
    DescribeBalloons(field);
  }

 protected:
  YRLayeredSkel::LayerDic GetLayerOrderDictionary() const override;

 private:
  void EndTalk() override;
  NPCFrontView* Current() const { return static_cast<NPCFrontView*>(_current.Get()); }
  void ShowFace(const char* label) {
    if (NPCFrontView* const view = Current()) view->UpdateAspect(label);
  }

  WeakRef<NPCFrontView> _npcFrontLeft, _npcFrontRight;
  WeakRef<SpriteRenderer> _npcIcon;
  ActionCompletion _faceCompletion;
  ScopedSubscription _showing;
};

}  // namespace Halvo
