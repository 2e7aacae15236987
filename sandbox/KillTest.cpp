// The server as its own program, a client of bare frames, and a sudden end.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "sandbox/PlainClient.h"
#include "sandbox/Program.h"

using namespace Engine;
using Sandbox::PlainClient;

namespace {

TEST(Kill, TakesNothingThatWasAnswered) {
  const std::string folder = std::filesystem::temp_directory_path() / ("kill" + std::to_string(getpid()));
  boost::asio::io_context io;
  const std::string file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tobuvesk-sandbox";
  for (const std::string cell : {"8_4_0", "8_5_0", "9_4_0", "9_6_0"}) {
    const auto place = Strings::Split(cell, '_');
    const std::string grids = R"(,"grids":[{"x":)" + std::string(place[0]) + R"(,"y":)" + std::string(place[1]) + "}]";
    {
      const Sandbox::Program server(file, folder, {"--hurry", "10000"});
      PlainClient hanako(io, server.Settings()), taro(io, server.Settings());
      const std::string garden = R"(,"code":"land-)" + hanako.LogIn("花子") + "\"";
      hanako.Ask("area.enter", garden);
      taro.LogIn("太郎");
      taro.Ask("area.enter", garden);
      hanako.Ask("soil.plant", grids + R"(,"code":"plant_vegetable_turnip")");
      EXPECT_EQ((*taro.Ask("", "", "soil.plant"))["plants"].List().size(), 1u);
    }
    const Sandbox::Program server(file, folder, {"--hurry", "10000"});
    PlainClient hanako(io, server.Settings());
    const std::string garden = R"(,"code":"land-)" + hanako.LogIn("花子") + "\"";
    const JsonRef area = hanako.Ask("area.enter", garden);
    EXPECT_EQ((*area)["area"]["soils"][cell]["plant"]["code"].Text(), "plant_vegetable_turnip") << cell;
    EXPECT_EQ((*hanako.Ask("grids.harvest", grids))["plants"].List().size(), 1u);
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
