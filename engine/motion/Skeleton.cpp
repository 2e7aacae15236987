#include "engine/motion/Skeleton.h"

#include "engine/scene/World.h"
#include "engine/ui/GraphicGroup.h"

namespace Engine {

static auto& all = *new std::vector<Skeleton*>;  // never destroyed: nodes may outlive static objects

Skeleton::Skeleton() {
  [[maybe_unused]] static const bool joined = (World::AddFrameFunction(Stage::Animation, PlayAll), true);
  all.push_back(this);
}

Skeleton::~Skeleton() { std::erase(all, this); }

void Skeleton::PlayAll() {
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    Skeleton& skeleton = *all[i];
    if (!skeleton.Active()) continue;
    skeleton.Advance(float(World::Delta()));
    skeleton.ArrangePieces();
    skeleton._playback.DispatchEvents([&](Playback::EventType what, const Track& track, const std::string& signal) {
      switch (what) {
        case Playback::EventType::Started: return skeleton.Started(track);
        case Playback::EventType::Completed: return skeleton.Completed(track);
        case Playback::EventType::Ended: return skeleton.Ended(track);
        case Playback::EventType::Signal: return skeleton.Signal(signal);
      }
    });
  }
}

void Skeleton::OnWake() {
  Show(_data);
  if (!_autoPlay.empty()) Play(0, _autoPlay, true);
}

// ---- Data and animations

void Skeleton::Show(SkeletonRef data) {
  _playback.Show(data.get());
  _data = std::move(data);
  _parts.clear();
  ToSetupPose();
}

void Skeleton::ToSetupPose() {
  _pose = _playback.Rest();
  _stale = true;
}

bool Skeleton::SetSkin(std::string_view name) {
  if (!_data || !_data->FindSkin(name)) return false;
  _skin = name;
  _parts.clear();
  _stale = true;
  return true;
}

Track Skeleton::Play(int track, std::string_view name, bool loop, float mix) {
  _stale = true;
  return _playback.Play(track, name, loop, mix);
}

Track Skeleton::Queue(int track, std::string_view name, bool loop, float delay) {
  return _playback.Queue(track, name, loop, -1, delay);
}

void Skeleton::FadeOutAll(float mix) {
  for (const int track : _playback.Tracks()) FadeOut(track, mix);
}

void Skeleton::Advance(float dt) {
  if (dt * Speed <= 0) return;  // the pose is computed when it is needed
  _playback.Advance(double(dt * Speed));
  _stale = true;
}

// ---- Drawing

void Skeleton::UpdatePose() const {
  if (_images != _data->Images) {
    _images = _data->Images;
    _parts.clear();
  }
  _stale = false;
  _flipped = {FlipX, FlipY};
  _playback.Apply(_pose);
  _pose.UpdateWorldTransforms(*_data, {{FlipX ? -1.f : 1.f, 0}, {0, FlipY ? -1.f : 1.f}, {}});
  const bool fresh = _parts.empty();
  _parts.resize(_pose.Slots.size());
  const Pose::Bone* const bones = _pose.Bones.data();
  const Pose::Slot* slot = _pose.Slots.data();
  for (Part& part : _parts) {
    if (fresh || part.slot != *slot) {
      const bool another = fresh || part.slot.Image != slot->Image;
      part.slot = *slot;
      part.shade = slot->Tint;
      if (another) FindSprite(part, int(slot - _pose.Slots.data()));
    }
    ++slot;
    part.toSkeleton = bones[part.bone].World * part.toBone;
  }
}

/// Finds the slot's sprite in the current skin, or else in the default skin.
void Skeleton::FindSprite(Part& part, int slot) const {
  part.bone = _data->Slots[size_t(slot)].Bone;
  part.sprite = nullptr;
  for (const std::string_view name : {std::string_view(_skin), std::string_view("default")}) {
    const auto* const skin = _data->FindSkin(name);
    if (!skin) continue;
    for (auto& attachment : skin->Attachments) {
      if (attachment.Slot != slot || attachment.Image != part.slot.Image) continue;
      part.sprite = _images ? _images->Get(attachment.Sprite) : nullptr;
      if (!part.sprite) return;
      const Vec2 size = attachment.Size == Vec2{} ? part.sprite->Size() / 100 : attachment.Size;
      const Vec2 corner = size * -part.sprite->Pivot;
      part.area = {corner.x, corner.y, size.x, size.y};
      part.toBone = attachment.Place;
      return;
    }
  }
}

/// Draws a slot with the transform and material of `by`: the skeleton itself, or a piece.
void Skeleton::Paint(Painter& painter, size_t slot, const Renderer& by) const {
  const auto& parts = GetParts();
  if (slot >= parts.size() || !parts[slot].sprite || parts[slot].slot.Tint.a <= 0) return;
  const Part& part = parts[slot];
  const bool plain = !by.Material && by.Overrides.Empty();
  const Engine::ResolvedMaterial look(by.Material.get(), by.Overrides);
  const ColourTransform shade = plain ? part.shade : look.GetColourTransform(part.slot.Tint, World::Now());
  painter.DrawSprite(*part.sprite, by.Host().GetWorldTransform().World * part.toSkeleton, part.area, shade);
}

void Skeleton::Paint(Painter& painter) {
  if (!_pieces.empty()) return;
  painter.SetClip(Mask::ClipRegionFor(Host()));
  const size_t count = GetParts().size();
  for (size_t i = 0; i < count; ++i) Paint(painter, _pose.Order ? size_t((*_pose.Order)[i]) : i, *this);
}

namespace {

/// Bounding box of areas in several planes.
class BoundingBox {
 public:
  explicit BoundingBox(const Node& node)
      : _depth(node.GetWorldTransform().Depth), _start(node.GetWorldTransform().World.Origin) {}
  void Add(const Affine& world, Box area) {
    for (const Vec2 corner : {area.Min(), area.Max(), Vec2{area.x + area.w, area.y}, Vec2{area.x, area.y + area.h}}) {
      const Vec2 place = world(corner);
      if (std::exchange(_empty, false)) _min = _max = place;
      _min = {std::min(_min.x, place.x), std::min(_min.y, place.y)};
      _max = {std::max(_max.x, place.x), std::max(_max.y, place.y)};
    }
  }
  operator Bounds() const {
    return _empty ? Bounds{{_start, _depth}, {_start, _depth}} : Bounds{{_min, _depth}, {_max, _depth}};
  }

 private:
  float _depth;
  Vec2 _start, _min, _max;
  bool _empty = true;
};

}  // namespace

Bounds Skeleton::WorldBounds() const {
  BoundingBox box(Host());
  for (const Part& part : GetParts()) {
    if (part.sprite) box.Add(Host().GetWorldTransform().World * part.toSkeleton, part.area);
  }
  return box;
}

// ---- Pieces

std::vector<WeakRef<SkeletonPiece>> Skeleton::SplitIntoPieces() {
  for (auto& old : std::exchange(_pieces, {})) {
    if (old) old->Host().Destroy();
  }
  _pieceOrder = nullptr;
  if (!_data) return {};
  for (size_t i = 0; i < _data->Slots.size(); ++i) {
    const auto& slot = _data->Slots[i];
    Node& node = Node::Create(slot.Name, &Host());
    node.Layer = Host().Layer;
    auto& piece = node.Add<SkeletonPiece>();
    piece.Slot = slot.Name;
    if (slot.Image != SkeletonData::NONE) piece.RestImage = _data->ImageNames[size_t(slot.Image)];
    piece.SortingLayer = SortingLayer;
    piece.Order = Order;
    piece.Material = Material;
    piece.Overrides = Overrides;
    piece._skeleton = *this;
    piece._slot = i;
    _pieces.push_back(piece);
  }
  return _pieces;
}

/// Reorders the nodes of the pieces: if sorting orders are equal, later nodes are drawn in front.
void Skeleton::ArrangePieces() {
  if (!_data || _pieces.size() != _data->Slots.size()) return;
  GetParts();
  if (std::exchange(_pieceOrder, _pose.Order) == _pose.Order) return;
  for (size_t i = 0; i < _pieces.size(); ++i) {
    const auto& piece = _pieces[_pieceOrder ? size_t((*_pieceOrder)[i]) : i];
    if (piece) piece->Host().ToFront();
  }
}

Bounds SkeletonPiece::WorldBounds() const {
  BoundingBox box(Host());
  if (const Skeleton* const skeleton = _skeleton.Get()) {
    const auto& parts = skeleton->GetParts();
    if (_slot < parts.size() && parts[_slot].sprite) {
      box.Add(Host().GetWorldTransform().World * parts[_slot].toSkeleton, parts[_slot].area);
    }
  }
  return box;
}

void SkeletonPiece::Paint(Painter& painter) {
  const Skeleton* const skeleton = _skeleton.Get();
  if (!skeleton) return;
  painter.SetClip(Mask::ClipRegionFor(Host()));
  skeleton->Paint(painter, _slot, *this);
}

}  // namespace Engine
