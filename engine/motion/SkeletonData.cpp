#include "engine/motion/SkeletonData.h"

#include "engine/data/JsonSerialization.h"

namespace Engine {

// ---- The file

namespace {

struct BoneEntry {
  std::string name;
  std::optional<std::string> parent;
  Vec2 at, scale{1, 1};
  float turn = 0;
  void Describe(auto& field) {
    field("name", name), field("parent", parent), field("at", at), field("turn", turn), field("scale", scale);
  }
};

struct SlotEntry {
  std::string name, bone;
  std::optional<std::string> image;
  Colour tint;
  void Describe(auto& field) { field("name", name), field("bone", bone), field("image", image), field("tint", tint); }
};

struct AttachmentEntry {
  std::string sprite;
  Vec2 at, size;
  float turn = 0;
  void Describe(auto& field) { field("sprite", sprite), field("at", at), field("turn", turn), field("size", size); }
};

/// A time, and the value from then on.
template <class T> struct Timed {
  float time = 0;
  T what;
};
template <class T> void ReadJson(const Json& from, Timed<T>& to) {
  if (from.List().size() != 2) ThrowJsonError(from, "a time and a value");
  ReadJson(from[0], to.time);
  if (!from[1].IsNull()) ReadJson(from[1], to.what);
}

Ease ReadEase(const Json& from) {
  constexpr auto NAMES = EnumNames(Ease());
  const auto place = std::ranges::find(NAMES, from.Text());
  if (place == NAMES.end()) ThrowJsonError(from, "an ease");
  return Ease(place - NAMES.begin());
}

/// A time, `N` numbers, and an optional easing.
template <int N> struct NumberKey {
  SkeletonData::Key key;
};
template <int N> void ReadJson(const Json& from, NumberKey<N>& to) {
  const auto list = from.List();
  if (list.size() != N + 1 && list.size() != N + 2)
    ThrowJsonError(from, "a time, " + std::to_string(N) + " numbers and an ease");
  ReadJson(list[0], to.key.Time);
  for (size_t i = 0; i < N; ++i) ReadJson(list[i + 1], to.key.Values[i]);
  if (list.size() > N + 1) to.key.ToNext = ReadEase(list.back());
}

struct TintKey {
  SkeletonData::Key key;
};
void ReadJson(const Json& from, TintKey& to) {
  const auto list = from.List();
  if (list.size() != 2 && list.size() != 3) ThrowJsonError(from, "a time, a colour and an ease");
  Colour tint;
  ReadJson(list[0], to.key.Time);
  ReadJson(list[1], tint);
  to.key.Values = {tint.r, tint.g, tint.b, tint.a};
  if (list.size() > 2) to.key.ToNext = ReadEase(list[2]);
}

struct BoneKeys {
  std::vector<NumberKey<1>> turn;
  std::vector<NumberKey<2>> at, scale;
  void Describe(auto& field) { field("turn", turn), field("at", at), field("scale", scale); }
};

struct SlotKeys {
  std::vector<Timed<std::optional<std::string>>> image;
  std::vector<TintKey> tint;
  void Describe(auto& field) { field("image", image), field("tint", tint); }
};

struct AnimationEntry {
  float length = 0;
  OrderedMap<BoneKeys> bones;
  OrderedMap<SlotKeys> slots;
  std::vector<Timed<std::vector<std::string>>> order;
  std::vector<Timed<std::string>> events;
  void Describe(auto& field) {
    field("length", length), field("bones", bones), field("slots", slots), field("order", order),
        field("events", events);
  }
};

struct MixEntry {
  SkeletonData::MixTime mix;
};
void ReadJson(const Json& from, MixEntry& to) {
  if (from.List().size() != 3) ThrowJsonError(from, "two animations and a time");
  ReadJson(from[0], to.mix.From);
  ReadJson(from[1], to.mix.To);
  ReadJson(from[2], to.mix.Seconds);
}

struct FileEntry {
  std::string atlas;
  std::vector<BoneEntry> bones;
  std::vector<SlotEntry> slots;
  OrderedMap<OrderedMap<OrderedMap<AttachmentEntry>>> skins;
  OrderedMap<AnimationEntry> animations;
  std::vector<MixEntry> mixes;
  void Describe(auto& field) {
    field("atlas", atlas), field("bones", bones), field("slots", slots), field("skins", skins);
    field("animations", animations), field("mixes", mixes);
  }
};

// ---- Names are replaced by indices

template <class T> int PlaceOf(const std::vector<T>& all, std::string_view name, std::string_view what) {
  const auto place = std::ranges::find(all, name, &T::Name);
  if (place == all.end()) throw JsonError("there is no " + std::string(what) + " \"" + std::string(name) + "\"");
  return int(place - all.begin());
}

class Builder {
 public:
  explicit Builder(SkeletonData& data) : _data(data) {}

  void Add(const BoneEntry& bone) {
    const int parent = bone.parent ? PlaceOf(_data.Bones, *bone.parent, "earlier bone") : SkeletonData::NONE;
    _data.Bones.push_back({bone.name, parent, bone.at, bone.turn, bone.scale});
  }

  void Add(const SlotEntry& slot) {
    _data.Slots.push_back({slot.name, PlaceOf(_data.Bones, slot.bone, "bone"), ImageOf(slot.image), slot.tint});
  }

  void Add(const std::string& name, const OrderedMap<OrderedMap<AttachmentEntry>>& slots) {
    SkeletonData::Skin& skin = _data.Skins.emplace_back();
    skin.Name = name;
    for (auto& [slot, images] : slots) {
      const int place = PlaceOf(_data.Slots, slot, "slot");
      for (auto& [image, entry] : images) {
        skin.Attachments.push_back({place, ImageOf(image), entry.sprite.empty() ? image : entry.sprite,
                                    Affine::From(entry.at, {1, 1}, entry.turn), entry.size});
      }
    }
  }

  void Add(const std::string& name, const AnimationEntry& entry) {
    using enum SkeletonData::Timeline::Kind;
    _animation = &_data.AllAnimations.emplace_back();
    _animation->Name = name;
    _animation->Length = entry.length;
    for (auto& [bone, keys] : entry.bones) {
      const int place = PlaceOf(_data.Bones, bone, "bone");
      AddLine(Turn, place, keys.turn);
      AddLine(At, place, keys.at);
      AddLine(Scale, place, keys.scale);
    }
    for (auto& [slot, keys] : entry.slots) {
      const int place = PlaceOf(_data.Slots, slot, "slot");
      AddLine(Tint, place, keys.tint);
      std::vector<NumberKey<1>> images;
      for (auto& [time, image] : keys.image) images.push_back({{time, {float(ImageOf(image))}}});
      AddLine(Image, place, images);
    }
    for (auto& [time, slots] : entry.order) {
      CheckTime(time, _animation->Orders.empty() ? 0 : _animation->Orders.back().first);
      _animation->Orders.emplace_back(time, OrderWith(slots));
    }
    for (auto& [time, signal] : entry.events) {
      CheckTime(time, _animation->Signals.empty() ? 0 : _animation->Signals.back().first);
      _animation->Signals.emplace_back(time, signal);
    }
  }

 private:
  int ImageOf(const std::optional<std::string>& name) {
    if (!name || name->empty()) return SkeletonData::NONE;
    auto& names = _data.ImageNames;
    const auto place = std::ranges::find(names, *name);
    if (place == names.end()) return names.push_back(*name), int(names.size()) - 1;
    return int(place - names.begin());
  }

  void CheckTime(float time, float last) {
    if (time < last) throw JsonError("times must rise");
    _animation->Length = std::max(_animation->Length, time);
  }

  template <class K> void AddLine(SkeletonData::Timeline::Kind what, int target, const std::vector<K>& keys) {
    if (keys.empty()) return;
    auto& line = _animation->Timelines.emplace_back(SkeletonData::Timeline{what, target, {}});
    for (auto& [key] : keys) {
      CheckTime(key.Time, line.Keys.empty() ? 0 : line.Keys.back().Time);
      line.Keys.push_back(key);
    }
  }

  /// Returns an order of all slots in which the named ones have exchanged places.
  std::vector<int> OrderWith(const std::vector<std::string>& slots) {
    constexpr size_t MAX = 1'000'000;  // total length of all orders: each one contains every slot
    if ((_ordered += _data.Slots.size()) > MAX) throw JsonError("too many orders of too many slots");
    std::vector<int> order(_data.Slots.size()), moved;
    for (auto& slot : slots) moved.push_back(PlaceOf(_data.Slots, slot, "slot"));
    std::vector<int> places = moved;
    std::ranges::sort(places);
    if (std::ranges::adjacent_find(places) != places.end()) throw JsonError("a slot stands twice in an order");
    for (size_t i = 0; i < order.size(); ++i) order[i] = int(i);
    for (size_t i = 0; i < places.size(); ++i) order[size_t(places[i])] = moved[i];
    return order;
  }

  SkeletonData& _data;
  SkeletonData::Animation* _animation = nullptr;
  size_t _ordered = 0;
};

}  // namespace

std::shared_ptr<SkeletonData> SkeletonData::Parse(std::string text) {
  const auto file = FromJson<FileEntry>(std::move(text));
  auto data = std::make_shared<SkeletonData>();
  data->AtlasName = file.atlas;
  Builder builder(*data);
  for (auto& bone : file.bones) builder.Add(bone);
  for (auto& slot : file.slots) builder.Add(slot);
  for (auto& [name, slots] : file.skins) builder.Add(name, slots);
  for (auto& [name, animation] : file.animations) builder.Add(name, animation);
  for (auto& entry : file.mixes) data->Mixes.push_back(entry.mix);
  return data;
}

// ---- Access

std::vector<std::string> SkeletonData::Animations() const {
  std::vector<std::string> names;
  for (auto& animation : AllAnimations) names.push_back(animation.Name);
  return names;
}

const SkeletonData::Animation* SkeletonData::Find(std::string_view name) const {
  const auto place = std::ranges::find(AllAnimations, name, &Animation::Name);
  return place == AllAnimations.end() ? nullptr : &*place;
}

const SkeletonData::Skin* SkeletonData::FindSkin(std::string_view name) const {
  const auto place = std::ranges::find(Skins, name, &Skin::Name);
  return place == Skins.end() ? nullptr : &*place;
}

}  // namespace Engine
