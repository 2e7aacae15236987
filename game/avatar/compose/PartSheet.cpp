#include "game/avatar/compose/PartSheet.h"

#include "engine/data/Flat.h"
#include "game/core/services/TextureUtility.h"

namespace Halvo {

PartSheetRef PartSheet::Read(Bytes file) {
  const auto table = ReadFlat<FbsData::AvatarMetaTextureFBS>(std::move(file));
  if (!table) throw std::runtime_error("no sheet of parts");
  auto sheet = std::make_shared<PartSheet>();
  sheet->Metadata.ImportFBS(table->AvatarTextureMetadata());
  const auto& png = FlatList(table->Texture());
  sheet->File.assign(reinterpret_cast<const char*>(png.data()), png.size());
  auto picture = Picture::FromPng(sheet->File);
  if (!picture) throw std::runtime_error("the sheet " + sheet->Metadata.Name + " has no picture");
  sheet->Pixels = std::make_shared<const Picture>(std::move(*picture));
  return sheet;
}

PartSheetRef PartSheet::FromPicture(const std::string& code, std::shared_ptr<const Picture> picture) {
  const auto text = TextureUtility::ReadTextureMetaData(*picture);
  const JsonRef json = text ? Json::Parse(*text) : nullptr;
  auto sheet = std::make_shared<PartSheet>();
  sheet->Metadata.Parse(code, json && json->GetKind() == Json::Kind::Map ? *json : Json());
  if (!sheet->Metadata.TextureCoords) sheet->Metadata.TextureCoords.emplace();
  sheet->Pixels = std::move(picture);
  return sheet;
}

Bytes PartSheet::Write() const {
  flatbuffers::FlatBufferBuilder builder;
  const Bytes png = File.empty() ? Pixels->ToPng() : File;
  const auto pixels = builder.CreateVector(reinterpret_cast<const uint8_t*>(png.data()), png.size());
  builder.Finish(FbsData::CreateAvatarMetaTextureFBS(builder, Metadata.ExportFBS(builder), pixels));
  return Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
}

void PartSheet::Adjust(float x, float y) {
  if (!Metadata.TextureCoords) return;
  for (auto& part : *Metadata.TextureCoords) {
    part.AdjustLeft(x);
    part.AdjustTop(y);
  }
}

void PartSheet::RemoveParts(std::string_view nameContains) {
  if (!Metadata.TextureCoords) return;
  std::erase_if(*Metadata.TextureCoords,
                [&](const TextureCoordinate& part) { return part.Name.find(nameContains) != std::string::npos; });
}

}  // namespace Halvo
