#include "game/foundation/qnkit/LoggerManager.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/foundation/qnkit/FileUtil.h"
#include "game/foundation/qnkit/Utility.h"

namespace QNKit {

using Engine::Device;
using Engine::Log;
namespace Files = Engine::Files;

/// Formats the current time in the device's time zone.
static std::string LocalTime(std::string_view format) {
  return TimeUtility::ChangeDateTimeToString(Engine::Time::ToLocal(Engine::Time::UtcNow()), format);
}

std::string LoggerManager::MakeBasePath(SaveFileDirectoryType type) {
  switch (type) {
    case SaveFileDirectoryType::PersistentDataPath: return Device::Current().PathOf(Device::Folder::Persistent);
    case SaveFileDirectoryType::TemporaryCachePath: return Device::Current().PathOf(Device::Folder::Cache);
    case SaveFileDirectoryType::PrivateDocumentPath: return Device::Current().PathOf(Device::Folder::Private);
  }
  return {};
}

std::string LoggerManager::MakeFilePath() const {
  const std::string day = _dailyRotate ? LocalTime("_yyyy-MM-dd") : "";
  return MakeBasePath(_saveDirectoryType) + "/" + _saveFilePath + day + ".log";
}

std::vector<std::string> LoggerManager::GetLogFilePaths(bool isAsc) const {
  const std::string folder = std::filesystem::path(MakeFilePath()).parent_path();
  std::vector<std::string> paths;
  for (const std::string& name : Files::List(folder)) paths.push_back(folder + "/" + name);
  std::ranges::stable_sort(paths, {}, [](auto& path) { return Files::ModificationTime(path); });
  if (!isAsc) std::ranges::reverse(paths);
  return paths;
}

void LoggerManager::OnAwake() {
  StayBeyondScene();
  if (!_dailyRotate) return;
  const auto paths = GetLogFilePaths();
  for (size_t i = std::max(0, _maxArchiveFile); i < paths.size(); ++i) Files::Remove(paths[i]);
}

std::ofstream& LoggerManager::GetWriter() {
  const std::string path = MakeFilePath();
  if (path == _currentSaveFilePath && _writer.is_open()) return _writer;
  CloseWriter();
  FileUtil::CreateDirectory(path);
  _writer.clear();
  _writer.open(path, std::ios::app);
  _currentSaveFilePath = path;
  return _writer;
}

void LoggerManager::LogFormat(std::string_view logType, std::string_view message) {
  Engine::CatchAndLog([&] {
    const std::string text = EnableEncrypt() ? Encrypt(message) : std::string(message);
    auto& writer = GetWriter();
    writer << LocalTime("yyyy-MM-dd HH:mm:ss :fff") << '\t' << logType << "\t\n" << text << '\n';
    if (_autoFlush) writer.flush();
    if (writer) return;
    CloseWriter();  // the next record opens the file again
    throw std::runtime_error("cannot write " + _currentSaveFilePath);
  });
}

std::shared_ptr<void> LoggerManager::StartEncrypt() {
  const Engine::WeakRef<LoggerManager> manager = Instance();
  ++manager->_encryptScopes;
  return {nullptr, [manager](void*) {
            if (manager) --manager->_encryptScopes;
          }};
}

std::string LoggerManager::Encrypt(std::string_view source) const {
  if (!_crypter) throw std::runtime_error("Logger.crypter == null");  // must not be written unencrypted
  return "#$" + _crypter->EncryptBase64(source);
}

// ---- Encryption key

const std::string& CryptoSetting::Key() {
  UpdateKey(false);
  return _keyCache;
}

void CryptoSetting::UpdateKey(bool force) {
  if (!force && !_keyCache.empty()) return;
  const auto toUpper = [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; };
  std::string text;
  for (size_t i = 0; i < Hunks.size(); ++i) {
    std::string piece = Hunks[i];
    if (i % 3 == 0) std::ranges::transform(piece, piece.begin(), toUpper);
    text = i % 2 ? text + piece : piece + text;
  }
  _keyCache = MD5Crypt::MD5Hex(text);
}

AESCrypt CryptoSetting::CreateAESCrypt() {
  const std::string key = Utility::HexToByteArray(Key());
  return AESCrypt(KeySize, Mode, Padding, key, key);
}

void LoggerSetupper::OnAwake() {
  if (_dontDestroy) StayBeyondScene();
  LoggerManager& manager = LoggerManager::Instance();
  if (!manager.Crypter() && !_cryptSetting.Hunks.empty()) manager.SetCrypter(_cryptSetting.CreateAESCrypt());
}

void SimpleLogger::Log(std::string_view message) {
  const auto now = TimeUtility::ConvertUTCToJST(Engine::Time::UtcNow());
  const std::string time = TimeUtility::ChangeDateTimeToString(now, "yyyy-MM-dd HH:mm:ss");
  Engine::Log::Info(fmt::format("=== {} ===\n{}", time, message));
}

REGISTER_COMPONENT(LoggerManager);
REGISTER_COMPONENT(LoggerSetupper);

}  // namespace QNKit
