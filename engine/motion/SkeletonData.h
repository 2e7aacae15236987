#pragma once
// Bones, pictures and animations of a skeleton. Any number of skeletons can share them.
#include <array>

#include "engine/motion/Easing.h"
#include "engine/render/Sprite.h"

namespace Engine {

/// Skeleton read from JSON, in which each name must be defined before its use:
///
///   {"atlas": "fish",
///    "bones": [{"name": "root"}, {"name": "tail", "parent": "root", "at": [0.4, 0], "turn": 10, "scale": [1, 1]}],
///    "slots": [{"name": "back_tail", "bone": "tail", "image": "tail", "tint": "#FFFFFFFF"},
///              {"name": "fin", "bone": "root"}],
///    "skins": {"default": {"back_tail": {"tail": {"sprite": "tail", "at": [0, 0], "turn": 0, "size": [0.5, 0.2]}}}},
///    "animations": {"swim": {"length": 1.2,
///      "bones": {"tail": {"turn": [[0, 0], [0.6, 12, "inOutSine"], [1.2, 0]], "at": [[0, 0, 0]],
///                         "scale": [[0, 1, 1]]}},
///      "slots": {"back_tail": {"image": [[0, "tail"]], "tint": [[0, "#FFFFFFFF"]]}},
///      "order": [[0.3, ["fin", "back_tail"]]], "events": [[0.5, "splash"]]}},
///    "mixes": [["swim", "turn", 0.2]]}
///
/// Lengths are in units of 100 pixels. A key consists of a time, values, and the easing up to the next key, which is
/// linear if omitted. Animations add to the setup pose, or multiply its scale. A sprite's pivot lies at `at`; without
/// `size` it has its own size. An "order" names slots that exchange their places in the drawing order: here the fin is
/// drawn first from 0.3 s. "mixes" are the crossfades between two animations, in seconds.
class SkeletonData {
 public:
  static constexpr int NONE = -1;

  struct Bone {
    std::string Name;
    int Parent = NONE;  // index of an earlier bone
    Vec2 At;
    float Turn = 0;
    Vec2 Scale{1, 1};
  };
  struct Slot {
    std::string Name;
    int Bone = 0;
    int Image = NONE;  // index in ImageNames
    Colour Tint;
  };
  struct Attachment {
    int Slot, Image;
    std::string Sprite;
    Affine Place;  // from the picture's plane to that of the bone
    Vec2 Size;     // 0: the sprite's own size
  };
  struct Skin {
    std::string Name;
    std::vector<Attachment> Attachments;
  };

  struct Key {
    float Time = 0;
    std::array<float, 4> Values{};
    Ease ToNext = Ease::Linear;
  };
  struct Timeline {
    enum Kind { Turn, At, Scale, Tint, Image } What;
    int Target;  // index of a bone or a slot
    std::vector<Key> Keys;

    bool Same(const Timeline& other) const { return What == other.What && Target == other.Target; }
  };
  struct Animation {
    std::string Name;
    float Length = 0;
    std::vector<Timeline> Timelines;
    std::vector<std::pair<float, std::vector<int>>> Orders;  // time and drawing order of all slots
    std::vector<std::pair<float, std::string>> Signals;
  };
  struct MixTime {
    std::string From, To;
    float Seconds;
  };

  AtlasRef Images;  // contains the sprites; without it nothing is drawn
  std::string AtlasName;
  std::vector<Bone> Bones;
  std::vector<Slot> Slots;
  std::vector<std::string> ImageNames;
  std::vector<Skin> Skins;
  std::vector<Animation> AllAnimations;
  std::vector<MixTime> Mixes;

  /// Throws a JsonError that tells what is wrong with the text.
  static std::shared_ptr<SkeletonData> Parse(std::string text);

  std::vector<std::string> Animations() const;
  bool Has(std::string_view animation) const { return Find(animation) != nullptr; }
  const Animation* Find(std::string_view animation) const;
  const Skin* FindSkin(std::string_view name) const;
};
using SkeletonRef = std::shared_ptr<const SkeletonData>;

}  // namespace Engine
