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
#include "game/client/Steps.h"
#include "game/framework/MainPresenterMock.h"

using namespace Engine;

namespace {

struct Options {
  std::string scene = "Main", shot, settings, data, link, answers;
  std::optional<int> page;
  bool entersGarden = false;  // whether to go to the player's garden before the first step
  std::vector<Step> steps;
  Window::Settings window{.Title = "Tobuvesk"};
  bool checkLayouts = false;
};

/// `text`: for example "1136x640".
void SetSize(Window::Settings& window, std::string_view text) {
  const size_t by = text.find('x');
  if (by == text.npos) throw UsageError("expected a size such as 1136x640");
  window.Width = ParseWholeNumber(text.substr(0, by));
  window.Height = ParseWholeNumber(text.substr(by + 1));
  const auto possible = [](int length) { return length >= 1 && length <= Picture::MAX_SIZE; };
  if (!possible(window.Width) || !possible(window.Height)) {
    throw UsageError("the size of the window must be between 1x1 and " + fmt::format("{0}x{0}", Picture::MAX_SIZE) +
                     " pixels");
  }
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
    else if (name == "--page") options.page = ParseWholeNumber(value()), options.scene = "Gallery";
    else if (name == "--shot") options.shot = value();
    else if (Step::IsStep(name)) options.steps.push_back(Step::Parse(name, Step::HasValue(name) ? value() : ""));
    else if (name == "--size") SetSize(options.window, value());
    else if (name == "--notch") options.window.Insets = {.Top = 0, .Right = 88, .Bottom = 42, .Left = 88};
    else if (name == "--stage") value(), options.entersGarden = true;  // only the server needs the value
    else if (name == "--settings") options.settings = value();
    else if (name == "--answers") options.answers = value();
    else if (name == "--data") options.data = value();
    else if (name == "--link") options.link = value();
    else if (name == "--check-layouts") options.checkLayouts = true;
    else throw UsageError("unknown option " + std::string(name));
  }
  return options;
}

std::string DataFolder() {
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return std::string(folder) + "/tobuvesk";
  const char* const home = std::getenv("HOME");
  return std::string(home && *home ? home : ".") + "/.local/share/tobuvesk";
}

/// Returns the folder "assets" beside the program or above it, or the one in TOBUVESK_ASSETS.
std::string AssetFolder() {
  const auto isOne = [](const std::filesystem::path& folder) { return std::filesystem::exists(folder / "layouts"); };
  if (const char* folder = std::getenv("TOBUVESK_ASSETS"); folder && *folder) {
    if (isOne(folder)) return folder;
    throw std::runtime_error(std::string("TOBUVESK_ASSETS is ") + folder + ", which contains no assets");
  }
  for (auto folder = std::filesystem::canonical("/proc/self/exe").parent_path(); folder.has_relative_path();
       folder = folder.parent_path()) {
    if (isOne(folder / "assets")) return folder / "assets";
  }
  throw std::runtime_error("the folder \"assets\" was not found");
}

void Prepare(const Options& options) {
  Log::SetLevel(LogLevel::Warning);  // hides messages that every start would log
  Resources::SetRoot(AssetFolder());
  DeviceSettings device{.Root = options.data.empty() ? DataFolder() : options.data, .Packaged = Resources::Root()};
  device.AppVersion = TOBUVESK_VERSION;
  device.Link = options.link;
  device.Insets = options.window.Insets;
  PrepareGame(device, options.settings);
}

/// Answers commands from a JSON file, {"area.map": {...}}, for a scene without a server. Logs commands for which the
/// file has no answer.
void AnswerFrom(const std::string& file) {
  std::string fault;
  const auto answers = Json::Parse(Files::Read(file).value_or(""), &fault);
  if (!answers) throw std::runtime_error(file + ", " + fault);
  Halvo::MainPresenterMock::Answer = [answers, file](const std::shared_ptr<Halvo::ServerRequestCommand>& command) {
    const std::string_view name = command->CommandName();
    const Json& answer = (*answers)[name];
    if (!answer.IsNull()) command->OnExecute(command->ReadReply(answer));
    else if (command->IsWaitResponse()) Log::Error(fmt::format("{} contains no response to {}", file, name));
  };
}

int Play(Options options) {
  if (!options.answers.empty()) AnswerFrom(options.answers);
  options.window.Hidden = !options.shot.empty();
  try {
    Window::Open(options.window);
  } catch (const std::runtime_error& e) {
    if (options.window.Hidden) throw;
    throw std::runtime_error(std::string(e.what()) + ". It needs a desktop, except with --shot FILE");
  }
  if (const auto icon = Resources::Get<Sprite>("ui/icon-home"); icon && icon->Source) {
    const Box at = icon->Pixels;
    Window::SetIcon(icon->Source->Read().Crop(int(at.x), int(at.y), int(at.w), int(at.h)));
  }
  Node& sky = Node::Create("sky");  // background colour until the first scene has been loaded
  sky.Add<Camera>().ClearColour = Colour::Rgb(0x8ECFE9);
  bool failed = false;
  Start(World::GlobalOwner(), [&]() -> Task<> {
    try {
      co_await NextFrame(2);
      co_await Scenes::Load(options.scene);
      sky.Destroy();
      if (options.page) World::CallMethod("gallery", "ShowPage", {CallValue(*options.page)});
      if (options.entersGarden) co_await GoToGarden();
      co_await RunSteps(options.steps, options.window);
      if (!options.shot.empty()) {
        SaveScreenshot(options.shot, options.window);
        Window::Quit();
      }
    } catch (...) {
      failed = true;
      Window::Quit();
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
  Memory::ConfigureAllocator();
  try {
    Options options = Read(count, words);
    if (!options.checkLayouts) {
      Prepare(options);
      return Play(options);
    }
    // Uses a data folder of its own, since the game may be running with the usual one.
    options.data = std::filesystem::temp_directory_path() / ("tobuvesk-layouts-" + std::to_string(getpid()));
    Prepare(options);
    const bool isFine = CheckLayouts() == 0;
    std::filesystem::remove_all(options.data);
    return isFine ? 0 : 1;
  } catch (const UsageError& e) {
    std::fprintf(stderr, "%s. See ./run --help.\n", e.what());
    return 2;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "Error: %s\n", e.what());
    return 1;
  }
}
