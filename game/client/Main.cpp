#include <fmt/format.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Input.h"
#include "game/client/CheckLayouts.h"
#include "game/client/Prepare.h"
#include "game/features/overlay/SystemWindows.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/windows/YRConfirmWindow.h"

using namespace Engine;

namespace {

struct Options {
  std::string scene = "Main", shot, settings, data, link, answers;
  std::optional<int> page;
  bool comesHome = false;  // before all else
  std::vector<std::pair<std::string, std::string>> steps;  // what is done first, in this order
  Window::Settings window{.Title = "Tobuvesk"};
  bool checkLayouts = false;
};

struct UsageError : std::runtime_error {
  using runtime_error::runtime_error;
};

int Whole(std::string_view text) {
  const auto number = ParseNumber<int>(text);
  if (!number || *number < 0) throw UsageError("\"" + std::string(text) + "\" is no number");
  return *number;
}

/// "-5"
int Notches(std::string_view text) {
  const bool isTowards = text.starts_with('-');
  return isTowards ? -Whole(text.substr(1)) : Whole(text);
}

/// "1136x640"
void SetSize(Window::Settings& window, std::string_view text) {
  const size_t by = text.find('x');
  if (by == text.npos) throw UsageError("a size reads like 1136x640");
  window.Width = Whole(text.substr(0, by));
  window.Height = Whole(text.substr(by + 1));
  const auto possible = [](int length) { return length >= 1 && length <= Picture::LARGEST; };
  if (!possible(window.Width) || !possible(window.Height)) {
    throw UsageError("a window has from 1x1 to " + fmt::format("{0}x{0}", Picture::LARGEST) + " pixels");
  }
}

/// "100,200", and more numbers where more are asked for.
template <size_t COUNT> std::array<int, COUNT> ReadPlace(std::string_view text) {
  const auto words = Strings::Split(text, ',');
  if (words.size() != COUNT) throw UsageError("a place reads like 100,200, a drag like 100,200,300,200");
  std::array<int, COUNT> numbers;
  std::ranges::transform(words, numbers.begin(), Whole);
  return numbers;
}

Options Read(int count, char** words) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = words[i];
    const auto value = [&] {
      if (++i == count) throw UsageError(std::string(name) + " needs a value");
      return std::string(words[i]);
    };
    if (name == "--scene") options.scene = value();
    else if (name == "--page") options.page = Whole(value()), options.scene = "Gallery";
    else if (name == "--shot") options.shot = value();
    else if (name == "--tap") ReadPlace<2>(value()), options.steps.emplace_back(name, words[i]);
    else if (name == "--drag") ReadPlace<4>(value()), options.steps.emplace_back(name, words[i]);
    else if (name == "--wheel") Notches(value()), options.steps.emplace_back(name, words[i]);
    else if (name == "--wait") Whole(value()), options.steps.emplace_back(name, words[i]);
    else if (name == "--type" || name == "--look" || name == "--call") options.steps.emplace_back(name, value());
    else if (name == "--size") SetSize(options.window, value());
    else if (name == "--notch") options.window.Insets = {.Top = 0, .Right = 88, .Bottom = 42, .Left = 88};
    else if (name == "--stage") value(), options.comesHome = true;  // the server knows which
    else if (name == "--settings") options.settings = value();
    else if (name == "--answers") options.answers = value();
    else if (name == "--data") options.data = value();
    else if (name == "--link") options.link = value();
    else if (name == "--check-layouts") options.checkLayouts = true;
    else throw UsageError("there is no option " + std::string(name));
  }
  return options;
}

std::string DataFolder() {
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return std::string(folder) + "/tobuvesk";
  const char* const home = std::getenv("HOME");
  return std::string(home && *home ? home : ".") + "/.local/share/tobuvesk";
}

/// Beside the program, or where the environment says.
std::string AssetFolder() {
  const auto isOne = [](const std::filesystem::path& folder) { return std::filesystem::exists(folder / "layouts"); };
  if (const char* folder = std::getenv("TOBUVESK_ASSETS"); folder && *folder) {
    if (isOne(folder)) return folder;
    throw std::runtime_error(std::string("TOBUVESK_ASSETS names ") + folder + ", where no assets are");
  }
  for (auto folder = std::filesystem::canonical("/proc/self/exe").parent_path(); folder.has_relative_path();
       folder = folder.parent_path()) {
    if (isOne(folder / "assets")) return folder / "assets";
  }
  throw std::runtime_error("the folder \"assets\" is missing");
}

void Prepare(const Options& options) {
  Log::SetLevel(LogLevel::Warning);  // what always happens is nothing to read about
  Resources::SetRoot(AssetFolder());
  DeviceSettings device{.Root = options.data.empty() ? DataFolder() : options.data, .Packaged = Resources::Root()};
  device.AppVersion = TOBUVESK_VERSION;
  device.Link = options.link;
  device.Insets = options.window.Insets;
  PrepareGame(device, options.settings);
}

/// Waits until things have come to rest, and for what is loaded meanwhile.
Task<> Settle() { co_await Seconds(1.5); }

/// In pixels from the upper left, as pictures count.
Vec2 OnScreen(int x, int y) {
  const Vec2 screen = Screen::Size();
  if (float(x) >= screen.x || float(y) >= screen.y) {
    throw std::runtime_error(
        fmt::format("nothing can be touched at {},{}: the picture has {}x{} pixels", x, y, screen.x, screen.y));
  }
  return {float(x), screen.y - float(y)};
}

Task<> Tap(std::string place) {
  const auto [x, y] = ReadPlace<2>(place);
  const Vec2 at = OnScreen(x, y);
  Input::Add({.What = InputEvent::Press, .Position = at});
  co_await NextFrame(3);
  Input::Add({.What = InputEvent::Release, .Position = at});
}

Task<> Drag(std::string way) {
  constexpr int STEPS = 15;
  const auto [x, y, toX, toY] = ReadPlace<4>(way);
  const Vec2 from = OnScreen(x, y), to = OnScreen(toX, toY);
  Input::Add({.What = InputEvent::Press, .Position = from});
  co_await NextFrame(3);
  for (int i = 1; i <= STEPS; ++i) {
    Input::Add({.What = InputEvent::Move, .Position = from + (to - from) * (float(i) / STEPS)});
    co_await NextFrame();
  }
  Input::Add({.What = InputEvent::Release, .Position = to});
}

/// Over the middle of the picture.
Task<> TurnWheel(int notches) {
  const Vec2 middle = Screen::Size() / 2;
  Input::Add({.What = InputEvent::Hover, .Position = middle});
  for (int i = 0; i < std::abs(notches); ++i) {
    Input::Add({.What = InputEvent::Wheel, .Position = middle, .Notches = notches < 0 ? -1.f : 1.f});
    co_await NextFrame(2);
  }
}

/// "Method,argument,argument" goes to all open scenes, "Scene.Method" to one that is opened for it.
void Call(const std::string& call) {
  std::vector<Argument> with;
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
    if (!Scenes::Has(scene)) return Log::Error("there is no scene " + scene);
    const Ref<Halvo::IMainPresenter> root = World::First<Halvo::IMainPresenter>();
    if (!root) return Log::Error("no scene is there that could open " + scene);
    return root->PipeScene({scene, std::string(method.substr(dot + 1)), with}, true);
  }
  bool heard = false;
  for (auto& scene : World::AllScenes()) {
    for (auto* presenter : scene->Top().Below<Halvo::BasePresenter>(false)) {
      const auto* const found = presenter->Published().Find(method);
      if (!found) continue;
      heard = true;
      Guarded([&] { (*found)(with); });
    }
  }
  if (!heard) Log::Error("no open scene answers to " + std::string(method));
}

void Keep(const std::string& file, const Window::Settings& window) {
  const Picture picture = Window::Shot();
  Files::Write(file, picture.ToPng());
  std::printf("%s shows %d x %d pixels\n", file.c_str(), picture.Width, picture.Height);
  if (picture.Width < window.Width) {
    std::printf("More are not drawn in a window of %d x %d\n", window.Width, window.Height);
  }
  std::fflush(stdout);  // somebody may wait for it
}

/// Begins at the title, says yes to each question and closes the notices until the player stands in the garden.
Task<> ComeHome() {
  using Halvo::ProjectScene;
  const Ref<Halvo::IMainPresenter> root = World::First<Halvo::IMainPresenter>();
  const auto ask = [&](const ProjectScene& scene, Halvo::MethodName what) { return root->ReciprocateScene({scene, what}); };
  const auto isHome = [&] {
    const std::string area = ask(ProjectScene::Area(), "GetAreaId").Or(std::string());
    return !area.empty() && area != "mock" &&  // which it is until the first place is known
           ask(ProjectScene::Area(), "IsEndAreaEnterProcess").Or(false) &&
           !ask(ProjectScene::CommonUI(), "IsActiveLoading").Or(true);
  };
  while (!isHome()) {
    for (auto& scene : World::AllScenes()) {
      for (auto* question : scene->Top().Below<Halvo::YRConfirmWindow>(false)) question->OnExcute();
      for (auto* question : scene->Top().Below<Halvo::ResourceDownLoadConfirmWindow>(false)) {
        question->ExecuteButton->OnTappedHandler({});
      }
    }
    root->PipeScene({ProjectScene::Apprise(), "CloseView", {Argument(false), Argument(true)}}, false);
    const Vec2 middle = Screen::Size() / 2;
    co_await Tap(std::to_string(int(middle.x)) + "," + std::to_string(int(middle.y)));
    co_await Seconds(1);
  }
  co_await Seconds(1);
}

Task<> TakeSteps(Options options) {
  co_await Settle();
  if (options.comesHome) co_await ComeHome();
  for (auto& [what, value] : options.steps) {
    if (what == "--tap") co_await Tap(value);
    else if (what == "--drag") co_await Drag(value);
    else if (what == "--wheel") co_await TurnWheel(Notches(value));
    else if (what == "--type") Input::Add({.What = InputEvent::Type, .Text = value});
    else if (what == "--call") Call(value);
    else if (what == "--wait") co_await Seconds(Whole(value));
    if (what == "--look") Keep(value, options.window);
    else co_await Settle();
  }
  if (options.shot.empty()) co_return;
  Keep(options.shot, options.window);
  Window::Leave();
}

/// From a file, {"area.map": {...}}, for a scene without a server.
void AnswerFrom(const std::string& file) {
  const auto answers = Json::Parse(Files::Read(file).value_or(""));
  if (!answers) throw std::runtime_error(file + " holds no answers");
  Halvo::MainPresenterMock::Answer = [answers](const std::shared_ptr<Halvo::ServerRequestCommand>& command) {
    const Json& answer = (*answers)[command->CommandName()];
    if (!answer.None()) command->OnExecute(command->ReadReply(answer));
  };
}

int Play(Options options) {
  if (!options.answers.empty()) AnswerFrom(options.answers);
  options.window.Hidden = !options.shot.empty();
  try {
    Window::Open(options.window);
  } catch (const std::runtime_error& e) {
    if (options.window.Hidden) throw;
    throw std::runtime_error(std::string(e.what()) + ". Start it on a desktop; with --shot FILE it needs none");
  }
  if (const auto icon = Resources::Get<Sprite>("ui/icon-home")) {
    const Box at = icon->Pixels;
    Window::SetIcon(icon->Source->Read().Block(int(at.x), int(at.y), int(at.w), int(at.h)));
  }
  Node& sky = Node::Create("sky");  // all that is seen until the first scene is there
  sky.Add<Camera>().Clear = Colour::Rgb(0x8ECFE9);
  bool failed = false;
  Start(World::Root(), [&]() -> Task<> {
    try {
      co_await NextFrame(2);
      co_await Scenes::Load(options.scene);
      sky.Destroy();
      if (options.page) World::Send("gallery", "ShowPage", {Argument(*options.page)});
      co_await TakeSteps(options);
    } catch (...) {
      failed = true;
      Window::Leave();
      throw;
    }
  });
  Window::Run();
  World::Close();
  Window::Close();
  return failed;
}

}  // namespace

int main(int count, char** words) {
  Memory::Spare();
  try {
    Options options = Read(count, words);
    if (!options.checkLayouts) {
      Prepare(options);
      return Play(options);
    }
    // Somebody may be playing meanwhile.
    options.data = std::filesystem::temp_directory_path() / ("tobuvesk-layouts-" + std::to_string(getpid()));
    Prepare(options);
    const bool isFine = CheckLayouts() == 0;
    std::filesystem::remove_all(options.data);
    return isFine ? 0 : 1;
  } catch (const UsageError& e) {
    std::fprintf(stderr, "%s. ./run --help tells what there is.\n", e.what());
    return 2;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "Can't go on: %s\n", e.what());
    return 1;
  }
}
