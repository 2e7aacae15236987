// What players wait for: from the start to the title's first picture, and from its touch to their garden. Both begin
// anew each time, in a program of their own. Beside them, what has to be loaded and asked for, and nothing else.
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
#include "engine/render/Window.h"
#include "engine/render/text/Font.h"
#include "engine/scene/Scenes.h"
#include "game/client/Prepare.h"
#include "game/content/ContentLoader.h"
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

// ---- the programs. Each prints what it has measured, if that is not the time until its end.

using Numbers = std::vector<double>;

/// The game's clock runs ahead with each frame. So work takes time, and waits hardly any. More frames than this would
/// take the processors from those who load.
void PlayUntil(const std::function<bool()>& ready) {
  constexpr std::chrono::milliseconds FRAME(8);
  for (auto next = Clock::now(); !ready(); std::this_thread::sleep_until(next)) {
    World::Step(0.25);
    next = std::max(next + FRAME, Clock::now());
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

/// Frames without a picture, which are most of the time where a processor draws.
void PlayUnseen(int frames) {
  std::vector<WeakRef<Camera>> eyes;
  for (Camera* const camera : Camera::All()) {
    if (camera->Active()) eyes.emplace_back(camera), camera->SetEnabled(false);
  }
  for (auto next = Clock::now(); frames-- > 0; std::this_thread::sleep_until(next)) {
    World::Step(0.1);
    next = std::max(next + std::chrono::milliseconds(5), Clock::now());  // or the server couldn't answer in time
  }
  for (auto& camera : eyes) {
    if (camera) camera->SetEnabled(true);
  }
}

double Megabytes(size_t bytes) { return double(bytes) / 1e6; }

/// Home, to four places and two neighbours, and home again, on a large phone.
Numbers Tour() {
  size = {2340, 1080};
  IMainPresenter& root = ShowTitle();
  root.PipeScene({ProjectScene::Main(), "SuccessPlatformLogin"}, false);
  PlayUntil([] { return LocalPreferences::CurrentStartUpProgress.Get() == StartUpProgress::Complete; });
  const auto stay = [] {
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
    stay();
  };
  stay();
  const int made = Gpu::ArraysCreated();
  for (const char* place : {"grandpaforest", "pinotown", "event_turnipfair", "event_starboat"}) travel(place, false);
  for (const char* neighbour : {"donguri1", "crowd010"}) travel(neighbour, true);
  travel(root.GetSelfAvatarData()->Code, true);
  const double before = Megabytes(Memory::PrivateBytes());
  for (int minute = 0; minute < 20; ++minute) {
    PlayUnseen(590);
    for (int i = 0; i < 10; ++i) World::Step(0.1);
  }
  Numbers numbers{double(Gpu::ArraysCreated() - made), Megabytes(Gpu::Bytes()), before,
                  Megabytes(Memory::PrivateBytes())};
  Window::Close();  // where a processor draws, the card's pictures lie in our memory
  numbers.push_back(Megabytes(Memory::PrivateBytes()));
  return numbers;
}

/// The same window, atlases, fonts and music.
Numbers BareTitle() {
  RegisterRenderTypes(ComponentRegistry::Instance());
  RegisterSoundTypes(ComponentRegistry::Instance());
  Window::Open({.Title = "Tobuvesk", .Hidden = true});
  std::vector<std::shared_ptr<const void>> kept;
  for (const char* name : {"ui", "title", "start", "cover", "animals", "effects", "garden"}) {
    kept.push_back(Resources::Get<Atlas>("atlas/" + std::string(name)));
  }
  Font::Named("house");  // with all its faces
  kept.push_back(Resources::Get<Clip>("sounds/Title"));
  Node::Create("eye").Add<Camera>().HalfHeight = 160;
  Node::Create("picture").Add<SpriteRenderer>().Image = Resources::Get<Sprite>("title/title-background");
  DrawFrame();
  return {};
}

/// Makes the player, and loads what the first start needs.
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
  root.ExecuteCommand(Request(std::move(start), [&] { isMade = true; }));
  PlayUntil([&] { return isMade; });
  return {};
}

Numbers Garden() {
  IMainPresenter& root = ShowTitle();
  const auto touch = Clock::now();
  root.PipeScene({ProjectScene::Main(), "SuccessPlatformLogin"}, false);
  PlayUntil([&] {
    root.PipeScene({ProjectScene::Area(), "ExcuteDownloadFurniture"}, false);  // the first time
    return LocalPreferences::CurrentStartUpProgress.Get() == StartUpProgress::Complete;
  });
  DrawFrame();
  return {Since(touch)};
}

// ---- in that garden

/// Something on every free cell.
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

/// All that this program's threads have worked. A battery feels that, and not how long the slowest of them takes.
double Worked() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

/// The work for a frame of a full garden with five people, in one of the settings' modes.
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
    const double before = Worked();
    Bench::DrawFrame();
    if (i >= 150) frames.push_back(Worked() - before);
    std::this_thread::sleep_for(std::chrono::milliseconds(8));  // as between frames; they are dressed meanwhile
  }
  constexpr ptrdiff_t UNDISTURBED = 30;  // others are slowed by what else the machine does
  std::ranges::nth_element(frames, frames.begin() + UNDISTURBED);
  return {frames[UNDISTURBED]};
}

Numbers UsualFrame() { return Frame(false); }
Numbers SavingFrame() { return Frame(true); }

constexpr const char* FILM = "event_turnipfair_end";  // with most people, and effects

void Begin(const std::string& film) {
  const std::string text = *Files::Read("sandbox/world/films/" + film + ".json");
  World::FindComponent<IMainPresenter>()->PipeScene(
      {ProjectScene::Area(), "StartCinema", PipeCommand::List(film, text)}, false);
}
bool IsPlaying() { return World::FindComponent<AreaPresenter>()->Films.IsPlaying(); }

/// What each frame takes, from when everybody has come until the curtain.
std::vector<double> PlayFilm() {
  constexpr int UNTIL_ALL_CAME = 90;  // frames
  std::vector<double> frames;
  Begin(FILM);
  for (int played = 0; IsPlaying(); ++played) {
    const auto start = Clock::now();
    Bench::DrawFrame();
    if (played > UNTIL_ALL_CAME) frames.push_back(Since(start));
    std::this_thread::sleep_until(start + std::chrono::milliseconds(8));  // people are loaded beside the frames
  }
  if (frames.empty()) throw std::runtime_error("the film doesn't play");
  return frames;
}

/// Its longest frame, in usual ones. What belongs to the film comes again at the same frame each time, and what the
/// machine does meanwhile doesn't.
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

/// What ten films leave in memory, beside what two leave.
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

/// The same questions one after the other, then the same pictures piece by piece.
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
    std::vector<std::shared_ptr<const void>> kept;
    const AreaEnterAreaData& area = *entered->Area;
    for (const SceneryData* scenery :
         std::initializer_list<SceneryData*>{area.Background.get(), area.Foreground.get(), area.Foundation.get()}) {
      if (!scenery) continue;
      const auto picture = co_await content.LoadBundleFurniture(scenery->Code);
      kept.push_back(picture);
    }
    for (const std::string& code : codes) {
      const auto description = co_await content.LoadItemJson(code);
      const auto atlas = co_await content.LoadFurnitureAtlas(code, GradeIndetifier::High);
      kept.insert(kept.end(), {description, atlas});
    }
    Texture::UploadSome(10);  // only then can they be shown
    glFinish();
    seconds = Since(touch);
  };
  const auto running = Start(World::GlobalOwner(), load);
  while (running.Active()) World::Step(0);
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

/// Whoever measures starts this program again, to be one of those.
void BeProgram() {
  const char* const name = std::getenv(PROGRAM);
  if (!name) return;
  for (const double number : PROGRAMS.at(name)()) std::printf("%g\n", number);
  std::fflush(stdout);
  _exit(0);
}

// ---- who starts them

/// A server, and a phone whose player has been in the garden.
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
    FILE* const said = popen(call.c_str(), "r");
    Numbers numbers;
    for (double number = 0; said && std::fscanf(said, "%lf", &number) == 1;) numbers.push_back(number);
    if (!said || pclose(said) != 0) throw std::runtime_error("the program \"" + program + "\" has failed");
    if (numbers.empty()) numbers.push_back(Since(start));
    return numbers;
  }

  /// The best of several turns.
  Bench::Result Compare(const std::string& ours, const std::string& reference, int turns = 3) const {
    Bench::Result best{1e9, 1e9};
    while (turns-- > 0) {
      best.ours = std::min(best.ours, Run(ours).front());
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

const Bench::Row START("start", [] {
  BeProgram();
  return Stage().Compare("title", "bare title");
});
// As on a phone, whose display enlarges the smaller picture by itself. A desktop's window has that to do as well.
const Bench::Row SAVING("energy-saving", [] { return Stage().Compare("saving frame", "frame"); });
const Bench::Row FILM_STALL("film-stall", [] { return Bench::Result{Stage().Run("film").front(), 1}; });
const Bench::Row FILM_MEMORY("film-memory", [] { return Bench::Result{Stage().Run("films").front(), 1}; });

/// What a tour and 20 minutes at home leave behind.
double AfterTour(size_t number) {
  static const Numbers numbers = Stage().Run("tour");
  return numbers.at(number);
}
const Bench::Row PAGES("pages-grow", [] { return Bench::Result{AfterTour(0), 0}; });  // made on the way
// In megabytes, beside the most that a small phone has for it.
const Bench::Row TEXTURES("memory-textures", [] { return Bench::Result{AfterTour(1), 150}; });
const Bench::Row OWN("memory-own", [] { return Bench::Result{AfterTour(4), 250}; });
// All of it, beside what it was before those 20 minutes.
const Bench::Row LATER("memory-later", [] { return Bench::Result{AfterTour(3), AfterTour(2)}; });

const Bench::Row ENTER("enter", [] { return Stage().Compare("garden", "bare garden"); });

}  // namespace
