#pragma once
#include <fstream>

#include "game/foundation/qnkit/AESCrypt.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

enum class SaveFileDirectoryType { PersistentDataPath, TemporaryCachePath, PrivateDocumentPath };

/// Log file of the game. Starts a new file each day and deletes the oldest ones.
class LoggerManager final : public ComponentSingleton<LoggerManager> {
 public:
  void Describe(auto& field) {
    ComponentSingleton::Describe(field);
    field("saveFilePath", _saveFilePath);
    field("saveDirectoryType", _saveDirectoryType);
    field("dailyRotate", _dailyRotate);
    field("maxArchiveFile", _maxArchiveFile);
    field("autoFlush", _autoFlush);
  }

  /// Writes a record. If that fails, the record is lost and an error appears in the engine's log.
  void LogFormat(std::string_view logType, std::string_view message);

  std::string MakeFilePath() const;
  static std::string MakeBasePath(SaveFileDirectoryType type);
  /// Returns all files in the log's folder, newest first unless `isAsc` is set.
  std::vector<std::string> GetLogFilePaths(bool isAsc = false) const;
  void CloseWriter() { _writer.close(); }
  bool AutoFlush() const { return _autoFlush; }
  void SetAutoFlush(bool isOn) {
    _autoFlush = isOn;
    if (isOn) _writer.flush();
  }

  const std::optional<AESCrypt>& Crypter() const { return _crypter; }
  void SetCrypter(AESCrypt crypter) { _crypter = std::move(crypter); }
  bool EnableEncrypt() const { return _encryptScopes > 0; }
  /// Encrypts messages until all returned handles are released.
  [[nodiscard]] static std::shared_ptr<void> StartEncrypt();

 private:
  void OnAwake() override;
  void OnPause(bool) override { CloseWriter(); }
  void OnQuit() override { CloseWriter(); }
  std::ofstream& GetWriter();
  std::string Encrypt(std::string_view source) const;

  std::string _saveFilePath = "logs/app_log";
  SaveFileDirectoryType _saveDirectoryType = SaveFileDirectoryType::PrivateDocumentPath;
  bool _dailyRotate = true, _autoFlush = true;
  int _maxArchiveFile = 7;

  std::string _currentSaveFilePath;
  std::ofstream _writer;
  std::optional<AESCrypt> _crypter;
  int _encryptScopes = 0;
};

/// Encryption of the log. The key is built from parts that are set in the layout.
class CryptoSetting {
 public:
  std::vector<std::string> Hunks;
  int KeySize = 128;
  CipherMode Mode = CipherMode::CBC;
  PaddingMode Padding = PaddingMode::PKCS7;

  /// Returns 32 hexadecimal digits.
  const std::string& Key();
  void UpdateKey(bool force);
  AESCrypt CreateAESCrypt();

 private:
  std::string _keyCache;
};

/// Sets the log's encryption when it wakes, if there is a key.
class LoggerSetupper final : public ComponentSingleton<LoggerSetupper> {
 public:
  void Describe(auto& field) {
    ComponentSingleton::Describe(field);
    field("hunks", _cryptSetting.Hunks);
    field("keySize", _cryptSetting.KeySize);
    field("mode", _cryptSetting.Mode);
    field("padding", _cryptSetting.Padding);
    field("dontDestroy", _dontDestroy);
  }

 private:
  void OnAwake() override;

  CryptoSetting _cryptSetting;
  bool _dontDestroy = false;
};

/// Logs messages with the time in Japan.
class SimpleLogger final : public ComponentSingleton<SimpleLogger> {
 public:
  static void Log(std::string_view message);
};

}  // namespace QNKit
