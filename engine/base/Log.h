#pragma once
// What the program has to say about itself, from any thread.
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
  std::string_view Owner;  // the path of the node it is about, or nothing
};

/// Entries go to the standard error output and to all handlers, one after the other.
class Log {
 public:
  using Handler = std::function<void(const LogEntry&)>;

  static void Write(LogLevel level, std::string_view text, std::string_view owner = {});
  static void Info(std::string_view text, std::string_view owner = {}) { Write(LogLevel::Info, text, owner); }
  static void Warning(std::string_view text, std::string_view owner = {}) { Write(LogLevel::Warning, text, owner); }
  static void Error(std::string_view text, std::string_view owner = {}) { Write(LogLevel::Error, text, owner); }

  /// For what the frame loop may meet in every frame: the same text about the same owner at most once a second.
  static void WriteThrottled(LogLevel level, std::string_view text, std::string_view owner = {});
  /// An error that nobody handled, with the same limit. A cancellation is none.
  static void Unhandled(const std::exception_ptr& error, std::string_view owner = {});

  /// Entries below this level are dropped. Everything counts at first.
  static void SetLevel(LogLevel least);
  static void SetConsole(bool on);
  /// Hears all entries until the returned handle is dropped. What it logs itself reaches only the console.
  [[nodiscard]] static std::shared_ptr<void> Listen(Handler handler);

  /// What was done last. Kept in memory and written out only when the program crashes.
  static void Breadcrumb(std::string_view name, const OrderedMap<std::string>& details = {});
  /// From now on a crash leaves the breadcrumbs on the console and, if it has a name, in this file.
  static void CatchCrashes(const std::string& file = {});
};

}  // namespace Engine
