#include "game/area/view/AreaJobs.h"

#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/scene/JsonCallValue.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/core/services/AppLogger.h"
#include "game/protocol/records/FarmAnimalData.h"

namespace Halvo {

void TaskJob::Execute() { _flow = Start(*this, Play()); }

Task<> TaskJob::Play() {
  const auto result = co_await Try(_play());
  if (result.Error) AppLogger::Instance().Exception(result.Error);
  Complete();
}

Task<> RunJobs(std::shared_ptr<VeskJobQueue> jobs) {
  struct CancelRemaining {
    VeskJobQueue& jobs;
    ~CancelRemaining() { jobs.CancelAll(); }
  } const cancelRemaining{*jobs};
  const AsyncResult<> done;
  jobs->Register(std::make_shared<EmptyJob>([done] { done(); }, true));
  jobs->Execute();
  co_await done;
}

namespace {

constexpr int32_t DEFAULT_TALK_MS = 3500;  // duration of speech if the step doesn't specify one

JobRef Job(const ScenarioStep& step, std::function<Task<>()> play) {
  auto job = std::make_shared<TaskJob>(std::move(play));
  job->SetJobId(std::to_string(step.SceneId));
  return job;
}
JobRef Job(std::function<Task<>()> play) { return std::make_shared<TaskJob>(std::move(play)); }

WeakRef<AreaAvatarView> Find(const AvatarDirector& director, const std::string& id, bool isSelf = false) {
  return isSelf ? director.GetSelfAvatar() : WeakRef<AreaAvatarView>(director.GetAvatar(id));
}

Task<> PlayActionOnce(WeakRef<AreaAvatarView> avatar, std::string actionCode) {
  if (!avatar) co_return;
  const auto played = avatar->Avatar().PlayAction(actionCode, false);
  co_await played;
}

Task<> Talk(AvatarDirector& director, ScenarioStep step) {
  if (step.Delay > 0) co_await Seconds(step.Delay);
  const WeakRef<AreaAvatarView> avatar = Find(director, step.Code, step.IsSelf);
  if (!avatar) co_return;
  constexpr const char* ROUNDED_FONT = "A-OTF-UDShinMGoPr6N-DeBold";
  IAvatarView& speaker = avatar->Avatar();
  speaker.SetBalloonFont(avatar->IsPlayer() ? "Arial" : ROUNDED_FONT);
  speaker.SetCustomBalloon(step.Balloon.get());
  speaker.SetBalloonName(step.DisplayName);
  const auto said = speaker.Talk(step.Message, step.ExpressionCode, *step.DisplayMs);
  co_await said;
}

Task<> ShowFace(WeakRef<AreaAvatarView> avatar, std::string expressionCode, double displayMs) {
  const auto shown = avatar->Avatar().ChangeFace(expressionCode, displayMs);
  const ActionResult end = co_await shown;
  if (end == ActionResult::Played && avatar) avatar->Avatar().EndExpression(expressionCode);
}

/// Skeletons play their running animation immediately, even if there is no path.
void StopIfNoPath(const WeakRef<AreaAvatarView>& avatar, AvatarDirector::WalkResult end) {
  if (end == AvatarDirector::WalkResult::NoPath && avatar && avatar->IsSkelNpc()) avatar->Avatar().Stand(false, true);
}

Task<> Walk(AvatarDirector& director, std::string id, AvatarDirector::Path path, std::optional<Vec3> to,
            std::optional<Direction> direction, double delay, bool isSelf, bool isWalk) {
  co_await Seconds(delay);
  const WeakRef<AreaAvatarView> avatar = Find(director, id, isSelf);
  if (!avatar) co_return;
  isWalk ? avatar->Avatar().SetMoveWalk() : avatar->Avatar().SetMoveRun();
  const auto walk = to ? director.MoveAvatar(avatar->Code(), *to) : director.MoveAvatar(avatar->Code(), path);
  StopIfNoPath(avatar, co_await walk);
  if (direction && avatar) avatar->ChangeDirection(*direction);
}

/// Returns a random pause of 1 to 4 seconds.
Seconds RandomPause() { return Seconds(double(Random::Between(1, 4))); }
Vec3 RandomOffset() { return {float(Random::Between(-2, 1)), float(Random::Between(-2, 1))}; }

void SetPace(AreaAvatarView& avatar, bool isWalk) {
  isWalk ? avatar.Avatar().SetMoveWalk() : avatar.Avatar().SetMoveRun();
}

}  // namespace

// ---- Characters

JobRef AreaAvatarTalkJob(AvatarDirector& director, ScenarioStep& step) {
  if (step.DisplayMs.value_or(-1) == -1) step.DisplayMs = DEFAULT_TALK_MS;
  return Job(step, [&director, step] { return Talk(director, step); });
}

JobRef AreaAvatarActionJob(AvatarDirector& director, const ScenarioStep& step) {
  auto job = AreaAvatarActionJob(director, step.Code, step.ActionCode, step.Delay, nullptr, step.IsSelf);
  job->SetJobId(std::to_string(step.SceneId));
  return job;
}

JobRef AreaAvatarActionJob(AvatarDirector& director, std::string id, std::string actionCode, double delay,
                           std::function<Task<TextureRef>()> loadItemContent, bool isSelf) {
  return Job([=, &director]() -> Task<> {
    TextureRef item;
    if (loadItemContent) {
      const auto loaded = co_await Try(loadItemContent());
      if (loaded) item = *loaded.Value;
    }
    if (delay > 0) co_await Seconds(delay);
    const WeakRef<AreaAvatarView> avatar = Find(director, id, isSelf);
    if (avatar && item) avatar->Avatar().AddTemporaryItem(actionCode, item);
    co_await PlayActionOnce(avatar, actionCode);
  });
}

JobRef AreaAvatarChangeDirectionJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(
      step,
      [&director, id = step.Code, direction = step.Facing(), delay = step.Delay, isSelf = step.IsSelf]() -> Task<> {
        co_await Seconds(delay);
        const auto avatar = Find(director, id, isSelf);
        if (avatar && direction) avatar->ChangeDirection(*direction);
        if (!avatar) AppLogger::Instance().Error("Error AreaAvatarChangeDirectionJob:avatar==null");
      });
}

JobRef AreaAvatarChangeDirectionJob(AvatarDirector& director, std::string id, Direction direction, double delay) {
  ScenarioStep step;
  step.Code = std::move(id);
  step.Direction = int(direction);
  step.Delay = delay;
  return AreaAvatarChangeDirectionJob(director, step);
}

JobRef AreaAvatarChangeFaceJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, step]() -> Task<> {
    if (step.Delay > 0) co_await Seconds(step.Delay);
    const WeakRef<AreaAvatarView> avatar = director.GetAvatar(step.Code);
    if (!avatar) co_return;
    const double time = step.DisplayMs.value_or(-1);
    if (time < 0) {  // `expressionCode` is shown until another one replaces it
      avatar->Avatar().ChangeFace(step.ExpressionCode, 0);
      co_return;
    }
    // Runs independently of this job, so that a cancelled film still resets the face.
    const TaskHandle face = Start(*avatar, ShowFace(avatar, step.ExpressionCode, time));
    co_await Try(face);
  });
}

JobRef AreaAvatarExpressionJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, id = step.Code, expression = step.ExpressionCode, delay = step.Delay]() -> Task<> {
    co_await Seconds(delay);
    const auto avatar = Find(director, id);
    if (avatar) avatar->Avatar().ChangeFace(expression, 0);
    else AppLogger::Instance().Error("Error AreaAvatarExpressionJob:avatar==null");
  });
}

Task<> JoinArea(AvatarDirector& director, ScenarioStep step) {
  co_await Seconds(step.Delay);
  const Vec3 to(float(step.X), float(step.Y), float(step.Z));
  const Direction direction = step.Facing().value_or(Direction());
  const auto kind = AreaAvatarView::KindOf(step.Code);
  if (kind == AreaAvatarView::Kind::SkelNpc) {
    co_await director.AddSkelNPC(step.Code, step.Skin, to, direction, true);
  } else if (kind == AreaAvatarView::Kind::Npc) {
    co_await director.AddNPC(step.Code, step.Items, to, direction);
  } else if (kind == AreaAvatarView::Kind::FarmAnimal) {
    co_await director.AddFarmAnimal(step.Code, step.Color, direction);
  }
  director.ChangeDirectionAvatar(step.Code, direction);
}

JobRef AreaAvatarJoinJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, step] { return JoinArea(director, step); });
}

JobRef AreaAvatarLeaveJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, id = step.Skin.empty() ? step.Code : step.Code + "_" + step.Skin]() -> Task<> {
    director.RemoveAvatar(id, false);
    co_return;
  });
}

JobRef AreaAvatarMoveJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, step] {
    const Vec3 to(float(step.X), float(step.Y), float(step.Z));
    return Walk(director, step.Code, {}, to, step.Facing(), step.Delay, step.IsSelf, step.Behavior == "walk");
  });
}

JobRef AreaAvatarMoveJob(AvatarDirector& director, std::string id, AvatarDirector::Path path, double delay,
                         bool isSelf) {
  return Job([=, &director] { return Walk(director, id, path, {}, {}, delay, isSelf, false); });
}

JobRef AreaAvatarStopJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, id = step.Code, direction = step.Facing(), delay = step.Delay]() -> Task<> {
    co_await Seconds(delay);
    if (direction) director.ChangeDirectionAvatar(id, *direction);
  });
}

JobRef AreaAvatarWarpJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, step]() -> Task<> {
    co_await Seconds(step.Delay);
    const auto avatar = Find(director, step.Code, step.IsSelf);
    const Vec3 to(float(step.X), float(step.Y), float(step.Z));
    if (avatar) director.WarpAvatar(*avatar, to, step.Facing().value_or(Direction()));
    else AppLogger::Instance().Error("Error AreaAvatarWarpJob:avatar==null");
  });
}

// ---- Random movement

JobRef AreaAvatarRandomMoveJob(AvatarDirector& director, const ScenarioStep& step) {
  return Job(step, [&director, id = step.Code, height = float(step.Z), isWalk = step.Behavior == "walk"]() -> Task<> {
    for (;;) {
      co_await Seconds(1);
      const WeakRef<AreaAvatarView> avatar = director.GetAvatar(id);
      if (!avatar) co_return;
      SetPace(*avatar, isWalk);
      const Vec3 from = avatar->Coord(), self = director.GetSelfAvatarCoords();
      Vec3 to = from + RandomOffset();
      if (Random::Between(0, 9) <= 2) {  // in 3 of 10 cases the animal goes towards the player
        to = {from.x + (self.x > from.x ? 1.f : -2.f), from.y + (self.y > from.y ? 1.f : -2.f)};
      }
      const auto walk = director.MoveAvatar(id, {to.x, to.y, height});
      const auto end = co_await walk;
      StopIfNoPath(avatar, end);
      co_await RandomPause();
      if (end == AvatarDirector::WalkResult::Arrived && avatar && avatar->IsFarmAnimal()) {
        avatar->Avatar().Stand(false, true);
      }
    }
  });
}

JobRef AreaPommeRandomMoveJob(AvatarDirector& director, const ScenarioStep& step) {
  std::vector<std::string> actions;
  const auto& animals = AvatarConfiguration::FarmAnimalConfigurationList;
  if (const auto* const animal = animals ? animals->Find(step.Code) : nullptr) {
    for (auto& action : (*animal)->Actions) actions.push_back(step.Code + "_" + action);
  }
  return Job(
      step, [&director, id = step.Code, height = float(step.Z), isWalk = step.Behavior == "walk", actions]() -> Task<> {
        for (;;) {
          co_await Seconds(1);
          const WeakRef<AreaAvatarView> avatar = director.GetAvatar(id);
          if (avatar) SetPace(*avatar, isWalk);  // if the animal is missing, it may return later
          if (avatar && !actions.empty() && Random::Between(0, 9) <= 2) {
            co_await PlayActionOnce(avatar, actions[size_t(Random::Between(0, int64_t(actions.size()) - 1))]);
          } else {
            Vec3 to(float(Random::Between(0, 22)), float(Random::Between(0, 26)));
            if (Random::Between(0, 9) <= 4) to = director.GetSelfAvatarCoords() + RandomOffset();
            const auto walk = director.MoveAvatar(id, {to.x, to.y, height});
            StopIfNoPath(avatar, co_await walk);
          }
          co_await RandomPause();
        }
      });
}

// ---- Camera

JobRef AreaCameraMoveJob(AreaBehaviour& view, const ScenarioStep& step) {
  return Job(step, [&view, step]() -> Task<> {
    const Vec3 aside(float(step.DiffX), float(step.DiffY));
    Vec3 to(float(step.X), float(step.Y));
    if (!step.Code.empty()) {
      const auto* const avatar = view.GardenAvatarDirector.GetAvatar(step.Code);
      if (!avatar) co_return AppLogger::Instance().Error("Error AreaCameraMoveJob:avatar==null");
      to = view.Grid().CoordToPosition(std::trunc(avatar->Coord().x), std::trunc(avatar->Coord().y));
    }
    const auto move = view.CameraWork.MoveCamera(to + aside, {}, float(step.Duration), step.Ease, float(step.Delay));
    co_await Try(move);  // a cancelled movement also completes the job
  });
}

static JobRef ZoomJob(AreaBehaviour& view, const ScenarioStep& step, double zoom) {
  return Job(step, [&view, zoom, duration = step.Duration, ease = step.Ease, delay = step.Delay]() -> Task<> {
    const auto move = view.CameraWork.ZoomCamera(float(zoom), {}, float(duration), ease, float(delay));
    co_await Try(move);
  });
}

JobRef AreaCameraZoomJob(AreaBehaviour& view, const ScenarioStep& step) { return ZoomJob(view, step, step.Zoom); }

JobRef AreaCameraFixedZoomJob(AreaBehaviour& view, const ScenarioStep& step) {
  const bool isTablet = Device::Current().GetSystemInfo().Model.find("iPad") != std::string::npos;
  return ZoomJob(view, step, (isTablet ? 460 : 366) + step.DiffZoom);
}

/// Parses a parameter of a film. Lists of two or three numbers are positions.
static CallValue ReadParameter(const std::string& text) {
  const JsonRef json = Engine::Json::Parse(text);
  const auto isNumber = [](const Engine::Json& one) {
    return one.GetKind() == Engine::Json::Kind::Integer || one.GetKind() == Engine::Json::Kind::Real;
  };
  const auto list = json->List();
  if ((list.size() == 2 || list.size() == 3) && std::ranges::all_of(list, isNumber)) {
    constexpr double FARTHEST = 100'000;  // limit for positions
    const auto at = [&](size_t i) { return float(std::clamp((*json)[i].Number(), -FARTHEST, FARTHEST)); };
    return Vec3(at(0), at(1), list.size() == 3 ? at(2) : 0);
  }
  CallValue value;
  ReadJson(*json, value);
  return value;
}

JobRef EventJob(AreaBehaviour& view, const ScenarioStep& step) {
  return Job(step, [&view, name = step.ActionCode, params = step.Params, delay = step.Delay]() -> Task<> {
    if (delay > 0) co_await Seconds(delay / 1000);
    const auto* const method = view.Published().Find(name);
    if (!method) co_return;
    std::vector<CallValue> with;
    for (const auto& param : params) with.push_back(ReadParameter(param.ToString()));
    (*method)(with);
  });
}

}  // namespace Halvo
