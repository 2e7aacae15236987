#pragma once
// The places that the player can travel to.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct AreaMapInfoConditionData : ResponseData {
  std::string Type, Description, Quest;

  void Describe(auto& field) { FIELDS(field, Type, Description, Quest); }
};
struct AreaMapInfoQuestData : ResponseData {
  int32_t Total = 0, Step = 0;  // steps in all, and done
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, Total, Step, Term); }
};
struct AreaNotificationData : ResponseData {
  std::string Code, BadgeType, Text;

  void Describe(auto& field) { FIELDS(field, Code, BadgeType, Text); }
};

/// One place, or the past event that can be played there again.
struct AreaMapInfoData : ResponseData {
  std::string Code, EventId, Name, Description;
  std::shared_ptr<TermData> Term;      // of the event
  std::shared_ptr<TermData> OpenTerm;  // in which one can go there
  std::shared_ptr<TermData> AreaTerm;
  bool IsLocked = false;
  DataList<AreaMapInfoConditionData> Conditions;  // what opens it
  std::shared_ptr<AreaMapInfoQuestData> Quest;
  bool IsArchive = false, IsCleared = false;
  std::shared_ptr<AreaNotificationData> Notification;
  std::string Type;  // the map sets it: "story", "event", or "onTimeEvent" for the one that runs now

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
  std::shared_ptr<AreaMapInfoData> Current;  // runs now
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
