#pragma once
#include <stdexcept>

namespace Sandbox {

/// The answer to a command that cannot be done. The text is the key of the message that the player reads.
struct Refused : std::runtime_error {
  using runtime_error::runtime_error;
};

}  // namespace Sandbox
