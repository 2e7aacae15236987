#pragma once
#include <array>
#include <map>

#include "engine/base/Ownership.h"
#include "engine/device/Device.h"

namespace Engine {

/// Connects LocalDevice to the window. Whoever opens the window sets these values and functions.
struct WindowPort {
  int Width = 1136, Height = 640;  // in pixels
  float Dpi = 0;
  bool FullScreen = false;
  std::string Graphics = "unknown", GraphicsVendor = "unknown", GraphicsVersion = "unknown";
  int LargestTexture = 0;
  std::function<void(int width, int height, bool fullScreen)> Resize;
  std::function<void(bool on)> StayAwake;
  std::function<std::string()> GetClipboardText;
  std::function<void(const std::string& text)> SetClipboardText;

  static WindowPort& Instance();
};

constexpr auto EnumNames(Orientation) {
  return std::array{"unknown",        "portrait", "portraitUpsideDown", "landscapeLeft",
                    "landscapeRight", "faceUp",   "faceDown",           "auto"};
}

struct DeviceSettings {
  std::string Root;  // folder for all data of the simulated device
  std::string Packaged = "assets";
  std::string AppVersion = "unknown", Model, Link;  // an empty Model is replaced by the computer's
  int ApiLevel = 26;
  uint64_t Memory = 0, Space = 0;  // in MB; 0 for the real value
  float Dpi = 0;                   // 0 for the window's
  Margins Insets;                  // in pixels, from the screen's edges to the safe area
  Orientation Held = Orientation::LandscapeLeft;
  std::string Opener;  // program that opens web addresses; if empty, none are opened
  bool HasMail = true, Tracks = false;

  void Describe(auto& field) {
    field("root", Root);
    field("packaged", Packaged);
    field("appVersion", AppVersion);
    field("model", Model);
    field("link", Link);
    field("apiLevel", ApiLevel);
    field("memory", Memory);
    field("space", Space);
    field("dpi", Dpi);
    field("insets", Insets);
    field("held", Held);
    field("opener", Opener);
    field("hasMail", HasMail);
    field("tracks", Tracks);
  }
};

/// Simulates a phone on a computer. Shared pictures, mails and the like are saved as files, and the log says where.
class LocalDevice : public Device {
 public:
  explicit LocalDevice(DeviceSettings settings);

  ScreenInfo Screen() override;
  void SetResolution(int width, int height, bool fullScreen) override;
  Orientation ScreenOrientation() override { return _orientation; }
  void SetScreenOrientation(Orientation wanted) override { _orientation = wanted; }
  Orientation PhysicalOrientation() override { return _settings.Held; }
  void StayAwake(bool on) override;

  SystemInfo GetSystemInfo() override;
  std::optional<uint64_t> FreeSpace() override;
  std::string LaunchLink() override { return _settings.Link; }
  std::string PathOf(Folder folder) override;
  /// Deletes a folder of the cache unless it was filled by this version of the content.
  void ClearOutdatedCache(std::string_view folder, const std::string& version);

  std::string ClipboardText() override;
  void SetClipboardText(const std::string& text) override;
  bool OpenUrl(const std::string& address) override;
  bool CanOpenUrl(const std::string& address) override;

  AsyncResult<std::string> SaveToAlbum(const std::string& name, const Bytes& png) override;
  AsyncResult<std::string> Share(const std::string& text, const std::string& pictureFile) override;
  AsyncResult<std::string> Send(const Mail& mail) override;
  bool CanMail() override { return _settings.HasMail; }

  /// Prints the notification when it is due, if the program still runs.
  void Schedule(const Notification& notification) override;
  void Cancel(const std::vector<int>& codes) override;
  std::vector<Notification> Scheduled() override;

  PlatformService& GetService(Service service) override { return *_services[size_t(service)]; }
  void Connect(Service service, std::shared_ptr<PlatformService> to) { _services[size_t(service)] = std::move(to); }
  /// Records the event in memory if the settings ask for it. Sends nothing.
  void Track(std::string_view event, const OrderedMap<std::string>& details) override;
  const std::vector<std::pair<std::string, OrderedMap<std::string>>>& Tracked() const { return _tracked; }

 private:
  std::string NewFile(const std::string& folder, const std::string& end) const;
  void StoreSchedule(const std::vector<Notification>& schedule);

  DeviceSettings _settings;
  Orientation _orientation = Orientation::Auto;
  std::string _clipboard;
  std::array<std::shared_ptr<PlatformService>, 4> _services;
  std::vector<std::pair<std::string, OrderedMap<std::string>>> _tracked;
  std::map<int, ScopedSubscription> _timers;
  Owner _clock;
};

}  // namespace Engine
