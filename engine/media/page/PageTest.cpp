// A real page from a server of the test, seen and touched as the game does it.
#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/media/page/WebPage.h"
#include "engine/net/Trust.h"
#include "engine/scene/World.h"
#include "tools/testserver/TestServer.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

template <class Ready> bool StepUntil(Ready ready) {
  for (int i = 0; i < 5000 && !ready(); ++i) {
    World::Step(1.0 / 30);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  return ready();
}

int ChildProcesses() {
  int count = 0;
  for (auto& entry : std::filesystem::directory_iterator("/proc/self/task")) {
    std::ifstream children(entry.path() / "children");
    for (int id; children >> id;) ++count;
  }
  return count;
}

constexpr Colour32 RED{255, 0, 0, 255}, GREEN{0, 128, 0, 255}, BLUE{0, 0, 255, 255};

TestReply Answer(const TestRequest& request) {
  const auto page = [](std::string colour, std::string content) {
    return TestReply{
        200,
        "<!doctype html><style>*{margin:0}a{display:block}</style><body style='background:" + colour + "'>" + content,
        {{"Content-Type", "text/html; charset=utf-8"}}};
  };
  if (request.Path == "/") {
    return page("red",
                "<a href=/next style='width:100px;height:50px;background:blue'></a>"
                "<a href='mail:a@b' style='width:100px;height:50px'></a>");
  }
  if (request.Path == "/next")
    return page("green", "<input autofocus onkeydown='if(event.key==\"Enter\")location=\"/typed?\"+this.value'>");
  if (request.Path == "/away") return {302, "", {{"Location", request.Header("X-Target")}}};
  if (request.Path == "/data") return {};
  return {404, "nothing"};
}

TEST(Page, LivesAndDies) {
  std::mutex lock;
  std::vector<std::string> asked;
  const auto answer = [&](const TestRequest& request) {
    std::lock_guard hold(lock);
    asked.push_back(request.Path + " " + request.Header("X-Session") + " " + request.Header("User-Agent"));
    return Answer(request);
  };
  const TestServer server(answer), other(answer);
  Trust::Also(server.Certificate() + other.Certificate());
  ASSERT_EQ(ChildProcesses(), 0);

  Owner owner;
  std::vector<std::string> news;
  std::optional<WebPage> page(std::in_place, 200, 150);
  page->Finished.Subscribe(
      owner, [&](int status, const std::string& address) { news.push_back(std::to_string(status) + " " + address); });
  page->Failed.Subscribe(owner, [&](int, const std::string& why) { news.push_back(why); });
  page->Refused.Subscribe(owner, [&](const std::string& address) { news.push_back("refused " + address); });
  const auto next = [&] {
    news.clear();
    StepUntil([&] { return !news.empty(); });
    return news.empty() ? "" : news.front();
  };
  const auto tap = [&](Vec2 at) {
    page->Press(0, at);
    page->Release(0, at);
  };

  page->SetHeader("X-Session", "secret");
  page->SetUserAgent("Phone");
  page->Load(server.Address("/"));
  EXPECT_EQ(next(), "200 " + server.Address("/"));
  EXPECT_TRUE(StepUntil([&] { return !page->Frame().Empty() && page->Frame().At(150, 10) == RED; }));
  EXPECT_EQ(page->Frame().At(50, 120), BLUE);  // it is above
  EXPECT_EQ(asked.front(), "/ secret Phone");

  tap({50, 70});
  EXPECT_EQ(next(), "refused mail:a@b");
  tap({50, 120});
  EXPECT_EQ(next(), "200 " + server.Address("/next"));
  EXPECT_TRUE(StepUntil([&] { return page->Frame().At(150, 10) == GREEN; }));
  EXPECT_EQ(asked.back(), "/next secret Phone");
  page->Type("aä");
  page->Type(WebPage::Key::Enter);
  EXPECT_EQ(next(), "404 " + server.Address("/typed?a%C3%A4"));

  page->SetHeader("X-Target", other.Address("/data"));
  page->Load(server.Address("/away"));  // the header stays behind
  EXPECT_EQ(next(), "200 " + other.Address("/data"));
  EXPECT_EQ(asked.back(), "/data  Phone");

  page->Load("http://");
  EXPECT_NE(next(), "");
  page->Load("file:///etc/passwd");
  EXPECT_EQ(next(), "refused file:///etc/passwd");
  page->Load("https://127.0.0.2:" + std::to_string(server.Port()));  // where nobody listens
  EXPECT_THAT(next(), HasSubstr("onnect"));
  Trust::Also(server.Certificate());
  const TestServer stranger(answer);
  page->Load(stranger.Address("/"));
  EXPECT_THAT(next(), HasSubstr("certificate"));

  EXPECT_GT(ChildProcesses(), 0);
  page->Drawn.Subscribe(owner, [&] { page.reset(); });  // it may be closed by its own news
  page->SetSize(100, 100);
  EXPECT_TRUE(StepUntil([&] { return !page; }));
  EXPECT_TRUE(StepUntil([&] { return ChildProcesses() == 0; }));
}

TEST(Page, CookiesStayUntilTheyAreCleared) {
  std::mutex lock;
  std::string cookie;
  const TestServer server([&](const TestRequest& request) {
    std::lock_guard hold(lock);
    cookie = request.Header("Cookie");
    return TestReply{.Headers = {{"Set-Cookie", "name=value; Max-Age=1000"}}};
  });
  Trust::Also(server.Certificate());
  const auto folder = std::filesystem::temp_directory_path() / ("pages" + std::to_string(server.Port()));
  WebPage::KeepIn(folder);
  const auto sent = [&] {
    WebPage page(100, 50);
    Owner owner;
    bool finished = false;
    page.Finished.Subscribe(owner, [&] { finished = true; });
    page.Load(server.Address("/"));
    EXPECT_TRUE(StepUntil([&] { return finished; }));
    std::lock_guard hold(lock);
    return cookie;
  };
  const auto allEnd = [] { return StepUntil([] { return ChildProcesses() == 0; }); };
  EXPECT_EQ(sent(), "");
  EXPECT_TRUE(allEnd());
  EXPECT_EQ(sent(), "name=value");  // from the folder
  WebPage::ClearCookies();
  EXPECT_EQ(sent(), "");
  EXPECT_TRUE(allEnd());
  WebPage::ClearCookies();  // with no page open
  EXPECT_EQ(sent(), "");
  EXPECT_TRUE(allEnd());
  WebPage::KeepIn("");
  std::filesystem::remove_all(folder);
}

}  // namespace
