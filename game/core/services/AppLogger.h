#pragma once
#include <mutex>

#include "game/core/services/Logger.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Log files on the device, which a support mail can include: one for each day, of which the last five are kept. Once
/// this log exists, the console shows only errors.
class AppLogger final : public QNKit::ComponentSingleton<AppLogger>, public ILogger {
 public:
  static constexpr size_t SAVE_FILE_NUM = 5;

  AppLogger();
  ~AppLogger() override;
  using ILogger::Error;

  /// Logs the error's message and the name of `context`, if there is one.
  void Exception(std::exception_ptr error, const Owner* context = nullptr) override;
  /// Closes the file. The next message opens it again.
  void StopLog();

  /// Packs all log files into one encrypted archive and returns its path. Returns none if there are no log files or
  /// packing fails.
  std::optional<std::string> CreateAttachmentLogFile(const std::string& userId);
  std::vector<std::string> LogFiles() const;  // oldest first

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
  std::recursive_mutex _lock;  // guards the fields below, since any thread can log
  int _file = -1;
  int _today = 0;  // date of the open file, for example 20240105
  std::string _line;
};

/// Formats a size in bytes, for example as "3.638 GB".
std::string GetBytesReadable(uint64_t bytes);

}  // namespace Halvo
