#pragma once
#include <stdexcept>

#include "engine/data/JsonSerialization.h"

namespace Sandbox {

/// The answer to a command that cannot be done. The text is the key of the message that the player reads.
struct Refused : std::runtime_error {
  using runtime_error::runtime_error;
};

/// A number that a client sent, as the value of an enum.
template <Engine::NamedEnum T> T Known(int32_t number) {
  const auto value = Engine::EnumFromNumber<T>(number);
  if (!value) throw Refused("badRequest");
  return *value;
}

}  // namespace Sandbox
