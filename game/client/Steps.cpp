#include "game/client/Steps.h"

#include <fmt/format.h>

#include <array>
#include <cstdio>
#include <fstream>
#include <map>
#include <numeric>

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"
#include "game/client/TouchTarget.h"
#include "game/features/gacha/GachaView.h"
#include "game/features/overlay/SystemWindows.h"
#include "game/framework/BasePresenter.h"
#include "game/protocol/commands/Notices.h"
#include "game/ui/windows/AccountLinkPopup.h"
#include "game/ui/windows/YRConfirmWindow.h"

using namespace Engine;

namespace {

/// `text`: for example "-5".
int ParseNotches(std::string_view text) {
  const bool isTowards = text.starts_with('-');
  return isTowards ? -ParseWholeNumber(text.substr(1)) : ParseWholeNumber(text);
}

/// Parses comma-separated numbers, for example "100,200".
template <size_t COUNT> std::array<int, COUNT> ReadPlace(std::string_view text) {
  const auto words = Strings::Split(text, ',');
  if (words.size() != COUNT) throw UsageError("expected a position such as 100,200, or a drag such as 100,200,300,200");
  std::array<int, COUNT> numbers;
  std::ranges::transform(words, numbers.begin(), ParseWholeNumber);
  return numbers;
}

/// Waits until animations and loading have probably ended.
Task<> WaitForAnimations() { co_await Seconds(1.5); }

/// Converts pixels from the upper left corner to screen coordinates.
Vec2 OnScreen(int x, int y) {
  const Vec2 screen = Screen::Size();
  if (float(x) >= screen.x || float(y) >= screen.y) {
    throw std::runtime_error(
        fmt::format("{},{} is outside the window, which has {}x{} pixels", x, y, screen.x, screen.y));
  }
  return {float(x), screen.y - float(y)};
}

Task<> Tap(std::string place) {
  const auto [x, y] = ReadPlace<2>(place);
  const Vec2 at = OnScreen(x, y);
  Input::QueueEvent({.Action = InputEvent::Press, .Position = at});
  co_await NextFrame(3);
  Input::QueueEvent({.Action = InputEvent::Release, .Position = at});
}

Task<> Drag(std::string path) {
  constexpr int STEPS = 15;
  const auto [x, y, toX, toY] = ReadPlace<4>(path);
  const Vec2 from = OnScreen(x, y), to = OnScreen(toX, toY);
  Input::QueueEvent({.Action = InputEvent::Press, .Position = from});
  co_await NextFrame(3);
  for (int i = 1; i <= STEPS; ++i) {
    Input::QueueEvent({.Action = InputEvent::Move, .Position = from + (to - from) * (float(i) / STEPS)});
    co_await NextFrame();
  }
  Input::QueueEvent({.Action = InputEvent::Release, .Position = to});
}

/// Turns the wheel over the middle of the screen.
Task<> TurnWheel(int notches) {
  const Vec2 middle = Screen::Size() / 2;
  Input::QueueEvent({.Action = InputEvent::Hover, .Position = middle});
  for (int i = 0; i < std::abs(notches); ++i) {
    Input::QueueEvent({.Action = InputEvent::Wheel, .Position = middle, .Notches = notches < 0 ? -1.f : 1.f});
    co_await NextFrame(2);
  }
}

/// "enter" ends text input, "back" is the back button of a phone.
InputEvent KeyOf(std::string_view name) {
  if (name == "enter") return {.Action = InputEvent::KeyDown, .Code = Key::Enter};
  if (name == "back") return {.Action = InputEvent::Back};
  throw UsageError("unknown key: expected enter or back");
}

/// Calls a published method by name: "Method,argument,argument" in all open scenes, "Scene.Method" in one scene, which
/// is opened if necessary.
void Call(const std::string& call) {
  std::vector<CallValue> with;
  const auto words = Strings::Split(call, ',');
  for (size_t i = 1; i < words.size(); ++i) {
    const auto number = ParseNumber<int>(words[i]);
    const auto fraction = ParseNumber<float>(words[i]);
    if (number) with.emplace_back(*number);
    else if (fraction) with.emplace_back(*fraction);
    else if (words[i] == "null") with.emplace_back();
    else if (words[i] == "true" || words[i] == "false") with.emplace_back(words[i] == "true");
    else with.emplace_back(std::string(words[i]));
  }
  const std::string_view method = words[0];
  if (const size_t dot = method.find('.'); dot != method.npos) {
    const std::string scene(method.substr(0, dot));
    if (!Scenes::Has(scene)) return Log::Error("unknown scene " + scene);
    const WeakRef<Halvo::IMainPresenter> root = World::FindComponent<Halvo::IMainPresenter>();
    if (!root) return Log::Error("no scene is open that could open " + scene);
    return root->PipeScene({scene, std::string(method.substr(dot + 1)), with}, true);
  }
  bool isHandled = false;
  for (auto& scene : World::AllScenes()) {
    for (auto* presenter : scene->Top().FindAllInSubtree<Halvo::BasePresenter>(false)) {
      const auto* const found = presenter->Published().Find(method);
      if (!found) continue;
      isHandled = true;
      CatchAndLog([&] { (*found)(with); });
    }
  }
  if (!isHandled) Log::Error("no open scene has a method " + std::string(method));
}

/// Prints a pixel, the name and the text of each UI element that can be tapped now.
void PrintTouchTargets() {
  constexpr int GRID = 8, FINGER = 40;
  std::map<const Node*, std::vector<Vec2>> found;
  const Vec2 screen = Screen::Size();
  for (float y = GRID / 2; y < screen.y; y += GRID) {
    for (float x = GRID / 2; x < screen.x; x += GRID) {
      const auto front = Ui::GraphicsAt({x, y});
      if (front.empty()) continue;
      if (const Node* const tapped = FindTouchTarget(front.front())) found[tapped].push_back({x, y});
    }
  }
  for (auto& [node, places] : found) {
    const Vec2 middle = std::accumulate(places.begin(), places.end(), Vec2()) / float(places.size());
    const Vec2 at = *std::ranges::min_element(places, {}, [&](Vec2 place) { return (place - middle).Length(); });
    const auto* const button = node->Get<Button>();
    const auto [left, right] = std::ranges::minmax(places, {}, &Vec2::x);
    const auto [low, high] = std::ranges::minmax(places, {}, &Vec2::y);
    const bool isSmall = std::min(right.x - left.x, high.y - low.y) + GRID < FINGER;
    std::printf("%d,%d  %s%s%s  %s\n", int(at.x), int(screen.y - at.y), node->DebugName().c_str(),
                button && !button->Enabled() ? " (off)" : "", isSmall ? " (small)" : "",
                Ui::VisibleText(*node).c_str());
  }
}

Task<> Follow(std::string file, Window::Settings window);

Task<> Do(Step step, Window::Settings window) {
  auto& [what, value] = step;
  if (what == "--tap") co_await Tap(value);
  else if (what == "--drag") co_await Drag(value);
  else if (what == "--wheel") co_await TurnWheel(ParseNotches(value));
  else if (what == "--type") Input::QueueEvent({.Action = InputEvent::Type, .Text = value});
  else if (what == "--press") Input::QueueEvent(KeyOf(value));
  else if (what == "--call") Call(value);
  else if (what == "--wait") co_await Seconds(ParseWholeNumber(value));
  else if (what == "--touches") PrintTouchTargets();
  else if (what == "--follow") co_await Follow(value, window);
  if (what == "--look") SaveScreenshot(value, window);
  else if (what != "--touches" && what != "--wait")
    co_await WaitForAnimations();  // these steps change nothing on the screen
}

/// Carries out the steps in a file, line by line, and waits for further lines. "leave" ends it.
Task<> Follow(std::string file, Window::Settings window) {
  std::ifstream lines(file);
  if (!lines) throw std::runtime_error("cannot read " + file);
  std::string line, rest;
  while (true) {
    lines.clear();
    if (!std::getline(lines, rest)) {
      co_await NextFrame();
      continue;
    }
    line += rest;
    if (lines.eof()) continue;  // the line isn't complete yet
    if (line == "leave") co_return;
    const size_t space = line.find(' ');
    const std::string name = "--" + line.substr(0, space);
    try {
      if (!Step::IsStep(name)) throw UsageError("unknown step " + name);
      const std::string value = space == line.npos ? "" : line.substr(space + 1);
      co_await Do(Step::Parse(name, value), window);
    } catch (const std::exception& e) {
      std::printf("%s\n", e.what());
    }
    std::printf("did %s\n", line.c_str());
    std::fflush(stdout);
    line.clear();
  }
}

}  // namespace

int ParseWholeNumber(std::string_view text) {
  const auto number = ParseNumber<int>(text);
  if (!number || *number < 0) throw UsageError("\"" + std::string(text) + "\" is not a whole number");
  return *number;
}

bool Step::IsStep(std::string_view name) {
  static constexpr std::array NAMES{"--tap",  "--drag", "--wheel", "--type",    "--press",
                                    "--call", "--wait", "--look",  "--touches", "--follow"};
  return std::ranges::find(NAMES, name) != NAMES.end();
}

Step Step::Parse(std::string_view name, std::string value) {
  if (name == "--tap") ReadPlace<2>(value);
  if (name == "--drag") ReadPlace<4>(value);
  if (name == "--wheel") ParseNotches(value);
  if (name == "--press") KeyOf(value);
  if (name == "--wait") ParseWholeNumber(value);
  return {std::string(name), std::move(value)};
}

void SaveScreenshot(const std::string& file, const Window::Settings& window) {
  const Picture picture = Window::Screenshot();
  Files::Write(file, picture.ToPng());
  std::printf("%s has %d x %d pixels\n", file.c_str(), picture.Width, picture.Height);
  if (picture.Width < window.Width) {
    std::printf("%d x %d were asked for, but the game draws at most 1900 x 1080, and no more than the display has\n",
                window.Width, window.Height);
  }
  std::fflush(stdout);  // another program may wait for this line
}

/// Chooses the first of two prizes, if the player has yet to choose, and closes the gacha.
static void LeaveGacha(const Halvo::GachaView& view) {
  if (view.SelectView().IsActive()) view.SelectView().TransitionToResult(0);
  if (view.CloseButton().IsActive()) view.CloseButton().OnTappedHandler({});
}

/// Starts at the title, accepts all questions except that for linking an account, and closes notices, gacha and wagon,
/// until the player is in the garden.
Task<> GoToGarden() {
  using Halvo::ProjectScene;
  const WeakRef<Halvo::IMainPresenter> root = World::FindComponent<Halvo::IMainPresenter>();
  const auto ask = [&](const ProjectScene& scene, Halvo::MethodName what) {
    return root->ReciprocateScene({scene, what});
  };
  const auto isHome = [&] {
    const std::string area = ask(ProjectScene::Area(), "GetAreaId").Or(std::string());
    return !area.empty() && area != "mock" &&  // "mock" is the id until the first area is known
           ask(ProjectScene::Area(), "IsEndAreaEnterProcess").Or(false) &&
           !ask(ProjectScene::CommonUI(), "IsActiveLoading").Or(true);
  };
  while (!isHome()) {
    if (const Node* const terms = World::FindNode("termsOfServiceContainer"); terms && terms->ActiveInTree()) {
      throw std::runtime_error("the server starts new players with the tutorial. Start it with --stage, too");
    }
    for (auto& scene : World::AllScenes()) {
      for (auto* question : scene->Top().FindAllInSubtree<Halvo::YRConfirmWindow>(false)) question->OnExcute();
      for (auto* question : scene->Top().FindAllInSubtree<Halvo::ResourceDownLoadConfirmWindow>(false)) {
        question->ExecuteButton->OnTappedHandler({});
      }
      for (auto* warning : scene->Top().FindAllInSubtree<Halvo::SystemRequirementsAlertWindow>(false)) {
        warning->AgreeButton->OnTappedHandler({});
      }
      for (const auto* offer : scene->Top().FindAllInSubtree<Halvo::AccountLinkPopup>(false)) {
        offer->CloseButton().OnTappedHandler({});
      }
      for (const auto* view : scene->Top().FindAllInSubtree<Halvo::GachaView>(false)) LeaveGacha(*view);
    }
    if (ask(ProjectScene::Apprise(), "IsOpen").Or(false)) {
      // Marks the announcements as read, as their last page does.
      root->ExecuteCommand(Request(Halvo::AnnounceListCommand()));
      root->PipeScene({ProjectScene::Apprise(), "CloseView", {CallValue(false), CallValue(true)}}, false);
    }
    if (ask(ProjectScene::SpotShop(), "IsOpen").Or(false))
      root->PipeScene({ProjectScene::SpotShop(), "OnClose"}, false);
    const Vec2 middle = Screen::Size() / 2;
    co_await Tap(std::to_string(int(middle.x)) + "," + std::to_string(int(middle.y)));
    co_await Seconds(1);
  }
  co_await Seconds(1);
}

Task<> RunSteps(std::vector<Step> steps, Window::Settings window) {
  co_await WaitForAnimations();
  for (auto& step : steps) co_await Do(step, window);
}
