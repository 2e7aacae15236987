#pragma once
// Jobs for a VeskJobQueue: steps of films, movements of NPCs and actions of players. Each job reports its completion
// even if it fails or its avatar is missing, so that the queue always continues.
#include "engine/render/Texture.h"
#include "game/area/view/AvatarDirector.h"
#include "game/core/services/VeskJobQueue.h"
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

using JobRef = std::shared_ptr<IVeskJob>;
using ScenarioStep = ScenarioGambitSceneData;

/// Job that runs a coroutine. It completes when the coroutine ends or throws.
class TaskJob final : public VeskJob {
 public:
  explicit TaskJob(std::function<Task<>()> play) : _play(std::move(play)) {}
  void Execute() override;
  void Cancel() override { _flow.Cancel(); }

 private:
  Task<> Play();
  std::function<Task<>()> _play;  // owns the state that the coroutine refers to
  ScopedSubscription _flow;
};

/// Runs a queue to its end. Cancelling the task cancels the remaining jobs.
Task<> RunJobs(std::shared_ptr<VeskJobQueue> jobs);

// ---- Characters. Delays are in seconds.
JobRef AreaAvatarTalkJob(AvatarDirector& director, ScenarioStep& step);
JobRef AreaAvatarActionJob(AvatarDirector& director, const ScenarioStep& step);
/// Lets an avatar play an action while it holds an item, which is loaded first.
JobRef AreaAvatarActionJob(AvatarDirector& director, std::string id, std::string actionCode, double delay,
                           std::function<Task<TextureRef>()> loadItemContent, bool isSelf);
JobRef AreaAvatarChangeDirectionJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarChangeDirectionJob(AvatarDirector& director, std::string id, Direction direction, double delay);
JobRef AreaAvatarChangeFaceJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarExpressionJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarJoinJob(AvatarDirector& director, const ScenarioStep& step);
/// Adds an NPC or farm animal to the area.
Task<> JoinArea(AvatarDirector& director, ScenarioStep step);
JobRef AreaAvatarLeaveJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarMoveJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarMoveJob(AvatarDirector& director, std::string id, AvatarDirector::Path path, double delay,
                         bool isSelf);
JobRef AreaAvatarStopJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarWarpJob(AvatarDirector& director, const ScenarioStep& step);
// Jobs that run until the character leaves the area.
JobRef AreaAvatarRandomMoveJob(AvatarDirector& director, const ScenarioStep& step);
// Moves a farm animal at random, which also plays actions of its own.
JobRef AreaPommeRandomMoveJob(AvatarDirector& director, const ScenarioStep& step);

// ---- Camera
JobRef AreaCameraMoveJob(AreaBehaviour& view, const ScenarioStep& step);
JobRef AreaCameraZoomJob(AreaBehaviour& view, const ScenarioStep& step);
JobRef AreaCameraFixedZoomJob(AreaBehaviour& view, const ScenarioStep& step);
/// Calls a function that AreaBehaviour publishes. Its delay is in milliseconds.
JobRef EventJob(AreaBehaviour& view, const ScenarioStep& step);

}  // namespace Halvo
