// Measures how long a player waits for a reply while 200 others play, and while nobody else does.
#include <unistd.h>

#include <boost/asio/steady_timer.hpp>
#include <filesystem>
#include <optional>
#include <thread>

#include "engine/base/Log.h"
#include "sandbox/Host.h"
#include "sandbox/PlainClient.h"
#include "tools/bench/Bench.h"

namespace Sandbox {
namespace {

constexpr int GARDENS = 40, IN_EACH = 5;
const std::string MILK =
    R"({"_req":2,"quantity":1,"code":"material_food_milk","shop":"npc_dividud","moneyType":"coin"})";

/// A player who does something every second and receives the pushes of the others in the garden.
class Villager {
 public:
  Villager(asio::io_context& io, const std::string& settings, int number, const std::string& garden)
      : _client(io, settings), _timer(io), _number(number) {
    const std::string code = _client.LogIn("player" + std::to_string(number));
    Garden = garden.empty() ? "land-" + code : garden;
    _client.Ask("chat.agreement.agree", "");
    _client.Ask("bbs.agreement.agree", "");
    _client.Ask("user.tutorial.end", "");
    _client.Ask("area.enter", R"(,"code":")" + (IsAngler() ? "fishing_1" : Garden) + "\"");
  }

  void Play() {
    Receive();
    Pause(std::chrono::milliseconds(_number * 1000 / (GARDENS * IN_EACH)));
  }
  std::string Garden;

 private:
  bool IsAngler() const { return _number % IN_EACH == IN_EACH - 1; }

  void Receive() {
    _client.Stream.async_read(_buffer, [this](boost::system::error_code error, size_t) {
      if (IsAngler()) FindFish(beast::buffers_to_string(_buffer.data()));
      _buffer.clear();
      if (!error) Receive();
    });
  }
  void FindFish(const std::string& reply) {
    constexpr std::string_view HASH = R"("hash":")";
    const size_t found = reply.find(HASH);
    if (found != reply.npos)
      _fish = reply.substr(found + HASH.size(), reply.find('"', found + HASH.size()) - found - HASH.size());
  }
  void Pause(std::chrono::milliseconds time) {
    _timer.expires_after(time);
    _timer.async_wait([this](boost::system::error_code error) {
      if (!error) Act();
    });
  }
  void Act() {
    const int step = _number / IN_EACH + _turn++;  // players of different gardens begin with different steps
    const std::string grids = R"("grids":[{"x":8,"y":)" + std::to_string(4 + step / 2 % 3) + "}]";
    const bool isOwner = _number % IN_EACH == 0;
    if (isOwner && step % 2 == 0) _text = R"(soil.plant:{"_req":2,"code":"plant_vegetable_turnip",)" + grids + "}";
    else if (isOwner) _text = R"(grids.harvest:{"_req":2,)" + grids + "}";
    else if (IsAngler() && _fish.empty()) _text = R"(fishing.area.status:{"_req":2})";
    else if (IsAngler())
      _text = (step % 2 ? "fishing.fish.nibble" : "fishing.catch.success") + (R"(:{"_req":2,"hash":")" + _fish + "\"}");
    else if (step % 5 == 0) _text = R"(area.user.move:{"x":5,"y":)" + std::to_string(step % 9) + R"(,"z":0})";
    else if (step % 5 == 1) _text = R"(area.user.talk:{"message":"かぶは げんき？"})";
    else if (step % 5 == 2) _text = R"(area.user.action:{"actionCode":"action_hello"})";
    else if (step % 5 == 3) _text = "shop.item:" + MILK;
    else if (step % 3 == 0) _text = R"(bbs.post.create:{"_req":2,"topicId":"topic_turnip","body":"かぶは げんき"})";
    else if (step % 2 == 0) _text = R"(gacha.buy:{"_req":2,"gachaCode":"gacha_hello","time":1,"type":"choice"})";
    else _text = R"(gacha.select:{"_req":2,"index":1})";
    _client.Stream.async_write(asio::buffer(_text), [this](boost::system::error_code error, size_t) {
      if (!error) Pause(std::chrono::seconds(1));
    });
  }

  PlainClient _client;
  asio::steady_timer _timer;
  beast::flat_buffer _buffer;
  std::string _text, _fish;
  const int _number;
  int _turn = 0;
};

double Median(std::vector<double> of) {
  const auto middle = of.begin() + long(of.size() / 2);
  std::ranges::nth_element(of, middle);
  return *middle;
}

/// A server with a measuring client.
class Place {
 public:
  explicit Place(const std::string& folder) : Settings(folder + "/client.json"), _folder(folder) {
    _client.emplace(_io, Settings);
    _client->LogIn("somebody");
  }
  ~Place() {
    _host.Stop();
    _serving.join();
    Engine::Files::Remove(_folder);
  }

  /// Returns the median time of many replies, with pauses as players make them.
  double Wait() {
    std::vector<double> times;
    for (int i = 0; i < 250; ++i) {
      const auto start = std::chrono::steady_clock::now();
      _client->Ask("user.stamina.check", "");
      times.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return Median(std::move(times));
  }
  const std::string Settings;

 private:
  const std::string _folder;
  Host _host{{.Data = _folder, .Settings = Settings, .SpeedFactor = 10'000}};
  std::thread _serving{[this] { _host.Run(); }};
  asio::io_context _io;
  std::optional<PlainClient> _client;
};

const Bench::Row CROWD("sandbox-crowd", 1.5, [] {
  Engine::Log::SetLevel(Engine::LogLevel::Warning);
  const std::string folder = std::filesystem::temp_directory_path() / ("crowd" + std::to_string(getpid()));
  Place full(folder + "full"), empty(folder + "empty");
  asio::io_context io;
  std::vector<std::unique_ptr<Villager>> crowd;
  for (int i = 0; i < GARDENS * IN_EACH; ++i) {
    const std::string garden = i % IN_EACH == 0 ? "" : crowd[size_t(i / IN_EACH * IN_EACH)]->Garden;
    crowd.push_back(std::make_unique<Villager>(io, full.Settings, i, garden));
  }
  for (auto& villager : crowd) villager->Play();
  std::thread playing([&] { io.run(); });
  std::vector<double> ours, reference;
  for (int turn = 0; turn < 11; ++turn) {  // alternates, so that other load on the machine affects both
    ours.push_back(full.Wait());
    reference.push_back(empty.Wait());
  }
  io.stop();
  playing.join();
  return Bench::Result{Median(std::move(ours)), Median(std::move(reference))};
});

}  // namespace
}  // namespace Sandbox
