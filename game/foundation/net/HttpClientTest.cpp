#include "game/foundation/net/HttpClient.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Files.h"
#include "engine/net/Trust.h"
#include "engine/scene/World.h"
#include "game/foundation/sqlite/Sqlite3.h"
#include "tools/testserver/TestServer.h"

namespace TobuKit {
namespace {

struct HttpClientTest : testing::Test {
  std::mutex lock;
  std::deque<TestReply> replies;  // the last reply is repeated
  std::vector<TestRequest> requests;
  TestServer server{[this](const TestRequest& request) {
    std::lock_guard hold(lock);
    requests.push_back(request);
    const TestReply reply = replies.front();
    if (replies.size() > 1) replies.pop_front();
    return reply;
  }};
  Engine::Owner owner;
  const std::string uri = server.Address("/page");

  HttpClientTest() { Engine::Trust::SetExtraCertificates(server.Certificate()); }

  /// Runs frames until `isDone` returns true. Game time passes faster than real time.
  template <class F> static void RunUntil(F isDone) {
    for (int i = 0; i < 10'000 && !isDone(); ++i) {
      Engine::World::Step(0.1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  HttpResponse Wait(Engine::Task<HttpResponse> task) {
    Engine::AsyncResult<HttpResponse> result;
    const auto flow = [&]() -> Engine::Task<> {
      const auto outcome = co_await Engine::Try(std::move(task));
      outcome.Error ? result.TryFail(outcome.Error) : result.TrySet(*outcome.Value);
    };
    Engine::Start(owner, flow);
    RunUntil([&] { return result.Ready(); });
    return result.Result();
  }
};

TEST_F(HttpClientTest, RetriesGatewayErrorsButNotServerErrors) {
  replies = {{502}, {502}, {200, "here"}, {502}};
  float progress = 0;
  EXPECT_EQ(Wait(HttpClient(2).Get(uri, {}, [&](float part) { progress = part; })).Data(), "here");
  EXPECT_EQ(progress, 1);
  EXPECT_EQ(requests.size(), 3u);
  EXPECT_EQ(Wait(HttpClient(1).Post(uri, "body")).StatusCode(), 502);
  EXPECT_EQ(requests.size(), 5u);
  EXPECT_EQ(requests.back().Body, "body");
  replies = {{503, "busy"}};
  EXPECT_EQ(Wait(HttpClient().Get(uri)).StatusClass(), 5);
  EXPECT_EQ(requests.size(), 6u);
}

TEST_F(HttpClientTest, IncompleteRepliesThrow) {
  replies = {{.Body = "half", .ContentLength = 8}};
  EXPECT_THROW(Wait(HttpClient().Get(uri)), HttpRequestException);
  EXPECT_THROW(Wait(HttpClient(0).Get("https://localhost:1/")), HttpRequestException);
  EXPECT_THROW(Wait(HttpClient(0).Get(uri, {{"bad name", {"x"}}})), std::invalid_argument);
}

TEST_F(HttpClientTest, CancellingStopsRetries) {
  replies = {{502}};
  const HttpClient client;
  auto flow = Engine::Start(owner, [&]() -> Engine::Task<> { co_await client.Get(uri); });
  const auto count = [&] {
    std::lock_guard hold(lock);
    return requests.size();
  };
  RunUntil([&] { return count() == 2; });
  flow.Cancel();
  const size_t sent = count();
  for (int i = 0; i < 30; ++i) Engine::World::Step(0.1);
  std::this_thread::sleep_for(std::chrono::milliseconds(30));
  EXPECT_EQ(count(), sent);
  EXPECT_EQ(sent, 2u);
}

TEST_F(HttpClientTest, RevalidatesCachedResponses) {
  const HttpClient client(1000, 0);
  replies = {{200, "first", {{"ETag", "1"}, {"Last-Modified", "Sun, 06 Nov 1994 08:49:37 GMT"}}},
             {304},
             {200, "second", {{"ETag", "2"}}},
             {200, "third"},
             {304},
             {200, "fourth", {{"ETag", "4"}, {"Cache-Control", "max-age=60"}}},
             {200, ""}};
  EXPECT_EQ(Wait(client.Get(uri)).Data(), "first");
  HttpResponse again = Wait(client.Get(uri));
  EXPECT_TRUE(again.IsCache);
  EXPECT_EQ(again.Data(), "first");
  EXPECT_EQ(requests.back().Header("If-None-Match"), "1");
  EXPECT_EQ(requests.back().Header("If-Modified-Since"), "Sun, 06 Nov 1994 08:49:37 GMT");
  EXPECT_EQ(Wait(client.Get(uri, {{"If-None-Match", {"mine"}}})).Data(), "second");
  EXPECT_EQ(requests.back().Header("If-None-Match"), "mine");
  EXPECT_EQ(client.Responses->TryGetValue(uri)->ETag(), "2");
  Wait(client.Get(uri));
  EXPECT_FALSE(client.Responses->Contains(uri));
  EXPECT_THROW(Wait(client.Get(uri)), CacheNotFoundException);

  Wait(client.Get(uri));
  Wait(client.Head(uri));
  EXPECT_EQ(requests.back().Header("If-None-Match"), "") << "it could not show the body";
  EXPECT_TRUE(client.Responses->Contains(uri));
  Engine::Time::SetClock([later = Engine::Time::UtcNow() + std::chrono::minutes(2)] { return later; });
  Wait(client.Get(uri));
  EXPECT_EQ(requests.back().Header("If-None-Match"), "") << "too old";
  Engine::Time::SetClock(nullptr);
}

TEST_F(HttpClientTest, WorksIfTheCacheFails) {
  replies = {{200, "here", {{"ETag", "1"}}}};
  const std::string file = testing::TempDir() + "pages" + std::to_string(getpid()) + ".db";
  const auto works = [&] { return Wait(HttpClient(file, 100'000, 0).Get(uri)).Data() == "here"; };
  EXPECT_TRUE(works());

  auto other = Sqlite3::Sqlite3Database::Open(file);  // another process that uses the cache
  other.Prepare("BEGIN EXCLUSIVE").Step();
  EXPECT_TRUE(works());
  other.Dispose();
  Engine::Files::Remove(file);

  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  const auto former = std::signal(SIGXFSZ, SIG_IGN);
  for (const rlim_t full : {0, 5000, 9000}) {  // simulates a full disk after this number of bytes
    const rlimit tight{full, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    const bool worked = works();
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_TRUE(worked && works()) << full;
    Engine::Files::Remove(file);
  }
  std::signal(SIGXFSZ, former);
}

TEST(ExponentialBackoff, WaitsLongerEachTime) {
  ExponentialBackoff backoff;
  for (const double middle : {500.0, 750.0, 1125.0}) {
    EXPECT_EQ(backoff.Interval(), middle);
    const double wait = backoff.Next();
    EXPECT_TRUE(wait >= middle / 2 && wait <= middle * 1.5);
  }
  for (int i = 0; i < 20; ++i) backoff.Next();
  EXPECT_EQ(backoff.Interval(), 60000);
  backoff.Reset();
  EXPECT_EQ(backoff.Interval(), 500);
}

}  // namespace
}  // namespace TobuKit
