#pragma once
// Actions of avatars, played frame by frame.
#include <map>

#include "engine/async/Event.h"
#include "engine/scene/World.h"
#include "game/avatar/timeline/ActionResult.h"
#include "game/core/records/TimelineActionData.h"

namespace Halvo {

class AvatarAnimations;

/// What a listener gets to see of the action that it shows.
class ITimelineActionInformation {
 public:
  virtual const std::string& GetActionCode() const = 0;
  virtual int GetIndex() const = 0;
  virtual const TimelineActionFrame* GetFrontFrame() const = 0;  // null past the end
  virtual const TimelineActionFrame* GetBackFrame() const = 0;
  /// All of its frames.
  virtual const std::shared_ptr<const TimelineActionData>& GetData() const = 0;

 protected:
  ~ITimelineActionInformation() = default;
};

/// Shows actions: an avatar or a farm animal.
class ITimelineActionListener {
 public:
  virtual ~ITimelineActionListener() = default;
  virtual uint32_t SerialKey() const = 0;
  virtual const std::string& GetCode() const = 0;
  virtual void BeginAction() {}  // not when one goes on that it plays already
  virtual void UpdatePartsPosition(const ITimelineActionInformation& action) = 0;
  virtual void EndAction(const std::string& code) = 0;

  /// A number that no other listener has ever had. The first is 1.
  static uint32_t NextSerialKey();
};

/// An action while it is played, or ready to be. Its frames are shared and never change.
class TimelineActionInformation final : public ITimelineActionInformation {
 public:
  using Data = std::shared_ptr<const TimelineActionData>;

  std::string Code;
  WeakRef<ITimelineActionListener> Listener;
  Halvo::ActionCompletion Completion;
  bool IsComplete = false, IsLoop = false;

  TimelineActionInformation(std::string actionCode, Data data);
  /// From the start, and for nobody yet.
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

/// Plays the actions of all avatars: each has one, and perhaps one of the tool in its hand, whose code begins with
/// "option". All go on by a frame in each frame of the game.
class TimelineActionPlayer final : public Component {
 public:
  /// The first call makes one if no scene has brought it.
  static TimelineActionPlayer& Instance();

  /// If the listener already plays this action it goes on, and all who asked for it hear of its end.
  AsyncResult<ActionResult> Play(ITimelineActionListener& listener, const std::string& actionCode, bool isLoop);
  /// Of all listeners with this code: after the frames that are left, or now.
  void Stop(const std::string& code, bool immediate);
  void Delete(const std::string& code) { Cut(code, ActionResult::Removed); }

  /// One that ships with the game.
  bool LoadAction(const std::string& code);
  // What is known already stays as it is.
  void AddActionFromJson(const std::string& code, const std::string& jsonText);
  void AddAction(const std::string& code, TimelineActionRef data);
  /// Null if it is not known.
  TimelineActionRef GetActionInformation(const std::string& code) const;

  /// All that plays goes on by one frame.
  void ApplyAction();

  /// Takes apart what the matrices say.
  static void ConvertToTimelineActionData(std::vector<TimelineActionFrame>& frames);
  /// Leaves as they are what the matrix does not tell.
  static void CalcMatrix(const TimelineActionMatrix& matrix, Vec3& position, Vec3& scale, Vec3& rotation, Vec3& skew);

  void OnWake() override;
  void OnLateUpdate(float) override { ApplyAction(); }

 private:
  using Playing = OrderedMap<TimelineActionRef, uint32_t>;
  void Prune();
  void Cut(const std::string& code, ActionResult how);
  void Cut(TimelineActionRef action, ActionResult how);
  void Step(uint32_t key, TimelineActionInformation& action);

  mutable std::map<std::string, TimelineActionRef, std::less<>> _actionDic;  // as far as somebody has asked for them
  Playing _playingDic, _optionDic;
  std::vector<uint32_t> _keys;  // of those that play, while they are stepped
  std::vector<std::pair<TimelineActionRef, ActionResult>>
      _cut;  // the next step tells, as whoever hears it may play another
  std::shared_ptr<const AvatarAnimations> _moves;
  static inline WeakRef<TimelineActionPlayer> _instance;
};

}  // namespace Halvo
