#pragma once
#include <optional>
#include <string>

#include "engine/base/Values.h"

namespace QNKit {

/// Files for code that goes on whatever happens: what fails is logged.
class FileUtil {
 public:
  static std::string GetCachePath();
  static std::string GetDocumentsPath();
  /// What came with the app.
  static std::string GetStreamingAssetsPath();

  /// The folders above a file.
  static void CreateDirectory(const std::string& filePath);
  /// Makes the folders too. Nothing to write leaves the file alone.
  static void WriteBytes(const std::string& filePath, const Engine::Bytes& bytes);
  static void WriteText(const std::string& path, const std::string& text);
  static std::optional<Engine::Bytes> ReadBytes(const std::string& filePath);
  static std::optional<std::string> ReadText(const std::string& filePath) { return ReadBytes(filePath); }

  static bool FileExists(const std::string& filePath);
  static bool DirExists(const std::string& path);
  /// Whether there was one.
  static bool FileDelete(const std::string& filePath);
  static uint64_t FileSize(const std::string& filePath);
};

}  // namespace QNKit
