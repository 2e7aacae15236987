#include "engine/base/Log.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <unordered_map>

#include "engine/base/LogAlways.h"
#include "engine/base/Ownership.h"
#include "engine/base/SelfReportingError.h"
#include "engine/base/Strings.h"

namespace Engine {
namespace {

using Steady = std::chrono::steady_clock;

struct State {
  std::recursive_mutex lock;  // recursive, since a handler may log
  std::vector<std::weak_ptr<Log::Handler>> handlers;
  bool handling = false;
  std::unordered_map<std::string, Steady::time_point> throttled;
};

State& GetState() {
  static auto* const state = new State;  // never destroyed, since other static destructors may log
  return *state;
}

/// Opens /dev/null for standard files that the parent process has closed. Otherwise the next opened file would get the
/// number of stderr, and log entries would be written into it.
__attribute__((constructor(101))) void OpenStandardFiles() {
  for (const int file : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
    if (fcntl(file, F_GETFD) < 0) open("/dev/null", O_RDWR);  // gets the lowest free number, which is `file`
  }
}

std::atomic<LogLevel> minimumLevel{LogLevel::Info};
std::atomic<bool> console{true};

void Print(const LogEntry& entry) {
  constexpr const char* NAMES[] = {"info", "warning", "error"};
  std::string line = std::string("[") + NAMES[int(entry.Level)] + "] " + std::string(entry.Text);
  if (!entry.Owner.empty()) line.append(" (").append(entry.Owner) += ')';
  line += '\n';
  std::fwrite(line.data(), 1, line.size(), stderr);  // in one call, so that lines of several processes don't mix
}

// ---- Breadcrumbs: in plain arrays, which a signal handler can read

constexpr size_t CRUMBS = 64, CRUMB_SIZE = 256;
char crumbs[CRUMBS][CRUMB_SIZE];
std::atomic<size_t> crumbCount{0};
char crashFile[1024];

void WriteAll(int file, const char* text, size_t size) {
  while (size > 0) {
    const ssize_t done = write(file, text, size);
    if (done <= 0) return;
    text += done;
    size -= done;
  }
}

void WriteCrumbs(int file, const char* signalName) {
  WriteAll(file, "[crash] ", 8);
  WriteAll(file, signalName, std::strlen(signalName));
  WriteAll(file, "\n", 1);
  const size_t count = crumbCount;
  for (size_t i = count > CRUMBS ? count - CRUMBS : 0; i < count; ++i) {
    const char* crumb = crumbs[i % CRUMBS];
    WriteAll(file, "  ", 2);
    WriteAll(file, crumb, strnlen(crumb, CRUMB_SIZE));
    WriteAll(file, "\n", 1);
  }
}

/// Signal handler. Calls only async-signal-safe functions.
void OnCrash(int signal) {
  std::signal(signal, SIG_DFL);  // restores the default; SA_RESETHAND wouldn't if a library's handler called OnCrash()
  const char* name = signal == SIGSEGV   ? "bad memory access"
                     : signal == SIGABRT ? "aborted"
                     : signal == SIGFPE  ? "bad arithmetic"
                                         : "bad instruction or address";
  WriteCrumbs(STDERR_FILENO, name);
  if (crashFile[0]) {
    const int file = open(crashFile, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file >= 0) WriteCrumbs(file, name), close(file);
  }
  raise(signal);  // ends the program with the default action
}

void Dispatch(const LogEntry& entry) {
  auto& state = GetState();
  const std::lock_guard guard(state.lock);
  if (console) Print(entry);
  if (state.handling) return;
  state.handling = true;
  for (size_t i = 0; i < state.handlers.size(); ++i) {
    const auto handler = state.handlers[i].lock();
    if (!handler) continue;
    try {
      (*handler)(entry);
    } catch (const std::exception& e) {
      Print({LogLevel::Error, e.what(), "a log handler"});
    }
  }
  std::erase_if(state.handlers, [](auto& handler) { return handler.expired(); });
  state.handling = false;
}

}  // namespace

void Log::Write(LogLevel level, std::string_view text, std::string_view owner) {
  if (level >= minimumLevel) Dispatch({level, text, owner});
}

void LogAlways(std::string_view text) { Dispatch({LogLevel::Info, text, {}}); }

void Log::WriteThrottled(LogLevel level, std::string_view text, std::string_view owner) {
  constexpr auto INTERVAL = std::chrono::seconds(1);
  if (level < minimumLevel) return;
  auto& state = GetState();
  const std::lock_guard guard(state.lock);
  const auto now = Steady::now();
  std::string key = std::string(owner).append(1, '\0').append(text);
  if (const auto last = state.throttled.find(key); last != state.throttled.end() && now - last->second < INTERVAL)
    return;
  std::erase_if(state.throttled, [&](auto& entry) { return now - entry.second >= INTERVAL; });
  state.throttled.emplace(std::move(key), now);
  Write(level, text, owner);
}

void Log::Unhandled(const std::exception_ptr& error, std::string_view owner) {
  try {
    std::rethrow_exception(error);
  } catch (const CancelledError&) {
  } catch (const SelfReportingError& e) {
    e.Report();
  } catch (const std::exception& e) {
    WriteThrottled(LogLevel::Error, e.what(), owner);
  } catch (...) {
    WriteThrottled(LogLevel::Error, "unknown error", owner);
  }
}

void Log::SetLevel(LogLevel minimum) { minimumLevel = minimum; }

void Log::SetConsole(bool on) { console = on; }

std::shared_ptr<void> Log::Listen(Handler handler) {
  auto& state = GetState();
  const std::lock_guard guard(state.lock);
  auto stored = std::make_shared<Handler>(std::move(handler));
  state.handlers.push_back(stored);
  // Releasing the handle waits until no thread runs the handler.
  return {stored.get(), [stored](void*) mutable {
            const std::lock_guard last(GetState().lock);
            stored.reset();
          }};
}

void Log::Breadcrumb(std::string_view name, const OrderedMap<std::string>& details) {
  std::string line = Strings::OneLine(name);
  for (auto& [key, value] : details) line += ' ' + Strings::OneLine(key) + '=' + Strings::OneLine(value);
  const std::lock_guard guard(GetState().lock);
  char* const crumb = crumbs[crumbCount % CRUMBS];
  std::strncpy(crumb, line.c_str(), CRUMB_SIZE - 1);
  ++crumbCount;
}

void Log::CatchCrashes(const std::string& file) {
  std::strncpy(crashFile, file.c_str(), sizeof crashFile - 1);
  static char stack[1 << 16];  // stack for the signal handler after a stack overflow
  const stack_t spare{stack, 0, sizeof stack};
  sigaltstack(&spare, nullptr);
  struct sigaction action {};
  action.sa_handler = OnCrash;
  action.sa_flags = SA_ONSTACK;
  for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS}) sigaction(signal, &action, nullptr);
}

}  // namespace Engine
