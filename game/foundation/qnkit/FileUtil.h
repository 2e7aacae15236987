#pragma once
#include <optional>
#include <string>

#include "engine/base/Values.h"

namespace QNKit {

/// File functions that log errors instead of throwing.
class FileUtil {
 public:
  static std::string GetCachePath();
  static std::string GetDocumentsPath();
  /// Returns the folder of the assets that are part of the app.
  static std::string GetStreamingAssetsPath();

  /// Creates the folders above a file.
  static void CreateDirectory(const std::string& filePath);
  /// Writes a file, and creates the folders above it. Does nothing if `bytes` is empty.
  static void WriteBytes(const std::string& filePath, const Engine::Bytes& bytes);
  static void WriteText(const std::string& path, const std::string& text);
  static std::optional<Engine::Bytes> ReadBytes(const std::string& filePath);
  static std::optional<std::string> ReadText(const std::string& filePath) { return ReadBytes(filePath); }

  static bool FileExists(const std::string& filePath);
  static bool DirExists(const std::string& path);
  /// Returns whether the file existed.
  static bool FileDelete(const std::string& filePath);
  static uint64_t FileSize(const std::string& filePath);
};

}  // namespace QNKit
