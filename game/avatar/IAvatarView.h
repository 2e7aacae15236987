#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "game/avatar/timeline/TimelineActionPlayer.h"
#include "game/core/names/AreaAvatarStatus.h"

namespace Halvo {

enum class EffectType : int32_t;
struct BalloonProperty;
struct OptionSpriteData;

/// Any character of the area: a player, somebody of the town, or an animal.
class IAvatarView {
 public:
  virtual ~IAvatarView() = default;
  /// Who shows it places this node, and destroys it.
  virtual Node& RootNode() const = 0;

  virtual void Move() = 0;
  virtual void Sit() = 0;
  /// Waits for what comes, or just stops what it does: after the frames that are left, or now.
  virtual void Stand(bool immediate, bool isWait) = 0;
  virtual AsyncResult<ActionResult> PlayAction(const std::string& actionCode, bool isLoop) = 0;
  /// Plays it once, and calls when nothing else has come in between.
  void PlayActionAndThen(const std::string& actionCode, Callback<void()> next);
  /// What it holds during the action of this code.
  virtual void AddTemporaryItem(const std::string& itemCode, TextureRef texture) = 0;
  virtual AsyncResult<ActionResult> PlayActionWithTempItem(
      const std::string& actionCode, const std::vector<std::shared_ptr<OptionSpriteData>>& items) = 0;
  /// Ends all that it does.
  virtual void Leave() = 0;
  virtual void SetMoveWalk() = 0;
  virtual void SetMoveRun() = 0;

  // ---- faces and words
  virtual AsyncResult<ActionResult> Talk(std::string message, const std::string& talkExpressionCode,
                                         double displayMS) = 0;
  /// The face stays until somebody changes it. It has been played after so many milliseconds, also one that there
  /// isn't.
  virtual AsyncResult<ActionResult> ChangeFace(const std::string& code, double displayMs) = 0;
  /// After it has shown this one.
  virtual void EndExpression(const std::string& expressionCode) = 0;
  virtual void SetBalloonFont(std::string_view font) = 0;
  virtual void SetCustomBalloon(const BalloonProperty* property) = 0;
  virtual void SetBalloonName(const std::string& displayName) = 0;

  // 0 front left, 1 front right, 2 back right, 3 back left
  virtual void ChangeDirection(int dir) = 0;
  virtual int GetDirection() const = 0;

  virtual const std::string& GetCode() const = 0;
  virtual bool IsSelf() const = 0;
  virtual void IsPrepared(bool isPrepared) = 0;  // its pictures are there
  virtual bool IsPrepared() const = 0;
  virtual bool IsWalk() const = 0;
  virtual bool IsSit() const = 0;
  // how it moves because of what it wears
  virtual bool IsRunSuriashi() const = 0;
  virtual bool IsRunKakeashi() const = 0;
  virtual bool IsRunRideAir() const = 0;
  virtual bool IsRunRideBalloon() const = 0;
  virtual bool IsRunRideWitch() const = 0;

  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual void UpdateSortingGroupOrder(int order) = 0;

  /// Stays where the avatar is now.
  virtual void PlayRemainEffect(EffectType type, std::optional<Vec3> adjustPosition = {}) = 0;
  /// Goes along with it.
  virtual void PlayEffect(EffectType type, float scale, Vec3 position) = 0;

  /// From now on its balloons lie beside it, above everything in the area. There is no way back.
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
