#pragma once
#include <fstream>

#include "game/foundation/qnkit/AESCrypt.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

enum class SaveFileDirectoryType { PersistentDataPath, TemporaryCachePath, PrivateDocumentPath };

/// Writes a log of its own, a file for each day, and keeps the newest ones.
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

  /// Never fails: a record that cannot be written is lost, and the console tells.
  void LogFormat(std::string_view logType, std::string_view message);

  std::string MakeFilePath() const;
  static std::string MakeBasePath(SaveFileDirectoryType type);
  /// All files beside the log, the newest first.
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
  /// Messages are enciphered until all handles that this gave are dropped.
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

/// The cipher of the log, from pieces of a key that the deployment supplies.
class CryptoSetting {
 public:
  std::vector<std::string> Hunks;
  int KeySize = 128;
  CipherMode Mode = CipherMode::CBC;
  PaddingMode Padding = PaddingMode::PKCS7;

  /// 32 digits, made once.
  const std::string& Key();
  void UpdateKey(bool force);
  AESCrypt CreateAESCrypt();

 private:
  std::string _keyCache;
};

/// Gives the log its cipher when it wakes, if there is a key.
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

/// Writes messages to the console with Japan's time above them.
class SimpleLogger final : public ComponentSingleton<SimpleLogger> {
 public:
  static void Log(std::string_view message);
};

}  // namespace QNKit
