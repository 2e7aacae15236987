#include "engine/device/LocalDevice.h"

#include <fmt/format.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <ctime>
#include <thread>

#include "engine/async/Loop.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/LogAlways.h"
#include "engine/base/Strings.h"
#include "engine/data/JsonSerialization.h"
#include "engine/device/MailFile.h"

namespace Engine {
namespace {

const std::string UNKNOWN = "unknown";

/// Finds a value in a file with lines like "name: value" or NAME="value".
std::string FindEntry(const std::string& file, std::string_view name, char separator) {
  const std::string text = Files::Read(file).value_or("");
  for (auto line : Strings::Split(text, '\n')) {
    const size_t end = line.find(separator);
    if (end == line.npos || Strings::Trim(line.substr(0, end)) != name) continue;
    line = Strings::Trim(line.substr(end + 1));
    if (line.size() > 1 && line.starts_with('"')) line = line.substr(1, line.size() - 2);
    return std::string(line);
  }
  return UNKNOWN;
}

std::string FirstLine(const std::string& file) {
  const std::string text = Files::Exists(file) ? Files::Read(file).value_or("") : "";
  const auto line = Strings::Trim(Strings::Split(text, '\n')[0]);
  return line.empty() ? UNKNOWN : std::string(line);
}

/// Starts a program that continues after this one ends. Returns false if it can't be started. Unlike fork(), this
/// doesn't copy the tables of the whole memory, which takes longer than a frame.
bool Launch(std::string program, std::string argument) {
  posix_spawnattr_t settings;
  posix_spawnattr_init(&settings);
  posix_spawnattr_setflags(&settings, POSIX_SPAWN_SETSID);
  char* const words[]{program.data(), argument.data(), nullptr};
  pid_t child = 0;
  const bool started = posix_spawnp(&child, program.c_str(), nullptr, &settings, words, environ) == 0;
  posix_spawnattr_destroy(&settings);
  if (started) std::thread([child] { waitpid(child, nullptr, 0); }).detach();  // the system keeps its result until then
  return started;
}

/// Returns whether an untrusted address is safe to pass to another program.
bool IsAllowedAddress(std::string_view address) {
  constexpr std::string_view SCHEMES[] = {"https://", "http://", "mailto:"};
  const bool clean = std::ranges::none_of(address, [](char c) { return static_cast<unsigned char>(c) <= ' '; });
  return clean && std::ranges::any_of(SCHEMES, [&](auto scheme) { return address.starts_with(scheme); });
}

template <class F> AsyncResult<std::string> ToResult(F make) {
  AsyncResult<std::string> result;
  try {
    result(make());
  } catch (...) {
    result.TryFail(std::current_exception());
  }
  return result;
}

/// JSON format of a notification.
struct StoredNotification : Notification {
  void Describe(auto& field) {
    int64_t at = Time::ToMilliseconds(At);
    field("code", Code);
    field("at", at);
    field("title", Title);
    field("body", Body);
    field("channel", Channel);
    field("icon", Icon);
    At = Time::FromMilliseconds(at);
  }
};

}  // namespace

WindowPort& WindowPort::Instance() {
  static WindowPort port;
  return port;
}

LocalDevice::LocalDevice(DeviceSettings settings) : _settings(std::move(settings)) {
  while (_settings.Root.size() > 1 && _settings.Root.ends_with('/')) _settings.Root.pop_back();
  if (_settings.Root.empty()) throw std::logic_error("the device settings have no root folder");
  for (auto& service : _services) service = std::make_shared<PlatformService>();
}

// ---- Screen

ScreenInfo LocalDevice::Screen() {
  const auto& window = WindowPort::Instance();
  const auto& insets = _settings.Insets;
  const Box safe{insets.Left, insets.Bottom, std::max(0.f, float(window.Width) - insets.Left - insets.Right),
                 std::max(0.f, float(window.Height) - insets.Top - insets.Bottom)};
  return {window.Width, window.Height, _settings.Dpi > 0 ? _settings.Dpi : window.Dpi, safe, window.FullScreen};
}

void LocalDevice::SetResolution(int width, int height, bool fullScreen) {
  auto& window = WindowPort::Instance();
  if ((width < height) != (window.Width < window.Height)) std::swap(width, height);  // the window can't be rotated
  window.Width = width;
  window.Height = height;
  window.FullScreen = fullScreen;
  if (window.Resize) window.Resize(width, height, fullScreen);
}

void LocalDevice::StayAwake(bool on) {
  if (WindowPort::Instance().StayAwake) WindowPort::Instance().StayAwake(on);
}

// ---- System information

SystemInfo LocalDevice::GetSystemInfo() {
  const auto& window = WindowPort::Instance();
  SystemInfo info;
  utsname system{};
  const bool named = uname(&system) == 0;
  info.AppVersion = _settings.AppVersion;
  info.System = fmt::format("{} ({} {}) / API-{}", FindEntry("/etc/os-release", "PRETTY_NAME", '='),
                            named ? system.sysname : "", named ? system.release : "", _settings.ApiLevel);
  info.Name = named ? system.nodename : UNKNOWN;
  info.Type = "Desktop";
  info.Model = _settings.Model.empty() ? FirstLine("/sys/devices/virtual/dmi/id/product_name") : _settings.Model;
  info.Processor = FindEntry("/proc/cpuinfo", "model name", ':');
  info.ProcessorCount = int(std::thread::hardware_concurrency());
  const long pages = sysconf(_SC_PHYS_PAGES), size = sysconf(_SC_PAGESIZE);
  if (_settings.Memory) info.Memory = _settings.Memory << 20;
  else if (pages > 0 && size > 0) info.Memory = uint64_t(pages) * uint64_t(size);
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  info.TimeZone = localtime_r(&now, &local) && local.tm_zone ? local.tm_zone : UNKNOWN;
  info.ApiLevel = _settings.ApiLevel;
  info.Graphics = window.Graphics;
  info.GraphicsVendor = window.GraphicsVendor;
  info.GraphicsVersion = window.GraphicsVersion;
  info.LargestTexture = window.LargestTexture;
  return info;
}

std::optional<uint64_t> LocalDevice::FreeSpace() {
  return _settings.Space ? _settings.Space << 20 : Files::FreeSpace(PathOf(Folder::Cache));
}

std::string LocalDevice::PathOf(Folder folder) {
  if (folder == Folder::Packaged) return _settings.Packaged;
  constexpr const char* NAMES[] = {"/private", "/persistent", "/cache"};
  const std::string path = _settings.Root + NAMES[size_t(folder)];
  if (!Files::Exists(path)) {
    Files::MakeFolder(path);
    if (folder == Folder::Private) chmod(path.c_str(), 0700);
  }
  return path;
}

void LocalDevice::ClearOutdatedCache(std::string_view folder, const std::string& version) {
  const std::string path = PathOf(Folder::Cache).append("/").append(folder), note = path + "/version";
  if (Files::Read(note) == version) return;
  Files::Remove(path);
  Files::Write(note, version);
}

// ---- Other programs

std::string LocalDevice::ClipboardText() {
  return WindowPort::Instance().GetClipboardText ? WindowPort::Instance().GetClipboardText() : _clipboard;
}

void LocalDevice::SetClipboardText(const std::string& text) {
  _clipboard = text;
  if (WindowPort::Instance().SetClipboardText) WindowPort::Instance().SetClipboardText(text);
}

bool LocalDevice::OpenUrl(const std::string& address) {
  const bool opened = CanOpenUrl(address) && Launch(_settings.Opener, address);
  if (!opened) LogAlways("local device: can't open " + Strings::OneLine(address));
  return opened;
}

bool LocalDevice::CanOpenUrl(const std::string& address) {
  return !_settings.Opener.empty() && IsAllowedAddress(address);
}

std::string LocalDevice::NewFile(const std::string& folder, const std::string& end) const {
  const auto t = Time::Split(Time::ToLocal(Time::UtcNow()));
  const std::string start = fmt::format("{}/{}/{:04}{:02}{:02}-{:02}{:02}{:02}", _settings.Root, folder, t.Year,
                                        t.Month, t.Day, t.Hour, t.Minute, t.Second);
  std::string path = start + end;
  for (int i = 2; Files::Exists(path); ++i) path = fmt::format("{}-{}{}", start, i, end);
  return path;
}

AsyncResult<std::string> LocalDevice::SaveToAlbum(const std::string& name, const Bytes& png) {
  return ToResult([&] {
    if (!Files::IsSafePath(name)) throw DeviceError("invalid picture name: " + Strings::OneLine(name));
    const std::string path = _settings.Root + "/pictures/" + name;
    Files::Write(path, png);
    LogAlways("local device: saved the picture as " + path);
    return path;
  });
}

AsyncResult<std::string> LocalDevice::Share(const std::string& text, const std::string& pictureFile) {
  return ToResult([&] {
    const auto picture = pictureFile.empty() ? std::nullopt : Files::Read(pictureFile);
    if (!picture && !pictureFile.empty()) throw DeviceError("there is no picture " + pictureFile);
    const std::string path = NewFile("shared", ".txt");
    Files::Write(path, text);
    if (picture) Files::Write(path.substr(0, path.size() - 4) + ".png", *picture);
    LogAlways("local device: shares nothing, but saved the text as " + path);
    return path;
  });
}

AsyncResult<std::string> LocalDevice::Send(const Mail& mail) {
  return ToResult([&] {
    if (!CanMail()) throw DeviceError("there is no mail program");
    const std::string path = NewFile("outbox", ".eml");
    Files::Write(path, ToMailFile(mail, Time::UtcNow()));
    LogAlways("local device: sends nothing, but saved the mail as " + path);
    return path;
  });
}

// ---- Notifications

void LocalDevice::StoreSchedule(const std::vector<Notification>& schedule) {
  std::vector<StoredNotification> stored;
  for (auto& one : schedule) stored.push_back({one});
  Files::Write(PathOf(Folder::Private) + "/notifications.json", ToJson(stored));
}

std::vector<Notification> LocalDevice::Scheduled() {
  std::vector<StoredNotification> stored;
  if (auto text = Files::Read(PathOf(Folder::Private) + "/notifications.json")) {
    try {
      stored = FromJson<std::vector<StoredNotification>>(std::move(*text));
    } catch (const JsonError& e) {
      Log::Warning(std::string("the schedule of notifications is damaged and will be ignored: ") + e.what());
    }
  }
  std::erase_if(stored, [now = Time::UtcNow()](auto& one) { return one.At <= now; });
  return {stored.begin(), stored.end()};
}

void LocalDevice::Schedule(const Notification& notification) {
  auto schedule = Scheduled();
  std::erase_if(schedule, [&](auto& one) { return one.Code == notification.Code; });
  schedule.push_back(notification);
  StoreSchedule(schedule);
  const std::chrono::duration<double> left = notification.At - Time::UtcNow();
  const std::string text = "local device: notification: " + notification.Title + ": " + notification.Body;
  const auto show = [text] { LogAlways(text); };
  _timers[notification.Code] = After(_clock, left.count(), show, Clock::Real);
}

void LocalDevice::Cancel(const std::vector<int>& codes) {
  for (const int code : codes) _timers.erase(code);
  auto schedule = Scheduled();
  const auto removed = std::erase_if(schedule, [&](auto& one) { return std::ranges::count(codes, one.Code) > 0; });
  if (removed > 0) StoreSchedule(schedule);
}

void LocalDevice::Track(std::string_view event, const OrderedMap<std::string>& details) {
  if (_settings.Tracks) _tracked.emplace_back(event, details);
}

}  // namespace Engine
