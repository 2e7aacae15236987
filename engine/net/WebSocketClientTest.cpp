// The client against a server that closes connections, drops them or sends invalid data.
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "engine/net/Trust.h"
#include "engine/net/WebSocketClient.h"
#include "engine/scene/World.h"
#include "tools/testserver/TestServer.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TestReply NoPage(const TestRequest&) { return {404}; }

void HandleMessage(TestSocket& socket, const std::string& text) {
  if (text == "goodbye") socket.Close(4001, "enough");
  else if (text == "cut") socket.Disconnect();
  else if (text.starts_with("nonsense ")) socket.Send(std::string(std::stoul(text.substr(9)), 'a') + '\xff');
  else if (!text.empty()) socket.Send(text);
}

class SocketTest : public testing::Test {
 protected:
  TestServer server{NoPage, HandleMessage};
  Owner owner;
  std::vector<std::string> events;

  void SetUp() override { Trust::SetExtraCertificates(server.Certificate()); }
  void Listen(WebSocketClient& socket) {
    socket.Opened.Subscribe(owner, [&] { events.push_back("opened"); });
    socket.Received.Subscribe(owner, [&](const std::string& text) { events.push_back(text.substr(0, 20)); });
    socket.Failed.Subscribe(owner, [&](const std::string& why, int code) {
      events.push_back("failed " + std::to_string(code) + " " + why);
    });
    socket.Closed.Subscribe(owner, [&](int code, const std::string& reason) {
      events.push_back("closed " + std::to_string(code) + " " + reason);
    });
  }
  void Wait(size_t count) {
    for (int i = 0; i < 10'000 && events.size() < count; ++i) {
      World::Step(1.0 / 30);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_GE(events.size(), count);
  }
};

TEST_F(SocketTest, MessagesKeepTheirOrder) {
  WebSocketClient socket;
  Listen(socket);
  socket.Connect(server.SocketAddress());
  std::vector<std::string> expected{"opened"};
  for (int i = 0; i < 100; ++i) {
    socket.Send(std::to_string(i));
    expected.push_back(std::to_string(i));
  }
  EXPECT_TRUE(events.empty());  // no event is raised within a call
  Wait(expected.size());
  EXPECT_EQ(events, expected);

  events.clear();
  socket.Send("last");
  socket.Close();
  socket.Send("late");
  for (int i = 0; i < 3 && (events.empty() || events.back() == "last"); ++i) Wait(events.size() + 1);
  EXPECT_EQ(events.back(), "closed 1000 ");

  events.clear();
  socket.Connect(server.SocketAddress());
  socket.Send(std::string(1 << 20, 'y'));
  Wait(2);
  EXPECT_THAT(events, ElementsAre("opened", std::string(20, 'y')));
}

TEST_F(SocketTest, InvalidMessagesKeepTheConnectionOpen) {
  constexpr size_t MAX_LENGTH = 16 << 20;
  WebSocketClient socket;
  std::vector<std::string> texts, expected;
  socket.Received.Subscribe(owner, [&](const std::string& text) { texts.push_back(text); });
  socket.Connect(server.SocketAddress());
  for (const size_t size :
       {size_t(0), size_t(124), size_t(125), size_t(65'534), size_t(65'535), MAX_LENGTH, size_t(3)}) {
    socket.Send("nonsense " + std::to_string(size));
    expected.push_back((std::string(size, 'a') + '\xff').substr(0, MAX_LENGTH));
  }
  for (int i = 0; i < 10'000 && texts.size() < expected.size(); ++i) {
    World::Step(1.0 / 30);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_TRUE(texts == expected);
}

TEST_F(SocketTest, EachDisconnectRaisesOneEvent) {
  const TestServer untrusted(NoPage, HandleMessage, "other.example");
  const std::string good = server.SocketAddress();
  struct Case {
    std::string address, say, end;
  };
  for (auto& [address, say, end] : std::vector<Case>{
           {good, "goodbye", "closed 4001 enough"},
           {good, "cut", "failed 1006 connection lost"},
           {untrusted.SocketAddress(), "", "failed 1015 no connection: certificate verify failed"},
           {"wss://localhost:1/", "", "failed 1006 no connection: Connection refused"},
           {"ws://localhost/", "", "failed 1006 this is no address"},
           {"what", "", "failed 1006 this is no address"},
       }) {
    events.clear();
    WebSocketClient socket;
    Listen(socket);
    socket.Connect(address);
    socket.Send(say);
    const size_t count = say.empty() ? 1 : 2;
    Wait(count);
    for (int i = 0; i < 5; ++i) World::Step(0.1);
    ASSERT_EQ(events.size(), count) << address << say;
    EXPECT_THAT(events.back(), HasSubstr(end));
  }
}

TEST_F(SocketTest, CanBeDestroyedAtAnyTime) {
  WebSocketClient kept;
  Listen(kept);
  kept.Connect("wss://localhost:1/");
  kept.Connect(server.SocketAddress());  // the previous connection raises no more events
  Wait(1);
  EXPECT_THAT(events, ElementsAre("opened"));

  kept.Connect(server.SocketAddress());
  kept.Close();
  Wait(2);
  EXPECT_THAT(events.back(), HasSubstr("closed 1006"));

  for (int microseconds : {0, 100, 500, 1000, 2000, 5000, 10'000, 20'000}) {
    WebSocketClient socket;
    Listen(socket);
    socket.Connect(server.SocketAddress());
    socket.Send("hello");
    std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
  }
  for (int i = 0; i < 50; ++i) {
    World::Step(1.0 / 30);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(events.size(), 2);
}

}  // namespace
