#include "game/core/services/SpriteData.h"

#include "engine/data/Flat.h"

namespace Halvo {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

SpriteData SpriteData::Of(const FbsData::SpriteFBSData& table) {
  if (!table.Position()) throw std::runtime_error("a layer has no position");
  return {.Code = FlatTextOrEmpty(table.Code()),
          .Position = {table.Position()->X(), table.Position()->Y()},
          .IsFrontReverseLayer = table.IsFrontReverseLayer(),
          .IsBackReverseLayer = table.IsBackReverseLayer(),
          .Label = FlatTextOrEmpty(table.Label()),
          .FrameNum = table.FrameNum(),
          .Name = FlatTextOrEmpty(table.Name()),
          .IsRemoveHandsItemsLayer = table.IsRemoveHandsItemsLayer()};
}

void SpriteData::ImportFBS(const FbsData::SpriteFBSData& table) {
  *this = Of(table);
  const auto& png = FlatList(table.Texture());
  Texture = Engine::Texture::From(
      Picture::FromPng({reinterpret_cast<const char*>(png.data()), png.size()}).value_or(Picture()));
}

Offset<FbsData::SpriteFBSData> SpriteData::ExportFBS(FlatBufferBuilder& builder) const {
  if (!Texture) throw std::invalid_argument("a layer has no image");
  const Bytes png = Texture->Read().ToPng();
  const auto pixels = builder.CreateVector(reinterpret_cast<const uint8_t*>(png.data()), png.size());
  const auto code = WriteFlatText(builder, Code), label = WriteFlatText(builder, Label),
             name = WriteFlatText(builder, Name);
  const FbsData::Vec3 position(Position.x, Position.y, Position.z);
  return FbsData::CreateSpriteFBSData(builder, code, 0, &position, pixels, IsFrontReverseLayer, IsBackReverseLayer,
                                      label, FrameNum, name, IsRemoveHandsItemsLayer);
}

void FacepartsItemData::ImportFBS(const FbsData::FacepartsItemFBSData& table) {
  Code = FlatTextOrEmpty(table.Code());
  Parts.clear();
  for (const auto* part : FlatList(table.Parts())) Parts.emplace_back(std::make_shared<SpriteData>())->ImportFBS(*part);
}

Offset<FbsData::FacepartsItemFBSData> FacepartsItemData::ExportFBS(FlatBufferBuilder& builder) const {
  if (Code.empty()) throw std::invalid_argument("an item has no code");
  const auto code = builder.CreateString(Code);
  std::vector<Offset<FbsData::SpriteFBSData>> tables;
  for (const auto& part : Parts) tables.push_back(part->ExportFBS(builder));
  return FbsData::CreateFacepartsItemFBSData(builder, code, builder.CreateVector(tables));
}

}  // namespace Halvo
