#include "game/features/area/AreaFilms.h"

#include "game/content/ContentLoader.h"
#include "game/content/FBSFactory.h"
#include "game/core/services/AppLogger.h"
#include "game/features/area/AreaPresenter.h"
#include "game/protocol/commands/FrontSetting.h"

namespace Halvo {
namespace {

const ProjectScene& Cinema() { return ProjectScene::Cinema(); }

std::shared_ptr<ScenarioGambitSceneData> Step(const char* behavior, std::string code = {}) {
  auto step = std::make_shared<ScenarioGambitSceneData>();
  step->SceneId = 1;
  step->Behavior = behavior;
  step->Type = "npc";
  step->Code = std::move(code);
  return step;
}

JobRef Now(Callback<void()> act) {
  return std::make_shared<EmptyJob>([act = std::move(act)](EmptyJob&) { act(); }, true);
}

std::string AnimalCodeOf(PcFarmAnimalData& animal) {
  if (animal.AnimalCode == "farmanimal_munchkin2019") animal.AnimalCode = "farmanimal_munchkin";
  return animal.AnimalCode;
}
bool HasYoung(const PcFarmAnimalData& animal) { return animal.Buddy || animal.IsChild; }

}  // namespace

// ---- films

void AreaFilms::StartCinema(std::string code, std::string json) {
  _playingCinemaCode = code;
  Pipe(ProjectScene::CommonUI(), "LockScreen", 0.f);
  _film = Start(_area, Play(std::move(code), std::move(json)));
}

/// One that can't be shown ends like one that was, since others wait for its end.
Task<> AreaFilms::Play(std::string code, std::string json) {
  std::shared_ptr<ScenarioGambitData> film;
  if (Main().HasScene(Cinema())) {
    const auto found = co_await Try(Find(code, std::move(json)));
    if (found) film = *found.Value;
  }
  if (film) Show(film, code, true);
  else EndCinema(code);
}

Task<std::shared_ptr<ScenarioGambitData>> AreaFilms::Find(std::string code, std::string json) {
  auto& loader = *_area.ContentLoader();
  if (json.empty()) {
    const auto table = co_await Try(loader.LoadFilmBin(code));
    try {
      if (table) co_return FBSFactory::ReadScenarioGambitData(*table.Value);
    } catch (const std::exception& e) {
      Log::Debug(code, ": ", e.what());
    }
    auto text = co_await Try(loader.LoadFilmData(code));
    if (text) json = std::move(*text.Value);
  }
  if (const JsonRef script = Json::Parse(std::move(json))) co_return ReadResponse<ScenarioGambitData>(*script);
  Log::Debug("Failed to load cinema：", code);
  co_return nullptr;
}

void AreaFilms::Show(const std::shared_ptr<ScenarioGambitData>& film, const std::string& code, bool isCinemaMode) {
  if (isCinemaMode) {
    Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
    Pipe(ProjectScene::AreaUI(), "StartCinemaMode");
  }
  Director().HideAllNpcNameLabel();
  PipeWakeIfNotRunning(Cinema(), "Standby", film);
  Main().ExecuteCommand(Request(FrontLogCommand::Cinema("start_movie", code)));

  const auto jobs = SetAreaJobQueue(*film);
  jobs->Register(Now([this, code] { EndCinema(code); }));
  View().Scripts.ExecuteAreaJob();
  if (film->Title.empty()) return;
  PipeWakeIfNotRunning(Cinema(), "StartCinema");
  After(_area, 2.6, [this] { PipeWakeIfNotRunning(Cinema(), "HideTitle", true); });
}

void AreaFilms::EndCinema(const std::string& code) {
  _playingCinemaCode.clear();
  View().Motions.ClearCinemaAvatarInfo();
  Pipe(ProjectScene::Quest(), "OnEndCinema");
  Pipe(Cinema(), "HideCinemaUI");
  Pipe(ProjectScene::CommonUI(), "UnlockScreen");
  if (Main().IsLoadedScene(Cinema())) Main().ExecuteCommand(Request(FrontLogCommand::Cinema("complete_movie", code)));
  if (code == OPENING_CINEMA_CODE) {
    Pipe(ProjectScene::AreaUI(), "HideCinemaMskUIMotion", true);
    Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
  } else if (code != "cinema_creator") {
    Pipe(ProjectScene::AreaUI(), "EndCinemaMode", true);
    Director().ShowAllNpcNameLabel();
  }
}

void AreaFilms::AddCinemaAvatarInfo(const std::string& id, bool isSelf, bool isRemoveTarget) {
  const Ref<AreaAvatarView> avatar = isSelf ? Self() : Ref<AreaAvatarView>(Director().GetAvatar(id));
  if (avatar) View().Motions.AddCinemaAvatarInfo(avatar->Code(), *avatar, isRemoveTarget);
}

// ---- scripts

std::shared_ptr<VeskJobQueue> AreaFilms::SetAreaJobQueue(const ScenarioGambitData& script) {
  const auto kept = std::make_shared<const ScenarioGambitData>(script);  // its jobs read from it
  auto jobs = std::make_shared<VeskJobQueue>();
  for (auto& scene : kept->Scenes) {
    VeskBatch batch;
    for (auto& step : scene) {
      if (auto job = step ? MakeJob(*step, kept) : nullptr) batch.push_back(std::move(job));
    }
    if (!scene.empty() && IsPlaying()) batch.push_back(Now([this] { PipeWakeIfNotRunning(Cinema(), "ProceedScene"); }));
    jobs->Register(std::move(batch));
  }
  std::erase_if(_earlier, [](auto& script) { return !script->IsRunning(); });
  if (const auto& before = View().Scripts.NpcJobs(); before && before->IsRunning()) _earlier.push_back(before);
  View().Scripts.SetNpcJobs(jobs);
  return jobs;
}

JobRef AreaFilms::Fade(const char* method, double duration) {
  return std::make_shared<EmptyJob>(
      [this, method, duration](EmptyJob& job) {
        const Callback<void()> complete(job, [&job] { job.Complete(); });
        if (!Main().IsAwaitedScene(Cinema())) return complete();
        PipeWakeIfNotRunning(Cinema(), std::string(method), Colour(), float(duration), complete);
      },
      false);
}

JobRef AreaFilms::MakeJob(ScenarioStep& step, const std::shared_ptr<const ScenarioGambitData>& script) {
  if (step.Behavior == "effect") {
    return step.Type == "fadeIn"    ? Fade("FadeIn", step.Duration)
           : step.Type == "fadeOut" ? Fade("FadeOut", step.Duration)
                                    : nullptr;
  }
  if (step.Behavior == "ui") {
    if (step.Type == "hideSkip") return Now([this] { Pipe(Cinema(), "HideSkipButton"); });
    if (step.Type == "hideCinemamsk") {
      return Now([this] { Pipe(ProjectScene::AreaUI(), "HideCinemaMskUIMotion", false); });
    }
    return nullptr;
  }
  if (step.Behavior == "info") {
    if (step.Type == "addAvatarCinemaInfo") {
      return Now([this, script, &step] { AddCinemaAvatarInfo(step.Code, step.IsSelf, step.IsRemoveTarget); });
    }
    if (step.Type == "resetAllAvatarCinemaInfo") return Now([this] { View().Motions.ResetAllCinemaAvatarInfo(); });
    return nullptr;
  }
  return View().Scripts.RegistAreaJob(step);
}

void AreaFilms::StopFilm() {
  if (const auto jobs = View().Scripts.NpcJobs()) jobs->CancelAll();
  View().Scripts.SetNpcJobs(nullptr);
}

void AreaFilms::StopScripts() {
  StopFilm();
  for (auto& script : std::exchange(_earlier, {})) script->CancelAll();
}

// ---- people of the town, who stand where the area has a portal of theirs

std::shared_ptr<ScenarioGambitData> AreaFilms::TownspeopleScript(const AreaEnterAreaData& area,
                                                                 const AreaResponse& response) const {
  auto script = std::make_shared<ScenarioGambitData>();
  script->Type = "area";
  script->AreaCode = View().AreaId;
  for (auto& [coord, furniture] : response.Furnitures) {
    const auto* const bridge = area.Bridge.Find(furniture.Code);
    if (!furniture.Code.starts_with(NPC_PORTAL) || !bridge || !(*bridge)->Npc) continue;
    const NpcBridgeData& npc = *(*bridge)->Npc;
    const auto step = std::make_shared<ScenarioGambitSceneData>();
    step->SceneId = 1;
    step->Behavior = "join";
    step->Type = "npc";
    step->Code = npc.Resource;
    step->Skin = npc.Skin;
    step->Items = npc.Items;
    std::tie(step->X, step->Y, step->Z) = std::tie(coord.X, coord.Y, coord.Z);
    step->Direction = furniture.Direction;
    if (furniture.Code == "furniture_portal_npc_minizou") {
      const auto isTold = [&](MethodName method) {
        return Ask(ProjectScene::Quest(), method).Or(std::string()) == View().AreaId;
      };
      step->Skin = isTold("EventQuestAreaCode") ? "rovuvuu" : isTold("ArchiveQuestAreaCode") ? "kirazou" : "minizou";
    }
    script->Scenes.push_back({step});
  }
  return script;
}

Task<> AreaFilms::PutTownspeople(const AreaEnterAreaData& area, const AreaResponse& response) {
  const auto script = TownspeopleScript(area, response);
  if (script->Scenes.empty()) co_return;
  const auto jobs = SetAreaJobQueue(*script);
  View().Scripts.ExecuteAreaJob();
  const auto done = [this, jobs] { return jobs->IsComplete() || View().Scripts.NpcJobs() != jobs; };
  const Callback<bool()> over = done;
  co_await Until(over);
}

// ---- animals

void AreaFilms::AddNpcToArea(const std::shared_ptr<PcFarmAnimalData>& animal, Callback<void()> complete) {
  if (Main().IsTutorial() || !animal || animal->AnimalCode.empty()) return complete();
  const std::string code = AnimalCodeOf(*animal);
  const std::string colour = animal->Color && !animal->Color->Code.empty() ? animal->Color->Code : "default";
  ScenarioGambitData script;
  script.Type = "area";
  script.AreaCode = View().AreaId;
  const auto join = [&](std::string who, std::string colour) {
    const auto step = Step("join", std::move(who));
    step->Color = std::move(colour);
    step->X = View().Portal.X;
    step->Y = View().Portal.Y;
    script.Scenes.push_back({step});
  };
  if (!animal->IsChild) join(code, colour);
  if (HasYoung(*animal)) join(code + "_child", colour == "default" ? colour : colour + "_child");
  SetAreaJobQueue(script)->Register(Now(std::move(complete)));
  View().Scripts.ExecuteAreaJob();
}

void AreaFilms::StartAnimalRandomWalk(const std::shared_ptr<PcFarmAnimalData>& animal) {
  if (Main().IsTutorial() || !animal || animal->AnimalCode.empty()) return;
  const std::string code = AnimalCodeOf(*animal);
  ScenarioGambitData script;
  script.Scenes.emplace_back();
  const auto walk = [&](std::string who) {
    const auto step = Step("move", std::move(who));
    step->X = step->Y = 8;
    step->IsRandomWalk = true;
    script.Scenes.front().push_back(step);
  };
  if (!animal->IsChild) walk(code);
  if (HasYoung(*animal)) walk(code + "_child");
  SetAreaJobQueue(script);
  View().Scripts.ExecuteAreaJob();
}

void AreaFilms::UpdateFarmAnimal(const std::shared_ptr<PcFarmAnimalData>& animal) {
  StopScripts();
  Director().RemoveAnimalAvatar();
  if (!animal || animal->AnimalCode.empty()) return;
  AddNpcToArea(animal, [this, animal] {
    Pipe(ProjectScene::CommonUI(), "HideLoading", false);
    StartAnimalRandomWalk(animal);
  });
}

// ---- for developers: somebody of the town shows all that it can feel

void AreaFilms::CheckNpc(const std::string& npcCode) {
  if (npcCode.starts_with("spine_npc_")) return ShowErrorToast("Skel NPC 対応なし");
  const Vec3 self = Director().GetSelfAvatarCoords(), place = self + Vec3(2, -2);
  const Ref<AreaAvatarView> there = Director().GetAvatar(npcCode);
  const auto film = std::make_shared<ScenarioGambitData>();
  film->Id = "checknpc";
  film->Type = "area";
  film->AreaCode = View().AreaId;
  const auto add = [&](auto... steps) { film->Scenes.push_back({steps...}); };
  const auto at = [&](const char* behavior, Vec3 cell, Direction direction) {
    const auto step = Step(behavior, npcCode);
    const Coordinate coord = Coordinate::From(cell);
    std::tie(step->X, step->Y, step->Z) = std::tie(coord.X, coord.Y, coord.Z);
    step->Direction = direction;
    return step;
  };
  const auto wait = [&](double milliseconds) {
    const auto step = Step("wait");
    step->Duration = milliseconds;
    add(step);
  };
  const auto turn = [&](Direction direction) {
    const auto step = Step("direction", npcCode);
    step->Direction = direction;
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
  Show(film, "checknpc", false);
}

void AreaFilms::Publish(Calls& calls) {
  calls.Add("StartCinema", *this, &AreaFilms::StartCinema);
  calls.Add("PreviewCinemaJob", [this](std::shared_ptr<ScenarioGambitData> film) {
    if (!film) return;
    SetAreaJobQueue(*film);
    View().Scripts.ExecuteAreaJob();
  });
  calls.Add("SkipWaitInitialize", [this] {
    StopFilm();
    View().Motions.ResetAllCinemaAvatarInfo();
    Pipe(ProjectScene::AreaUI(), "HideCinemaMskUIMotion", false);
  });
  calls.Add("SkipEndCinema", *this, &AreaFilms::EndCinema);
  calls.Add("AddCinemaAvatarInfo", *this, &AreaFilms::AddCinemaAvatarInfo);
  calls.Add("ResetAllCinemaAvatarInfo", [this] { View().Motions.ResetAllCinemaAvatarInfo(); });
  calls.Add("UpdateFarmAnimal", *this, &AreaFilms::UpdateFarmAnimal);
  calls.Add("CheckNpc", *this, &AreaFilms::CheckNpc);
  calls.Add("TryAreaNpcTap", [this](const std::string& type) { View().Windows.TryAreaNpcTap(type); });
}

}  // namespace Halvo
