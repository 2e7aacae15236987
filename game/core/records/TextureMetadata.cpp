#include "game/core/records/TextureMetadata.h"

#include "engine/base/Format.h"
#include "engine/data/Flat.h"
#include "engine/data/Picture.h"

namespace Halvo {
namespace {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

// ---- JSON: fields that are missing keep their values

[[noreturn]] void ThrowInvalid(std::string_view what) {
  throw std::runtime_error("invalid texture metadata: " + std::string(what));
}

/// Returns the value of `key`, or null if there is none. Throws if the value is of none of these kinds.
const Json* Find(const Json& map, std::string_view key, std::initializer_list<Json::Kind> kinds) {
  const Json* const value = JsonFields(map).Find(key);
  if (!value || value->IsNull()) return nullptr;
  if (std::ranges::find(kinds, value->GetKind()) == kinds.end()) ThrowInvalid(key);
  return value;
}

void Read(const Json& map, std::string_view key, std::string& to) {
  if (const Json* value = Find(map, key, {Json::Kind::Text})) to = value->Text();
}
void Read(const Json& map, std::string_view key, bool& to) {
  if (const Json* value = Find(map, key, {Json::Kind::Bool})) to = value->Bool();
}
void Read(const Json& map, std::string_view key, float& to) {
  if (const Json* value = Find(map, key, {Json::Kind::Integer, Json::Kind::Real})) to = float(value->Number());
}
template <class T> void ReadWhole(const Json& map, std::string_view key, T& to) {
  if (const Json* value = Find(map, key, {Json::Kind::Integer})) to = T(value->Integer());
}

std::optional<std::vector<TextureCoordinate>> ReadCoords(const Json& data) {
  const Json* const list = Find(data, "itemCoords", {Json::Kind::List});
  if (!list) return {};
  std::vector<TextureCoordinate> coords(list->List().size());
  for (size_t i = 0; i < coords.size(); ++i) coords[i].Parse(list->List()[i]);
  return coords;
}

template <class Flags> Flags ReadFlags(const Json& data) {
  Flags flags;
  if (const Json* map = Find(data, "flags", {Json::Kind::Map})) flags.Parse(*map);
  return flags;
}

// ---- FlatBuffers

Offset<flatbuffers::String> WriteName(FlatBufferBuilder& builder, const std::string& name) {
  if (name.empty()) ThrowInvalid("a part has no name");
  return builder.CreateString(name);
}

using CoordsFBS = flatbuffers::Vector<Offset<FbsData::TextureCoordinateFBS>>;

std::vector<TextureCoordinate> ReadCoords(const CoordsFBS* list) {
  std::vector<TextureCoordinate> coords;
  for (const auto* table : FlatList(list)) coords.emplace_back().ImportFBS(*table);
  return coords;
}

Offset<CoordsFBS> WriteCoords(FlatBufferBuilder& builder, const std::optional<std::vector<TextureCoordinate>>& coords) {
  if (!coords) ThrowInvalid("the list of parts is missing");
  std::vector<Offset<FbsData::TextureCoordinateFBS>> tables;
  for (const auto& coord : *coords) tables.push_back(coord.ExportFBS(builder));
  return builder.CreateVector(tables);
}

template <class Table> const Table& Needed(const Table* table) {
  if (!table) ThrowInvalid("a list contains an empty entry");
  return *table;
}

// ---- flags, each with its JSON key and its accessors in the FlatBuffers table

template <class Flags, class Table, class Builder> struct FlagField {
  std::string_view key;
  bool Flags::*field;
  bool (Table::*get)() const;
  void (Builder::*add)(bool);
};

#define FLAG(Flags, key, name) \
  { key, &Flags::name, &FbsData::Flags##FBS::name, &FbsData::Flags##FBSBuilder::add_##name }
constexpr FlagField<AvatarFlag, FbsData::AvatarFlagFBS, FbsData::AvatarFlagFBSBuilder> AVATAR_FLAGS[]{
    FLAG(AvatarFlag, "flg_remove_tops", RemoveTops),
    FLAG(AvatarFlag, "flg_remove_bottoms", RemoveBottoms),
    FLAG(AvatarFlag, "flg_remove_front_hairs", RemoveFrontHairs),
    FLAG(AvatarFlag, "flg_remove_back_hairs", RemoveBackHairs),
    FLAG(AvatarFlag, "flg_remove_leg", RemoveLeg),
    FLAG(AvatarFlag, "flg_run_suriashi", RunSuriashi),
    FLAG(AvatarFlag, "flg_run_maxi", RunMaxi),
    FLAG(AvatarFlag, "flg_run_skip", RunSkip),
    FLAG(AvatarFlag, "flg_run_kakeashi", RunKakeashi),
    FLAG(AvatarFlag, "flg_run_rideair", RunRideAir),
    FLAG(AvatarFlag, "flg_run_rideballoon", RunRideBalloon),
    FLAG(AvatarFlag, "flg_run_ridewitch", RunRideWitch),
    FLAG(AvatarFlag, "flg_sit_seiza", SitSeiza),
    FLAG(AvatarFlag, "flg_remove_hands_items", RemoveHandsItems),
    FLAG(AvatarFlag, "flg_fix_hands_item", FixHandsItem),
    FLAG(AvatarFlag, "flg_back_hand_fix", BackHandFix),
    FLAG(AvatarFlag, "flg_front_hand_fix", FrontHandFix),
    FLAG(AvatarFlag, "flg_kuwae", Kuwae),
};
constexpr FlagField<AnimalAvatarFlag, FbsData::AnimalAvatarFlagFBS, FbsData::AnimalAvatarFlagFBSBuilder> ANIMAL_FLAGS[]{
    FLAG(AnimalAvatarFlag, "flg_f_rightEar_to_front", F_RightEarToFront),
    FLAG(AnimalAvatarFlag, "flg_f_leftEar_to_back", F_LeftEarToBack),
    FLAG(AnimalAvatarFlag, "flg_f_tail_to_front", F_TailToFront),
    FLAG(AnimalAvatarFlag, "flg_f_rightArm_to_front", F_RightArmToFront),
    FLAG(AnimalAvatarFlag, "flg_f_leftArm_to_front", F_LeftArmToFront),
    FLAG(AnimalAvatarFlag, "flg_f_rightLeg_to_front", F_RightLegToFront),
    FLAG(AnimalAvatarFlag, "flg_f_leftLeg_to_front", F_LeftLegToFront),
    FLAG(AnimalAvatarFlag, "flg_f_neck_to_front", F_NeckToFront),
    FLAG(AnimalAvatarFlag, "flg_b_leftEar_to_front", B_LeftEarToFront),
    FLAG(AnimalAvatarFlag, "flg_b_rightEar_to_back", B_RightEarToBack),
    FLAG(AnimalAvatarFlag, "flg_b_tail_to_back", B_TailToBack),
    FLAG(AnimalAvatarFlag, "flg_b_rightArm_to_front", B_RightArmToFront),
    FLAG(AnimalAvatarFlag, "flg_b_leftArm_to_front", B_LeftArmToFront),
    FLAG(AnimalAvatarFlag, "flg_b_rightLeg_to_front", B_RightLegToFront),
    FLAG(AnimalAvatarFlag, "flg_b_leftLeg_to_front", B_LeftLegToFront),
    FLAG(AnimalAvatarFlag, "flg_b_neck_to_front", B_NeckToFront),
};
#undef FLAG

}  // namespace

// ---- parts

/// Throws if a part lies outside the largest possible sheet, so that later pixel calculations can't overflow.
static void CheckBounds(const TextureCoordinate& coord) {
  for (const float pixels : {coord.Left, coord.Top, float(coord.X), float(coord.Y), coord.Width, coord.Height}) {
    if (!(std::abs(pixels) <= Picture::MAX_SIZE)) ThrowInvalid("a part is outside of the texture");
  }
}

void TextureCoordinate::Parse(const Json& data) {
  if (data.GetKind() != Json::Kind::Map) ThrowInvalid("a part is not an object");
  Read(data, "name", Name);
  Read(data, "skin", Skin);
  Read(data, "left", Left);
  Read(data, "top", Top);
  ReadWhole(data, "x", X);
  ReadWhole(data, "y", Y);
  ReadWhole(data, "width", Width);
  ReadWhole(data, "height", Height);
  ReadWhole(data, "frameNum", FrameNum);
  Read(data, "label", Label);
  CheckBounds(*this);
}

void TextureCoordinate::ImportFBS(const FbsData::TextureCoordinateFBS& table) {
  *this = {FlatTextOrEmpty(table.Name()),
           FlatTextOrEmpty(table.Skin()),
           table.Left(),
           table.Top(),
           table.X(),
           table.Y(),
           table.Width(),
           table.Height(),
           table.FrameNum(),
           FlatTextOrEmpty(table.Label())};
  CheckBounds(*this);
}

Offset<FbsData::TextureCoordinateFBS> TextureCoordinate::ExportFBS(FlatBufferBuilder& builder) const {
  const auto name = WriteName(builder, Name), skin = WriteFlatText(builder, Skin),
             label = WriteFlatText(builder, Label);
  return FbsData::CreateTextureCoordinateFBS(builder, name, skin, Left, Top, X, Y, Width, Height, FrameNum, label);
}

// ---- items

void AvatarFlag::Parse(const Json& data) {
  constexpr std::string_view SCALE = "flg_scale_";  // followed by the scale in percent
  constexpr int USUAL = 90;
  for (const auto& flag : AVATAR_FLAGS) Read(data, flag.key, this->*flag.field);
  Read(data, "flg_remove_items", RemoveHandsItems);
  for (const auto& [key, value] : data.Map()) {
    if (!key.starts_with(SCALE)) continue;
    const auto scale = ParseNumber<int32_t>(key.substr(SCALE.size()));
    if (!scale) ThrowInvalid(key);
    Scale = std::min(*scale, Scale.value_or(*scale));
  }
  if (Scale && *Scale <= 0) Scale = USUAL;
}

void AvatarFlag::Merge(AvatarFlag& flags) {
  for (const auto& flag : AVATAR_FLAGS) this->*flag.field |= flags.*flag.field;
  if (!Scale || (flags.Scale && *flags.Scale < *Scale)) Scale = flags.Scale;
  flags.Scale = Scale;
}

void AvatarFlag::ImportFBS(const FbsData::AvatarFlagFBS& table) {
  for (const auto& flag : AVATAR_FLAGS) this->*flag.field = (table.*flag.get)();
  Scale = table.Scale() ? std::optional(table.Scale()) : std::nullopt;
}

Offset<FbsData::AvatarFlagFBS> AvatarFlag::ExportFBS(FlatBufferBuilder& builder) const {
  FbsData::AvatarFlagFBSBuilder table(builder);
  table.add_Scale(Scale.value_or(0));
  for (const auto& flag : AVATAR_FLAGS) (table.*flag.add)(this->*flag.field);
  return table.Finish();
}

void AvatarTextureMetadata::Parse(const std::string& code, const Json& data) {
  Name = code;
  TextureCoords = ReadCoords(data);
  Flag = ReadFlags<AvatarFlag>(data);
  if (!TextureCoords) return;
  for (const auto& coord : *TextureCoords) {
    HasFrontReverse |= coord.Name.starts_with("rf");
    HasBackReverse |= coord.Name.starts_with("rb");
  }
}

void AvatarTextureMetadata::ImportFBS(const FbsData::AvatarTextureMetadataFBS* table) {
  Name = FlatTextOrEmpty(Needed(table).Name());
  TextureCoords = ReadCoords(table->TextureCoords());
  Flag.ImportFBS(Needed(table->Flag()));
  HasFrontReverse = table->HasFrontReverse();
  HasBackReverse = table->HasBackReverse();
}

Offset<FbsData::AvatarTextureMetadataFBS> AvatarTextureMetadata::ExportFBS(FlatBufferBuilder& builder) const {
  const auto name = WriteName(builder, Name);
  const auto coords = WriteCoords(builder, TextureCoords);
  const auto flag = Flag.ExportFBS(builder);
  return FbsData::CreateAvatarTextureMetadataFBS(builder, name, coords, flag, HasFrontReverse, HasBackReverse);
}

// ---- animals

void AnimalAvatarFlag::Parse(const Json& data) {
  for (const auto& flag : ANIMAL_FLAGS) Read(data, flag.key, this->*flag.field);
}

void AnimalAvatarFlag::Merge(const AnimalAvatarFlag& flags) {
  for (const auto& flag : ANIMAL_FLAGS) this->*flag.field |= flags.*flag.field;
}

void AnimalAvatarFlag::ImportFBS(const FbsData::AnimalAvatarFlagFBS& table) {
  for (const auto& flag : ANIMAL_FLAGS) this->*flag.field = (table.*flag.get)();
}

Offset<FbsData::AnimalAvatarFlagFBS> AnimalAvatarFlag::ExportFBS(FlatBufferBuilder& builder) const {
  FbsData::AnimalAvatarFlagFBSBuilder table(builder);
  for (const auto& flag : ANIMAL_FLAGS) (table.*flag.add)(this->*flag.field);
  return table.Finish();
}

void AnimalAvatarTextureMetadata::Parse(const std::string& code, const Json& data) {
  Name = code;
  TextureCoords = ReadCoords(data);
  Flag = ReadFlags<AnimalAvatarFlag>(data);
}

void AnimalAvatarTextureMetadata::ImportFBS(const FbsData::AnimalAvatarTextureMetadataFBS* table) {
  Name = FlatTextOrEmpty(Needed(table).Name());
  TextureCoords = ReadCoords(table->TextureCoords());
  Flag.ImportFBS(Needed(table->Flag()));
}

Offset<FbsData::AnimalAvatarTextureMetadataFBS> AnimalAvatarTextureMetadata::ExportFBS(
    FlatBufferBuilder& builder) const {
  const auto name = WriteName(builder, Name);
  const auto coords = WriteCoords(builder, TextureCoords);
  const auto flag = Flag.ExportFBS(builder);
  return FbsData::CreateAnimalAvatarTextureMetadataFBS(builder, name, coords, flag);
}

}  // namespace Halvo
