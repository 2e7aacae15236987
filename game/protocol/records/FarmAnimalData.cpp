#include "game/protocol/records/FarmAnimalData.h"

#include "engine/data/Flat.h"

namespace Halvo {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

void ColorCodeData::ImportFBS(const FbsData::ColorCodeFBSData& table) {
  Color = table.Color();
  Alpha = table.Alpha();
}

Offset<FbsData::ColorCodeFBSData> ColorCodeData::ExportFBS(FlatBufferBuilder& builder, const std::string& code) const {
  return FbsData::CreateColorCodeFBSData(builder, builder.CreateString(code), Color, Alpha);
}

void FarmAnimalColorData::ImportFBS(const FbsData::FarmAnimalColorFBSData& table) {
  Code = FlatTextOrEmpty(table.Code());
  Rare = table.Rare();
  Color.clear();
  for (const auto* region : FlatList(table.List())) {
    const auto code = FlatText(region->Code());
    if (!code || Color.Has(*code)) throw std::invalid_argument("a region has no code, or that of another region");
    (Color[*code] = std::make_shared<ColorCodeData>())->ImportFBS(*region);
  }
}

Offset<FbsData::FarmAnimalColorFBSData> FarmAnimalColorData::ExportFBS(FlatBufferBuilder& builder) const {
  if (Code.empty()) throw std::invalid_argument("a colour scheme has no code");
  const auto code = builder.CreateString(Code);
  std::vector<Offset<FbsData::ColorCodeFBSData>> regions;
  for (auto& [region, colour] : Color)
    regions.push_back((colour ? *colour : ColorCodeData()).ExportFBS(builder, region));
  return FbsData::CreateFarmAnimalColorFBSData(builder, code, Rare, builder.CreateVector(regions));
}

}  // namespace Halvo
