#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "game/avatar/timeline/TimelineActionPlayer.h"
#include "game/core/names/AreaAvatarStatus.h"

namespace Halvo {

enum class EffectType : int32_t;
struct BalloonProperty;
struct OptionSpriteData;

/// Interface of all characters in an area: players, NPCs and farm animals.
class IAvatarView {
 public:
  virtual ~IAvatarView() = default;
  /// Returns the node to place, and to destroy with the character.
  virtual Node& RootNode() const = 0;

  virtual void Move() = 0;
  virtual void Sit() = 0;
  /// Plays the idle animation if `isWait` is set, otherwise only ends the current action: after its last frame, or now
  /// if `immediate` is set.
  virtual void Stand(bool immediate, bool isWait) = 0;
  virtual AsyncResult<ActionResult> PlayAction(const std::string& actionCode, bool isLoop) = 0;
  /// Plays an action once and then calls `next`, unless another action has replaced it.
  void PlayActionAndThen(const std::string& actionCode, Callback<void()> next);
  /// Sets the item that is held during this action.
  virtual void AddTemporaryItem(const std::string& itemCode, TextureRef texture) = 0;
  virtual AsyncResult<ActionResult> PlayActionWithTempItem(
      const std::string& actionCode, const std::vector<std::shared_ptr<OptionSpriteData>>& items) = 0;
  /// Ends all actions and talks, before the character is removed.
  virtual void Leave() = 0;
  virtual void SetMoveWalk() = 0;
  virtual void SetMoveRun() = 0;

  // ---- Faces and speech
  virtual AsyncResult<ActionResult> Talk(std::string message, const std::string& talkExpressionCode,
                                         double displayMS) = 0;
  /// Shows a face until another one is set. The result is available after `displayMs`, even if the face does not exist.
  virtual AsyncResult<ActionResult> ChangeFace(const std::string& code, double displayMs) = 0;
  /// Returns to the normal face from the face `expressionCode`.
  virtual void EndExpression(const std::string& expressionCode) = 0;
  virtual void SetBalloonFont(std::string_view font) = 0;
  virtual void SetCustomBalloon(const BalloonProperty* property) = 0;
  virtual void SetBalloonName(const std::string& displayName) = 0;

  // 0: front left, 1: front right, 2: back right, 3: back left
  virtual void ChangeDirection(int dir) = 0;
  virtual int GetDirection() const = 0;

  virtual const std::string& GetCode() const = 0;
  virtual bool IsSelf() const = 0;
  virtual void IsPrepared(bool isPrepared) = 0;  // sets whether the character's pictures are loaded
  virtual bool IsPrepared() const = 0;
  virtual bool IsWalk() const = 0;
  virtual bool IsSit() const = 0;
  // Ways of moving that the character's clothes cause
  virtual bool IsRunSuriashi() const = 0;
  virtual bool IsRunKakeashi() const = 0;
  virtual bool IsRunRideAir() const = 0;
  virtual bool IsRunRideBalloon() const = 0;
  virtual bool IsRunRideWitch() const = 0;

  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual void UpdateSortingGroupOrder(int order) = 0;

  /// Plays an effect that stays at the current position when the avatar moves on.
  virtual void PlayRemainEffect(EffectType type, std::optional<Vec3> adjustPosition = {}) = 0;
  /// Plays an effect that follows the avatar.
  virtual void PlayEffect(EffectType type, float scale, Vec3 position) = 0;

  /// Moves the balloons out of the avatar's node, so that they are drawn above everything in the area. This can't be
  /// undone.
  virtual void SetAreaAvatarMode() = 0;
  virtual void UpdateAreaAvatarBalloonPosition() = 0;
  virtual void HideAreaAvatarBalloon() = 0;
  virtual void SetAreaAvatarStatus(AreaAvatarStatus status) = 0;
  virtual AreaAvatarStatus GetAreaAvatarStatus() const = 0;
  virtual void ShowChatTypingBalloon() = 0;
  virtual void HideChatTypingBalloon() = 0;
};

inline void IAvatarView::PlayActionAndThen(const std::string& actionCode, Callback<void()> next) {
  PlayAction(actionCode, false).Then(RootNode(), [next = std::move(next)](const ActionResult& end) {
    if (end != ActionResult::Replaced) next();
  });
}

}  // namespace Halvo
