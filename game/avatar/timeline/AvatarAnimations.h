#pragma once
#include <map>

#include "engine/data/Json.h"
#include "game/core/records/TimelineActionData.h"

namespace Halvo {

/// Animations of human avatars, calculated from the keyframes in "avatar/moves.json" when they are first played:
///
///   "rig"    joint positions of all parts for both views, and the parent of each part
///   "moves"  keyframes by part: [frame, degrees, x, y, scale x, scale y]. Omitted values are 0, or 1 for the scale.
///            Positions are in drawing units, relative to the parent. Frames are eased; a frame as text, "~12", is
///            reached at constant speed. In the back view, parts without keyframes of their own mirror the front view.
///            Faces last until the next face of their kind, turns apply to a single frame.
///   "like"   animations that reuse another one, optionally with a fixed pose of the arms
///   "handsInUse"  animations that also exist with one or both hands occupied, for example "walk_back_hand_fix"
class AvatarAnimations {
 public:
  explicit AvatarAnimations(JsonRef file) : _file(std::move(file)) {}
  static std::shared_ptr<const AvatarAnimations> BuiltIn();

  /// Returns null if there is no such animation.
  std::shared_ptr<const TimelineActionData> Find(std::string_view code) const;
  std::vector<std::string> Codes() const;

 private:
  struct Pose {
    double frame, degrees = 0, x = 0, y = 0, scaleX = 1, scaleY = 1;
    bool even = false;
  };
  using Tracks = std::map<std::string, std::vector<Pose>, std::less<>>;
  struct Move {
    int frames = 0;
    Tracks front, back;
    const Json *faces = nullptr, *turns = nullptr;
  };

  std::optional<Move> Resolve(std::string_view code) const;
  void HoldArms(Move& move, std::string_view how) const;
  static std::vector<Pose> Read(const Json& poses);
  static Pose At(const std::vector<Pose>& poses, double frame);
  static std::vector<int32_t> Flags(const Move& move, int frame);
  std::vector<TimelineActionFrame> Frames(const Move& move, const Tracks& tracks, std::string_view side) const;

  JsonRef _file;
};

}  // namespace Halvo
