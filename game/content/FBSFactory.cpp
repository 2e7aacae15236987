#include "game/content/FBSFactory.h"

#include "engine/base/Files.h"
#include "game/content/StoredBytes_generated.h"
#include "game/content/StringArrayFBS_generated.h"
#include "game/core/records/TimelineActionData.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/Logger.h"
#include "game/core/services/MetaTexture.h"
#include "game/core/services/SpriteData.h"
#include "game/protocol/commands/CutScenes.h"
#include "game/protocol/records/FarmAnimalData.h"

namespace Halvo {
namespace {

void Say(const std::string& failure, const std::exception& why) { Log::Error(failure, why.what()); }

/// Returns null if there is no file, and also logs an error if it is damaged.
template <class Table, class T>
std::shared_ptr<T> Parse(FBSFactory::File file, const std::string& failure, auto&& fill) {
  if (!file) return nullptr;
  try {
    const auto table = ReadFlat<Table>(std::move(*file));
    if (!table) throw std::runtime_error("the file is damaged");
    auto data = std::make_shared<T>();
    fill(*data, *table);
    return data;
  } catch (const std::exception& why) {
    Say(failure, why);
    return nullptr;
  }
}

constexpr auto IMPORT = [](auto& data, const auto& table) { data.ImportFBS(table); };
constexpr auto IMPORT_ANIMAL = [](MetaTexture& data, const auto& table) { data.ImportFBSToAnimalAvatar(table); };

}  // namespace

// ---- files

void FBSFactory::OnAwake() {
  StayBeyondScene();
  _path = PersistentDataPathUtility::GetPersistentDataPath() + "/fbs/";
  Files::MakeFolder(_path);
}

std::string FBSFactory::PathOf(std::string_view code) const {
  // Some codes come from the content host.
  if (!Files::IsSafePath(code)) throw std::runtime_error("no name for a file: " + std::string(code));
  return _path + std::string(code) + ".bin";
}

bool FBSFactory::FileExists(std::string_view code) const {
  return Files::IsSafePath(code) && Files::Size(PathOf(code));
}

FBSFactory::File FBSFactory::LoadFile(std::string_view code) const {
  return FileExists(code) ? Files::ReadOrThrow(PathOf(code)) : std::nullopt;
}

void FBSFactory::SaveFile(std::string_view code, std::string_view bytes) const { Files::Write(PathOf(code), bytes); }

void FBSFactory::DeleteFile(std::string_view code) const {
  try {
    if (FileExists(code)) Files::Remove(PathOf(code));
  } catch (const std::exception& why) {
    Say("Failed Delete " + std::string(code) + " : ", why);
  }
}

void FBSFactory::DeleteFiles(std::string_view pattern) const {
  try {
    for (const std::string& file : Files::List(_path, pattern)) Files::Remove(_path + file);
  } catch (const std::exception& why) {
    Say("Failed Deletes : ", why);
  }
}

// ---- saving

void FBSFactory::Save(const std::string& code, const std::string& failure, auto&& write) const {
  try {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(write(builder));
    SaveFile(code, {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()});
  } catch (const std::exception& why) {
    Say(failure, why);
  }
}

void FBSFactory::SaveTimelineActionData(const std::string& code, const TimelineActionData& data) const {
  Save(code, "Failed Save TimelineActionFBSData : ", [&](auto& builder) { return data.ExportFBS(builder); });
}
void FBSFactory::SaveAvatarMetaTexture(const std::string& code, const MetaTexture& data) const {
  Save(code, "Failed Save AvatarMetaTextureFBS : ", [&](auto& builder) { return data.ExportFBS(builder); });
}
void FBSFactory::SaveAnimalAvatarMetaTexture(const std::string& code, const MetaTexture& data) const {
  Save(code, "Failed Save AnimalAvatarMetaTextureFBS : ", [&](auto& builder) {
    return data.ExportFBSFromAnimalAvatar(builder);
  });
}
void FBSFactory::SaveAvatarFlag(const std::string& code, const AvatarFlag& data) const {
  Save(code, "Failed Save AvatarFlagFBS : ", [&](auto& builder) { return data.ExportFBS(builder); });
}
void FBSFactory::SaveFacepartsItemData(const std::string& code, const FacepartsItemData& data) const {
  Save(code, "Failed Save FacepartsItemFBSData : ", [&](auto& builder) { return data.ExportFBS(builder); });
}
void FBSFactory::SaveFarmAnimalColorData(const std::string& code, const FarmAnimalColorData& data) const {
  Save(code, "Failed Save FarmAnimalColorFBSData : ", [&](auto& builder) { return data.ExportFBS(builder); });
}
void FBSFactory::SaveScenarioGambitData(const std::string& code, const ScenarioGambitData& data) const {
  Save(code, "Failed Save ScenarioGambitFBSData : ", [&](auto& builder) { return data.ExportFBS(builder); });
}
void FBSFactory::SaveStringArray(const std::string& code, const std::vector<std::string>& strings) const {
  Save(code, "Failed Save StringArrayFBS : ", [&](flatbuffers::FlatBufferBuilder& builder) {
    return FbsData::CreateStringArrayFBS(builder, builder.CreateVectorOfStrings(strings));
  });
}
void FBSFactory::SavePng(const std::string& code, std::string_view bytes) const {
  Save(code, "Failed Save PngTest(" + code + "): ", [&](flatbuffers::FlatBufferBuilder& builder) {
    return FbsData::CreatePngTest(builder,
                                  builder.CreateVector(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
  });
}

// ---- loading

template <class T> auto FBSFactory::Load(const std::string& code, const char* what, auto&& fill) const {
  const std::string failure = std::string("Failed Load ") + what + "(" + code + "): ";
  File file;
  try {
    file = LoadFile(code);
  } catch (const std::exception& why) {
    Say(failure, why);
  }
  return fill(std::move(file), failure);
}

// Defines two functions for each type: one loads a file by its code, the other parses a file that was loaded elsewhere.
#define LOADS(Name, Data, Table, what, whatBytes, import)                                        \
  std::shared_ptr<Data> FBSFactory::Load##Name(const std::string& code) const {                  \
    return Load<Data>(code, what, [](File file, const std::string& failure) {                    \
      return Parse<FbsData::Table, Data>(std::move(file), failure, import);                      \
    });                                                                                          \
  }                                                                                              \
  std::shared_ptr<Data> FBSFactory::Read##Name(Bytes file) {                                     \
    return Parse<FbsData::Table, Data>(std::move(file), "Failed Load " whatBytes " : ", import); \
  }
LOADS(TimelineActionData, TimelineActionData, TimelineActionFBSData, "TimelineActionData", "TimelineActionData", IMPORT)
LOADS(AvatarMetaTexture, MetaTexture, AvatarMetaTextureFBS, "AvatarMetaTexture", "AvatarMetaTextureFBS", IMPORT)
LOADS(AnimalAvatarMetaTexture, MetaTexture, AnimalAvatarMetaTextureFBS, "AnimalAvatarMetaTexture",
      "LoadAnimalAvatarMetaTexture", IMPORT_ANIMAL)
LOADS(FacepartsItemData, FacepartsItemData, FacepartsItemFBSData, "FacepartsItemFBSData", "FacepartsItemFBSData",
      IMPORT)
LOADS(FarmAnimalColorData, FarmAnimalColorData, FarmAnimalColorFBSData, "FarmAnimalColorFBSData",
      "FarmAnimalColorFBSData", IMPORT)
LOADS(ScenarioGambitData, ScenarioGambitData, ScenarioGambitFBSData, "ScenarioGambitData", "ScenarioGambitData", IMPORT)
#undef LOADS

std::shared_ptr<AvatarFlag> FBSFactory::LoadAvatarFlag(const std::string& code) const {
  return Load<AvatarFlag>(code, "AvatarFlag", [](File file, const std::string& failure) {
    return Parse<FbsData::AvatarFlagFBS, AvatarFlag>(std::move(file), failure, IMPORT);
  });
}

std::shared_ptr<std::vector<std::string>> FBSFactory::LoadStringArray(const std::string& code) const {
  using Strings = std::vector<std::string>;
  return Load<Strings>(code, "StringArray", [](File file, const std::string& failure) {
    return Parse<FbsData::StringArrayFBS, Strings>(std::move(file), failure, [](Strings& strings, const auto& table) {
      for (const auto* text : FlatList(table.Strs())) strings.push_back(text->str());
    });
  });
}

std::shared_ptr<Bytes> FBSFactory::LoadPng(const std::string& code) const {
  return Load<Bytes>(code, "Png", [](File file, const std::string& failure) {
    return Parse<FbsData::PngTest, Bytes>(std::move(file), failure, [](Bytes& bytes, const auto& table) {
      const auto& list = FlatList(table.Texture());
      bytes.assign(reinterpret_cast<const char*>(list.data()), list.size());
    });
  });
}

}  // namespace Halvo
