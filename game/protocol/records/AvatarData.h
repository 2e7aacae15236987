#pragma once
// Who an avatar is and how it looks.
#include "game/core/records/SharedData.h"

namespace Halvo {

/// Places in the palettes; -1 is no colour.
struct ColorData : Record {
  int32_t Beard = -1, Cheek = -1, Eye = -1, Eyebrow = -1, Eyeshadow = -1, Hair = -1, Lip = -1, Skin = -1;

  void Describe(auto& field) {
    field("beard", Beard);
    field("cheek", Cheek);
    field("eye", Eye);
    field("eyebrow", Eyebrow);
    field("eyeshadow", Eyeshadow);
    field("hair", Hair);
    field("lip", Lip);
    field("skin", Skin);
  }
};

/// Numbers of the parts; -1 is none.
struct PartData : Record {
  int32_t Beard = -1, Eye = -1, Eyebrow = -1, Face = -1, HairBack = -1, HairFront = -1, Mole1 = -1, Mole2 = -1,
          Mouth = -1, Nose = -1, Skin = -1, Option = -1;

  void Describe(auto& field) {
    field("beard", Beard);
    field("eye", Eye);
    field("eyebrow", Eyebrow);
    field("face", Face);
    field("hairBack", HairBack);
    field("hairFront", HairFront);
    field("mole1", Mole1);
    field("mole2", Mole2);
    field("mouth", Mouth);
    field("nose", Nose);
    field("skin", Skin);
    field("option", Option);
  }
};

/// How far parts of the face are moved.
struct PositionData : Record {
  int32_t BeardX = 0, BeardY = 0, CheekX = 0, CheekY = 0, EyebrowX = 0, EyebrowY = 0, EyeX = 0, EyeY = 0, Mole1X = 0,
          Mole1Y = 0, Mole2X = 0, Mole2Y = 0, MouthX = 0, MouthY = 0, NoseX = 0, NoseY = 0;

  void Describe(auto& field) {
    field("beardX", BeardX);
    field("beardY", BeardY);
    field("cheekX", CheekX);
    field("cheekY", CheekY);
    field("eyebrowX", EyebrowX);
    field("eyebrowY", EyebrowY);
    field("eyeX", EyeX);
    field("eyeY", EyeY);
    field("mole1X", Mole1X);
    field("mole1Y", Mole1Y);
    field("mole2X", Mole2X);
    field("mole2Y", Mole2Y);
    field("mouthX", MouthX);
    field("mouthY", MouthY);
    field("noseX", NoseX);
    field("noseY", NoseY);
  }
};

/// Codes of worn items that replace parts of the face.
struct FacepartsData : Record {
  std::optional<std::string> Eye, Mouth;

  void Describe(auto& field) {
    field("eye", Eye);
    field("mouth", Mouth);
  }
};

struct BodyData : Record {
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  std::shared_ptr<PartData> Part;
  std::vector<std::string> Item;  // what it wears
  bool U20 = false;
  std::shared_ptr<FacepartsData> Faceparts;

  void Describe(auto& field) {
    field("color", Color);
    field("position", Position);
    field("part", Part);
    field("item", Item);
    field("u20", U20);
    field("faceparts", Faceparts);
  }
};

/// What an avatar says and does on an occasion.
struct UserReactionData : ResponseData {
  std::string Message, Bubble, Action;

  void Describe(auto& field) {
    field("message", Message);
    field("bubble", Bubble);
    field("action", Action);
  }
};

struct UserReactionGetData : ResponseData {
  std::shared_ptr<UserReactionData> Welcome, Thanks, Waiting, Word;

  void Describe(auto& field) {
    field("welcome", Welcome);
    field("thanks", Thanks);
    field("waiting", Waiting);
    field("word", Word);
  }
};

struct AreaOwnerSettingUpdateData : ResponseData {
  int32_t Chat = 0;

  void Describe(auto& field) { field("chat", Chat); }
};

struct AvatarData : IBindableData {
  std::string Code, Skin, Name, ZamuId, ZovivuriId;
  std::shared_ptr<BodyData> Body;
  int32_t Direction = 0;
  std::shared_ptr<UserReactionGetData> Reaction;
  std::string SkinSet;
  std::shared_ptr<AreaOwnerSettingUpdateData> Setting;
  bool IsSelf = false, IsGod = false;
  bool HasFishingTempRod = false;  // lent for as long as it fishes
  bool IsDefault = false;          // the sample of the start screen

  void Describe(auto& field) {
    field("code", Code);
    field("skin", Skin);
    field("name", Name);
    field("zamuId", ZamuId);
    field("zovivuriId", ZovivuriId);
    field("body", Body);
    field("direction", Direction);
    field("reaction", Reaction);
    field("skinset", SkinSet);
    field("setting", Setting);
  }
};

}  // namespace Halvo
