#pragma once
// Plays the actions of avatars and farm animals frame by frame.
#include <map>

#include "engine/async/Event.h"
#include "engine/scene/World.h"
#include "game/avatar/timeline/ActionResult.h"
#include "game/core/records/TimelineActionData.h"

namespace Halvo {

class AvatarAnimations;

/// The playing action, as passed to its listener.
class ITimelineActionInformation {
 public:
  virtual const std::string& GetActionCode() const = 0;
  virtual int GetIndex() const = 0;
  virtual const TimelineActionFrame* GetFrontFrame() const = 0;  // current frame; null after the last one
  virtual const TimelineActionFrame* GetBackFrame() const = 0;
  /// Returns all frames.
  virtual const std::shared_ptr<const TimelineActionData>& GetData() const = 0;

 protected:
  ~ITimelineActionInformation() = default;
};

/// Receives the frames of its action: an avatar or a farm animal.
class ITimelineActionListener {
 public:
  virtual ~ITimelineActionListener() = default;
  virtual uint32_t SerialKey() const = 0;
  virtual const std::string& GetCode() const = 0;
  virtual void BeginAction() {}  // called when an action starts, but not if the same action continues
  virtual void UpdatePartsPosition(const ITimelineActionInformation& action) = 0;
  virtual void EndAction(const std::string& code) = 0;

  /// Returns a unique number, starting at 1.
  static uint32_t NextSerialKey();
};

/// An action with its playback state. The frames are shared and constant.
class TimelineActionInformation final : public ITimelineActionInformation {
 public:
  using Data = std::shared_ptr<const TimelineActionData>;

  std::string Code;
  WeakRef<ITimelineActionListener> Listener;
  Halvo::ActionCompletion Completion;
  bool IsComplete = false, IsLoop = false;

  TimelineActionInformation(std::string actionCode, Data data);
  /// Returns a copy without listener, at the first frame.
  std::shared_ptr<TimelineActionInformation> Clone() const;

  void Next();
  void ResetFrameCount(int frameCount);
  void SetIndex(int index) { _frameCount = index; }

  const std::string& GetActionCode() const override { return _data->ActionCode; }
  int GetIndex() const override { return _frameCount; }
  const Data& GetData() const override { return _data; }
  const TimelineActionFrame* GetFrontFrame() const override { return At(_data->Front); }
  const TimelineActionFrame* GetBackFrame() const override { return At(_data->Back); }

 private:
  const TimelineActionFrame* At(const std::vector<TimelineActionFrame>& frames) const {
    return size_t(_frameCount) < frames.size() ? &frames[size_t(_frameCount)] : nullptr;
  }
  Data _data;
  int _frameCount = -1;
};
using TimelineActionRef = std::shared_ptr<TimelineActionInformation>;

/// Plays one action per listener, and optionally one for the tool in its hand, whose code begins with "option". All of
/// them advance by one frame per frame of the game.
class TimelineActionPlayer final : public Component {
 public:
  /// Creates the player if the scene has none.
  static TimelineActionPlayer& Instance();

  /// If the listener is already playing this action, it continues, and all callers share its result.
  AsyncResult<ActionResult> Play(ITimelineActionListener& listener, const std::string& actionCode, bool isLoop);
  /// Stops the actions of all listeners with this code, after their last frame or now.
  void Stop(const std::string& code, bool immediate);
  void Delete(const std::string& code) { CancelAction(code, ActionResult::Removed); }

  /// Loads an action that ships with the game.
  bool LoadAction(const std::string& code);
  // Add an action. Do nothing if the code is already known.
  void AddActionFromJson(const std::string& code, const std::string& jsonText);
  void AddAction(const std::string& code, TimelineActionRef data);
  /// Returns null if the action is unknown.
  TimelineActionRef GetActionInformation(const std::string& code) const;

  /// Advances all actions by one frame.
  void ApplyAction();

  /// Decomposes the matrices of all frames.
  static void ConvertToTimelineActionData(std::vector<TimelineActionFrame>& frames);
  /// Leaves values unchanged that the matrix does not contain.
  static void CalcMatrix(const TimelineActionMatrix& matrix, Vec3& position, Vec3& scale, Vec3& rotation, Vec3& skew);

  void OnWake() override;
  void OnLateUpdate(float seconds) override;

 private:
  using Playing = OrderedMap<TimelineActionRef, uint32_t>;
  void Prune();
  void CancelAction(const std::string& code, ActionResult result);
  void CancelAction(TimelineActionRef action, ActionResult result);
  void Step(uint32_t key, TimelineActionInformation& action);

  mutable std::map<std::string, TimelineActionRef, std::less<>> _actionDic;  // actions by code, loaded on demand
  Playing _playingDic, _optionDic;
  std::vector<uint32_t> _keys;  // keys of the actions to advance, kept to avoid allocations
  std::vector<std::pair<TimelineActionRef, ActionResult>>
      _cancelledActions;  // reported in the next frame, since listeners may start others
  std::shared_ptr<const AvatarAnimations> _animations;
  float _sinceStep = 0;  // seconds
  static inline WeakRef<TimelineActionPlayer> _instance;
};

}  // namespace Halvo
