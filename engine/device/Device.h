#pragma once
// Interface to the features of a phone other than graphics, network and sound.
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
  float Dpi = 0;              // 0 if unknown
  Box SafeArea;               // in pixels, without notches and rounded corners
  bool FullScreen = false;
};

/// Unknown values are "unknown" or 0.
struct SystemInfo {
  std::string AppVersion, System, Name, Type, Model, Processor, TimeZone;
  int ProcessorCount = 0, ApiLevel = 0;
  uint64_t Memory = 0;  // in bytes
  std::string Graphics, GraphicsVendor, GraphicsVersion;
  int LargestTexture = 0;
};

struct Mail {
  std::string To, Subject, Body;
  std::vector<std::string> Attachments;  // file paths
};

struct Notification {
  int Code = 0;  // replaces an earlier notification with the same code
  DateTime At;
  std::string Title, Body, Channel, Icon;
};

struct DeviceError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Service of the phone's manufacturer, such as its account or store. This base class stands for an unavailable one:
/// all calls fail.
class PlatformService {
 public:
  virtual ~PlatformService() = default;
  virtual bool Available() const { return false; }
  /// `arguments` is a JSON list. The result is often JSON, too, and is set on the main thread.
  virtual AsyncResult<std::string> Call(std::string method, std::string arguments = "[]");
  /// Raised for messages that the service sends by itself: a name and a JSON text.
  Event<std::string, std::string> Received;
};

class Device {
 public:
  enum class Folder { Private, Persistent, Cache, Packaged };
  enum class Service { Account, SignIn, Push, Purchases };

  /// Returns the device in use. Tests replace it with Use().
  static Device& Current();
  static void Use(std::shared_ptr<Device> device);
  virtual ~Device() = default;

  virtual ScreenInfo Screen() = 0;
  virtual void SetResolution(int width, int height, bool fullScreen) = 0;  // takes effect at once
  virtual Orientation ScreenOrientation() = 0;
  virtual void SetScreenOrientation(Orientation wanted) = 0;
  virtual Orientation PhysicalOrientation() = 0;  // how the user holds the device
  virtual void StayAwake(bool on) = 0;

  virtual SystemInfo GetSystemInfo() = 0;
  virtual std::optional<uint64_t> FreeSpace() = 0;  // for the cache, in bytes
  virtual std::string LaunchLink() = 0;             // address that started the program; may be empty
  virtual std::string PathOf(Folder folder) = 0;    // path of an existing folder, without a slash at the end

  virtual std::string ClipboardText() = 0;
  virtual void SetClipboardText(const std::string& text) = 0;
  /// Opens an address in another program, such as the browser. Returns false if that is impossible or forbidden.
  virtual bool OpenUrl(const std::string& address) = 0;
  virtual bool CanOpenUrl(const std::string& address) = 0;  // whether OpenUrl() will probably succeed

  // Return the path or address of the result, or fail with a DeviceError.
  virtual AsyncResult<std::string> SaveToAlbum(const std::string& name, const Bytes& png) = 0;
  virtual AsyncResult<std::string> Share(const std::string& text, const std::string& pictureFile) = 0;
  virtual AsyncResult<std::string> Send(const Mail& mail) = 0;
  virtual bool CanMail() = 0;

  virtual void Schedule(const Notification& notification) = 0;
  virtual void Cancel(const std::vector<int>& codes) = 0;
  virtual std::vector<Notification> Scheduled() = 0;  // notifications that are still due

  virtual PlatformService& GetService(Service service) = 0;
  virtual void Track(std::string_view event, const OrderedMap<std::string>& details = {}) = 0;
};

}  // namespace Engine
