#pragma once
// Commands for quests: the story, the current event, past events and spot quests, with their rewards.
#include "game/protocol/commands/Notices.h"

namespace Halvo {

// ---- steps of a quest

struct EventTaskData : BaseItemData {
  std::string Title;
  int32_t Progress = 0;
  std::string Info, Typeicon, Icon;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Title, Progress, Info, Typeicon, Icon);
  }
  /// Returns a copy whose picture is the icon.
  std::shared_ptr<BaseItemData> GetItemData() const override;
};
struct EventData : Record {
  std::string QuestId, Title;
  int32_t Step = 0, Total = 0;
  DataList<EventTaskData> Tasks;
  DataList<QuestRewardData> Rewards;
  bool IsNow = false, IsCleared = false;

  void Describe(auto& field) { FIELDS(field, QuestId, Title, Step, Total, Tasks, Rewards, IsNow, IsCleared); }
};

/// Base of all quests that the quest window can show.
struct IQuestData : ResponseData {
  std::shared_ptr<TermData> Term;
  int32_t Step = 0, Total = 0;  // current step and number of steps; calculated by the screen
  std::string AnnounceLpCode;   // code of the landing page that explains the quest
  DataList<PresentchanceData> PresentList;

  virtual DataList<EventData> GetList() const = 0;
  virtual void SetList(DataList<EventData> list) = 0;
};
struct StepQuestData : IQuestData {
  DataList<EventData> List;

  DataList<EventData> GetList() const override { return List; }
  void SetList(DataList<EventData> list) override { List = std::move(list); }
};

// ---- all quests

/// Quest of the main story.
struct InformationBaseData : StepQuestData {
  std::string AreaCategory, QuestId, Questnumber, Thumbnail;
  bool Disabled = false, IsCleared = false, IsNew = false;

  void Describe(auto& field) {
    FIELDS(field, AreaCategory, QuestId, Questnumber, Thumbnail, Disabled, IsCleared, IsNew, AnnounceLpCode, List,
           PresentList);
  }
};

struct InformationEventRankingData : ResponseData {
  std::string State;  // "prepare", "running", "aggregate", "result" or "expired"
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, State, Term); }
};
struct InformationEventData : StepQuestData {
  std::string AreaCategory, EventId, Title, Status;
  bool Disabled = false, IsLocked = false, IsNew = false, IsCleared = false;
  int64_t ClearTime = 0;
  std::shared_ptr<InformationEventRankingData> Ranking;

  void Describe(auto& field) {
    FIELDS(field, AreaCategory, EventId, Title, Status, Disabled, IsLocked, IsNew, IsCleared, ClearTime, List, Term,
           AnnounceLpCode, PresentList, Ranking);
  }
};

/// Quest of a past event that the player has reopened.
struct InformationArchiveData : StepQuestData {
  std::string AreaCategory, EventId, QuestId;
  bool Disabled = false, IsNew = false;

  void Describe(auto& field) {
    FIELDS(field, AreaCategory, EventId, QuestId, Disabled, IsNew, List, Term, AnnounceLpCode);
  }
};

/// Spot quests: small tasks beside the story, which can be limited in time.
struct SpotQuestData : EventData {
  std::string Type;
  std::shared_ptr<TermData> Term;
  int32_t Limit = 0;
  std::vector<std::string> Flags;
  bool IsNew = false;

  void Describe(auto& field) {
    EventData::Describe(field);
    FIELDS(field, Type, Term, Limit, Flags, IsNew);
  }
};
struct InformationSpotData : IQuestData {
  bool Disabled = false, IsNew = false;
  DataList<SpotQuestData> List;

  void Describe(auto& field) { FIELDS(field, Disabled, IsNew, List); }
  DataList<EventData> GetList() const override { return {List.begin(), List.end()}; }
  void SetList(DataList<EventData>) override {}  // spot quests keep their own list
};

struct InformationMiniEventData : ResponseData {
  std::string QuestId, Thumbnail;
  std::shared_ptr<TermData> Term;
  bool Disabled = false, IsNew = false;

  void Describe(auto& field) { FIELDS(field, QuestId, Thumbnail, Term, Disabled, IsNew); }
};

struct InformationProfileEventLastCompleteData : Record {
  std::string Code;
  double Time = 0;

  void Describe(auto& field) { FIELDS(field, Code, Time); }
};
struct InformationProfileEventData : Record {
  std::shared_ptr<InformationProfileEventLastCompleteData> LastComplete;

  void Describe(auto& field) { FIELDS(field, LastComplete); }
};
struct InformationProfileData : Record {
  std::shared_ptr<InformationProfileEventData> Event;

  void Describe(auto& field) { FIELDS(field, Event); }
};

struct InformationGetData : ResponseData {
  std::shared_ptr<InformationNewsData> News;
  std::shared_ptr<InformationBaseData> Base;
  std::shared_ptr<InformationEventData> Event;
  std::shared_ptr<InformationMiniEventData> MiniEvent;
  std::shared_ptr<InformationArchiveData> Archive;
  std::shared_ptr<InformationSpotData> Spot;
  std::shared_ptr<InformationProfileData> Profile;

  void Describe(auto& field) { FIELDS(field, News, Base, Event, MiniEvent, Archive, Spot, Profile); }
};
struct InformationGetCommand : Command<"information.get", InformationGetData> {};

struct InformationSpotGetData : ResponseData {
  std::shared_ptr<InformationSpotData> Spot;

  void Describe(auto& field) { FIELDS(field, Spot); }
};
struct InformationSpotGetCommand : Command<"information.spot.get", InformationSpotGetData> {};

// ---- single quests

struct PresentData : Record {
  std::string Type;
  std::shared_ptr<TermData> Term;
  int32_t Stock = 0;  // remaining rewards
  DataList<QuestRewardData> Rewards;

  void Describe(auto& field) { FIELDS(field, Type, Term, Stock, Rewards); }
};
struct InformationEventGetData : ResponseData {
  std::string AnnounceLpCode, EventId;
  std::shared_ptr<TermData> Term;
  DataList<EventData> List;
  std::shared_ptr<PresentData> Present;
  int32_t Step = 0, Total = 0;  // current step and number of steps; calculated by the screen

  void Describe(auto& field) { FIELDS(field, AnnounceLpCode, EventId, Term, List, Present); }
};
struct InformationEventGetCommand : Command<"informationevent.get", InformationEventGetData> {
  std::string EventId;

  void Describe(auto& field) { FIELDS(field, EventId); }
};
struct InformationBaseGetData : InformationEventGetData {};
struct InformationBaseGetCommand : Command<"informationbase.get", InformationBaseGetData> {};

struct PresentchanceListData : ResponseData {
  DataList<PresentchanceData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct PresentchanceListCommand : Command<"presentchance.list", PresentchanceListData> {
  std::optional<std::string> EventId;

  void Describe(auto& field) { FIELDS(field, EventId); }
};

// ---- completed quests

struct QuestHistoryItemData : ResponseData {
  std::string Code;
  double Time = 0;
  std::string Title, Thumbnail, IconText, Label, Questnumber;
  DataList<QuestRewardData> Rewards;
  int32_t Step = 0, Total = 0;

  void Describe(auto& field) {
    FIELDS(field, Code, Time, Title, Thumbnail, IconText, Label, Questnumber, Rewards, Step, Total);
  }
};
struct QuestHistoryListData : ResponseData {
  DataList<QuestHistoryItemData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct QuestHistoryListCommand : Command<"quest.history.list", QuestHistoryListData> {};

}  // namespace Halvo

COMPILED_RECORD(Halvo::EventData)
COMPILED_RECORD(Halvo::InformationGetData)
