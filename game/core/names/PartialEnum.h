#pragma once
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Log.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Enumeration of strings that can gain values at run time. Each value is a single object that is never destroyed, so
/// values are compared by address.
///
/// A derived class lists the names and strings of its known values in DECLARED and has an accessor for each.
template <class T> class PartialEnum {
 public:
  using Declaration = std::pair<std::string_view, std::string_view>;  // name and string value

  PartialEnum() = default;
  PartialEnum(const PartialEnum&) = delete;
  bool operator==(const PartialEnum& other) const { return this == &other; }
  const std::string& ToString() const { return _id; }

  /// Returns the value for this string. Creates it if it isn't declared.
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
