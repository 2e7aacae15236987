#pragma once
// What a phone offers besides its screen, its network and its sound.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/async/AsyncResult.h"
#include "engine/base/Geometry.h"
#include "engine/base/Time.h"
#include "engine/base/Values.h"

namespace Engine {

enum class Orientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown, Auto };

struct ScreenInfo {
  int Width = 0, Height = 0;  // in pixels
  float Dpi = 0;              // 0 if nobody knows
  Box SafeArea;               // in pixels, clear of notches and round corners
  bool FullScreen = false;
};

/// What the system does not tell is "unknown" or 0.
struct SystemInfo {
  std::string AppVersion, System, Name, Type, Model, Processor, TimeZone;
  int ProcessorCount = 0, ApiLevel = 0;
  uint64_t Memory = 0;  // in bytes
  std::string Graphics, GraphicsVendor, GraphicsVersion;
  int LargestTexture = 0;
};

struct Mail {
  std::string To, Subject, Body;
  std::vector<std::string> Attachments;  // paths of files
};

struct Notification {
  int Code = 0;  // a later one with the same code replaces it
  DateTime At;
  std::string Title, Body, Channel, Icon;
};

struct DeviceError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// A service of the phone's maker, the shop or the like. This one is off: every call fails.
class PlatformService {
 public:
  virtual ~PlatformService() = default;
  virtual bool Available() const { return false; }
  /// The arguments are a list in JSON, and so may the answer be. Answers are set on the main thread.
  virtual AsyncResult<std::string> Call(std::string method, std::string arguments = "[]");
  /// What it tells without being asked: a name, and a text in JSON.
  Event<std::string, std::string> Said;
};

class Device {
 public:
  enum class Folder { Private, Persistent, Cache, Packaged };
  enum class Service { Account, SignIn, Push, Purchases };

  /// The one in use. Tests put their own in its place.
  static Device& Current();
  static void Use(std::shared_ptr<Device> device);
  virtual ~Device() = default;

  virtual ScreenInfo Screen() = 0;
  virtual void SetResolution(int width, int height, bool fullScreen) = 0;  // can be read back at once
  virtual Orientation ScreenOrientation() = 0;
  virtual void SetScreenOrientation(Orientation wanted) = 0;
  virtual Orientation PhysicalOrientation() = 0;  // how it lies in the hand
  virtual void StayAwake(bool on) = 0;

  virtual SystemInfo GetSystemInfo() = 0;
  virtual std::optional<uint64_t> FreeSpace() = 0;  // for the cache, in bytes
  virtual std::string LaunchLink() = 0;             // the address that started the program, or nothing
  virtual std::string PathOf(Folder folder) = 0;    // it is there, and has no slash at the end

  virtual std::string ClipboardText() = 0;
  virtual void SetClipboardText(const std::string& text) = 0;
  /// Shows an address in another program. False if that is not allowed or impossible.
  virtual bool OpenUrl(const std::string& address) = 0;
  virtual bool CanOpenUrl(const std::string& address) = 0;  // as far as that is known before

  // These three give the place where it lies now, or fail with what went wrong.
  virtual AsyncResult<std::string> SaveToAlbum(const std::string& name, const Bytes& png) = 0;
  virtual AsyncResult<std::string> Share(const std::string& text, const std::string& pictureFile) = 0;
  virtual AsyncResult<std::string> Send(const Mail& mail) = 0;
  virtual bool CanMail() = 0;

  virtual void Schedule(const Notification& notification) = 0;
  virtual void Cancel(const std::vector<int>& codes) = 0;
  virtual std::vector<Notification> Scheduled() = 0;  // still to come

  virtual PlatformService& GetService(Service service) = 0;
  virtual void Track(std::string_view event, const OrderedMap<std::string>& details = {}) = 0;
};

}  // namespace Engine
