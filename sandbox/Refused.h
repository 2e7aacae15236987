#pragma once
#include <stdexcept>

#include "engine/data/JsonSerialization.h"

namespace Sandbox {

/// Thrown to refuse a command. The text is the key of the message that the player reads.
struct Refused : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Converts a number from a client into an enum value, or refuses the command.
template <Engine::NamedEnum T> T Known(int32_t number) {
  const auto value = Engine::EnumFromNumber<T>(number);
  if (!value) throw Refused("badRequest");
  return *value;
}

}  // namespace Sandbox
