#pragma once
#include "engine/motion/Playback.h"
#include "engine/render/Renderer.h"

namespace Engine {

class SkeletonPiece;

/// Shows animated pictures on bones. The data is shared; pose, tracks, skin and flips are its own.
class Skeleton final : public Renderer {
 public:
  bool FlipX = false, FlipY = false;
  float Speed = 1;  // 0 stands still

  // Told with the animations of a frame, after the track's own events.
  Event<Track> Started, Completed, Ended;
  Event<std::string> Signal;

  Skeleton();
  ~Skeleton() override;

  void Show(SkeletonRef data);
  SkeletonRef Data() const { return _data; }
  void Clear() { Show(nullptr); }

  /// Plays at once what was on the track before is replaced. Without a mix time, the one of this pair counts.
  Track Play(int track, std::string_view name, bool loop, float mix = -1);
  /// After a delay from the beginning of what comes before; 0: at the end of its pass.
  Track Queue(int track, std::string_view name, bool loop, float delay);
  /// Fades the track out.
  Track FadeOut(int track, float mix) { return Play(track, "", false, mix); }
  Track QueueFadeOut(int track, float mix, float delay) { return _playback.Queue(track, "", false, mix, delay); }
  void FadeOutAll(float mix);
  /// The pose stays as it is until something plays.
  void ClearTrack(int track) { _playback.Clear(track); }
  Track Current(int track) const { return _playback.Current(track); }
  void Mix(std::string_view from, std::string_view to, float s) { _playback.Mix(from, to, s); }
  void ToSetupPose();
  /// False, and no change, if the data has no such skin.
  bool SetSkin(std::string_view name);

  /// Goes on by so many seconds. 0 only poses.
  void Advance(float dt);
  /// From now on each slot is drawn by a child node of its name. To be called again after Show.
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
    field("plays", _plays);
    field("pieces", _pieces, Optional);
  }

 private:
  friend class SkeletonPiece;
  /// What a slot shows at the moment.
  struct Part {
    Pose::Slot slot;
    ColourTransform shade;  // of its tint alone
    SpriteRef sprite;       // none if there is nothing to see
    int bone;
    Affine hangs;  // in the plane of its bone
    Affine place;  // in the plane of the skeleton
    Box area;      // in its own plane
  };

  static void PlayAll();
  const std::vector<Part>& Posed() const {
    if (_data && (_stale || _images != _data->Images || _flipped != std::pair(FlipX, FlipY))) PoseNow();
    return _parts;
  }
  void PoseNow() const;
  void Hang(Part& part, int slot) const;
  void Paint(Painter& painter, size_t slot, const Renderer& by) const;
  void ArrangePieces();

  SkeletonRef _data;
  std::string _skin = "default";
  std::string _plays;  // for ever, from its start on
  Playback _playback;
  std::vector<WeakRef<SkeletonPiece>> _pieces;
  const std::vector<int>* _arranged = nullptr;  // the order of slots that the pieces have; null: as they stand

  // Worked out when somebody asks.
  mutable bool _stale = true;
  mutable Pose _pose;
  mutable std::vector<Part> _parts;
  mutable AtlasRef _images;  // where their sprites are from
  mutable std::pair<bool, bool> _flipped;
};

/// One slot of a skeleton, drawn for itself: with its own place among all that is drawn, and where its own node lies,
/// also below another one.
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
    field("place", _place);
  }

 private:
  friend class Skeleton;
  WeakRef<Skeleton> _skeleton;
  size_t _place = 0;
};

}  // namespace Engine
