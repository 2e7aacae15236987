#pragma once
// Steps of films, walks of townspeople and deeds of players, as jobs for a queue. Each does one thing and then reports
// to its queue, also when it can't be done: a story never waits for somebody who has left.
#include "engine/render/Texture.h"
#include "game/area/view/AvatarDirector.h"
#include "game/core/services/VeskJobQueue.h"
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

using JobRef = std::shared_ptr<IVeskJob>;
using ScenarioStep = ScenarioGambitSceneData;

/// A job that reads as a story. It is done when the story ends, also by an error.
class TaskJob final : public VeskJob {
 public:
  explicit TaskJob(std::function<Task<>()> play) : _play(std::move(play)) {}
  void Execute() override;
  void Cancel() override { _flow.Cancel(); }

 private:
  Task<> Play();
  std::function<Task<>()> _play;  // outlives its flow
  ScopedSubscription _flow;
};

/// Runs a queue to its end. Whoever ends this cancels what is left of it.
Task<> RunJobs(std::shared_ptr<VeskJobQueue> jobs);

// ---- characters. Delays are seconds.
JobRef AreaAvatarTalkJob(AvatarDirector& director, ScenarioStep& step);
JobRef AreaAvatarActionJob(AvatarDirector& director, const ScenarioStep& step);
/// With something in its hands, once that has come.
JobRef AreaAvatarActionJob(AvatarDirector& director, std::string id, std::string actionCode, double delay,
                           std::function<Task<TextureRef>()> loadItemContent, bool isSelf);
JobRef AreaAvatarChangeDirectionJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarChangeDirectionJob(AvatarDirector& director, std::string id, Direction direction, double delay);
JobRef AreaAvatarChangeFaceJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarExpressionJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarJoinJob(AvatarDirector& director, const ScenarioStep& step);
/// Somebody of the town or an animal comes.
Task<> JoinArea(AvatarDirector& director, ScenarioStep step);
JobRef AreaAvatarLeaveJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarMoveJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarMoveJob(AvatarDirector& director, std::string id, AvatarDirector::Path path, double delay,
                         bool isSelf);
JobRef AreaAvatarStopJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaAvatarWarpJob(AvatarDirector& director, const ScenarioStep& step);
// These never end by themselves while the character is there.
JobRef AreaAvatarRandomMoveJob(AvatarDirector& director, const ScenarioStep& step);
JobRef AreaPommeRandomMoveJob(AvatarDirector& director, const ScenarioStep& step);  // of animals, with their deeds

// ---- the camera
JobRef AreaCameraMoveJob(AreaBehaviour& view, const ScenarioStep& step);
JobRef AreaCameraZoomJob(AreaBehaviour& view, const ScenarioStep& step);
JobRef AreaCameraFixedZoomJob(AreaBehaviour& view, const ScenarioStep& step);
/// Calls what the view publishes by that name. Its delay is in milliseconds.
JobRef EventJob(AreaBehaviour& view, const ScenarioStep& step);

}  // namespace Halvo
