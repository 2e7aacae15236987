#include "game/protocol/CommandTest.h"

#include <set>

#include "engine/base/Log.h"

namespace Halvo {
namespace {

using Parsed = TobuKit::Serialization::Json;

const Parsed::List& Odd() {
  static const Parsed::List odd{Parsed(),
                                true,
                                "12",
                                -3e300,
                                std::string(5000, 'x'),
                                Parsed(Parsed::List()),
                                Parsed(Parsed::List{Parsed(), "a"}),
                                Parsed(Parsed::Map{{"a", Parsed::List{1}}})};
  return odd;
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
void Spoil(Parsed& good, const std::string& key, const Parsed& odd) {
  if (auto* const map = std::get_if<Parsed::Map>(&good.Data)) {
    for (auto& [name, value] : *map) {
      if (name == key) value = odd;
      else Spoil(value, key, odd);
    }
  } else if (auto* const list = std::get_if<Parsed::List>(&good.Data)) {
    for (auto& value : *list) Spoil(value, key, odd);
  }
}

}  // namespace

void ForEachMalformed(const std::string& good, const std::function<void(const Json&)>& read) {
  Engine::Log::SetConsole(false);
  const auto tryOut = [&](const Parsed& value) {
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
  for (const Parsed& odd : Odd()) {
    tryOut(odd);
    for (auto& key : keys) {
      Parsed spoilt = whole;
      Spoil(spoilt, key, odd);
      tryOut(spoilt);
    }
  }
  Engine::Log::SetConsole(true);
}

}  // namespace Halvo
