#pragma once
#include "game/avatar/IAvatarView.h"
#include "game/avatar/balloons/SpeechBalloon.h"
#include "game/avatar/npc/SkelNPCFrontView.h"

namespace Halvo {

/// NPC that is drawn as a skeleton: shopkeepers, mascots and characters of films. Its code begins with "spine_npc".
class SkelNPCView final : public Component, public IAvatarView {
 public:
  /// Returns a new copy of the template.
  static Node& Make(Node* parent = nullptr);

  /// Throws if the skeleton can't be loaded.
  Task<> Create(std::string code, std::string skin, bool useUpdateAddByte);
  void Initialize(uint32_t serialKey);
  uint32_t SerialKey() const { return _serialKey; }
  Node& RootNode() const override { return Host(); }
  /// Returns the touchable rectangle, relative to the node.
  Box TouchArea() const;

  // ---- Actions
  void Move() override { PlayRandomAnimations("action_"); }
  void Sit() override {}
  void Stand(bool, bool) override { PlayRandomAnimations("waiting_"); }
  AsyncResult<ActionResult> PlayAction(const std::string& actionCode, bool isLoop) override;
  void AddTemporaryItem(const std::string&, TextureRef) override {}
  AsyncResult<ActionResult> PlayActionWithTempItem(const std::string&,
                                                   const std::vector<std::shared_ptr<OptionSpriteData>>&) override {
    return ActionCompletion::Completed(ActionResult::Unsupported);
  }
  void Leave() override;
  void SetMoveWalk() override { PlayRunAnimation(); }
  void SetMoveRun() override { PlayRunAnimation(); }
  void ChangeDirection(int dir) override;
  int GetDirection() const override { return _directionNum; }
  void StopAction(bool) { _front->StopAction(); }
  void StopExpressionAction() {}

  // ---- Faces and speech
  bool IsTalking() const { return _isTalking; }
  AsyncResult<ActionResult> Talk(std::string message, const std::string& talkExpressionCode, double displayMS) override;
  AsyncResult<ActionResult> ChangeFace(const std::string& code, double displayMs) override;
  void EndExpression(const std::string& expressionCode) override;
  void ResetFace() { _front->ResetFace(); }
  /// Resets the track on which this animation plays.
  void ResetTrackAnimation(const std::string& code);
  int GetAnimationTrack(const std::string& animationName) const { return _front->GetAnimationTrack(animationName); }

  // ---- Identity and properties
  const std::string& GetCode() const override { return _fullCode; }
  bool IsSelf() const override { return false; }
  void IsPrepared(bool isPrepared) override { _isPrepared = isPrepared; }
  bool IsPrepared() const override { return _isPrepared; }
  bool IsWalk() const override { return false; }
  bool IsSit() const override { return false; }
  bool IsRunSuriashi() const override { return false; }
  bool IsRunKakeashi() const override { return false; }
  bool IsRunRideAir() const override { return false; }
  bool IsRunRideBalloon() const override { return false; }
  bool IsRunRideWitch() const override { return false; }

  // ---- Position and visibility
  void Show() override { Host().SetActive(true); }
  void Hide() override { Host().SetActive(false); }
  void UpdateScale(float size);
  void UpdateSortingGroupLayer(std::string_view name);
  void UpdateSortingGroupOrder(int order) override;
  void PlayRemainEffect(EffectType, std::optional<Vec3> = {}) override {}
  void PlayEffect(EffectType, float, Vec3) override {}

  // ---- Speech balloon
  void SetAreaAvatarMode() override;
  void UpdateAreaAvatarBalloonPosition() override;
  void HideAreaAvatarBalloon() override;
  void SetAreaAvatarStatus(AreaAvatarStatus) override {}
  AreaAvatarStatus GetAreaAvatarStatus() const override { return AreaAvatarStatus::Normal; }
  void ShowChatTypingBalloon() override {}
  void HideChatTypingBalloon() override {}
  void SetBalloonFont(std::string_view font) override;
  void SetCustomBalloon(const BalloonProperty* property) override;
  void SetBalloonName(const std::string& displayName) override;
  void HideBalloon();

  // ---- Name plate
  void SetNameLabel(const TextureRef& texture);
  void ShowNameLabel();
  void HideNameLabel();
  void ShowNewIcon();
  void HideNewIcon();

  void OnDestroy() override;
  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _front);
    field("balloon", _balloon.View, Optional);
    field("npcIcon", _npcIcon, Optional);
    field("newIcon", _newIcon, Optional);
  }

 private:
  void PlayRandomAnimations(const char* key);
  void PlayRunAnimation();
  void EndTalk();

  WeakRef<SkelNPCFrontView> _front;
  SpeechBalloon _balloon;
  WeakRef<SpriteRenderer> _npcIcon, _newIcon;
  std::string _code, _skin, _fullCode;
  uint32_t _serialKey = 0;
  int _directionNum = -1;
  bool _isPrepared = false, _isTalking = false;
  ActionCompletion _talkCompletion, _faceCompletion;
  ScopedSubscription _talking, _showing;
};

}  // namespace Halvo
