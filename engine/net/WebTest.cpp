// Web requests to a server with many kinds of errors.
#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <regex>
#include <thread>

#include "engine/net/Trust.h"
#include "engine/net/WebRequest.h"
#include "engine/scene/World.h"
#include "tools/testserver/TestServer.h"

using namespace Engine;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

template <class Ready> bool StepUntil(Ready ready) {
  for (int i = 0; i < 10'000 && !ready(); ++i) {
    World::Step(1.0 / 30);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return ready();
}

WebReply Wait(WebRequest request) {
  const auto load = request.Send();
  EXPECT_TRUE(StepUntil([&] { return load.Ready(); }));
  return load.Result();
}
WebReply Get(const std::string& address) { return Wait(WebRequest("GET", address)); }

std::string ReadFile(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

TestReply Answer(const TestRequest& request) {
  if (request.Path == "/echo") {
    std::string text = request.Method + "|" + request.Body;
    for (auto& [name, value] : request.Headers) {
      if (name != "Host") text += "|" + name + ":" + value;
    }
    return {.Body = text};
  }
  if (request.Path == "/short") return {.Body = "half", .ContentLength = 8};
  if (request.Path == "/cut") return {.Body = "", .ContentLength = 8};
  if (request.Path == "/page") return {502, "<html>Bad gateway</html>", {{"Content-Type", "text/html"}}};
  if (request.Path == "/loop") return {302, "away", {{"Location", "/loop"}}};
  if (request.Path == "/nowhere") return {302, "away"};
  if (request.Path == "/torn") return {.Raw = "HTTP/1.1 200 OK\r\nContent-Type: text/html\r\nX-Mo"};
  if (request.Path == "/down") return {302, "", {{"Location", "http://localhost/echo"}}};
  if (request.Path == "/known") return {304, "", {{"Location", "/echo"}}};
  if (request.Path == "/moved") return {302, "", {{"Location", "/echo"}}};
  if (request.Path == "/away") return {307, "", {{"Location", request.Header("X-Target")}}};
  if (request.Path == "/silent") return {.Silent = true};
  if (request.Path == "/large") return {.Body = std::string(1 << 20, 'x')};
  if (request.Path == "/empty") return {};
  return {404};
}

class WebTest : public testing::Test {
 protected:
  TestServer server{Answer};
  fs::path folder = fs::temp_directory_path() / ("web" + std::to_string(server.Port()));
  void SetUp() override { Trust::SetExtraCertificates(server.Certificate()); }
  void TearDown() override { fs::remove_all(folder); }
};

TEST_F(WebTest, SendsMethodHeadersAndBody) {
  setenv("https_proxy", "http://localhost:1", true);  // proxies are ignored
  WebRequest request("CREATE", server.Address("/echo"));
  request.Header("X-B", "2");
  request.Header("X-B", "ä");
  request.Header("X-A", "");
  request.Body(std::string("a\0b", 3));
  EXPECT_EQ(request.Progress(), 0);
  const WebReply reply = Wait(request);
  EXPECT_EQ(reply.Status, 200);
  EXPECT_EQ(reply.Error, "");
  EXPECT_EQ(reply.Body, std::string("CREATE|a\0b|Accept:*/*|X-B:2|X-B:ä|X-A:|Content-Length:3", 56));
  EXPECT_EQ(*reply.Header("content-LENGTH"), "56");
  EXPECT_EQ(reply.Header("Content-Type"), nullptr);
  EXPECT_EQ(request.Progress(), 1);
  EXPECT_EQ(request.Received(), 56);
  EXPECT_THROW(request.Header("X-C", "1"), std::logic_error);
  EXPECT_EQ(Wait(WebRequest("POST", server.Address("/echo"))).Body, "POST||Accept:*/*|Content-Length:0");
  EXPECT_EQ(Wait(WebRequest("HEAD", server.Address("/large"))).Body, "");
  EXPECT_EQ(Get(server.Address("/known")).Status, 304);

  for (auto [name, value] : {std::pair<std::string, std::string>{"X-A", "1\r\nX-B: 2"},
                             {"X-A", std::string("\0", 1)},
                             {"X:A", ""},
                             {"X A", ""},
                             {"", ""},
                             {"Ä", ""}}) {
    EXPECT_THROW(WebRequest("GET", "").Header(name, value), std::invalid_argument) << name;
  }
  EXPECT_THROW(WebRequest("GET /", ""), std::invalid_argument);
}

TEST_F(WebTest, EveryFailureHasAnError) {
  const TestServer untrusted(Answer, {}, "other.example");
  const std::string file = "file://" + fs::absolute("LICENSE").string();
  struct Case {
    std::string address;
    int status;
    bool failed;
    std::string error;
  };
  for (auto& [address, status, failed, error] : std::vector<Case>{
           {server.Address("/short"), 200, true, ""},
           {server.Address("/cut"), 200, true, ""},
           {server.Address("/page"), 502, false, "answered 502"},
           {server.Address("/loop"), 302, true, "too often"},
           {server.Address("/down"), 302, true, "without encryption"},
           {server.Address("/nowhere"), 302, true, "without an address"},
           {server.Address("/torn"), 200, true, ""},
           {server.Address("/large"), 200, true, "larger than 1000 bytes"},
           {untrusted.Address("/echo"), 0, true, "certificate"},
           {"https://localhost:1/", 0, true, "connect"},
           {"https://no such host/", 0, true, ""},
           {file, 0, true, ""},
       }) {
    WebRequest request("GET", address), download("GET", address);
    request.Limit(1000);
    const WebReply reply = Wait(request);
    EXPECT_EQ(reply.Status, status) << address;
    EXPECT_EQ(reply.Failed, failed) << address;
    EXPECT_TRUE(!reply.Error.empty()) << address;
    EXPECT_THAT(reply.Error, HasSubstr(error)) << address;
    EXPECT_EQ(reply.Body, failed ? "" : "<html>Bad gateway</html>") << address;

    if (address == server.Address("/large")) continue;
    download.ToFile(folder / "a/b");
    const auto untimed = [](const std::string& text) {
      return std::regex_replace(text, std::regex(" after \\d+ ms"), "");
    };
    EXPECT_EQ(untimed(Wait(download).Error), untimed(reply.Error));
    EXPECT_TRUE(!fs::exists(folder / "a") || fs::is_empty(folder / "a")) << address;
  }

  Trust::SetExtraCertificates(untrusted.Certificate());  // trusted, but issued for another host
  EXPECT_THAT(Get(untrusted.Address("/echo")).Error, HasSubstr("localhost"));
  EXPECT_THROW(Trust::SetExtraCertificates("nonsense"), std::invalid_argument);
}

TEST_F(WebTest, RedirectsDropSecrets) {
  const TestServer other(Answer);
  Trust::SetExtraCertificates(server.Certificate() + other.Certificate());
  WebRequest request("PUT", server.Address("/away"));
  for (auto& [name, value] : std::vector<std::pair<std::string, std::string>>{{"Authorization", "Basic x"},
                                                                              {"cookie", "a=b"},
                                                                              {"X-Target", other.Address("/echo")},
                                                                              {"Accept-Language", "ja"},
                                                                              {"Content-Type", "a/b"}}) {
    request.Header(name, value);
  }
  request.Body("body");
  EXPECT_EQ(Wait(request).Body, "PUT|body|Accept:*/*|Accept-Language:ja|Content-Type:a/b|Content-Length:4");

  WebRequest form("POST", server.Address("/moved"));
  form.Header("Authorization", "Basic x");
  form.Header("Content-Type", "a/b");
  form.Body("body");
  EXPECT_EQ(Wait(form).Body, "GET||Accept:*/*|Authorization:Basic x");
}

TEST_F(WebTest, FilesAppearOnlyWhenComplete) {
  const std::string address = server.Address("/large");
  WebRequest large("GET", address), again("GET", address), empty("GET", server.Address("/empty"));
  fs::create_directories(folder / "a/b");
  std::ofstream(folder / "a/b/large.0.part~") << std::string(2 << 20, 'y');  // left by a process that was killed
  large.ToFile(folder / "a/b/large");
  again.ToFile(folder / "a/b/large");
  const auto other = again.Send();
  EXPECT_EQ(Wait(large).Body, "");
  EXPECT_TRUE(StepUntil([&] { return other.Ready(); }));
  EXPECT_EQ(other.Result().Error, "");
  EXPECT_TRUE(ReadFile(folder / "a/b/large") == std::string(1 << 20, 'x'));
  empty.ToFile(folder / "a/b/large");
  EXPECT_EQ(Wait(empty).Error, "");
  EXPECT_EQ(fs::file_size(folder / "a/b/large"), 0);

  WebRequest impossible("GET", address);
  impossible.ToFile(folder / "a/b/large/c");
  const WebReply reply = Wait(impossible);
  EXPECT_TRUE(reply.Failed);
  EXPECT_THAT(reply.Error, HasSubstr("can't write"));
  EXPECT_EQ(std::distance(fs::directory_iterator(folder / "a/b"), {}), 1);
}

TEST_F(WebTest, DetectsInvalidCertificateDates) {
  for (const int begin : {3600, -3600, -48 * 3600}) {
    const TestServer other(Answer, {}, "localhost", begin);
    Trust::SetExtraCertificates(other.Certificate());
    const WebReply reply = Get(other.Address("/echo"));
    EXPECT_EQ(reply.HasCertificateDateError, begin != -3600) << reply.Error;
    EXPECT_EQ(reply.Failed, reply.HasCertificateDateError) << reply.Error;
  }
  EXPECT_FALSE(Get("https://localhost:1/").HasCertificateDateError);
}

/// Requests share a few connections. If several end at once, none of the waiting ones may be forgotten.
TEST_F(WebTest, ManyRequestsToOneHostAllEnd) {
  std::vector<WebRequest> requests;
  std::vector<AsyncResult<WebReply>> replies;
  for (int i = 0; i < 300; ++i) {
    replies.push_back(requests.emplace_back("GET", server.Address("/empty")).Send());
  }
  EXPECT_TRUE(StepUntil([&] { return std::ranges::all_of(replies, [](auto& reply) { return reply.Ready(); }); }));
  EXPECT_TRUE(std::ranges::all_of(replies, [](auto& reply) { return reply.Result().Error.empty(); }));
  EXPECT_LE(server.Connections(), 15);
}

TEST_F(WebTest, DestroyedRequestsAreAborted) {
  Owner owner;
  std::optional<WebRequest> request(std::in_place, "GET", server.Address("/silent"));
  auto copy = request;
  int replies = 0, cancelled = 0;
  request->Send().Then(
      owner, [&] { ++replies; }, [&] { ++cancelled; });
  StepUntil([&] { return server.Connections() == 1; });
  request.reset();
  World::Step(0.1);
  EXPECT_EQ(cancelled, 0);
  copy.reset();
  EXPECT_EQ(cancelled, 0);  // listeners are notified in the next frame
  World::Step(0.1);
  EXPECT_EQ(cancelled, 1);

  WebRequest quick("GET", server.Address("/echo"));  // aborted when the reply has arrived, but isn't delivered yet
  quick.Send().Then(
      owner, [&] { ++replies; }, [&] { ++cancelled; });
  while (quick.Received() == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  std::this_thread::sleep_for(std::chrono::milliseconds(10));
  quick.Abort();
  World::Step(0.1);
  EXPECT_EQ(cancelled, 2);
  EXPECT_EQ(replies, 0);
}

}  // namespace
