#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace Engine {

/// Two things that are found by their name have the same one, so the second would be taken for the first. Thrown while
/// the program starts, which ends it.
struct DuplicateNameError : std::logic_error {
  DuplicateNameError(const std::string& things, std::string_view name, const std::string& first,
                     const std::string& second)
      : logic_error("two " + things + " are called \"" + std::string(name) + "\": " + first + " and " + second) {}
};

}  // namespace Engine
