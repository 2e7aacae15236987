#pragma once
// Records of avatars: identity, look and reactions.
#include "game/core/records/Coordinate.h"
#include "game/core/records/SharedData.h"

namespace Halvo {

/// Indices in the colour palettes; -1 means none.
struct ColorData : Record {
  int32_t Beard = -1, Cheek = -1, Eye = -1, Eyebrow = -1, Eyeshadow = -1, Hair = -1, Lip = -1, Skin = -1;

  void Describe(auto& field) { FIELDS(field, Beard, Cheek, Eye, Eyebrow, Eyeshadow, Hair, Lip, Skin); }
};

/// Numbers of the parts; -1 means none.
struct PartData : Record {
  int32_t Beard = -1, Eye = -1, Eyebrow = -1, Face = -1, HairBack = -1, HairFront = -1, Mole1 = -1, Mole2 = -1,
          Mouth = -1, Nose = -1, Skin = -1, Option = -1;

  void Describe(auto& field) {
    FIELDS(field, Beard, Eye, Eyebrow, Face, HairBack, HairFront, Mole1, Mole2, Mouth, Nose, Skin, Option);
  }
};

/// Offsets of the parts of the face.
struct PositionData : Record {
  int32_t BeardX = 0, BeardY = 0, CheekX = 0, CheekY = 0, EyebrowX = 0, EyebrowY = 0, EyeX = 0, EyeY = 0, Mole1X = 0,
          Mole1Y = 0, Mole2X = 0, Mole2Y = 0, MouthX = 0, MouthY = 0, NoseX = 0, NoseY = 0;

  void Describe(auto& field) {
    FIELDS(field, BeardX, BeardY, CheekX, CheekY, EyebrowX, EyebrowY, EyeX, EyeY, Mole1X, Mole1Y, Mole2X, Mole2Y,
           MouthX, MouthY, NoseX, NoseY);
  }
};

/// Codes of worn items that replace the eyes or the mouth.
struct FacepartsData : Record {
  std::optional<std::string> Eye, Mouth;

  void Describe(auto& field) { FIELDS(field, Eye, Mouth); }

  bool HasEye() const { return Eye.has_value(); }
  bool HasMouth() const { return Mouth.has_value(); }
  int UsedCount() const { return HasEye() + HasMouth(); }
  bool Contains(const std::string& key) const { return Eye == key || Mouth == key; }
  /// Sets the eyes or the mouth, depending on the item. Ignores items of other kinds.
  void SetValue(const std::string& key);
  void Remove(const std::string& key);
};

struct BodyData : Record {
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  std::shared_ptr<PartData> Part;
  std::vector<std::string> Item;  // codes of worn items
  bool U20 = false;
  std::shared_ptr<FacepartsData> Faceparts;

  void Describe(auto& field) { FIELDS(field, Color, Position, Part, Item, U20, Faceparts); }
  std::shared_ptr<BodyData> Clone() const;
};

/// Phrase, speech balloon and action of an avatar for a certain occasion.
struct UserReactionData : ResponseData {
  std::string Message, Bubble, Action;

  void Describe(auto& field) { FIELDS(field, Message, Bubble, Action); }
};

struct UserReactionGetData : ResponseData {
  std::shared_ptr<UserReactionData> Welcome, Thanks, Waiting, Word;

  void Describe(auto& field) { FIELDS(field, Welcome, Thanks, Waiting, Word); }
};

/// Players who may enter the garden, see that the owner is online, or chat.
enum class Audience { Everyone, Friends, Nobody };
constexpr auto EnumNames(Audience) { return std::array{"everyone", "friends", "nobody"}; }

struct AreaOwnerSettingUpdateData : ResponseData {
  Audience Chat = Audience::Everyone;

  void Describe(auto& field) { FIELDS(field, Chat); }
};

struct AvatarData : IBindableData {
  std::string Code, Skin, Name, ZamuId, ZovivuriId;
  std::shared_ptr<BodyData> Body;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  std::shared_ptr<UserReactionGetData> Reaction;
  std::string SkinSet;
  std::shared_ptr<AreaOwnerSettingUpdateData> Setting;
  bool IsSelf = false, IsGod = false;
  bool HasFishingTempRod = false;  // fishing rod that is shown only while the avatar fishes
  bool IsDefault = false;          // sample avatar of the start screen

  void Describe(auto& field) {
    FIELDS(field, Code, Skin, Name, ZamuId, ZovivuriId, Body, Direction, Reaction);
    field("skinset", SkinSet);
    FIELDS(field, Setting);
  }
  /// Returns a copy of identity and look, for screens that try out changes. Omits the other fields.
  std::shared_ptr<AvatarData> Clone() const;
};

}  // namespace Halvo
