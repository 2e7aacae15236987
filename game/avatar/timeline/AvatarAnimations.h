#pragma once
#include <map>

#include "engine/data/Json.h"
#include "game/core/records/TimelineActionData.h"

namespace Halvo {

/// The moves of people, as they were drawn: a few poses for each, from which all frames are worked out when somebody
/// first plays it. They lie in "avatar/moves.json":
///
///   "rig"    where each part stands, from the front and from behind, and on which other part it hangs
///   "moves"  for each part the poses: [frame, degrees, right, up, scale, scale up]; what is missing at the end is 0,
///   or
///            1 for the scale. They are in units of the drawings, and count from the part that it hangs on. A frame as
///            text, "~12", is reached at even speed. From behind, parts without poses of their own mirror the front.
///            A face stays until another one of its kind, a turn is for that frame alone.
///   "like"   moves that are others, and how they hold their arms
///   "handsInUse"  those that are also there with something in one hand or in both: "walk_back_hand_fix"
class AvatarAnimations {
 public:
  explicit AvatarAnimations(JsonRef file) : _file(std::move(file)) {}
  static std::shared_ptr<const AvatarAnimations> BuiltIn();

  /// Null if there is none of that name.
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
