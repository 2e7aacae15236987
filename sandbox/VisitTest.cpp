// The garden finds its server, and finds it again after it was gone.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/device/LocalDevice.h"
#include "engine/net/Trust.h"
#include "game/core/services/Settings.h"
#include "game/demo/Visit.h"
#include "sandbox/Host.h"

using namespace Halvo;

namespace {

class Server {
 public:
  Server(const std::string& folder, int port)
      : _host({.Data = folder, .Content = "", .Settings = folder + "/client.json", .Port = port}),
        _thread([this] { _host.Run(); }) {}
  ~Server() {
    _host.Stop();
    _thread.join();
  }

 private:
  Sandbox::Host _host;
  std::thread _thread;
};

TEST(Visit, ComesAgainWhenTheServerIsBack) {
  const std::string folder = std::filesystem::temp_directory_path() / ("visit" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = folder + "/device"}));
  std::optional<Server> server;
  server.emplace(folder, 0);
  Settings::Load(folder + "/client.json");
  Trust::Also(Settings::Text("trustedCertificate"));

  std::string news;
  auto& visit = Node::Create("visit").Add<Demo::Visit>();
  visit.Arrived.Subscribe(World::Root(), [&](const Demo::Visit::Player& player) { news += player.Name; });
  visit.Lost.Subscribe(World::Root(), [&] { news += " lost "; });
  const auto wait = [&](const std::string& expected) {
    for (int i = 0; i < 20'000 && news != expected; ++i) {
      World::Step(1.0 / 30);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(news, expected);
  };
  wait("ひなた");
  const std::string host = Settings::Text("apiHost");
  server.reset();
  wait("ひなた lost ");
  server.emplace(folder, std::stoi(host.substr(host.find(':') + 1)));
  wait("ひなた lost ひなた");

  // Two with one account do not drive each other out for ever.
  news.clear();
  Node::Create("other").Add<Demo::Visit>().Lost.Subscribe(World::Root(), [&] { news += " never "; });
  wait(" lost ");
  for (int i = 0; i < 500; ++i) {
    World::Step(1.0 / 30);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(news, " lost ");
  World::Close();
  server.reset();
  std::filesystem::remove_all(folder);
}

}  // namespace
