#pragma once
// Command for the map: the places to which the player can travel.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct AreaMapInfoConditionData : ResponseData {
  std::string Type, Description, Quest;

  void Describe(auto& field) { FIELDS(field, Type, Description, Quest); }
};
struct AreaMapInfoQuestData : ResponseData {
  int32_t Total = 0, Step = 0;  // number of steps, and of completed steps
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, Total, Step, Term); }
};
struct AreaNotificationData : ResponseData {
  std::string Code, BadgeType, Text;

  void Describe(auto& field) { FIELDS(field, Code, BadgeType, Text); }
};

/// Place on the map, or a past event that can be played there again.
struct AreaMapInfoData : ResponseData {
  std::string Code, EventId, Name, Description;
  std::shared_ptr<TermData> Term;      // term of the event
  std::shared_ptr<TermData> OpenTerm;  // term in which the place can be entered
  std::shared_ptr<TermData> AreaTerm;
  bool IsLocked = false;
  DataList<AreaMapInfoConditionData> Conditions;  // conditions that unlock the place
  std::shared_ptr<AreaMapInfoQuestData> Quest;
  bool IsArchive = false, IsCleared = false;
  std::shared_ptr<AreaNotificationData> Notification;
  std::string Type;  // "story", "event" or "onTimeEvent" (the current event); set by the map, not by the server

  void Describe(auto& field) {
    FIELDS(field, Code, EventId, Name, Description, Term, OpenTerm, AreaTerm, IsLocked, Conditions, Quest, IsArchive,
           IsCleared, Notification);
  }
};

struct AreaMapBaseData : ResponseData {
  std::shared_ptr<AreaMapInfoData> Main;
  DataList<AreaMapInfoData> List;

  void Describe(auto& field) { FIELDS(field, Main, List); }
};
struct AreaMapEventData : ResponseData {
  std::shared_ptr<AreaMapInfoData> Current;  // event that takes place now
  DataList<AreaMapInfoData> List;

  void Describe(auto& field) { FIELDS(field, Current, List); }
};
struct AreaMapData : ResponseData {
  std::shared_ptr<AreaMapBaseData> Base;
  std::shared_ptr<AreaMapEventData> Event;

  void Describe(auto& field) { FIELDS(field, Base, Event); }
};
struct AreaMapCommand : Command<"area.map", AreaMapData> {};

}  // namespace Halvo

COMPILED_RECORD(Halvo::AreaMapInfoData)
