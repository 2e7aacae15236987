// Measures the times that players wait: from the start to the title screen, and from its touch to their garden. Each
// measurement starts a new process, and so does its reference, which only loads the same data.
#include <GLES3/gl3.h>
#include <fmt/format.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/data/Resources.h"
#include "engine/media/sound/Clip.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextureSource.h"
#include "engine/render/Window.h"
#include "engine/render/text/Font.h"
#include "engine/scene/Scenes.h"
#include "game/client/Prepare.h"
#include "game/content/ContentLoader.h"
#include "game/content/HighPriorityLoading.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Settings.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/UserSettings.h"
#include "game/features/area/AreaPresenter.h"
#include "game/features/main/start/PresetAvatars.h"
#include "game/framework/IPresenter.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/ApiClient.h"
#include "game/protocol/VeskClient.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Notices.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/UserSetting.h"
#include "sandbox/Host.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

using Clock = std::chrono::steady_clock;
constexpr const char *PROGRAM = "TOBUVESK_BENCH_PROGRAM", *FOLDER = "TOBUVESK_BENCH_FOLDER";

double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }
std::string Folder() { return std::getenv(FOLDER); }

// ---- measured programs. They print their results, unless the result is their running time

using Numbers = std::vector<double>;

/// Runs frames until `ready` returns true. Game time passes faster than real time, so that work is measured, but not
/// delays. The pause between frames leaves processor time to the threads that load, and is as short as in the game
/// behind a loading screen.
void PlayUntil(const std::function<bool()>& ready) {
  constexpr double MAX_FRAME = 0.008;  // seconds
  for (auto next = Clock::now(); !ready(); std::this_thread::sleep_until(next)) {
    World::Step(0.25);
    const std::chrono::duration<double> frame(std::min(MAX_FRAME, Window::SecondsPerFrame()));
    next = std::max(next + std::chrono::duration_cast<Clock::duration>(frame), Clock::now());
  }
}

Vec2 size{1136, 640};

void Open() {
  Memory::ConfigureAllocator();
  Engine::Log::SetLevel(LogLevel::Warning);
  PrepareGame({.Root = Folder() + "/phone", .Packaged = Resources::Root(), .Memory = 6000, .Space = 20000},
              Folder() + "/client.json");
  Window::Open({.Title = "Tobuvesk", .Width = int(size.x), .Height = int(size.y), .Hidden = true});
}

void DrawFrame() {
  Bench::DrawFrame();
  glFinish();
}

IMainPresenter& ShowTitle() {
  if (!Window::IsOpen()) Open();
  LocalPreferences::CurrentStartUpProgress.Set(StartUpProgress::Launch);
  Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Main"); });
  PlayUntil([] { return LocalPreferences::CurrentStartUpProgress.Get() == StartUpProgress::ShowTop; });
  DrawFrame();
  return *World::FindComponent<IMainPresenter>();
}

Numbers Title() {
  ShowTitle();
  return {};
}

/// Runs frames without drawing, which would take most of the time on a software renderer.
void PlayWithoutDrawing(int frames) {
  std::vector<WeakRef<Camera>> cameras;
  for (Camera* const camera : Camera::All()) {
    if (camera->Active()) cameras.emplace_back(camera), camera->SetEnabled(false);
  }
  for (auto next = Clock::now(); frames-- > 0; std::this_thread::sleep_until(next)) {
    World::Step(0.1);
    next = std::max(next + std::chrono::milliseconds(5), Clock::now());  // gives the server time to answer
  }
  for (auto& camera : cameras) {
    if (camera) camera->SetEnabled(true);
  }
}

double Megabytes(size_t bytes) { return double(bytes) / 1e6; }

/// Enters the player's garden, four places and two other gardens, and returns home, with the resolution of a large
/// phone.
Numbers Tour() {
  size = {2340, 1080};
  IMainPresenter& root = ShowTitle();
  root.PipeScene({ProjectScene::Main(), "SuccessPlatformLogin"}, false);
  PlayUntil([] { return LocalPreferences::CurrentStartUpProgress.Get() == StartUpProgress::Complete; });
  const auto wait = [] {
    for (int i = 0; i < 60; ++i) World::Step(0.1);
  };
  const auto travel = [&](const std::string& code, bool isLand) {
    const auto ask = [&](MethodName method) { return root.ReciprocateScene({ProjectScene::Area(), method}); };
    PlayUntil([&] { return ask("IsEndAreaEnterProcess").Or(false); });
    root.RequestAreaEnter(code, isLand);
    const std::string id = isLand ? "land-" + code : code;
    PlayUntil([&] {
      root.PipeScene({ProjectScene::Area(), "ExcuteDownloadFurniture"}, false);
      return ask("GetAreaId").Or(std::string()) == id && ask("IsEndAreaEnterProcess").Or(false);
    });
    wait();
  };
  wait();
  const int arraysBefore = Gpu::ArraysCreated();
  for (const char* place : {"grandpaforest", "pinotown", "event_turnipfair", "event_starboat"}) travel(place, false);
  for (const char* neighbour : {"donguri1", "crowd010"}) travel(neighbour, true);
  travel(root.GetSelfAvatarData()->Code, true);
  const double before = Megabytes(Memory::PrivateBytes());
  for (int minute = 0; minute < 20; ++minute) {
    PlayWithoutDrawing(590);
    for (int i = 0; i < 10; ++i) World::Step(0.1);
  }
  Numbers numbers{double(Gpu::ArraysCreated() - arraysBefore), Megabytes(Gpu::Bytes()), before,
                  Megabytes(Memory::PrivateBytes())};
  Window::Close();  // with a software renderer, textures are part of the process memory
  numbers.push_back(Megabytes(Memory::PrivateBytes()));
  return numbers;
}

/// Loads the same window, atlases, fonts and music as the title screen, without the game.
Numbers BareTitle() {
  RegisterRenderTypes(ComponentRegistry::Instance());
  RegisterSoundTypes(ComponentRegistry::Instance());
  Window::Open({.Title = "Tobuvesk", .Hidden = true});
  std::vector<std::shared_ptr<const void>> references;
  for (const char* name : {"ui", "title", "start", "cover", "animals", "effects", "garden"}) {
    references.push_back(Resources::Get<Atlas>("atlas/" + std::string(name)));
  }
  Font::Named("house");  // loads all faces of the font family
  references.push_back(Resources::Get<Clip>("sounds/Title"));
  Node::Create("eye").Add<Camera>().HalfHeight = 160;
  Node::Create("picture").Add<SpriteRenderer>().Image = Resources::Get<Sprite>("title/title-background");
  DrawFrame();
  return {};
}

/// Creates a player who has finished the tutorial, and downloads what the first start needs.
Numbers NewPlayer() {
  IMainPresenter& root = ShowTitle();
  PlayUntil([&] {
    root.PipeScene({ProjectScene::StartUI(), "ExcuteDownloadInitAssets"}, false);
    return root.ContentLoader()->InitDownLoadIsEnd();
  });
  root.PipeScene({ProjectScene::Main(), "SuccessPlatformLogin"}, false);
  PlayUntil([&] { return root.IsNew(); });
  const auto body = PresetAvatars::GetBodyParts("avatar1");
  bool isMade = false;
  UserStartCommand start{
      .Name = "みお", .Body = {body->Color, body->Position, body->Part}, .ThumbnailL = {}, .ThumbnailR = {}};
  root.ExecuteCommand(Request(std::move(start), [&] {
    root.ExecuteCommand(Request(UserTutorialEndCommand(), [](auto&) {}));
    // Sent by the game once the player has closed the news of the day.
    root.ExecuteCommand(Request(AnnounceListCommand(), [&](auto&) { isMade = true; }));
  }));
  PlayUntil([&] { return isMade; });
  return {};
}

Numbers Garden() {
  IMainPresenter& root = ShowTitle();
  const auto touch = Clock::now();
  root.PipeScene({ProjectScene::Main(), "SuccessPlatformLogin"}, false);
  PlayUntil([&] {
    // Both are only needed at the first start.
    root.PipeScene({ProjectScene::Area(), "ExcuteDownloadFurniture"}, false);
    const bool hasNews = root.ReciprocateScene({ProjectScene::InformationUI(), "IsFirstAccess"}).Or(false);
    if (hasNews) root.PipeScene({ProjectScene::Area(), "FirstAccessOnTheDay"}, false);
    return LocalPreferences::CurrentStartUpProgress.Get() == StartUpProgress::Complete;
  });
  DrawFrame();
  return {Since(touch)};
}

// ---- measurements in the garden

/// Places furniture on every free cell.
void Furnish() {
  constexpr std::array PIECES{"furniture_goods_vase_gerbera_yw_1111",
                              "furniture_goods_lamp_pk_2010",
                              "furniture_goods_flowerbed-_-1908_standard",
                              "furniture_tree_1-_-1908_standard",
                              "furniture_goods_wood-applebasket_lbr_1104",
                              "furniture_doll_lamb-_-2010_hill",
                              "furniture_furniture_goldenweek-chair-_-1805_campaign"};
  constexpr int END = 13;
  AreaBehaviour& garden = World::FindComponent<AreaPresenter>()->View();
  std::vector<AreaObjectPlacement::Furniture> all;
  for (int x = 1; x < END; ++x) {
    for (int y = 1; y < END; ++y) {
      const Vec3 cell{float(x), float(y)};
      if (garden.Garden().GetObjectByCoord(cell)) continue;
      all.push_back({UniqueId::Next(), cell, PIECES[all.size() % PIECES.size()], Direction::FrontLeft});
    }
  }
  const auto putting = Start(World::GlobalOwner(), garden.Placement.PutFurnitures(std::move(all), {}, false));
  PlayUntil([&] { return !putting.Active(); });
}

/// Returns the processor time of all threads in seconds, which determines battery use.
double CpuSeconds() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

/// Measures the processor time per frame in a full garden with five avatars. `saves`: in energy-saving mode.
Numbers Frame(bool saves) {
  Open();
  using Local = LocalPreferences;
  Local::ConfortSetting.Set(saves ? "energy_saving" : "standard");
  for (auto* mode : {&Local::LowImageQuality, &Local::LowMemoryMode, &Local::LowAvatarQuality, &Local::StopEffect,
                     &Local::HideOtherUser, &Local::HideOtherAnimal}) {
    mode->Set(saves);
  }
  Garden();
  Furnish();
  for (int i = 1; i < 5; ++i) {
    const auto joined = std::make_shared<AreaUserJoinData>();
    const auto body = PresetAvatars::GetBodyParts("avatar" + std::to_string(i % 2 + 1));
    joined->User = std::make_shared<AreaAvatarData>();
    joined->User->Code = "visitor" + std::to_string(i);
    joined->User->Name = "もち";
    joined->User->Body = body;
    World::FindComponent<IMainPresenter>()->PipeScene(
        {ProjectScene::Area(), "OnBroadcastAreaUserJoin", PipeCommand::List(joined)}, false);
  }
  std::vector<double> frames;
  for (int i = 0; i < 450; ++i) {
    const double before = CpuSeconds();
    Bench::DrawFrame();
    if (i >= 150) frames.push_back(CpuSeconds() - before);
    // The usual time between frames, in which the avatars are loaded.
    std::this_thread::sleep_for(std::chrono::milliseconds(8));
  }
  // Index of a fast frame; slower ones may have been disturbed by other processes.
  constexpr ptrdiff_t UNDISTURBED = 30;
  std::ranges::nth_element(frames, frames.begin() + UNDISTURBED);
  return {frames[UNDISTURBED]};
}

Numbers UsualFrame() { return Frame(false); }
Numbers SavingFrame() { return Frame(true); }

constexpr const char* FILM = "event_turnipfair_end";  // the film with most people, and with effects

void Begin(const std::string& film) {
  const std::string text = *Files::Read("sandbox/world/films/" + film + ".json");
  World::FindComponent<IMainPresenter>()->PipeScene(
      {ProjectScene::Area(), "StartCinema", PipeCommand::List(film, text)}, false);
}
bool IsPlaying() { return World::FindComponent<AreaPresenter>()->Films.IsPlaying(); }

/// Returns the duration of each frame, from when all people have appeared until the end.
std::vector<double> PlayFilm() {
  constexpr int UNTIL_ALL_CAME = 90;  // frames until all people have appeared
  std::vector<double> frames;
  Begin(FILM);
  for (int played = 0; IsPlaying(); ++played) {
    const auto start = Clock::now();
    Bench::DrawFrame();
    if (played > UNTIL_ALL_CAME) frames.push_back(Since(start));
    // Leaves time to the threads that load the people.
    std::this_thread::sleep_until(start + std::chrono::milliseconds(8));
  }
  if (frames.empty()) throw std::runtime_error("the video does not play");
  return frames;
}

/// Returns the longest frame of a film, divided by the median. Takes the minimum of several runs for each frame, which
/// removes disturbances by other processes.
Numbers FilmStall() {
  Garden();
  std::vector<double> frames = PlayFilm();
  for (int turn = 0; turn < 3; ++turn) {
    const std::vector<double> again = PlayFilm();
    frames.resize(std::min(frames.size(), again.size()));
    for (size_t i = 0; i < frames.size(); ++i) frames[i] = std::min(frames[i], again[i]);
  }
  std::ranges::sort(frames);
  return {frames.back() / frames[frames.size() / 2]};
}

/// Returns the memory in use after ten films, divided by that after two.
Numbers FilmMemory() {
  Garden();
  const auto after = [](int films) {
    while (films-- > 0) {
      Begin(FILM);
      PlayUntil([] { return !IsPlaying(); });
    }
    for (int i = 0; i < 60; ++i) World::Step(1 / 30.0);
    return Bench::Memory();
  };
  const double few = after(2);
  return {after(8) / few};
}

/// Sends the same requests one after the other, then loads the same pictures one by one. Frames are as short as behind
/// the loading screen, since replies and files arrive with them.
Numbers BareGarden() {
  Open();
  ApiClient::Instance().Client.emplace(URLConfiguration::APIUrl());
  UserSettings::Host = Settings::Text("apiHost");
  std::optional<double> seconds;
  const auto load = [&]() -> Task<> {
    co_await NativePlatformManager::Instance().ExecuteStartUp();
    ContentLoader content;
    co_await content.AssetListResourceCheck();
    co_await content.ContentListResourceCheck();
    auto& client = Node::Create("client").Add<VeskClient>();
    client.OnSocketCallbackMessage.Subscribe(
        client, [](const CommandRef& command, const std::shared_ptr<IResponse>& reply) { command->OnExecute(reply); });

    const auto touch = Clock::now();
    Engine::AsyncResult<> open;
    client.OnSocketOpen.Subscribe(client, [open] { open(); });
    client.Open(URLConfiguration::ServerUrl(), URLConfiguration::ServerOrigin());
    co_await open;
    const auto ask = [&client]<class T>(T command) -> Task<std::shared_ptr<typename T::ReplyData>> {
      Engine::AsyncResult<std::shared_ptr<typename T::ReplyData>> answer;
      client.Send(Request(std::move(command), [answer](auto& reply) { answer(reply); }));
      co_return co_await answer;
    };
    const auto login = UserLoginCommand::Current(QNB::QNBase::UserToken(), QNB::QNBase::DeviceId());
    const AreaEnterCommand enter{.Code = "land-" + UserSettings::UserCode};
    co_await ask(login);
    co_await ask(UserTobuCheckCommand());
    co_await ask(UserInformationGetCommand());
    const auto entered = co_await ask(enter);
    co_await ask(UserSettingMessageGetCommand());
    std::set<std::string> codes;
    for (auto& [id, furniture] : entered->Area->Furnitures) codes.insert(furniture->Code);
    std::vector<std::shared_ptr<const void>> references;
    const AreaEnterAreaData& area = *entered->Area;
    for (const SceneryData* scenery :
         std::initializer_list<SceneryData*>{area.Background.get(), area.Foreground.get(), area.Foundation.get()}) {
      if (!scenery) continue;
      const auto picture = co_await content.LoadBundleFurniture(scenery->Code);
      references.push_back(picture);
    }
    for (const std::string& code : codes) {
      const auto description = co_await content.LoadItemJson(code);
      const auto atlas = co_await content.LoadFurnitureAtlas(code, GradeIndetifier::High);
      references.insert(references.end(), {description, atlas});
    }
    CompressedTextureSource::UploadAll();  // textures must be uploaded before they can be shown
    glFinish();
    seconds = Since(touch);
  };
  const HighPriorityLoading priority;
  const auto running = Start(World::GlobalOwner(), load);
  PlayUntil([&] { return !running.Active(); });
  return {seconds.value()};
}

const std::map<std::string, Numbers (*)()> PROGRAMS{{"title", Title},
                                                    {"bare title", BareTitle},
                                                    {"tour", Tour},
                                                    {"player", NewPlayer},
                                                    {"garden", Garden},
                                                    {"frame", UsualFrame},
                                                    {"saving frame", SavingFrame},
                                                    {"film", FilmStall},
                                                    {"films", FilmMemory},
                                                    {"bare garden", BareGarden}};

/// Runs a measured program if the environment names one. The benchmark starts its own executable for this.
void RunMeasuredProgram() {
  const char* const name = std::getenv(PROGRAM);
  if (!name) return;
  for (const double number : PROGRAMS.at(name)()) std::printf("%g\n", number);
  std::fflush(stdout);
  _exit(0);
}

// ---- starting the programs

/// Server, and data of a player who has been in the garden before.
class Stage {
 public:
  Stage() : _thread([this] { _host.Run(); }) {
    Run("player");
    Run("garden");
  }
  ~Stage() {
    _host.Stop();
    _thread.join();
    std::filesystem::remove_all(_folder);
  }

  Numbers Run(const std::string& program) const {
    const std::string self = std::filesystem::read_symlink("/proc/self/exe");
    const std::string call = fmt::format("{}='{}' {}='{}' exec '{}' start", FOLDER, _folder, PROGRAM, program, self);
    const auto start = Clock::now();
    FILE* const output = popen(call.c_str(), "r");
    Numbers numbers;
    for (double number = 0; output && std::fscanf(output, "%lf", &number) == 1;) numbers.push_back(number);
    if (!output || pclose(output) != 0) throw std::runtime_error("\"" + program + "\" failed");
    if (numbers.empty()) numbers.push_back(Since(start));
    return numbers;
  }

  /// Returns the best result of several runs.
  Bench::Result Compare(const std::string& measured, const std::string& reference, int turns = 3) const {
    Bench::Result best{1e9, 1e9};
    while (turns-- > 0) {
      best.ours = std::min(best.ours, Run(measured).front());
      best.reference = std::min(best.reference, Run(reference).front());
    }
    return best;
  }

 private:
  const std::string _folder = [] {
    const std::string folder = std::filesystem::temp_directory_path() / ("start" + std::to_string(getpid()));
    Files::MakeFolder(folder);
    return folder;
  }();
  Sandbox::Host _host{{.Data = _folder + "/server",
                       .Content = std::filesystem::path(Resources::Root()).parent_path() / "host",
                       .Settings = _folder + "/client.json"}};
  std::thread _thread;
};

const Bench::Row START("start", 1.5, [] {
  RunMeasuredProgram();
  return Stage().Compare("title", "bare title");
});
// Measured at the smaller resolution that phones enlarge in hardware. A desktop window has to enlarge it as well.
const Bench::Row SAVING("energy-saving", 0.7, [] { return Stage().Compare("saving frame", "frame"); });
const Bench::Row FILM_STALL("film-stall", 1.5, [] { return Bench::Result{Stage().Run("film").front(), 1}; });
const Bench::Row FILM_MEMORY("film-memory", 1.05, [] { return Bench::Result{Stage().Run("films").front(), 1}; });

/// Results after the tour and 20 minutes in the garden.
double AfterTour(size_t number) {
  static const Numbers numbers = Stage().Run("tour");
  return numbers.at(number);
}
// Atlas pages created after the start.
const Bench::Row PAGES("pages-grow", 0, [] { return Bench::Result{AfterTour(0), 0}; });
// Texture memory in megabytes. The limits are the budget on a small phone.
const Bench::Row TEXTURES("memory-textures", 150, [] { return Bench::Result{AfterTour(1), 0}; });
const Bench::Row OWN("memory-own", 250, [] { return Bench::Result{AfterTour(4), 0}; });
// Process memory, relative to that before the 20 minutes in the garden.
const Bench::Row LATER("memory-later", 1.1, [] { return Bench::Result{AfterTour(3), AfterTour(2)}; });

const Bench::Row ENTER("enter", 1.5, [] { return Stage().Compare("garden", "bare garden"); });

}  // namespace
