#include "game/features/area/AreaFilms.h"

#include "game/content/ContentLoader.h"
#include "game/content/FBSFactory.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/WayOut.h"
#include "game/protocol/FilmCalls.h"
#include "game/protocol/commands/FrontSetting.h"

namespace Halvo {
namespace {

const ProjectScene& Cinema() { return ProjectScene::Cinema(); }

JobRef ImmediateJob(Callback<void()> act) { return std::make_shared<EmptyJob>(std::move(act), true); }

std::shared_ptr<ScenarioGambitSceneData> Step(const char* behavior, std::string code = {}) {
  auto step = std::make_shared<ScenarioGambitSceneData>();
  step->SceneId = 1;
  step->Behavior = behavior;
  step->Type = "npc";
  step->Code = std::move(code);
  return step;
}

}  // namespace

// ---- Playing

const std::string& AreaFilms::PlayingCinemaCode() const {
  static const std::string none;
  return _film ? _film->Code() : none;
}

void AreaFilms::StartCinema(const std::string& code, std::string json) {
  Begin(
      code, [this, code, json = std::move(json)] { return Find(code, json); }, true);
}

void AreaFilms::Begin(const std::string& code, Loader load, bool isCinemaMode) {
  StopFilm();
  _film = std::make_unique<Film>(_area, code);
  _playing = Start(_area, Play(std::move(load), isCinemaMode));
}

/// A film that can't be loaded ends like any other, since quests wait for its end.
Task<> AreaFilms::Play(Loader load, bool isCinemaMode) {
  const Script script = co_await LoadInTime(std::move(load));
  if (script) {
    auto showing = Show(script, isCinemaMode);
    const auto shown = co_await Try(std::move(showing));
    if (shown.Error) AppLogger::Instance().Exception(shown.Error);
  }
  EndCinema();
}

/// Loads the film, or returns null after a timeout or an error, or if the player doesn't want to wait. Tries three
/// times for the opening film, which new players would only see at the next start.
Task<AreaFilms::Script> AreaFilms::LoadInTime(Loader load) const {
  constexpr double TIMEOUT_SECONDS = 15, PAUSE_SECONDS = 5;
  const int attempts = _film->IsOpening() ? 3 : 1;
  LoadingScreenLock loadingScreen;
  for (int i = 0; i < attempts; ++i) {
    if (i == 1) loadingScreen = LoadingScreenLock(Main());
    if (i > 0)
      co_await Seconds(PAUSE_SECONDS, Clock::Real);  // right after a failed download, the next one fails at once
    const auto loaded = co_await Try(WithWayOut(Main(), WithTimeout(TIMEOUT_SECONDS, load())));
    if (loaded && *loaded.Value) co_return *loaded.Value;
    if (PlayerLeft::Is(loaded.Error)) break;
  }
  co_return nullptr;
}

Task<AreaFilms::Script> AreaFilms::Find(std::string code, std::string json) {
  auto& loader = *_area.ContentLoader();
  if (json.empty()) {
    const auto table = co_await Try(loader.LoadFilmBin(code));
    if (const Script film = table ? FBSFactory::ReadScenarioGambitData(*table.Value) : nullptr) co_return film;
    auto text = co_await Try(loader.LoadFilmData(code));
    if (text) json = std::move(*text.Value);
  }
  if (const JsonRef script = Json::Parse(std::move(json))) co_return ReadResponse<ScenarioGambitData>(*script);
  Log::Debug("Failed to load cinema：", code);
  co_return nullptr;
}

Task<> AreaFilms::Show(Script script, bool isCinemaMode) {
  constexpr double TITLE = 2.6;
  const std::string code = script->Id = _film->Code();  // the file may contain another id
  PipeWakeIfNotRunning(Cinema(), "Standby", script);
  const auto isKnown = [this] { return Main().IsLoadedScene(Cinema()) || !Main().IsLoadedOrLoadingScene(Cinema()); };
  co_await Until(isKnown);
  if (!Main().IsLoadedScene(Cinema())) co_return;  // without this scene the film could not be skipped

  _film->Begin(script, isCinemaMode);
  Send(FrontLogCommand::Cinema("start_movie", code), [] {});
  if (!script->Title.empty()) {
    Pipe(Cinema(), "StartCinema");
    _title = After(_area, TITLE, [this] { Pipe(Cinema(), "HideTitle", true); });
  }
  WatchForStall();
  co_await RunJobs(SetAreaJobQueue(script));
  co_await _film->RestoreCamera();
}

/// Takes the film by value, since the film editor may change it meanwhile.
Task<> AreaFilms::Preview(Script film) {
  co_await RunJobs(SetAreaJobQueue(film));
  Pipe(Cinema(), "HideCinemaUI");  // removes the black screen with which the film may have ended
}

/// Ends the film if no new scene starts for 30 seconds.
void AreaFilms::WatchForStall() {
  constexpr double STALL_SECONDS = 30;
  _stallTimer = Every(_area, STALL_SECONDS, [this, last = -1]() mutable {
    if (std::exchange(last, _frames) != _frames) return;
    Log::Error(_film->Code(), " doesn't go on");
    EndCinema();
  });
}

void AreaFilms::StopFilm() {
  constexpr double UNTIL_THE_LOADING_SCREEN = 1;
  const auto film = std::exchange(_film, nullptr);
  _playing.Cancel();
  _stallTimer.Cancel();
  if (!film || !film->IsOpening()) return;
  After(_area, UNTIL_THE_LOADING_SCREEN, [this] {
    if (!IsPlaying()) Pipe(Cinema(), "HideCinemaUI");
  });
}

void AreaFilms::EndCinema() {
  if (!IsPlaying()) return;
  const std::string code = _film->Code();
  const bool isSeen = _film->HasBegun(), isOpening = _film->IsOpening();
  StopFilm();
  if (isSeen) Send(FrontLogCommand::Cinema("complete_movie", code), [] {});
  if (!isOpening) return;
  LocalPreferences::MissedOpening.Set(!isSeen);
  Main().SetNewFlag(false);  // after an interrupted film the player stays new, and the film is played again
  Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
}

// ---- Steps

std::shared_ptr<VeskJobQueue> AreaFilms::SetAreaJobQueue(const Script& script) {
  auto jobs = std::make_shared<VeskJobQueue>();
  for (auto& scene : script->Scenes) {
    VeskBatch batch;
    for (auto& step : scene) {
      if (auto job = step ? MakeJob(*step, script) : nullptr) batch.push_back(std::move(job));
    }
    if (scene.empty()) continue;
    batch.push_back(ImmediateJob([this] {
      ++_frames;
      Pipe(Cinema(), "ProceedScene");
    }));
    jobs->Register(std::move(batch));
  }
  return jobs;
}

JobRef AreaFilms::Fade(const char* method, double duration) {
  return std::make_shared<EmptyJob>(
      [this, method, duration](EmptyJob& job) {
        constexpr uint32_t BLACK = 0;
        const Callback<void()> complete(job, [&job] { job.Complete(); });
        if (!Main().IsLoadedScene(Cinema())) return complete();
        Pipe(Cinema(), std::string(method), BLACK, float(duration), complete);
      },
      false);
}

JobRef AreaFilms::MakeJob(ScenarioStep& step, const Script& script) {
  const auto is = [&](FilmBehavior behavior) { return step.Behavior == behavior.Name; };
  if (is("effect")) {
    return step.Type == "fadeIn"    ? Fade("FadeIn", step.Duration)
           : step.Type == "fadeOut" ? Fade("FadeOut", step.Duration)
                                    : nullptr;
  }
  if (is("ui")) {
    if (step.Type == "hideSkip") return ImmediateJob([this] { Pipe(Cinema(), "HideSkipButton"); });
    if (step.Type == "hideCinemamsk") {
      return ImmediateJob([this] { Pipe(ProjectScene::AreaUI(), "HideCinemaMskUIMotion", false); });
    }
    return nullptr;
  }
  if (is("info")) {
    if (step.Type == "addAvatarCinemaInfo") {
      return ImmediateJob([this, script, &step] { AddCinemaAvatarInfo(step.Code, step.IsSelf, step.IsRemoveTarget); });
    }
    if (step.Type == "resetAllAvatarCinemaInfo")
      return ImmediateJob([this] { View().Motions.ResetAllCinemaAvatarInfo(); });
    return nullptr;
  }
  if (_film && is("join")) {
    return std::make_shared<TaskJob>([this, script, &step]() -> Task<> {
      if (_film) co_await _film->Join(step);
    });
  }
  if (_film && is("leave")) {
    return ImmediateJob([this, script, &step] {
      if (_film) _film->Leave(step);
    });
  }
  return View().Scripts.RegistAreaJob(step);
}

void AreaFilms::AddCinemaAvatarInfo(const std::string& id, bool isSelf, bool isRemoveTarget) {
  const WeakRef<AreaAvatarView> avatar = isSelf ? Self() : WeakRef<AreaAvatarView>(Director().GetAvatar(id));
  if (avatar) View().Motions.AddCinemaAvatarInfo(avatar->Code(), *avatar, isRemoveTarget);
}

void AreaFilms::SkipWaitInitialize() {
  if (!IsPlaying()) return;
  _playing.Cancel();
  _film->RestoreArea();
}

// ---- Debugging: lets an NPC show all of its faces and actions

void AreaFilms::CheckNpc(const std::string& npcCode) {
  if (npcCode.starts_with("spine_npc_")) return ShowErrorToast("Skel NPC 対応なし");
  const Vec3 self = Director().GetSelfAvatarCoords(), place = self + Vec3(2, -2);
  const WeakRef<AreaAvatarView> there = Director().GetAvatar(npcCode);
  const auto film = std::make_shared<ScenarioGambitData>();
  film->Id = "checknpc";
  film->Type = "area";
  film->AreaCode = View().AreaId;
  const auto add = [&](auto... steps) { film->Scenes.push_back({steps...}); };
  const auto at = [&](const char* behavior, Vec3 cell, Direction direction) {
    const auto step = Step(behavior, npcCode);
    const Coordinate coord = Coordinate::From(cell);
    std::tie(step->X, step->Y, step->Z) = std::tie(coord.X, coord.Y, coord.Z);
    step->Direction = int(direction);
    return step;
  };
  const auto wait = [&](double milliseconds) {
    const auto step = Step("wait");
    step->Duration = milliseconds;
    add(step);
  };
  const auto turn = [&](Direction direction) {
    const auto step = Step("direction", npcCode);
    step->Direction = int(direction);
    return step;
  };
  const auto act = [&](const char* code) {
    const auto step = Step("action", npcCode);
    step->ActionCode = code;
    add(step);
  };
  const auto remember = Step("info", npcCode);
  remember->Type = "addAvatarCinemaInfo";
  remember->IsRemoveTarget = !there;
  if (there) {
    add(remember);
    wait(200);
    add(at("warp", place, Direction::FrontLeft));
  } else {
    add(at("join", place, Direction::FrontLeft));
    add(remember);
  }
  wait(200);
  const auto turnSelf = turn(Direction::FrontRight);
  turnSelf->Code.clear();
  turnSelf->IsSelf = true;
  add(turnSelf, turn(Direction::FrontLeft));
  act("action_joy");
  wait(500);
  add(turn(Direction::FrontRight));
  wait(1000);
  add(turn(Direction::FrontLeft));
  wait(1000);
  for (const char* const face : {"talk", "smile1", "smile2", "angry1", "angry2", "angry_talk", "trouble1", "trouble2",
                                 "trouble_talk", "surprise", "wink", "special"}) {
    const auto talk = Step("talk", npcCode);
    talk->DisplayName = npcCode;
    talk->DisplayMs = 3000;
    talk->Message = face;
    if (std::string_view(face).ends_with("talk")) {
      talk->ExpressionCode = face;
      add(talk);
    } else {
      const auto look = Step("changeFace", npcCode);
      look->ExpressionCode = face;
      look->DisplayMs = 3000;
      add(talk, look);
    }
  }
  wait(500);
  act("action_joy");
  act("action_hello");
  wait(200);
  if (there) add(at("warp", there->Coord(), there->Direction()));
  else add(Step("leave", npcCode));
  wait(500);
  Begin(
      film->Id, [film]() -> Task<Script> { co_return film; }, false);
}

void AreaFilms::Publish(MethodTable& methods) {
  methods.Add("StartCinema", *this, &AreaFilms::StartCinema);
  for (const char* const question : {"IsPlayingFilm", "IsUnfinished"}) {
    methods.Add(question, [this] { return IsPlaying(); });
  }
  methods.Add("PreviewCinemaJob", [this](const Script& film) {
    if (film) _playing = Start(_area, Preview(film));
  });
  methods.Add("SkipWaitInitialize", *this, &AreaFilms::SkipWaitInitialize);
  methods.Add("SkipEndCinema", [this](const std::string&) { EndCinema(); });
  methods.Add("AddCinemaAvatarInfo", *this, &AreaFilms::AddCinemaAvatarInfo);
  methods.Add("ResetAllCinemaAvatarInfo", [this] { View().Motions.ResetAllCinemaAvatarInfo(); });
  methods.Add("CheckNpc", *this, &AreaFilms::CheckNpc);
  methods.Add("TryAreaNpcTap", [this](const std::string& type) { return View().Windows.TryAreaNpcTap(type); });
}

}  // namespace Halvo
