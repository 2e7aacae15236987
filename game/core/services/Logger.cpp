#include "game/core/services/Logger.h"

#include <bitset>

namespace Halvo {
namespace {

class ConsoleLogger : public ILogger {
 public:
  void Exception(std::exception_ptr error, const Owner* context) override { Log::Exception(std::move(error), context); }

 protected:
  void WriteDebug(const std::string& text) override { Log::Debug(text); }
  void WriteInfo(const std::string& text) override { Log::Info(text); }
  void WriteError(const std::string& text) override { Log::Error(text); }
};

class NoopLogger : public ConsoleLogger {
  void WriteDebug(const std::string&) override {}
  void WriteInfo(const std::string&) override {}
};

std::bitset<size_t(LoggerType::CoreContentBinaryLoader) + 1> off;

void Switch(const std::vector<LoggerType>& types, bool silent) {
  for (const LoggerType type : types) off[size_t(type)] = silent;
}

}  // namespace

ILogger& Logger::GetLogger(LoggerType type) {
  static ConsoleLogger console;
  static NoopLogger silent;
  return off[size_t(type)] ? silent : console;
}

void Logger::Initialize(const std::vector<LoggerType>& enabled) {
  auto others = decltype(off)().set();
  for (const LoggerType type : enabled) others[size_t(type)] = false;
  off |= others;
}

void Logger::Enable(const std::vector<LoggerType>& types) { Switch(types, false); }
void Logger::Disable(const std::vector<LoggerType>& types) { Switch(types, true); }

}  // namespace Halvo
