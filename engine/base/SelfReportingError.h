#pragma once
#include <stdexcept>

namespace Engine {

/// One that knows whom to tell when nobody handles it, in place of a line in the log.
struct SelfReportingError : std::runtime_error {
  using runtime_error::runtime_error;
  virtual void Report() const = 0;
};

}  // namespace Engine
