#include "game/core/services/DirectoryUtility.h"

#include <algorithm>
#include <filesystem>

#include "engine/device/Device.h"

namespace Halvo {
namespace {

namespace fs = std::filesystem;

template <class Condition> void RemoveIf(const std::string& folder, Condition condition) {
  if (!fs::is_directory(folder)) return;
  std::vector<fs::path> removed;
  for (auto& entry : fs::directory_iterator(folder)) {
    if (condition(entry)) removed.push_back(entry.path());
  }
  for (auto& path : removed) fs::remove_all(path);
}

}  // namespace

void DirectoryUtility::Replace(const std::string& source, const std::string& destination, bool applyDelete) {
  if (applyDelete) fs::remove_all(destination);
  fs::create_directories(destination);
  fs::copy(source, destination, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

void DirectoryUtility::Delete(const std::string& folder, bool isKeepDirectory) {
  if (isKeepDirectory) DeleteContentDirectory(folder);
  else fs::remove_all(folder);
}

void DirectoryUtility::DeleteContentDirectory(const std::string& folder) {
  RemoveIf(folder, [](auto&) { return true; });
}

void DirectoryUtility::DeleteContentDirectory(const std::string& folder, const std::vector<std::string>& emptied) {
  RemoveIf(folder, [](auto& entry) { return !entry.is_directory(); });
  for (auto& name : emptied) DeleteContentDirectory(folder + "/" + name);
}

void DirectoryUtility::DeleteContentFile(const std::string& folder, const std::vector<std::string>& whiteList) {
  RemoveIf(folder, [&](auto& entry) {
    return !entry.is_directory() && std::ranges::find(whiteList, entry.path().filename().string()) == whiteList.end();
  });
}

void DirectoryUtility::DeleteContentFileStartsWith(const std::string& folder, std::string_view start) {
  RemoveIf(folder,
           [&](auto& entry) { return !entry.is_directory() && entry.path().filename().string().starts_with(start); });
}

std::string PersistentDataPathUtility::GetPersistentDataPath() {
  return Device::Current().PathOf(Device::Folder::Persistent);
}
std::string PersistentDataPathUtility::GetSecretPersistentDataPath() {
  return Device::Current().PathOf(Device::Folder::Private);
}

}  // namespace Halvo
