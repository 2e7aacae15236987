#pragma once
#include "engine/data/Flat.h"
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

struct AvatarFlag;
struct FacepartsItemData;
struct FarmAnimalColorData;
struct MetaTexture;
struct ScenarioGambitData;
struct TimelineActionData;

/// Saves and loads FlatBuffers on the device, one file for each code, and parses those of the content host. Loading
/// returns null if the file doesn't exist or is damaged. Errors are logged, not thrown. Damaged files aren't deleted,
/// since they may hold a player's work.
class FBSFactory final : public QNKit::ComponentSingleton<FBSFactory> {
 public:
  using File = std::optional<Bytes>;

  // ---- files; these throw, except for DeleteFile() and DeleteFiles()
  /// Sets the folder, with a slash at the end.
  void SetPath(std::string folder) { _path = std::move(folder); }
  bool FileExists(std::string_view code) const;
  File LoadFile(std::string_view code) const;
  void SaveFile(std::string_view code, std::string_view bytes) const;
  void DeleteFile(std::string_view code) const;
  /// `pattern`: file names with wildcards, like "self_*".
  void DeleteFiles(std::string_view pattern) const;

  // ---- records by code
  void SaveTimelineActionData(const std::string& code, const TimelineActionData& data) const;
  void SaveAvatarMetaTexture(const std::string& code, const MetaTexture& data) const;
  void SaveAnimalAvatarMetaTexture(const std::string& code, const MetaTexture& data) const;
  void SaveAvatarFlag(const std::string& code, const AvatarFlag& data) const;
  void SaveFacepartsItemData(const std::string& code, const FacepartsItemData& data) const;
  void SaveFarmAnimalColorData(const std::string& code, const FarmAnimalColorData& data) const;
  void SaveScenarioGambitData(const std::string& code, const ScenarioGambitData& data) const;
  void SaveStringArray(const std::string& code, const std::vector<std::string>& strings) const;
  void SavePng(const std::string& code, std::string_view bytes) const;

  std::shared_ptr<TimelineActionData> LoadTimelineActionData(const std::string& code) const;
  std::shared_ptr<MetaTexture> LoadAvatarMetaTexture(const std::string& code) const;
  std::shared_ptr<MetaTexture> LoadAnimalAvatarMetaTexture(const std::string& code) const;
  std::shared_ptr<AvatarFlag> LoadAvatarFlag(const std::string& code) const;
  std::shared_ptr<FacepartsItemData> LoadFacepartsItemData(const std::string& code) const;
  std::shared_ptr<FarmAnimalColorData> LoadFarmAnimalColorData(const std::string& code) const;
  std::shared_ptr<ScenarioGambitData> LoadScenarioGambitData(const std::string& code) const;
  std::shared_ptr<std::vector<std::string>> LoadStringArray(const std::string& code) const;
  std::shared_ptr<Bytes> LoadPng(const std::string& code) const;

  // ---- parsing files that were loaded elsewhere
  static std::shared_ptr<TimelineActionData> ReadTimelineActionData(Bytes file);
  static std::shared_ptr<MetaTexture> ReadAvatarMetaTexture(Bytes file);
  static std::shared_ptr<MetaTexture> ReadAnimalAvatarMetaTexture(Bytes file);
  static std::shared_ptr<FacepartsItemData> ReadFacepartsItemData(Bytes file);
  static std::shared_ptr<FarmAnimalColorData> ReadFarmAnimalColorData(Bytes file);
  static std::shared_ptr<ScenarioGambitData> ReadScenarioGambitData(Bytes file);

 protected:
  void OnAwake() override;

 private:
  std::string PathOf(std::string_view code) const;
  void Save(const std::string& code, const std::string& failure, auto&& write) const;
  template <class T> auto Load(const std::string& code, const char* what, auto&& fill) const;

  std::string _path;
};

}  // namespace Halvo
