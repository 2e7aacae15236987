#pragma once
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/PlayerStatusData.h"

namespace Halvo {

/// Subscription to data that the root model publishes. The callback is called at once with the current data, and then
/// after each change.
struct BindingCommand {
  std::string Id;   // name of the data
  std::string Key;  // chosen by the subscriber; a second subscription to the same data with the same key is ignored
  Callback<void(const std::shared_ptr<IBindableData>&)> Action;
  Callback<bool()> IsSubscriberDestroyed;  // returns whether the subscriber has been destroyed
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
