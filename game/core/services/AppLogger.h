#pragma once
#include <mutex>

#include "game/core/services/Logger.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// The log that stays on the device: a file for each day, the last five of them. The support mail sends them. Once it
/// has woken, the console shows errors only.
class AppLogger final : public QNKit::ComponentSingleton<AppLogger>, public ILogger {
 public:
  static constexpr size_t SAVE_FILE_NUM = 5;

  AppLogger();
  ~AppLogger() override;
  using ILogger::Error;

  /// The message, and where it came from as far as that is known.
  void Exception(std::exception_ptr error, const Owner* context = nullptr) override;
  /// Closes the file. The next line opens it again.
  void StopLog();

  /// All log files in one, packed and enciphered for the support desk. None if there is nothing to pack or it fails.
  std::optional<std::string> CreateAttachmentLogFile(const std::string& userId);
  std::vector<std::string> LogFiles() const;  // the oldest first

 protected:
  void OnAwake() override;
  void WriteDebug(const std::string& text) override;
  void WriteInfo(const std::string&) override {}
  void WriteError(const std::string& text) override;

 private:
  void DeleteSaveFiles();
  void WriteSystemInfo();
  void InternalLog(std::string_view tag, std::string_view message);

  ILogger& _console = Logger::GetLogger(LoggerType::AppLogger);
  std::string _folder;
  std::recursive_mutex _lock;  // what follows is written from any thread
  int _file = -1;
  int _today = 0;  // the day of the open file, as 20240105
  std::string _line;
};

/// 3725 MB read "3.638 GB".
std::string GetBytesReadable(uint64_t bytes);

}  // namespace Halvo
