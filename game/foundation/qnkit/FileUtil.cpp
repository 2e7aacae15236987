#include "game/foundation/qnkit/FileUtil.h"

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Ownership.h"
#include "engine/device/Device.h"

namespace QNKit {

namespace Files = Engine::Files;
using Engine::Device;

std::string FileUtil::GetCachePath() { return Device::Current().PathOf(Device::Folder::Cache); }
std::string FileUtil::GetDocumentsPath() { return Device::Current().PathOf(Device::Folder::Persistent); }
std::string FileUtil::GetStreamingAssetsPath() { return Device::Current().PathOf(Device::Folder::Packaged); }

void FileUtil::CreateDirectory(const std::string& filePath) {
  const std::string folder = std::filesystem::path(filePath).parent_path();
  if (!folder.empty()) Files::MakeFolder(folder);
}

void FileUtil::WriteText(const std::string& path, const std::string& text) {
  Engine::CatchAndLog([&] { Files::Write(path, text); });
}

void FileUtil::WriteBytes(const std::string& filePath, const Engine::Bytes& bytes) {
  if (bytes.empty()) return;
  bool isWritten = false;
  Engine::CatchAndLog([&] {
    Files::Write(filePath, bytes);
    isWritten = true;
  });
  if (!isWritten) Engine::Log::Error("filePath:" + filePath);
}

std::optional<Engine::Bytes> FileUtil::ReadBytes(const std::string& filePath) {
  std::optional<Engine::Bytes> bytes;
  if (filePath.empty()) return bytes;
  Engine::CatchAndLog([&] {
    bytes = Files::ReadOrThrow(filePath);
    if (!bytes) throw Engine::FileError("cannot read " + filePath + ": it doesn't exist", false);
  });
  return bytes;
}

bool FileUtil::FileExists(const std::string& filePath) { return Files::Exists(filePath) && !DirExists(filePath); }

bool FileUtil::DirExists(const std::string& path) {
  std::error_code fault;
  return std::filesystem::is_directory(path, fault);
}

bool FileUtil::FileDelete(const std::string& filePath) {
  if (!FileExists(filePath)) return false;
  Files::Remove(filePath);
  return true;
}

uint64_t FileUtil::FileSize(const std::string& filePath) { return Files::Size(filePath).value_or(0); }

}  // namespace QNKit
