#pragma once
// Commands for features that the server switches on in clients, and for log entries that clients send for statistics.
#include "game/core/records/ResponseData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct FrontSettingEnableData : ResponseData {
  bool Enable = false;

  void Describe(auto& field) { FIELDS(field, Enable); }
};
struct FrontSettingData : ResponseData {
  std::shared_ptr<FrontSettingEnableData> UseIosReview, UseAndroidReview, UseCommunication;

  void Describe(auto& field) {
    field("ios_review", UseIosReview);
    field("android_review", UseAndroidReview);
    field("communication", UseCommunication);
  }
};
struct FrontSettingCommand : Command<"front.setting.get", FrontSettingData> {
  std::vector<std::string> Params;  // keys of the requested settings

  void Describe(auto& field) { FIELDS(field, Params); }
};

struct FrontLogCommand : Command<"front.log"> {
  // If the server doesn't learn that a film has ended, it starts that film again.
  static constexpr bool MUST_ARRIVE = true;

  struct CinemaData {
    std::string Code;
    std::optional<int32_t> Step;

    bool operator==(const CinemaData&) const = default;
    void Describe(auto& field) {
      FIELDS(field, Code);
      field("step", Step, OmitEmpty);
    }
  };
  std::optional<std::string> Type;
  std::optional<CinemaData> Data;

  /// Logs that a cut-scene has started, ended or been skipped. `type`: "start_movie", "complete_movie" or "skip_movie".
  /// `step` is only sent for skipped scenes.
  static FrontLogCommand Cinema(std::string type, std::string code, int32_t step = 0) {
    const bool skipped = type == "skip_movie";
    return {.Type = std::move(type), .Data = CinemaData{std::move(code), skipped ? std::optional(step) : std::nullopt}};
  }
  void Describe(auto& field) {
    FIELDS(field, Type);
    field("data", Data, OmitEmpty);
  }
};

}  // namespace Halvo
