#include "game/protocol/CommandTest.h"

#include <set>

#include "engine/base/Log.h"

namespace Halvo {
namespace {

using Value = TobuKit::Serialization::Json;

const Value::List& Odd() {
  static const Value::List odd{
      Value(), true, "12", -3e300, std::string(5000, 'x'), Value(Value::List()), Value(Value::List{Value(), "a"}),
      Value(Value::Map{{"a", Value::List{1}}})};
  return odd;
}

void FindKeys(const Value& in, std::set<std::string>& keys) {
  if (auto* const map = std::get_if<Value::Map>(&in.Data)) {
    for (auto& [key, value] : *map) {
      keys.insert(key);
      FindKeys(value, keys);
    }
  } else if (auto* const list = std::get_if<Value::List>(&in.Data)) {
    for (auto& value : *list) FindKeys(value, keys);
  }
}

/// Another value for a key, wherever it stands.
void Spoil(Value& good, const std::string& key, const Value& odd) {
  if (auto* const map = std::get_if<Value::Map>(&good.Data)) {
    for (auto& [name, value] : *map) {
      if (name == key) value = odd;
      else Spoil(value, key, odd);
    }
  } else if (auto* const list = std::get_if<Value::List>(&good.Data)) {
    for (auto& value : *list) Spoil(value, key, odd);
  }
}

}  // namespace

void ForOddAnswers(const std::string& good, const std::function<void(const Json&)>& read) {
  Engine::Log::SetConsole(false);
  const auto tryOut = [&](const Value& value) {
    const std::string text = value.ToString();
    try {
      read(*Json::Parse(text));
    } catch (const JsonError&) {         // the server refuses the command
    } catch (const JsonMappingError&) {  // the client fails it
    } catch (const std::exception& e) {
      ADD_FAILURE() << e.what() << " for " << text.substr(0, 300);
    }
  };
  const Value whole = Value::Deserialize(good);
  std::set<std::string> keys;
  FindKeys(whole, keys);
  for (const Value& odd : Odd()) {
    tryOut(odd);
    for (auto& key : keys) {
      Value spoilt = whole;
      Spoil(spoilt, key, odd);
      tryOut(spoilt);
    }
  }
  Engine::Log::SetConsole(true);
}

}  // namespace Halvo
