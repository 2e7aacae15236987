#pragma once
#include <stdexcept>

namespace Engine {

/// Exception with its own way to be reported if nobody catches it, such as a message to the player instead of a log
/// entry.
struct SelfReportingError : std::runtime_error {
  using runtime_error::runtime_error;
  virtual void Report() const = 0;
};

}  // namespace Engine
