#pragma once
#include "game/protocol/commands/Profile.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// Data that the server has sent for the open profile. Everything except ProfileData is requested only once.
struct ProfileModel {
  std::shared_ptr<UserProfileData> ProfileData;
  std::string Via;  // scene that opened only the share card
  std::shared_ptr<ShareGetData> ProfileShareData;
  std::shared_ptr<UserActionListData> ActionListData;
  std::shared_ptr<UserReactionGetData> ReactionData;

  bool AnyChangeReactionGetData(const UserReactionGetData& data) const {
    return AnyChangeReactionData(ReactionData->Welcome, data.Welcome) ||
           AnyChangeReactionData(ReactionData->Thanks, data.Thanks) ||
           AnyChangeReactionData(ReactionData->Waiting, data.Waiting) ||
           AnyChangeReactionData(ReactionData->Word, data.Word);
  }

 private:
  using Reaction = std::shared_ptr<UserReactionData>;
  /// Returns whether two phrases differ. Null counts as one without text.
  static bool AnyChangeReactionData(const Reaction& a, const Reaction& b) {
    const UserReactionData none, &one = a ? *a : none, &other = b ? *b : none;
    return one.Message != other.Message || one.Bubble != other.Bubble || one.Action != other.Action;
  }
};

}  // namespace Halvo
