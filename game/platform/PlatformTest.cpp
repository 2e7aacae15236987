#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <functional>
#include <thread>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/scene/World.h"
#include "game/platform/LocalAccount.h"
#include "game/platform/NativePlatformManager.h"

using namespace Halvo;

namespace {

struct FullDevice : LocalDevice {
  using LocalDevice::LocalDevice;
  std::optional<uint64_t> free;
  std::optional<uint64_t> FreeSpace() override {
    if (free == 0u) throw std::runtime_error("no disk");
    return free;
  }
};

TEST(NativePlatformManager, ReturnsFreeSpaceInMegabytes) {
  const std::string folder = std::filesystem::temp_directory_path() / ("platform" + std::to_string(getpid()));
  const auto device = std::make_shared<FullDevice>(DeviceSettings{.Root = folder, .AppVersion = "2.7.1"});
  Device::Use(device);
  auto& manager = NativePlatformManager::Instance();
  EXPECT_EQ(manager.GetAppVersion(), "2.7.1");
  for (auto [free, megabytes] : std::vector<std::pair<std::optional<uint64_t>, std::optional<int64_t>>>{
           {(uint64_t(3501) << 20) - 1, 3500}, {std::nullopt, std::nullopt}, {0, std::nullopt}}) {
    device->free = free;
    EXPECT_EQ(manager.GetDiscFreeSpaceMB(), megabytes);
  }
  std::filesystem::remove_all(folder);
}

TEST(NativePlatformManager, SharesAPhotoWithTheGardenCode) {
  struct Phone final : LocalDevice {
    using LocalDevice::LocalDevice;
    std::string Text, File;
    AsyncResult<std::string> Share(const std::string& text, const std::string& picture) override {
      Text = text;
      File = picture;
      return LocalDevice::Share(text, picture);
    }
  };
  const std::string folder = std::filesystem::temp_directory_path() / ("platform" + std::to_string(getpid()));
  const auto phone = std::make_shared<Phone>(DeviceSettings{.Root = folder});
  Device::Use(phone);
  const auto sharing = Start(World::GlobalOwner(), []() -> Task<> {
    const TextureRef photo = Texture::From(Picture(4, 4));
    EXPECT_TRUE(co_await NativePlatformManager::Instance().Share(photo, "me", "{0}! {0}"));
  });
  for (int i = 0; i < 5000 && sharing.Active(); ++i) {
    World::Step(0.03);
    std::this_thread::sleep_for(std::chrono::microseconds(200));  // the photo is encoded on another thread
  }
  EXPECT_EQ(phone->Text, "me! me");
  EXPECT_TRUE(Picture::FromPng(Files::Read(phone->File).value_or("")));
  std::filesystem::remove_all(folder);
}

TEST(NativePlatformManager, ReturnsWhetherTheTokenIsValid) {
  struct FailingService final : PlatformService {
    std::string Why;
    bool HasReset = false;
    AsyncResult<std::string> Call(std::string method, std::string) override {
      const AsyncResult<std::string> answer;
      if (method == "checkUserToken") answer.TryFail(std::make_exception_ptr(DeviceError(Why)));
      else answer("{}");  // a reply without the token
      HasReset |= method == "resetUserToken";
      return answer;
    }
  };
  const auto device = std::make_shared<LocalDevice>(DeviceSettings{.Root = std::filesystem::temp_directory_path()});
  Device::Use(device);
  auto& manager = NativePlatformManager::Instance();
  manager.Init([](const auto& command) { command->Fail({.Key = "user.notFound"}); }, {});
  for (const auto& [why, isRefused] :
       {std::pair("api.expired", true), {R"({"domain":"NSURLErrorDomain","code":-1001,"message":"timeout"})", false}}) {
    const auto service = std::make_shared<FailingService>();
    service->Why = why;
    device->Connect(Device::Service::Account, service);
    const AsyncResult<bool> isValid = manager.CheckUserToken();
    for (int i = 0; i < 5; ++i) World::Step(0.03);
    ASSERT_TRUE(isValid.Ready()) << "a loading screen waits for it";
    EXPECT_FALSE(isValid.Result());
    EXPECT_EQ(service->HasReset, isRefused) << "a token that nobody refuses stays good";
  }
}

TEST(LocalAccount, NeedsOnlyOneOfItsTwoFiles) {
  const std::string folder = std::filesystem::temp_directory_path() / ("account" + std::to_string(getpid()));
  const std::string first = folder + "/account.json", second = first + ".copy";
  const auto device = [&] { return LocalAccount(first).Call("getDeviceId", "").Result(); };
  EXPECT_EQ(device(), "");
  EXPECT_FALSE(LocalAccount::IS_LOST.Get()) << "a new phone";
  Files::Write(first, R"({"deviceId":"mine","userToken":"x"})");
  EXPECT_EQ(device(), "mine");
  for (const std::string& file : {first, second}) {
    for (const char* const text : {"", "{", R"({"deviceId":"mi)", "{}", "[0]"}) {
      Files::Write(file, text);
      EXPECT_EQ(device(), "mine") << file << " is " << text;
    }
    Files::Remove(file);
    Files::MakeFolder(file + "/in its place");
    EXPECT_EQ(device(), "mine");
    Files::Remove(file);
    EXPECT_EQ(device(), "mine");
  }
  EXPECT_FALSE(LocalAccount::IS_LOST.Get());
  for (const std::string& file : {first, second}) Files::Write(file, "");
  EXPECT_EQ(device(), "");
  EXPECT_TRUE(LocalAccount::IS_LOST.Get());
  LocalAccount::IS_LOST.Delete();
  std::filesystem::remove_all(folder);
}

}  // namespace
