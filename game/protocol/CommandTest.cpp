#include "game/protocol/CommandTest.h"

#include <set>

#include "engine/base/Log.h"

namespace Halvo {
namespace {

using Parsed = TobuKit::Serialization::Json;

const Parsed::List& MalformedValues() {
  static const Parsed::List malformed{Parsed(),
                                      true,
                                      "12",
                                      -3e300,
                                      std::string(5000, 'x'),
                                      Parsed(Parsed::List()),
                                      Parsed(Parsed::List{Parsed(), "a"}),
                                      Parsed(Parsed::Map{{"a", Parsed::List{1}}})};
  return malformed;
}

void FindKeys(const Parsed& in, std::set<std::string>& keys) {
  if (auto* const map = std::get_if<Parsed::Map>(&in.Data)) {
    for (auto& [key, value] : *map) {
      keys.insert(key);
      FindKeys(value, keys);
    }
  } else if (auto* const list = std::get_if<Parsed::List>(&in.Data)) {
    for (auto& value : *list) FindKeys(value, keys);
  }
}

/// Replaces the values of a key, on all levels.
void Corrupt(Parsed& good, const std::string& key, const Parsed& malformed) {
  if (auto* const map = std::get_if<Parsed::Map>(&good.Data)) {
    for (auto& [name, value] : *map) {
      if (name == key) value = malformed;
      else Corrupt(value, key, malformed);
    }
  } else if (auto* const list = std::get_if<Parsed::List>(&good.Data)) {
    for (auto& value : *list) Corrupt(value, key, malformed);
  }
}

}  // namespace

void ForEachMalformed(const std::string& good, const std::function<void(const Json&)>& read) {
  Engine::Log::SetConsole(false);
  const auto check = [&](const Parsed& value) {
    const std::string text = value.ToString();
    try {
      read(*Json::Parse(text));
    } catch (const JsonError&) {         // thrown where the server rejects a command
    } catch (const JsonMappingError&) {  // thrown where the client rejects an answer
    } catch (const std::exception& e) {
      ADD_FAILURE() << e.what() << " for " << text.substr(0, 300);
    }
  };
  const Parsed whole = Parsed::Deserialize(good);
  std::set<std::string> keys;
  FindKeys(whole, keys);
  for (const Parsed& malformed : MalformedValues()) {
    check(malformed);
    for (auto& key : keys) {
      Parsed corrupted = whole;
      Corrupt(corrupted, key, malformed);
      check(corrupted);
    }
  }
  Engine::Log::SetConsole(true);
}

}  // namespace Halvo
