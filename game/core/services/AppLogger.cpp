#include "game/core/services/AppLogger.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>
#include <zlib.h>

#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"

namespace Halvo {
namespace {

std::string FileOf(int day) { return StringUtility::join("yr", day, ".txt"); }

std::string Message(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown";
  }
}

}  // namespace

AppLogger::AppLogger() = default;
AppLogger::~AppLogger() { StopLog(); }

void AppLogger::OnAwake() {
  Engine::Log::SetLevel(LogLevel::Error);
  _folder = Device::Current().PathOf(Device::Folder::Private) + "/logs";
  Files::MakeFolder(_folder);
  DeleteSaveFiles();
  WriteSystemInfo();
}

std::vector<std::string> AppLogger::LogFiles() const {
  std::vector<std::string> files;
  for (auto& name : Files::List(_folder, "*.txt")) files.push_back(_folder + "/" + name);
  return files;
}

void AppLogger::DeleteSaveFiles() {
  const auto files = LogFiles();
  for (size_t i = 0; i + SAVE_FILE_NUM < files.size(); ++i) {
    try {
      Files::Remove(files[i]);
    } catch (const FileError&) {
      // files that can't be removed are kept
    }
  }
}

void AppLogger::WriteDebug(const std::string& text) {
  _console.Debug(text);
  InternalLog("[Debug]", text);
}

void AppLogger::WriteError(const std::string& text) {
  _console.Error(text);
  InternalLog("[Error]", text);
}

void AppLogger::Exception(std::exception_ptr error, const Owner* context) {
  _console.Exception(error, context);
  InternalLog("[Exception]", Message(error));
  InternalLog("[Exception]", context ? context->DebugName() : "");
}

void AppLogger::InternalLog(std::string_view tag, std::string_view message) {
  std::lock_guard hold(_lock);
  const auto now = Time::Split(Time::ToLocal(Time::UtcNow()));
  const int today = (now.Year * 100 + now.Month) * 100 + now.Day;
  if (_file < 0 || today != _today) {
    StopLog();
    _today = today;
    _file = open((_folder + "/" + FileOf(today)).c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
  }
  _line.clear();
  fmt::format_to(std::back_inserter(_line), "[{:04}/{:02}/{:02} {:02}:{:02}:{:02}.{:03}]{}{}\n", now.Year, now.Month,
                 now.Day, now.Hour, now.Minute, now.Second, now.Millisecond, tag, message);
  if (_file < 0 || write(_file, _line.data(), _line.size()) != ssize_t(_line.size())) {
    Engine::Log::WriteThrottled(LogLevel::Error, "could not write to the application log");
  }
}

void AppLogger::StopLog() {
  std::lock_guard hold(_lock);
  if (_file >= 0) close(std::exchange(_file, -1));
}

// ---- system information for the support desk

std::string GetBytesReadable(uint64_t bytes) {
  if (bytes < 1024) return std::to_string(bytes) + " B";
  static constexpr std::array UNITS{"KB", "MB", "GB", "TB", "PB", "EB"};
  size_t unit = 0;
  while (unit + 1 < UNITS.size() && bytes >> (10 * (unit + 2))) ++unit;
  std::string number = Format::F(double(bytes >> (10 * unit)) / 1024, 3);
  number.resize(number.find_last_not_of('0') + 1);
  if (number.ends_with('.')) number.pop_back();
  return number + " " + UNITS[unit];
}

void AppLogger::WriteSystemInfo() {
  const SystemInfo facts = Device::Current().GetSystemInfo();
  const ScreenInfo screen = Device::Current().Screen();
#ifdef NDEBUG
  constexpr bool DEBUG_BUILD = false;
#else
  constexpr bool DEBUG_BUILD = true;
#endif
  const auto turned = [&]() -> std::string {
    switch (Device::Current().ScreenOrientation()) {
      case Orientation::Portrait: return "Portrait";
      case Orientation::PortraitUpsideDown: return "PortraitUpsideDown";
      case Orientation::LandscapeLeft: return "LandscapeLeft";
      case Orientation::LandscapeRight: return "LandscapeRight";
      default: return "AutoRotation";
    }
  };
  Debug("---- Application ----");
  Debug("[App ver]", facts.AppVersion);
  Debug("---- SystemInfo ----");
  Debug(" << System >> ");
  Debug("[Operating System] ", facts.System);
  Debug("[Device Name] ", facts.Name);
  Debug("[Device Type] ", facts.Type);
  Debug("[Device Model] ", facts.Model);
  Debug("[CPU Type] ", facts.Processor);
  Debug("[CPU Count] ", facts.ProcessorCount);
  Debug("[System Memory] ", GetBytesReadable(facts.Memory));
  Debug(" << Engine >> ");
  Debug("[Version] ", facts.AppVersion);
  Debug("[Debug] ", DEBUG_BUILD);
  Debug("[Platform] ", "Linux");
  Debug(" << Display >> ");
  Debug("[Resolution] ", screen.Width, "x", screen.Height);
  Debug("[DPI] ", screen.Dpi);
  Debug("[Fullscreen] ", screen.FullScreen);
  Debug("[Orientation] ", turned());
  Debug(" << Runtime >> ");
  Debug("[Quality Level] ", "Default (0)");
  Debug(" << Graphics >> ");
  Debug("[Device Name] ", facts.Graphics);
  Debug("[Device Vendor] ", facts.GraphicsVendor);
  Debug("[Device Version] ", facts.GraphicsVersion);
  Debug("[Max Tex Size] ", facts.LargestTexture);
  // Every OpenGL ES 3.0 device supports textures of any size without extensions.
  Debug("[NPOT Support] ", "Full");
  Debug("[3D Textures] ", true);
  Debug("[Compute Shaders] ", false);
  Debug("[Image Effects] ", true);
  Debug("[Cubemaps] ", true);
  Debug("[Shadows] ", false);
  Debug("[Sparse Textures] ", false);
  Debug("--------");
}

// ---- encrypted archive for the support desk

namespace {

std::string Gzip(std::string_view text) {
  z_stream stream{};
  constexpr int GZIP = 15 + 16;
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZIP, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::runtime_error("not enough memory to compress the log");
  }
  std::string packed(deflateBound(&stream, text.size()), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
  stream.avail_in = uInt(text.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  const int result = deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  if (result != Z_STREAM_END) throw std::runtime_error("could not compress the log");
  return packed;
}

std::string RandomFileName() {
  constexpr std::string_view SIGNS = "abcdefghijklmnopqrstuvwxyz0123456789";
  std::string name(12, '.');  // eight characters, a dot and three characters
  for (size_t i = 0; i < name.size(); ++i) {
    if (i != 8) name[i] = SIGNS[size_t(Random::Between(0, int(SIGNS.size()) - 1))];
  }
  return name;
}

/// Turns the player id, which comes from the server, into a file name without path separators.
std::string AsFileName(std::string id) {
  for (char& c : id) {
    if (c == '/' || c == '\\' || static_cast<unsigned char>(c) < ' ') c = '_';
  }
  return id.empty() ? "unknown_user_id" : id;
}

}  // namespace

std::optional<std::string> AppLogger::CreateAttachmentLogFile(const std::string& userId) {
  const auto files = LogFiles();
  if (files.empty()) return std::nullopt;
  const std::string path = StringUtility::join(Device::Current().PathOf(Device::Folder::Cache), "/logs/",
                                               AsFileName(userId), "_", RandomFileName(), ".gz");
  StopLog();
  try {
    std::string text;
    for (auto& file : files) text += Files::Read(file).value_or("");
    Files::Write(path, Gzip(StringUtility::Encrypt(text)));
    return path;
  } catch (const std::exception& e) {
    Engine::Log::Error(StringUtility::join("pack.exception : ", e.what()));
    return std::nullopt;
  }
}

}  // namespace Halvo
