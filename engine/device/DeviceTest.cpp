#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/data/JsonSerialization.h"
#include "engine/device/LocalDevice.h"
#include "engine/device/MailFile.h"

namespace Engine {
namespace {

struct DeviceTest : testing::Test {
  const std::string root = testing::TempDir() + "device-" + std::to_string(getpid());
  DeviceSettings settings{.Root = root + "/"};
  std::string logged;
  std::shared_ptr<void> handler = Log::Listen([this](const LogEntry& entry) { logged += entry.Text; });

  DeviceTest() { Log::SetConsole(false); }
  ~DeviceTest() override {
    Files::Remove(root);
    Log::SetConsole(true);
    WindowPort::Instance() = {};
    Time::SetClock(nullptr);
  }
};

TEST_F(DeviceTest, ScreenComesFromWindowAndSettings) {
  settings = FromJson<DeviceSettings>(R"({"root":"x","insets":[0,20,30,10],"dpi":320})");
  LocalDevice device(settings);
  std::string requested;
  WindowPort::Instance().Resize = [&](int w, int h, bool full) {
    requested = std::to_string(w) + 'x' + std::to_string(h) + (full ? "f" : "");
  };
  device.SetResolution(1000, 500, true);
  EXPECT_EQ(requested, "1000x500f");
  device.SetResolution(500, 1000, true);  // as on a rotated phone
  EXPECT_EQ(requested, "1000x500f");
  const auto screen = device.Screen();
  EXPECT_EQ(screen.Width, 1000);
  EXPECT_EQ(screen.SafeArea, (Box{10, 30, 970, 470}));
  EXPECT_EQ(screen.Dpi, 320);
}

TEST_F(DeviceTest, DescribesTheSystem) {
  settings.Model = "Model X";
  LocalDevice device(settings);
  const auto info = device.GetSystemInfo();
  EXPECT_NE(info.System.find("API-26"), info.System.npos) << info.System;
  EXPECT_TRUE(info.Model == "Model X" && info.Graphics == "unknown" && info.AppVersion == "unknown");
  EXPECT_GT(info.Memory, 64u << 20);
  EXPECT_GT(info.ProcessorCount, 0);
  EXPECT_FALSE(info.Processor.empty() || info.TimeZone.empty());
  EXPECT_GT(device.FreeSpace().value(), 0u);
  EXPECT_EQ(device.PathOf(Device::Folder::Cache), root + "/cache");
  EXPECT_TRUE(Files::Exists(root + "/cache"));
  EXPECT_EQ(device.PathOf(Device::Folder::Packaged), "assets");
}

TEST_F(DeviceTest, ClearsTheCacheOfAnotherVersion) {
  LocalDevice device(settings);
  const std::string file = device.PathOf(Device::Folder::Cache) + "/bin/hair.bin";
  for (const auto& [version, stays] : {std::pair("1", false), {"1", true}, {"2", false}}) {
    Files::Write(file, "drawn");
    device.ClearOutdatedCache("bin", version);
    EXPECT_EQ(Files::Exists(file), stays) << version;
  }
}

TEST_F(DeviceTest, OpensOnlyAllowedAddresses) {
  EXPECT_FALSE(LocalDevice(settings).OpenUrl("https://example.org"));
  settings.Opener = "no-such-program";
  EXPECT_FALSE(LocalDevice(settings).OpenUrl("https://example.org"));
  settings.Opener = "touch";  // creates a file that is named like its argument
  LocalDevice device(settings);
  for (const char* bad : {"file:///etc/passwd", "-x", "/bin/sh", "https://a b", "javascript:1", "market://details"}) {
    EXPECT_FALSE(device.CanOpenUrl(bad) || device.OpenUrl(bad)) << bad;
  }
  const std::string place = "mailto:" + std::to_string(getpid());
  EXPECT_TRUE(device.CanOpenUrl(place) && device.OpenUrl(place));
  for (int i = 0; i < 1000 && !Files::Exists(place); ++i) usleep(5000);
  EXPECT_TRUE(Files::Exists(place));
  Files::Remove(place);
}

TEST_F(DeviceTest, SavesSharedContentAsFiles) {
  LocalDevice device(settings);
  const std::string picture = device.SaveToAlbum("a-09:05:07.png", "png").Result();
  EXPECT_EQ(Files::Read(picture), "png");
  EXPECT_THROW(device.SaveToAlbum("../a.png", "png").Result(), DeviceError);
  Log::SetLevel(LogLevel::Error);  // the messages must be logged even at the game's log level
  const std::string first = device.Share("text", picture).Result(), second = device.Share("text 2", "").Result();
  EXPECT_EQ(Files::Read(first), "text");
  EXPECT_EQ(Files::Read(first.substr(0, first.size() - 4) + ".png"), "png");
  EXPECT_EQ(Files::Read(second), "text 2");
  EXPECT_THROW(device.Share("text", root + "/none.png").Result(), DeviceError);
  EXPECT_NE(logged.find("shares nothing"), logged.npos);
  Log::SetLevel(LogLevel::Info);
  settings.HasMail = false;
  EXPECT_THROW(LocalDevice(settings).Send({}).Result(), DeviceError);
  EXPECT_THROW(device.Send({.To = "a@b\r\nBcc: c@d"}).Result(), DeviceError);
  EXPECT_TRUE(device.Send({.To = "a@b"}).Result().ends_with(".eml"));
}

TEST_F(DeviceTest, WritesStandardMailFiles) {
  Files::Write(root + "/庭 1.gz", std::string(100, '\0'));
  Files::Write(root + "/b.gz", "b");
  const std::string subject = "アプリ版トブヴェスク問い合わせ\r\nBcc: x@y";
  const std::string file = ToMailFile({"help@example.org", subject, "一\n二", {root + "/庭 1.gz", root + "/b.gz"}},
                                      Time::FromMilliseconds(1580461507000));
  EXPECT_TRUE(file.starts_with(
      "Date: Fri, 31 Jan 2020 09:05:07 +0000\r\nX-Unsent: 1\r\nTo: help@example.org\r\nSubject: =?UTF-8?B?"));
  EXPECT_EQ(file.find("Bcc"), file.npos);
  EXPECT_NE(file.find("\r\n\r\n" + Base64::Encode("一\r\n二") + "\r\n--=_part\r\n"), file.npos);
  EXPECT_NE(file.find("filename*=UTF-8''%E5%BA%AD%201%2Egz\r\n"), file.npos);
  EXPECT_NE(file.find("filename=\"b.gz\"\r\n\r\nYg==\r\n--=_part--\r\n"), file.npos);
  std::string decoded;
  for (auto line : Strings::Split(file, '\n')) {
    EXPECT_LE(line.size(), 101u);
    EXPECT_TRUE(line.empty() || line.ends_with('\r'));
    const size_t word = line.find("=?UTF-8?B?");
    if (word != line.npos) decoded += *Base64::Decode(line.substr(word + 10, line.size() - word - 13));
  }
  EXPECT_EQ(decoded, subject);
}

TEST_F(DeviceTest, StoresScheduledNotifications) {
  DateTime now = Time::FromMilliseconds(1000000);
  Time::SetClock([&] { return now; });
  const auto codes = [&] {
    std::string all;
    for (auto& one : LocalDevice(settings).Scheduled()) all += std::to_string(one.Code) + one.Title + ' ';
    return all;
  };
  LocalDevice device(settings);
  device.Schedule({.Code = 1, .At = now + std::chrono::seconds(10), .Title = "a"});
  device.Schedule({.Code = 2, .At = now + std::chrono::seconds(20), .Title = "b"});
  device.Schedule({.Code = 1, .At = now + std::chrono::seconds(30), .Title = "c"});
  device.Schedule({.Code = 3, .At = now + std::chrono::seconds(40), .Title = "d"});
  EXPECT_EQ(codes(), "2b 1c 3d ");
  device.Cancel({3, 9});
  EXPECT_EQ(codes(), "2b 1c ");
  now += std::chrono::seconds(20);
  EXPECT_EQ(codes(), "1c ");
  logged.clear();
  Loop::BeginFrame(100);
  Loop::RunTimers();
  EXPECT_EQ(logged, "local device: notification: b: local device: notification: c: ") << "not the cancelled one";
  Files::Write(root + "/private/notifications.json", "[{");
  EXPECT_EQ(codes(), "");
}

TEST_F(DeviceTest, ServicesAreUnavailableUntilConnected) {
  struct Echo : PlatformService {
    bool Available() const override { return true; }
    AsyncResult<std::string> Call(std::string method, std::string arguments) override {
      AsyncResult<std::string> load;
      load(method + arguments);
      return load;
    }
  };
  const auto device = std::make_shared<LocalDevice>(settings);
  Device::Use(device);
  auto& account = Device::Current().GetService(Device::Service::Account);
  EXPECT_FALSE(account.Available());
  EXPECT_THROW(account.Call("getDeviceId").Result(), DeviceError);
  device->Connect(Device::Service::Account, std::make_shared<Echo>());
  EXPECT_EQ(Device::Current().GetService(Device::Service::Account).Call("getDeviceId").Result(), "getDeviceId[]");
  EXPECT_FALSE(Device::Current().GetService(Device::Service::Push).Available());
  Device::Current().Track("opened");
  EXPECT_TRUE(device->Tracked().empty());
  Device::Use(nullptr);
}

}  // namespace
}  // namespace Engine
