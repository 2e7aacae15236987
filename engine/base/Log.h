#pragma once
// The program's log. All functions are thread-safe.
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Values.h"

namespace Engine {

enum class LogLevel { Info, Warning, Error };

struct LogEntry {
  LogLevel Level;
  std::string_view Text;
  std::string_view Owner;  // path of the node that the entry is about; may be empty
};

/// Entries go to stderr and to all handlers.
class Log {
 public:
  using Handler = std::function<void(const LogEntry&)>;

  static void Write(LogLevel level, std::string_view text, std::string_view owner = {});
  static void Info(std::string_view text, std::string_view owner = {}) { Write(LogLevel::Info, text, owner); }
  static void Warning(std::string_view text, std::string_view owner = {}) { Write(LogLevel::Warning, text, owner); }
  static void Error(std::string_view text, std::string_view owner = {}) { Write(LogLevel::Error, text, owner); }

  /// Drops the entry if the same text with the same owner was logged less than a second ago. For code that runs every
  /// frame.
  static void WriteThrottled(LogLevel level, std::string_view text, std::string_view owner = {});
  /// Logs an exception that nobody caught, at most once a second. Ignores CancelledError. A SelfReportingError reports
  /// itself instead.
  static void Unhandled(const std::exception_ptr& error, std::string_view owner = {});

  /// Drops entries below this level. The default is Info.
  static void SetLevel(LogLevel minimum);
  static void SetConsole(bool on);
  /// Calls the handler for each entry until the returned handle is released. What a handler logs itself reaches only
  /// stderr.
  [[nodiscard]] static std::shared_ptr<void> Listen(Handler handler);

  /// Remembers a recent action in memory. The last 64 are written out if the program crashes.
  static void Breadcrumb(std::string_view name, const OrderedMap<std::string>& details = {});
  /// From now on a crash writes the breadcrumbs to stderr and, unless `file` is empty, to that file.
  static void CatchCrashes(const std::string& file = {});
};

}  // namespace Engine
