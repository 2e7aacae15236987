#pragma once
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/PlayerStatusData.h"

namespace Halvo {

/// A wish to hear of data that the root model publishes: at once what there is, then each change.
struct BindingCommand {
  std::string Id;   // which data
  std::string Key;  // the subscriber's own; the same one is heard only once
  Callback<void(const std::shared_ptr<IBindableData>&)> Action;
  Callback<bool()> IsSubscriberDestroyed;  // whether the subscriber is no longer there
};

template <class T, Literal ID> struct BindingTo : BindingCommand {
  BindingTo(std::string key, Callback<void(const std::shared_ptr<T>&)> action)
      : BindingCommand{
            ID.Text, std::move(key),
            [action](const std::shared_ptr<IBindableData>& data) { action(std::static_pointer_cast<T>(data)); },
            [action] { return action.Deaf(); }} {}
};
using AvatarBindingCommand = BindingTo<AvatarData, "AvatarData">;
using StaminaBindingCommand = BindingTo<StaminaData, "StaminaData">;
using UserStatusBindingCommand = BindingTo<UserStatusData, "UserStatusData">;

}  // namespace Halvo
