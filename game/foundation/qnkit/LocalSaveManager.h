#pragma once
#include <functional>
#include <memory>

#include "engine/base/Ownership.h"
#include "game/foundation/serialization/JsonValue.h"

namespace QNKit {

/// Storage format of LocalSaveManager. The functions of this base class only log an error, so each project must derive
/// its own.
class LocalSaveSettings {
 public:
  using Json = TobuKit::Serialization::Json;
  using OnLoad = Engine::Callback<void(const Json&)>;

  virtual ~LocalSaveSettings() = default;
  /// whether file names are replaced by their MD5 digests
  virtual bool IsConvertHashName() const { return false; }
  virtual bool Save(const std::string& filePath, const Json& dto);
  virtual bool SaveAsync(const std::string& filePath, const Json& dto);
  virtual bool SaveAsyncWithimmediatelySerialization(const std::string& filePath, const Json& dto);
  virtual bool Load(const std::string& filePath, Json& dto);
  virtual bool LoadAsync(const std::string& filePath, OnLoad onLoad);
  virtual bool ReadPlainString(const std::string& filePath, std::string& text);

 protected:
  bool Error();  // logs an error and returns false
};

/// Saves and loads data objects as files in the persistent folder. Each call can use other settings.
class LocalSaveManager {
 public:
  using Setting = LocalSaveSettings*;

  /// Call it before any other function.
  static void Define(std::unique_ptr<LocalSaveSettings> settings) { Settings() = std::move(settings); }
  static std::string GetFilePath(const std::string& path);
  static bool Exist(const std::string& filePath);
  static bool Delete(const std::string& filePath);
  static std::optional<std::string> ReadPlainText(const std::string& filePath, Setting setting = nullptr);

  template <class T> static bool Save(const std::string& filePath, const T& dto, Setting setting = nullptr) {
    return Chosen(setting).Save(GetFilePath(filePath), dto);
  }
  template <class T> static bool SaveAsync(const std::string& filePath, const T& dto, Setting setting = nullptr) {
    return Chosen(setting).SaveAsync(GetFilePath(filePath), dto);
  }
  template <class T> static bool SaveAsyncWithimmediatelySerialization(const std::string& filePath, const T& dto,
                                                                       Setting setting = nullptr) {
    return Chosen(setting).SaveAsyncWithimmediatelySerialization(GetFilePath(filePath), dto);
  }
  // For a damaged file, both functions log an error and give T().
  template <class T> static bool Load(const std::string& filePath, T& dto, Setting setting = nullptr) {
    LocalSaveSettings::Json loaded;
    const bool isThere = Chosen(setting).Load(GetFilePath(filePath), loaded);
    return Read(loaded, dto) && isThere;
  }
  template <class T> static bool LoadAsync(const std::string& filePath, Engine::Callback<void(const T&)> onLoad,
                                           Setting setting = nullptr) {
    const auto convert = [onLoad](const LocalSaveSettings::Json& loaded) {
      T dto;
      Read(loaded, dto);
      onLoad(dto);
    };
    return Chosen(setting).LoadAsync(GetFilePath(filePath), convert);
  }

 private:
  template <class T> static bool Read(const LocalSaveSettings::Json& loaded, T& dto) {
    dto = T();
    bool isGood = false;
    Engine::CatchAndLog([&] {
      dto = loaded.As<T>();
      isGood = true;
    });
    return isGood;
  }
  static std::unique_ptr<LocalSaveSettings>& Settings();
  static LocalSaveSettings& Chosen(Setting setting) { return setting ? *setting : *Settings(); }
};

}  // namespace QNKit
