#pragma once
#include "engine/motion/Playback.h"
#include "engine/render/Renderer.h"

namespace Engine {

class SkeletonPiece;

/// Draws animated pictures that are attached to bones. Skeletons may share data, but each has its own pose, tracks,
/// skin and flips.
class Skeleton final : public Renderer {
 public:
  bool FlipX = false, FlipY = false;
  float Speed = 1;  // 0: paused

  // Raised after an animation's own events, in the frame in which it started, completed or ended.
  Event<Track> Started, Completed, Ended;
  Event<std::string> Signal;

  Skeleton();
  ~Skeleton() override;

  void Show(SkeletonRef data);
  SkeletonRef Data() const { return _data; }
  void Clear() { Show(nullptr); }

  /// Replaces the animation of a track at once. `mix`: crossfade in seconds; negative: the time set for this pair of
  /// animations.
  Track Play(int track, std::string_view name, bool loop, float mix = -1);
  /// Plays an animation after the previous one. `delay`: seconds from the start of the previous one; 0: when it
  /// completes.
  Track Queue(int track, std::string_view name, bool loop, float delay);
  Track FadeOut(int track, float mix) { return Play(track, "", false, mix); }
  Track QueueFadeOut(int track, float mix, float delay) { return _playback.Queue(track, "", false, mix, delay); }
  void FadeOutAll(float mix);
  /// Ends the animation. The pose stays until another one plays.
  void ClearTrack(int track) { _playback.Clear(track); }
  Track Current(int track) const { return _playback.Current(track); }
  void Mix(std::string_view from, std::string_view to, float s) { _playback.Mix(from, to, s); }
  void ToSetupPose();
  /// Returns false and changes nothing if the data has no such skin.
  bool SetSkin(std::string_view name);

  /// Advances the animations by `dt` seconds.
  void Advance(float dt);
  /// Creates for each slot a child node with its name, which draws the slot from now on. Call it again after Show().
  std::vector<WeakRef<SkeletonPiece>> SplitIntoPieces();

  Bounds WorldBounds() const override;
  void Paint(Painter& painter) override;
  void OnWake() override;

  void Describe(auto& field) {
    Renderer::Describe(field);
    field("data", _data, Optional);
    field("skin", _skin);
    field("flipX", FlipX);
    field("flipY", FlipY);
    field("speed", Speed);
    field("plays", _autoPlay);
    field("pieces", _pieces, Optional);
  }

 private:
  friend class SkeletonPiece;
  /// Sprite of a slot in the current pose, with its colour and position.
  struct Part {
    Pose::Slot slot;
    ColourTransform shade;  // computed from the slot's tint alone
    SpriteRef sprite;       // null if there is nothing to draw
    int bone;
    Affine toBone;      // from the sprite's plane to that of its bone
    Affine toSkeleton;  // from the sprite's plane to that of the skeleton
    Box area;           // rectangle of the sprite in its own plane
  };

  static void PlayAll();
  const std::vector<Part>& GetParts() const {
    if (_data && (_stale || _images != _data->Images || _flipped != std::pair(FlipX, FlipY))) UpdatePose();
    return _parts;
  }
  void UpdatePose() const;
  void FindSprite(Part& part, int slot) const;
  void Paint(Painter& painter, size_t slot, const Renderer& by) const;
  void ArrangePieces();

  SkeletonRef _data;
  std::string _skin = "default";
  std::string _autoPlay;  // animation that a layout plays in a loop once the node is active
  Playback _playback;
  std::vector<WeakRef<SkeletonPiece>> _pieces;
  const std::vector<int>* _pieceOrder = nullptr;  // current slot order of the piece nodes; null: the data's

  // Computed when first needed.
  mutable bool _stale = true;
  mutable Pose _pose;
  mutable std::vector<Part> _parts;
  mutable AtlasRef _images;  // atlas that the sprites in `_parts` belong to
  mutable std::pair<bool, bool> _flipped;
};

/// Draws one slot of a skeleton, with a drawing order of its own. It is placed by its own node, which may be moved
/// below any other node.
class SkeletonPiece final : public Renderer {
 public:
  std::string Slot, RestImage;

  Bounds WorldBounds() const override;
  void Paint(Painter& painter) override;
  void Describe(auto& field) {
    Renderer::Describe(field);
    field("slot", Slot);
    field("restImage", RestImage);
    field("skeleton", _skeleton, Optional);
    field("place", _slot);
  }

 private:
  friend class Skeleton;
  WeakRef<Skeleton> _skeleton;
  size_t _slot = 0;
};

}  // namespace Engine
