// The server as its own program, a client of bare frames, and a sudden end.
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "sandbox/PlainClient.h"

using namespace Engine;
using Sandbox::PlainClient;

namespace {

class Program {
 public:
  explicit Program(const std::string& folder) {
    const std::string file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tobuvesk-sandbox";
    const std::string settings = folder + "/client.json";
    Files::Remove(settings);
    std::vector<std::string> words{file, "--data", folder, "--settings", settings, "--hurry", "10000"};
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    if (posix_spawn(&_id, file.c_str(), nullptr, nullptr, arguments.data(), environ) != 0) {
      throw std::runtime_error("cannot start " + file);
    }
    for (int i = 0; i < 3000 && !Files::Exists(settings); ++i)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  ~Program() {
    kill(_id, SIGKILL);
    waitpid(_id, nullptr, 0);
  }

 private:
  pid_t _id = 0;
};

TEST(Kill, TakesNothingThatWasAnswered) {
  const std::string folder = std::filesystem::temp_directory_path() / ("kill" + std::to_string(getpid()));
  Files::MakeFolder(folder);
  boost::asio::io_context io;
  const std::string settings = folder + "/client.json";
  for (const std::string cell : {"8_4_0", "8_5_0", "9_4_0", "9_6_0"}) {
    const auto place = Strings::Split(cell, '_');
    const std::string grids = R"(,"grids":[{"x":)" + std::string(place[0]) + R"(,"y":)" + std::string(place[1]) + "}]";
    {
      const Program server(folder);
      PlainClient hanako(io, settings), taro(io, settings);
      const std::string garden = R"(,"code":"land-)" + hanako.LogIn("花子") + "\"";
      hanako.Ask("area.enter", garden);
      taro.LogIn("太郎");
      taro.Ask("area.enter", garden);
      hanako.Ask("soil.plant", grids + R"(,"code":"plant_vegetable_turnip")");
      EXPECT_EQ((*taro.Ask("", "", "soil.plant"))["plants"].List().size(), 1u);
    }
    const Program server(folder);
    PlainClient hanako(io, settings);
    const std::string garden = R"(,"code":"land-)" + hanako.LogIn("花子") + "\"";
    const JsonRef area = hanako.Ask("area.enter", garden);
    EXPECT_EQ((*area)["area"]["soils"][cell]["plant"]["code"].Text(), "plant_vegetable_turnip") << cell;
    EXPECT_EQ((*hanako.Ask("grids.harvest", grids))["plants"].List().size(), 1u);
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
