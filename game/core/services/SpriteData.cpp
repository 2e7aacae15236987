#include "game/core/services/SpriteData.h"

#include "engine/data/Flat.h"

namespace Halvo {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

static std::string SpriteText(const flatbuffers::String* text) { return std::string(FlatText(text).value_or("")); }

static Offset<flatbuffers::String> WriteSpriteText(FlatBufferBuilder& builder, const std::string& text) {
  return text.empty() ? 0 : builder.CreateString(text);
}

SpriteData SpriteData::Of(const FbsData::SpriteFBSData& table) {
  if (!table.Position()) throw std::runtime_error("a layer has no position");
  return {.Code = SpriteText(table.Code()),
          .Position = {table.Position()->X(), table.Position()->Y()},
          .IsFrontReverseLayer = table.IsFrontReverseLayer(),
          .IsBackReverseLayer = table.IsBackReverseLayer(),
          .Label = SpriteText(table.Label()),
          .FrameNum = table.FrameNum(),
          .Name = SpriteText(table.Name()),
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
  const auto code = WriteSpriteText(builder, Code), label = WriteSpriteText(builder, Label),
             name = WriteSpriteText(builder, Name);
  const FbsData::Vec3 position(Position.x, Position.y, Position.z);
  return FbsData::CreateSpriteFBSData(builder, code, 0, &position, pixels, IsFrontReverseLayer, IsBackReverseLayer,
                                      label, FrameNum, name, IsRemoveHandsItemsLayer);
}

void FacepartsItemData::ImportFBS(const FbsData::FacepartsItemFBSData& table) {
  Code = SpriteText(table.Code());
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
