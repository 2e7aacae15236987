#pragma once
// Fixture for tests of commands: players in a garden, each with a client of their own.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <map>

#include "engine/base/Files.h"
#include "engine/base/Uptime.h"
#include "game/protocol/Frame.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Login.h"
#include "sandbox/Game.h"
#include "sandbox/Places.h"

using namespace Halvo;
using testing::ElementsAre;
using testing::IsEmpty;

class Client final : public Sandbox::Connection {
 public:
  std::vector<std::string> ReceivedNames;  // names of received pushes, and of commands that they ask the client to send
  std::map<std::string, JsonRef> ReceivedData;
  std::string Refusal;  // error of the last command
  std::string Code;

  Client(Sandbox::Game& game, const std::string& name) : _game(game) {
    Sandbox::Account account;
    account.Id = name;
    _game.Saved.Put(name, account);
    _game.LogIn(_game.OnConnect(*this), account);
    const UserStartCommand start{
        .Name = name,
        .Body = {std::make_shared<ColorData>(), std::make_shared<PositionData>(), std::make_shared<PartData>()}};
    Code = Ask(start)->Code;
    Ask(UserTutorialEndCommand());
    ReceivedNames.clear();
  }
  ~Client() override { _game.OnDisconnect(*this); }

  /// Sends a command and returns its reply, or null if it was refused.
  template <class T> std::shared_ptr<typename T::ReplyData> Ask(T command) {
    const auto request = Request(std::move(command), [](auto&) {});
    request->Req = 1;
    _reply.reset();
    Refusal.clear();
    _game.OnFrame(*this, std::string(T::CommandName) + ":" + request->Args());
    if (!_reply) return nullptr;
    return std::static_pointer_cast<typename T::ReplyData>(request->ReadReply(*_reply));
  }
  template <class T> std::shared_ptr<T> Last(const std::string& push) {
    return ReadResponse<T>(*ReceivedData.at(push));
  }

  void Send(std::string text) override {
    const Frame frame(text);
    ASSERT_TRUE(frame.Value) << text;
    if (frame.Name == "_") _reply = frame.Value;
    else if (frame.Name == "error") Refusal = (*frame.Value)["name"].Text();
    else {
      ReceivedNames.emplace_back(frame.Name == "call.request" ? (*frame.Value)["command"].Text() : frame.Name);
      ReceivedData[frame.Name] = frame.Value;
    }
  }
  void Disconnect() override {}

 private:
  Sandbox::Game& _game;
  JsonRef _reply;
};

class Gardens : public testing::Test {
 protected:
  struct Folder {
    const std::string Path = std::filesystem::temp_directory_path() / ("gardens" + std::to_string(getpid()));
    Folder() { Files::MakeFolder(Path); }
    ~Folder() { std::filesystem::remove_all(Path); }
  } folder;
  /// Sets the clock to noon in the middle of a month, since fairs, sales and runes depend on the date.
  struct Calendar {
    Calendar() {
      const DateTime noon = Time::FromMilliseconds(1'813'114'800'000);
      using Steady = std::chrono::steady_clock;
      Time::SetClock([noon, start = Steady::now()] { return noon + std::chrono::floor<Ticks>(Steady::now() - start); });
    }
    ~Calendar() { Time::SetClock(nullptr); }
  } calendar;
  Sandbox::Game game{folder.Path};
  Client hanako{game, "花子"}, taro{game, "太郎"};
  const std::string home = Sandbox::GardenCodeOf(hanako.Code);
  /// Soils of the first garden with plants that need water.
  const std::vector<GridData> row{{8, 4, 0}, {8, 5, 0}, {8, 6, 0}};

  void SetUp() override {
    ASSERT_TRUE(hanako.Ask(AreaEnterCommand{.Code = home}));
    ASSERT_TRUE(taro.Ask(AreaEnterCommand{.Code = home}));
    hanako.ReceivedNames.clear();
  }
  void Pass(const char* time) { game.ChangeWorld(*Json::Parse(std::string(R"({"skip":")") + time + "\"}")); }
};
