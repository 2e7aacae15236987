#pragma once
// Commands for the harvest boost, during which plants yield more. Times are in milliseconds.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct AbundanceStatusData : AbundanceData {};
struct AbundanceStatusCommand : Command<"abundance.status", AbundanceStatusData> {};

struct AbundanceStartData : AbundanceData {};
struct AbundanceStartCommand : Command<"abundance.start", AbundanceStartData> {};

/// Event that makes harvest boosts last longer. Also sent as a push.
struct AbundanceDetailEventData : IResponse {
  double EffectTime = 0;  // additional duration
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, EffectTime, Term); }
};
struct AbundanceDetailData : AbundanceData {
  double BaseTime = 0;
  std::shared_ptr<AbundanceDetailEventData> Event;

  void Describe(auto& field) {
    AbundanceData::Describe(field);
    FIELDS(field, BaseTime, Event);
  }
};
struct AbundanceDetailCommand : Command<"abundance.detail", AbundanceDetailData> {};

}  // namespace Halvo
