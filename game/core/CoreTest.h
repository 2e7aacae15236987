#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/Files.h"
#include "engine/data/KeyValueStore.h"
#include "engine/data/Resources.h"
#include "engine/device/LocalDevice.h"
#include "engine/scene/World.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Local device that can open links, like a phone with an app store.
struct PhoneWithStore : LocalDevice {
  using LocalDevice::LocalDevice;
  bool CanOpenUrl(const std::string&) override { return true; }
};

/// Fixture with a device, assets and preferences of its own in a temporary folder. Removes them and the world after
/// each test.
class CoreTest : public testing::Test {
 protected:
  CoreTest() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = Folder}));
    Resources::SetRoot(Folder);
    KeyValueStore::Open(Folder + "/preferences.json");
  }
  ~CoreTest() override {
    World::Close();
    KeyValueStore::Open({});
    Time::SetClock(nullptr);
    Files::Remove(Folder);
  }

  static void RunFrames(int frames) {
    while (frames-- > 0) World::Step(FRAME);
  }
  static void RunUntil(const auto& done) {
    // A number of frames is no sufficient limit: on a busy machine they pass before a file has been loaded.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    for (int i = 0; !done() && (i < 5000 || std::chrono::steady_clock::now() < end); ++i) {
      World::Step(FRAME);
      std::this_thread::sleep_for(std::chrono::microseconds(200));  // gives worker threads time to load files
    }
    EXPECT_TRUE(done());
  }

  static constexpr double FRAME = 0.03;
  const std::string Folder = std::filesystem::temp_directory_path() / ("core" + std::to_string(getpid()));
};

}  // namespace Halvo
