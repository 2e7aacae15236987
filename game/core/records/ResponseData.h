#pragma once
#include "engine/data/JsonSerialization.h"
#include "game/core/records/FieldNames.h"
#include "game/core/services/JsonUtility.h"

namespace Halvo {

struct AbundanceData;
struct PresentchanceData;
struct QuestAddData;
struct QuestCompleteData;
struct QuestProceedData;
struct UserLevelupData;
struct UserStaminaUpdateData;

template <class T> using DataList = std::vector<std::shared_ptr<T>>;

/// Base of everything that the callback of a command can receive.
struct IResponse : Record {};

/// Lists that the server can add to any reply, such as quest progress and level-ups.
struct ReplyLists {
  DataList<QuestAddData> QuestAdd;
  DataList<QuestProceedData> QuestProceed;
  DataList<QuestCompleteData> QuestComplete;
  std::shared_ptr<AbundanceData> Abundance;
  DataList<PresentchanceData> PresentchanceComplete;
  DataList<UserStaminaUpdateData> UserStaminaUpdate;
  DataList<UserLevelupData> UserLevelup;

  void Describe(auto& field) {
    field("quest.add", QuestAdd, OmitEmpty);
    field("quest.proceed", QuestProceed, OmitEmpty);
    field("quest.complete", QuestComplete, OmitEmpty);
    field("abundance", Abundance, OmitEmpty);
    field("presentchance.complete", PresentchanceComplete, OmitEmpty);
    field("user.stamina.update", UserStaminaUpdate, OmitEmpty);
    field("user.levelup", UserLevelup, OmitEmpty);
  }
};

/// Base of nearly all replies and pushes, and of the records in them.
struct ResponseData : IResponse {
  /// Null if the reply contains no such lists, and in nested records.
  std::shared_ptr<const ReplyLists> Lists;
  void ReadLists(const Json& reply);
};

}  // namespace Halvo

/// Declares that the JSON functions of a record from the server are compiled once, where COMPILE_RECORD names it.
#define COMPILED_RECORD(type) \
  COMPILED_JSON(type)         \
  extern template void Halvo::FillRecord(const Engine::Json&, type&);
#define COMPILE_RECORD(type) \
  COMPILE_JSON(type)         \
  template void Halvo::FillRecord(const Engine::Json&, type&);
COMPILED_RECORD(Halvo::ReplyLists)
