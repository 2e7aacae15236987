#pragma once
#include "engine/render/Sprite.h"
#include "game/core/records/FacepartsItemFBSData_generated.h"
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// Picture of one layer of an avatar, to be shown on a node of its rig.
struct SpriteData {
  // Layer, followed by "-sit" if it is for sitting avatars, and by "-frame" if it is part of an animation.
  std::string Code;
  SpriteRef Sprite;
  Vec3 Position;                         // position of the upper left corner, relative to the node of the rig
  TextureRef Texture;                    // set if the layer has a texture of its own
  bool IsFrontReverseLayer = false;      // hidden while the avatar faces front left
  bool IsBackReverseLayer = false;       // hidden while the avatar faces back right
  std::string Label;                     // name of the layer's animation
  int32_t FrameNum = 0;                  // frame of the animation, from 1 on; 0: not animated
  std::string Name;                      // name of the sheet part that the picture was made from
  bool IsRemoveHandsItemsLayer = false;  // replaces the usual picture of the layer while the hands hold a tool

  /// Reads everything but the texture, which the caller can decode on another thread.
  static SpriteData Of(const FbsData::SpriteFBSData& table);
  /// Throws if there is no position. A damaged picture becomes an empty one.
  void ImportFBS(const FbsData::SpriteFBSData& table);
  flatbuffers::Offset<FbsData::SpriteFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Tool that an avatar holds during an action.
struct OptionSpriteData : SpriteData {
  std::string LayerName;  // node of the rig that holds the tool
  float Density = 3;      // texture pixels per unit of the rig
};

/// Eyes or a mouth that an avatar wears as an item.
struct FacepartsItemData {
  std::string Code;
  DataList<SpriteData> Parts;

  void ImportFBS(const FbsData::FacepartsItemFBSData& table);
  flatbuffers::Offset<FbsData::FacepartsItemFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

}  // namespace Halvo
