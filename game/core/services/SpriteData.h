#pragma once
#include "engine/render/Sprite.h"
#include "game/core/records/FacepartsItemFBSData_generated.h"
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// A layer of an avatar, ready to be shown on the node of its rig.
struct SpriteData {
  std::string Code;  // the layer; "-sit" behind it if it is for sitting, "-frame" if it is one of several
  SpriteRef Sprite;
  Vec3 Position;                         // of its upper left corner, from that node
  TextureRef Texture;                    // if it has a picture of its own
  bool IsFrontReverseLayer = false;      // not from the front, facing left
  bool IsBackReverseLayer = false;       // not from behind, facing right
  std::string Label;                     // of its animation
  int32_t FrameNum = 0;                  // there, from 1 on; 0 if it is no frame
  std::string Name;                      // of the part that it came from
  bool IsRemoveHandsItemsLayer = false;  // instead of the usual one while the hands hold a tool

  /// All but the picture, for those who decode that elsewhere.
  static SpriteData Of(const FbsData::SpriteFBSData& table);
  /// Throws if it has no place. A damaged picture becomes an empty one.
  void ImportFBS(const FbsData::SpriteFBSData& table);
  flatbuffers::Offset<FbsData::SpriteFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// A tool that is held during an action.
struct OptionSpriteData : SpriteData {
  std::string LayerName;  // on which node of the rig
  float Density = 3;      // pixels of its picture for one of the rig's
};

/// Eyes or a mouth that are worn like an item.
struct FacepartsItemData {
  std::string Code;
  DataList<SpriteData> Parts;

  void ImportFBS(const FbsData::FacepartsItemFBSData& table);
  flatbuffers::Offset<FbsData::FacepartsItemFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

}  // namespace Halvo
