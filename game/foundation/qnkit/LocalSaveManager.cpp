#include "game/foundation/qnkit/LocalSaveManager.h"

#include "engine/base/Log.h"
#include "game/foundation/qnkit/AESCrypt.h"
#include "game/foundation/qnkit/FileUtil.h"

namespace QNKit {

bool LocalSaveSettings::Error() {
  Engine::Log::Error("LocalSaveSettings is not defined. Please define QNKitLocalSaveSettings class override this.");
  return false;
}

bool LocalSaveSettings::Save(const std::string&, const Json&) { return Error(); }
bool LocalSaveSettings::SaveAsync(const std::string&, const Json&) { return Error(); }
bool LocalSaveSettings::SaveAsyncWithimmediatelySerialization(const std::string&, const Json&) { return Error(); }
bool LocalSaveSettings::Load(const std::string&, Json& dto) {
  dto = {};
  return Error();
}
bool LocalSaveSettings::LoadAsync(const std::string&, OnLoad onLoad) {
  onLoad({});
  return Error();
}
bool LocalSaveSettings::ReadPlainString(const std::string&, std::string& text) {
  text.clear();
  return Error();
}

std::unique_ptr<LocalSaveSettings>& LocalSaveManager::Settings() {
  static auto settings = std::make_unique<LocalSaveSettings>();
  return settings;
}

std::string LocalSaveManager::GetFilePath(const std::string& path) {
  return FileUtil::GetDocumentsPath() + "/" + (Settings()->IsConvertHashName() ? MD5Crypt::MD5Hex(path) : path);
}

bool LocalSaveManager::Exist(const std::string& filePath) { return FileUtil::FileExists(GetFilePath(filePath)); }
bool LocalSaveManager::Delete(const std::string& filePath) { return FileUtil::FileDelete(GetFilePath(filePath)); }

std::optional<std::string> LocalSaveManager::ReadPlainText(const std::string& filePath, Setting setting) {
  std::string text;
  if (!Chosen(setting).ReadPlainString(GetFilePath(filePath), text)) return std::nullopt;
  return text;
}

}  // namespace QNKit
