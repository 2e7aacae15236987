#pragma once
// Commands and records for scripted scenes: films, walks of townspeople and actions of animals, and the events that
// taps trigger in them.
#include "game/core/records/Coordinate.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/VeskJobQueue.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/BalloonProperty.h"
#include "game/protocol/records/ScenarioGambitFBSData_generated.h"

namespace Halvo {

/// One step of a script: who does what and where, and how the camera moves.
struct ScenarioGambitSceneData : Record, IVeskJobParameters {
  int32_t SceneId = 0;
  std::vector<std::string> NextNodes;  // ids of the steps that follow
  std::string Behavior, Type, Code, Skin;
  double Delay = 0;
  int32_t X = 0, Y = 0, Z = 0;
  std::string Message;
  bool IsRandomWalk = false;
  bool IsSelf = false;  // the player's own avatar takes part
  std::string ActionCode;
  int32_t Direction = 0;
  std::string ExpressionCode, Color;
  double Duration = 0.4, DiffX = 0, DiffY = 0;
  int32_t Ease = 7;
  double Zoom = 0, DiffZoom = 0;
  std::shared_ptr<BalloonProperty> Balloon;
  std::string DisplayName;
  std::optional<int32_t> DisplayMs;
  bool IsRemoveTarget = false;
  std::vector<TobuKit::Serialization::Json> Params;
  std::vector<std::string> Items;

  void Describe(auto& field) {
    FIELDS(field, SceneId, NextNodes, Behavior, Type);
    field("targetCode", Code);
    FIELDS(field, Skin, Delay, X, Y, Z, Message, IsRandomWalk, IsSelf, ActionCode, Direction, ExpressionCode, Color,
           Duration, DiffX, DiffY, Ease, Zoom, DiffZoom, Balloon, DisplayName);
    field("displayTime", DisplayMs);
    FIELDS(field, IsRemoveTarget, Params, Items);
  }
  void ImportFBS(const FbsData::ScenarioGambitSceneFBSData& table);
  flatbuffers::Offset<FbsData::ScenarioGambitSceneFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
  /// Returns the direction in which the person faces afterwards, or none to keep the current one.
  std::optional<Halvo::Direction> Facing() const { return Engine::EnumFromNumber<Halvo::Direction>(Direction); }
  /// Returns a copy for pasting, with the default ease and without extra parameters.
  std::shared_ptr<ScenarioGambitSceneData> Clone() const;
};

/// Steps that start together.
using ScenarioGambitScene = DataList<ScenarioGambitSceneData>;

/// Steps that run when an event occurs, for example a tap on a person.
struct ScenarioGambitEventData : Record {
  std::string EventId, TargetCode, Skin, Event;
  std::vector<int32_t> ExecSceneIds;
  std::vector<ScenarioGambitScene> Steps;

  void Describe(auto& field) { FIELDS(field, EventId, TargetCode, Skin, Event, ExecSceneIds, Steps); }
};

struct ScenarioGambitData : ResponseData {
  std::string Id, Type, AreaCode, Title;
  std::vector<ScenarioGambitScene> Scenes;
  DataList<ScenarioGambitEventData> Events;  // not stored in FlatBuffers files

  void Describe(auto& field) { FIELDS(field, Id, Type, AreaCode, Title, Scenes, Events); }
  void ImportFBS(const FbsData::ScenarioGambitFBSData& table);
  /// Throws std::invalid_argument if a balloon has no position.
  flatbuffers::Offset<FbsData::ScenarioGambitFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

struct SenarioGambitExecEventTriggerData : ResponseData, WithDrops {
  std::string Trigger, ShopCode, FurnitureCode;

  void Describe(auto& field) { FIELDS(field, Trigger, ShopCode, FurnitureCode, Drops); }
};
struct ScenarioGambitExecEventTriggerCommand
    : Command<"scenariogambit.execEventTrigger", SenarioGambitExecEventTriggerData> {
  std::optional<std::string> Id, EventId;

  void Describe(auto& field) { FIELDS(field, Id, EventId); }
};
struct ScenarioGambitLotteryCommand : Command<"scenariogambit.lottery", ScenarioGambitData> {};

}  // namespace Halvo

COMPILED_RECORD(Halvo::ScenarioGambitData)
