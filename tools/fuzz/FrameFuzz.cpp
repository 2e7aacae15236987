#include "tools/fuzz/FrameFuzz.h"

#include <unistd.h>

#include <filesystem>
#include <random>

#include "engine/base/Log.h"
#include "engine/data/Picture.h"
#include "engine/device/LocalDevice.h"
#include "game/core/services/VeskClock.h"
#include "game/protocol/VeskClient.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/UserSetting.h"
#include "sandbox/Game.h"

using namespace Halvo;

namespace {

/// Damages texts as transmission errors do, and as an attacker might.
class Mutator {
 public:
  explicit Mutator(uint64_t seed) : _random(seed) {}

  size_t Below(size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(_random); }
  const std::string& Any(const std::vector<std::string>& texts) { return texts[Below(texts.size())]; }

  std::string Mutate(std::string frame, const std::vector<std::string>& others) {
    for (size_t times = 1 + Below(3); times > 0; --times) MutateOnce(frame, Any(others));
    return frame;
  }

 private:
  static std::string Repeat(std::string_view text, size_t times) {
    std::string all;
    while (times-- > 0) all += text;
    return all;
  }

  void MutateOnce(std::string& frame, const std::string& other) {
    static const std::vector<std::string> VALUES{"null",
                                                 "true",
                                                 "0",
                                                 "-1",
                                                 "2",
                                                 "2.0",
                                                 "1e999",
                                                 "4294967298",
                                                 "99999999999999999999",
                                                 "\"2\"",
                                                 "\"\"",
                                                 "[]",
                                                 "{}",
                                                 "[[2]]",
                                                 "{\"_req\":3}",
                                                 "\"\\ud800\"",
                                                 "\"\xff\xfe\"",
                                                 Repeat("[", 70),
                                                 Repeat("{\"a\":", 3000),
                                                 Repeat("9", 5000)};
    static const std::vector<std::string> NAMES{
        "_", "error", "user.disconnect", "", "no.such", Repeat("x", 10'000), "\xc3", "\n[error] forged"};
    const size_t at = Below(frame.size() + 1), length = Below(frame.size() - at + 1);
    switch (Below(9)) {
      case 0: return frame.resize(at);
      case 1: return void(frame.erase(at, length));
      case 2: return void(frame.insert(at, frame.substr(at, length)));
      case 3: return void(frame.insert(at, 1, char(Below(256))));
      case 4: return void(frame.replace(at, length, other.substr(std::min(at, other.size()), length)));
      case 5: return void(frame.replace(0, std::min(frame.find(':'), frame.size()), Any(NAMES)));
      case 6: return ReplaceValue(frame, frame.find("\"_req\":"), Any(VALUES));
      case 7: return ReplaceValue(frame, frame.find("\":", at), Any(VALUES));
      case 8:
        if (at < frame.size()) frame[at] = char(frame[at] ^ (1 << Below(8)));
    }
  }

  static void ReplaceValue(std::string& frame, size_t key, const std::string& value) {
    if (key == frame.npos) return;
    const size_t begin = frame.find(':', key) + 1;
    frame.replace(begin, std::min(frame.find_first_of(",}", begin), frame.size()) - begin, value);
  }

  std::mt19937_64 _random;
};

/// Stores the last frame from the server.
struct TestConnection final : Sandbox::Connection {
  std::string Last;
  void Send(std::string frame) override { Last = std::move(frame); }
  void Disconnect() override { throw std::runtime_error("the server has closed the connection"); }
};

struct WaitingClient final : VeskClient {
  template <class T> uint32_t Expect(
      T command, Callback<void(const typename ServerRequest<T>::Reply&)> use = [] {}) {
    const auto request = Request(std::move(command), use);
    Register(request);
    return request->Req;
  }
};

void Check(bool good, const char* what) {
  if (!good) throw std::runtime_error(what);
}

/// A server with one player, who is logged in.
class ServerSide {
 public:
  explicit ServerSide(const std::string& folder) : _game(folder) {
    Sandbox::Account account;
    const std::string token = "0123456789ABCDEF and a secret";
    account.Id = token.substr(0, Sandbox::Game::ID_SIZE);
    account.Token = Sandbox::Fingerprint(token);
    account.Session = Sandbox::Fingerprint("session");
    _game.Saved.Put(account.Id, account);
    _game.OnConnect(_connection);
    _frames = {
        Frame(UserLoginCommand{.UserToken = token, .SessionID = "session"}),
        Frame(UserStartCommand{
            .Name = "n",
            .Body = {std::make_shared<ColorData>(), std::make_shared<PositionData>(), std::make_shared<PartData>()},
            .ThumbnailL = Base64Image{Engine::Picture(340, 420).ToPng()}}),
        Frame(UserHeartbeatCommand()),
        Frame(UserTobuCheckCommand()),
        Frame(UserTokenUpdateCommand{.UserToken = token}),
        Frame(UserBirthUpdateCommand{.Date = "1999-1-31"}),
        Frame(UserInformationGetCommand()),
        Frame(UserStaminaCheckCommand()),
        Frame(UserSettingSaveCommand{.Land = 1}),
        Frame(UserSettingMessageGetCommand()),
        Frame(UserSettingMessageSaveCommand{.Setting = {{.Stamina = true}}}),
        Frame(UserSettingMessageSaveStatusCommand{.Type = "stamina", .Status = true}),
    };
    for (const std::string& frame : _frames) _answers.push_back(Ask(frame));
    const JsonRef me = Json::Parse(Ask(Frame(UserTobuCheckCommand())).substr(2));
    _frames.push_back(Frame(AreaEnterCommand{.Code = "land-" + std::string((*me)["code"].Text())}));
    _answers.push_back(Ask(_frames.back()));
  }

  void Receive(const std::string& frame) { _game.OnFrame(_connection, frame); }
  void CheckReaction() {
    _connection.Last.clear();
    Receive(Frame(UserHeartbeatCommand()));
    Check(_connection.Last.starts_with("_:{\"_req\":2,\"time\":"), "the server no longer answers");
  }

  const std::vector<std::string>& Frames() const { return _frames; }
  const std::vector<std::string>& Answers() const { return _answers; }

 private:
  std::string Ask(const std::string& frame) {
    Receive(frame);
    Check(_connection.Last.starts_with("_:"), "the server rejects a valid frame");
    return _connection.Last;
  }

  template <class T> static std::string Frame(T command) {
    const auto request = Request(std::move(command));
    request->Req = 2;
    return std::string(request->CommandName()) + ":" + request->Args();
  }

  Sandbox::Game _game;
  TestConnection _connection;
  std::vector<std::string> _frames, _answers;
};

/// A client that is always waiting for several replies.
class ClientSide {
 public:
  ClientSide() {
    _client.OnSocketCallbackMessage.Subscribe(_owner,
                                              [&](const CommandRef& command, const std::shared_ptr<IResponse>& reply) {
                                                command->OnExecute(reply);
                                                ++_events;
                                              });
    _client.OnReceiveError.Subscribe(_owner, [&] { ++_events; });
    _client.OnSocketPushMessage.Subscribe(_owner, [&] { ++_events; });
  }
  ~ClientSide() { _client.Host().DestroyNow(); }

  /// Receives a frame. If it looks like a reply, gives it the number of one of the pending requests.
  void Receive(std::string frame, size_t command) {
    _client.Initialize();
    const uint32_t numbers[]{
        _client.Expect(UserTobuCheckCommand()),
        _client.Expect(UserInformationGetCommand()),
        _client.Expect(UserSettingMessageGetCommand()),
        _client.Expect(UserStaminaCheckCommand()),
        _client.Expect(AreaEnterCommand()),
        _client.Expect(UserHeartbeatCommand(), [](auto& reply) { VeskClock::Adjust(reply->Time); })};
    constexpr std::string_view NUMBER = "\"_req\":2,";
    const size_t at = frame.find(NUMBER);
    if (at != frame.npos) {
      frame.replace(at, NUMBER.size(), "\"_req\":" + std::to_string(numbers[command % std::size(numbers)]) + ",");
    }
    _client.Receive(frame);
  }
  void CheckReaction() {
    const size_t before = _events;
    _client.Receive("area.save:{}");
    Check(_events == before + 1, "the client no longer reacts");
  }

 private:
  WaitingClient& _client = Node::Create("client").Add<WaitingClient>();
  size_t _events = 0;
  Owner _owner;
};

}  // namespace

void FuzzFrames(size_t count, uint64_t seed) {
  const std::string folder = std::filesystem::temp_directory_path() / ("fuzz" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  const std::shared_ptr<void> clean(nullptr, [&](void*) { std::filesystem::remove_all(folder); });
  Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = folder}));
  Engine::Log::SetConsole(false);

  Mutator mutator(seed);
  ServerSide server(folder);
  ClientSide client;
  for (size_t i = 0; i < count; ++i) {
    server.Receive(mutator.Mutate(mutator.Any(server.Frames()), server.Frames()));
    client.Receive(mutator.Mutate(mutator.Any(server.Answers()), server.Answers()), i);
    if (i % 1000 == 0) {
      server.CheckReaction();
      client.CheckReaction();
    }
  }
}
