// Pages from a test server in a real browser, with touches and keys as in the game.
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/base/Log.h"
#include "engine/media/page/PageView.h"
#include "engine/net/Trust.h"
#include "engine/render/Window.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"
#include "tools/testserver/TestServer.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

/// Mesa's software driver sometimes leaks a texture.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

namespace {

void Step() {
  World::Step(1.0 / 30);
  std::this_thread::sleep_for(std::chrono::milliseconds(2));
}

template <class Ready> bool StepUntil(Ready ready) {
  for (int i = 0; i < 5000 && !ready(); ++i) Step();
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
  if (request.Path == "/file") return {200, "PK", {{"Content-Type", "application/zip"}}};
  if (request.Path == "/locked") return {401, "no", {{"WWW-Authenticate", "Basic realm=\"x\""}}};
  return {404, "nothing"};
}

TEST(Page, LoadsAndEnds) {
  std::mutex lock;
  std::vector<std::string> asked;
  const auto answer = [&](const TestRequest& request) {
    std::lock_guard hold(lock);
    asked.push_back(request.Path + " " + request.Header("X-Session") + " " + request.Header("User-Agent"));
    return Answer(request);
  };
  const TestServer server(answer), other(answer);
  Trust::SetExtraCertificates(server.Certificate() + other.Certificate());
  ASSERT_EQ(ChildProcesses(), 0);

  Owner owner;
  std::vector<std::string> events;
  std::optional<WebPage> page(std::in_place, 200, 150);
  page->Finished.Subscribe(
      owner, [&](int status, const std::string& address) { events.push_back(std::to_string(status) + " " + address); });
  page->Failed.Subscribe(owner, [&](int, const std::string& why) { events.push_back(why); });
  page->Refused.Subscribe(owner, [&](const std::string& address) { events.push_back("refused " + address); });
  const auto next = [&] {
    events.clear();
    StepUntil([&] { return !events.empty(); });
    return events.empty() ? "" : events.front();
  };
  const auto last = [&] {
    std::lock_guard hold(lock);
    return asked.back();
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
  EXPECT_EQ(page->Frame().At(50, 120), BLUE);  // y counts from the bottom
  EXPECT_EQ(last(), "/ secret Phone");

  tap({50, 70});
  EXPECT_EQ(next(), "refused mail:a@b");
  tap({50, 120});
  EXPECT_EQ(next(), "200 " + server.Address("/next"));
  EXPECT_TRUE(StepUntil([&] { return page->Frame().At(150, 10) == GREEN; }));
  EXPECT_EQ(last(), "/next secret Phone");
  page->Type("aä");
  page->Type(WebPage::Key::Enter);
  EXPECT_EQ(next(), "404 " + server.Address("/typed?a%C3%A4"));

  page->SetHeader("X-Target", other.Address("/data"));
  page->Load(server.Address("/away"));  // the header isn't sent to the other host
  EXPECT_EQ(next(), "200 " + other.Address("/data"));
  EXPECT_EQ(last(), "/data  Phone");
  page->SetHeader("X-Target", "file:///etc/passwd");
  page->Load(server.Address("/away"));
  EXPECT_NE(next(), "") << "the failure has to be reported";

  page->Load(server.Address("/file"));
  EXPECT_THAT(next(), HasSubstr("can't show this type of file"));
  page->Load(server.Address("/locked"));
  EXPECT_EQ(next(), "401 " + server.Address("/locked"));
  page->Load("http://");
  EXPECT_NE(next(), "");
  page->Load("file:///etc/passwd");
  EXPECT_EQ(next(), "refused file:///etc/passwd");
  page->Load("https://127.0.0.2:" + std::to_string(server.Port()));  // a port without a server
  EXPECT_THAT(next(), HasSubstr("onnect"));
  Trust::SetExtraCertificates(server.Certificate());
  const TestServer untrusted(answer);
  page->Load(untrusted.Address("/"));
  // The browser closes the connection, and may report that before the reason.
  EXPECT_THAT(next(), testing::AnyOf(HasSubstr("certificate"), HasSubstr("cancelled")));

  EXPECT_GT(ChildProcesses(), 0);
  page->Drawn.Subscribe(owner, [&] { page.reset(); });  // a listener may destroy the page
  page->SetSize(100, 100);
  EXPECT_TRUE(StepUntil([&] { return !page; }));
  EXPECT_TRUE(StepUntil([&] { return ChildProcesses() == 0; }));
}

TEST(Page, TakesTouchesAndText) {
  WebPage page;
  Owner owner;
  std::string refused;
  bool writing = false;
  page.Refused.Subscribe(owner, [&](const std::string& address) { refused = address; });
  page.TextFieldFocused.Subscribe(owner, [&](bool now) { writing = now; });
  EXPECT_EQ(ChildProcesses(), 0);  // the browser starts with the first content
  page.SetSize(200, 100, 2);
  page.LoadText(
      "<!doctype html><meta charset=utf-8><style>*{margin:0;border:0;padding:0;outline:0}</style>"
      "<div style='background:red;height:100px'></div><div style='background:green;height:3000px'></div>"
      "<input style='position:fixed;left:0;top:0;width:100px;height:50px;background:blue' "
      "onkeydown='if(event.key==\"Enter\")location=\"say:\"+encodeURIComponent(this.value)'>");
  const auto shows = [&](Vec2 at, Colour32 colour) {
    return StepUntil(
        [&] { return page.Frame().Width == 400 && page.Frame().At(int(at.x * 2), int(at.y * 2)) == colour; });
  };
  ASSERT_TRUE(shows({150, 90}, RED));
  EXPECT_EQ(page.Frame().At(199, 100), BLUE);  // half a unit from the blue field's corner
  EXPECT_EQ(page.Frame().At(200, 100), RED);
  EXPECT_EQ(page.Frame().At(199, 99), RED);

  page.Press(0, {150, 10});
  for (float y = 20; y <= 90; y += 10) {
    page.Move(0, {150, y});
    for (int i = 0; i < 10; ++i) Step();  // moves like a finger, not at once
  }
  page.Release(0, {150, 90});
  EXPECT_TRUE(shows({150, 40}, GREEN));
  page.Wheel({150, 50}, 50);
  EXPECT_TRUE(shows({150, 40}, RED));
  page.Wheel({150, 50}, -2);
  EXPECT_TRUE(shows({150, 10}, GREEN));

  page.Press(0, {90, 60});
  page.Release(0, {90, 60});
  EXPECT_TRUE(StepUntil([&] { return writing; }));
  page.Compose("に");
  page.Compose("にわ");
  page.Type("庭");
  page.Type("a");
  page.Compose("x");
  page.Compose("");
  page.Type(WebPage::Key::Enter);
  EXPECT_TRUE(StepUntil([&] { return !refused.empty(); }));
  EXPECT_EQ(refused, "say:%E5%BA%ADa");
  page.Close();
  EXPECT_TRUE(StepUntil([&] { return ChildProcesses() == 0; }));
}

TEST(Page, TouchesSelectTheNextOption) {
  WebPage page(200, 100);
  Owner owner;
  std::string refused;
  page.Refused.Subscribe(owner, [&](const std::string& address) { refused = address; });
  page.LoadText(
      "<!doctype html><body style='margin:0;background:red'><select onchange='location=\"say:\"+value' "
      "style='width:100px;height:50px'><option>a<option disabled>b<option>c</select>");
  ASSERT_TRUE(StepUntil([&] { return !page.Frame().Empty() && page.Frame().At(150, 10) == RED; }));
  for (const char* choice : {"say:c", "say:a"}) {
    page.Press(0, {50, 75});
    page.Release(0, {50, 75});
    EXPECT_TRUE(StepUntil([&] { return refused == choice; })) << refused;
  }
  page.Close();
  EXPECT_TRUE(StepUntil([&] { return ChildProcesses() == 0; }));
}

TEST(Page, KeepsCookiesUntilTheyAreCleared) {
  std::mutex lock;
  std::string cookie;
  const TestServer server([&](const TestRequest& request) {
    std::lock_guard hold(lock);
    cookie = request.Header("Cookie");
    return TestReply{.Headers = {{"Set-Cookie", "name=value; Max-Age=1000"}}};
  });
  Trust::SetExtraCertificates(server.Certificate());
  const auto folder = std::filesystem::temp_directory_path() / ("pages" + std::to_string(server.Port()));
  WebPage::SetStorageFolder(folder);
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
  EXPECT_EQ(sent(), "name=value");  // the cookie was stored in the folder
  WebPage::ClearCookies();
  EXPECT_EQ(sent(), "");
  EXPECT_TRUE(allEnd());
  WebPage::ClearCookies();  // no page is open
  EXPECT_EQ(sent(), "");
  EXPECT_TRUE(allEnd());
  WebPage::SetStorageFolder("");
  std::filesystem::remove_all(folder);
}

struct PageViewTest : testing::Test {
  // The window is never closed: once a driver is unloaded, its unfreed memory counts as a leak.
  static void SetUpTestSuite() { Window::Open({.Width = 568, .Height = 320, .Hidden = true}); }

  PageViewTest() {
    node.Rectangle().SetOffsets({100, -150.25f}, {300, -50});
    view.Page.Refused.Subscribe(view, [this](const std::string& address) { refused = address; });
  }
  ~PageViewTest() override {
    root.Destroy();
    World::Step(1.0 / 30);
    EXPECT_TRUE(StepUntil([] { return ChildProcesses() == 0; }));
    Screen::SetSize({568, 320});
  }
  static Node& MakeStage() {
    Node& root = Node::Create("stage");
    root.Add<Canvas>();
    Node::Create("eye", &root).Add<Camera>().HalfHeight = 640;
    return root;
  }

  Node& root = MakeStage();
  Node& node = Node::Create("page", &root);
  PageView& view = node.Add<PageView>();
  std::string refused;
};

TEST_F(PageViewTest, IsAsSharpAsTheScreen) {
  // Lines of one pixel at any density: filtering would blur them.
  view.Page.LoadText(
      "<!doctype html><style>body{margin:0;height:100vh;background:repeating-linear-gradient("
      "45deg,#000 0 1px,#fff 1px 2px)}</style>");
  for (const Vec2 screen : {Vec2{568, 320}, {1136, 640}, {1000, 700}}) {
    Screen::SetSize(screen);
    const float density = std::min(screen.x / 568, screen.y / 320);
    const int width = int(200 * density), height = int(100 * density);
    const auto matches = [&] {
      const Picture& frame = view.Page.Frame();
      if (frame.Width < width || frame.Width > width + 2) return false;
      const Vec2 corner = Ui::ToScreen(node, {0, 0});  // upper left corner of the view
      const int x = int(std::lround(corner.x)), y = int(std::lround(corner.y)) - height;
      return Window::Screenshot().Crop(x, y, width, height).Pixels ==
             frame.Crop(0, frame.Height - height, width, height).Pixels;
    };
    EXPECT_TRUE(StepUntil(matches)) << screen.x;
  }
}

TEST_F(PageViewTest, PassesOnTouchesWheelAndKeys) {
  view.Page.LoadText(
      "<!doctype html><style>*{margin:0}input{display:block;width:100px;height:50px}</style>"
      "<input onkeydown='if(event.key==\"Enter\")location=\"say:\"+this.value+scrollY'>"
      "<div style='height:5000px'></div>");
  bool finished = false, writing = false;
  view.Page.Finished.Subscribe(view, [&] { finished = true; });
  view.Page.TextFieldFocused.Subscribe(view, [&](bool now) { writing = now; });
  ASSERT_TRUE(StepUntil([&] { return finished && !view.Page.Frame().Empty(); }));
  const Vec2 place = Ui::ToScreen(node, {50, -25});
  Input::QueueEvent({.Action = InputEvent::Press, .Position = place});
  Input::QueueEvent({.Action = InputEvent::Release, .Position = place});
  ASSERT_TRUE(StepUntil([&] { return writing; }));
  EXPECT_EQ(Input::Focus(), static_cast<TextInputListener*>(&view));
  Input::QueueEvent({.Action = InputEvent::Type, .Text = "ab"});
  Input::QueueEvent({.Action = InputEvent::KeyDown, .Code = Key::Backspace});
  Input::QueueEvent({.Action = InputEvent::KeyDown, .Code = Key::Enter});
  EXPECT_TRUE(StepUntil([&] { return refused == "say:a0"; }));
  Input::QueueEvent({.Action = InputEvent::Wheel, .Position = place, .Notches = -2});
  const auto scrolled = [&] {
    if (!refused.empty() && refused != "say:a106") {  // the page hasn't scrolled yet: asks again
      refused.clear();
      Input::QueueEvent({.Action = InputEvent::KeyDown, .Code = Key::Enter});
    }
    return refused == "say:a106";
  };
  EXPECT_TRUE(StepUntil(scrolled));

  int backs = 0;
  Input::Back().Subscribe(view, [&] { ++backs; });
  const auto goBack = [&] {
    Input::QueueEvent({.Action = InputEvent::Back});
    World::Step(0.01);
    return backs;
  };
  EXPECT_EQ(goBack(), 0) << "it hides the keyboard";
  Input::QueueEvent({.Action = InputEvent::Press, .Position = place});
  Input::QueueEvent({.Action = InputEvent::Release, .Position = place});
  ASSERT_TRUE(StepUntil([&] { return !writing; })) << "no text field has the focus any more";
  ASSERT_EQ(Input::Focus(), static_cast<TextInputListener*>(&view));
  EXPECT_EQ(goBack(), 1);
}

TEST_F(PageViewTest, ClosesWhileHiddenAndLoadsAgain) {
  EXPECT_EQ(ChildProcesses(), 0);
  view.Page.LoadText("<body style='background:red'>");
  const auto red = [&] { return !view.Page.Frame().Empty() && view.Page.Frame().At(50, 50) == RED; };
  EXPECT_TRUE(StepUntil(red));
  node.SetActive(false);
  World::Step(5);
  node.SetActive(true);
  World::Step(20);
  EXPECT_TRUE(view.Page.IsOpen());
  node.SetActive(false);
  World::Step(20);
  World::Step(20);
  EXPECT_FALSE(view.Page.IsOpen());
  EXPECT_TRUE(StepUntil([] { return ChildProcesses() == 0; }));
  node.SetActive(true);
  EXPECT_TRUE(StepUntil(red));
}

TEST_F(PageViewTest, ShowsAlertsAndQuestions) {
  view.Page.LoadText(
      "<body onbeforeunload='event.preventDefault();return event.returnValue=1'>"
      "<script>alert('<b>');setTimeout(()=>{location='say:'+confirm('b')+confirm('c')})</script>");
  const auto answer = [&](std::string_view question, size_t button) {
    ASSERT_TRUE(StepUntil([&] {
      const auto texts = node.FindAllInSubtree<Text>();
      return !texts.empty() && texts[0]->Get() == question;
    })) << question;
    const auto buttons = node.FindAllInSubtree<Button>();  // the first button covers the page
    ASSERT_GT(buttons.size(), button);
    buttons[button]->Clicked();
  };
  answer(Text::Escape("<b>"), 1);
  answer("b", 1);
  answer("c", 2);
  EXPECT_TRUE(StepUntil([&] { return refused == "say:falsetrue"; })) << refused;
}

/// A port that is reserved, but refuses connections.
class ClosedPort {
 public:
  ClosedPort() {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    auto* const raw = reinterpret_cast<sockaddr*>(&place);
    if (bind(_socket, raw, size) != 0 || getsockname(_socket, raw, &size) != 0) throw std::runtime_error("no port");
    _port = ntohs(place.sin_port);
  }
  ~ClosedPort() { close(_socket); }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port) + "/"; }

 private:
  const int _socket = socket(AF_INET, SOCK_STREAM, 0);
  int _port = 0;
};

TEST_F(PageViewTest, ShowsLoadingErrors) {
  const ClosedPort closed;
  Log::SetConsole(false);
  const auto shows = [&](std::string_view text) {
    return StepUntil([&] {
      const auto texts = node.FindAllInSubtree<Text>();
      return texts.empty() ? text.empty() : !text.empty() && texts[0]->Get().starts_with(text);
    });
  };
  for (const std::string& address : {std::string("http://127.0.0.1:1/"), closed.Address()}) {
    view.Page.Load(address);
    EXPECT_TRUE(shows("よみこみちゅう"));
    EXPECT_TRUE(shows("ページを ひらけません"));
    view.Page.LoadText("<p>text");
    EXPECT_TRUE(shows(""));
    view.Page.Close();
  }
  Log::SetConsole(true);
}

}  // namespace
