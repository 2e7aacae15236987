// Kills the server, running as a separate process, at any moment.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/Format.h"
#include "sandbox/PlainClient.h"
#include "sandbox/Program.h"

using namespace Engine;
using Sandbox::PlainClient;

namespace {

class Kill : public testing::Test {
 protected:
  const std::string folder = std::filesystem::temp_directory_path() / ("kill" + std::to_string(getpid()));
  const std::string file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tobuvesk-sandbox";
  boost::asio::io_context io;
  ~Kill() override { std::filesystem::remove_all(folder); }
};

TEST_F(Kill, KeepsAllAnsweredChanges) {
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
}

TEST_F(Kill, LeavesABackupOfTheFirstPlayer) {
  std::string code;
  {
    const Sandbox::Program server(file, folder, {}, false);
    PlainClient hanako(io, server.Settings());
    code = hanako.LogIn("花子");
    const auto isKept = [&] {
      return Files::Read(folder + "/sandbox.db.good").value_or("").find(code) != std::string::npos;
    };
    for (int i = 0; i < 150 && !isKept(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_THROW(hanako.Ask("no.such", ""), std::runtime_error);  // the server logs this
    EXPECT_TRUE(ParseNumber<uint16_t>(Files::Read(folder + "/port").value_or("")));
  }
  for (const char* const part : {"", "-wal", "-shm"}) Files::Remove(folder + "/sandbox.db" + part);
  const Sandbox::Program server(file, folder, {});
  EXPECT_EQ(PlainClient(io, server.Settings()).LogIn("花子"), code);
}

}  // namespace
