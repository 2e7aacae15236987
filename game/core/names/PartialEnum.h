#pragma once
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Log.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// An enumeration of texts that may grow while the game runs. Each value is one object for good, so values are compared
/// by their address.
///
/// A class lists the names and texts of its well-known values in DECLARED and has an accessor for each.
template <class T> class PartialEnum {
 public:
  using Declaration = std::pair<std::string_view, std::string_view>;  // name, text

  PartialEnum() = default;
  PartialEnum(const PartialEnum&) = delete;
  bool operator==(const PartialEnum& other) const { return this == &other; }
  const std::string& ToString() const { return _id; }

  /// A text that no declared value has gets a value of its own.
  static T& Parse(std::string_view id) { return GetValue(id); }

  static bool IsDefined(std::string_view name) {
    for (auto& [declared, id] : T::DECLARED) {
      Engine::Log::Info(declared);
      if (declared == name) return true;
    }
    return false;
  }
  static std::vector<std::string> GetNames() {
    std::vector<std::string> names;
    for (auto& [name, id] : T::DECLARED) names.emplace_back(name);
    return names;
  }
  static std::vector<T*> GetValues() {
    std::vector<T*> values;
    for (auto& [name, id] : T::DECLARED) values.push_back(&GetValue(id));
    return values;
  }

 protected:
  static T& GetValue(std::string_view id) {
    static std::map<std::string, T, std::less<>> values;
    const auto found = values.find(id);
    if (found != values.end()) return found->second;
    T& value = values[std::string(id)];
    static_cast<PartialEnum&>(value)._id = id;
    return value;
  }

 private:
  std::string _id;
};

}  // namespace Halvo
