#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace Engine {

/// Thrown at program start when two things are registered under the same name. It ends the program, since a lookup
/// would find the wrong one.
struct DuplicateNameError : std::logic_error {
  DuplicateNameError(const std::string& things, std::string_view name, const std::string& first,
                     const std::string& second)
      : logic_error("two " + things + " are called \"" + std::string(name) + "\": " + first + " and " + second) {}
};

}  // namespace Engine
