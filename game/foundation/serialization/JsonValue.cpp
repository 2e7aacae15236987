#include "game/foundation/serialization/JsonValue.h"

#include <fmt/format.h>
#include <strings.h>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"

namespace TobuKit::Serialization {

static Json From(const Engine::Json& from) {
  using enum Engine::Json::Kind;
  switch (from.GetKind()) {
    case None: return {};
    case Bool: return from.Bool();
    case Integer: return from.Integer();
    case Real: return from.Number();
    case Text: return std::string(from.Text());
    case List: {
      Json::List list;
      for (const Engine::Json& element : from.List()) list.push_back(From(element));
      return list;
    }
    case Map: {
      Json::Map map;
      for (const auto& [key, value] : from.Map()) map[key] = From(value);
      return map;
    }
  }
  return {};
}

static const Json NULL_VALUE;

void ReadJson(const Engine::Json& from, Json& to) { to = From(from); }

void WriteJson(Engine::JsonWriter& to, const Json& value) {
  struct {
    Engine::JsonWriter& to;
    void operator()(std::monostate) { to.Null(); }
    void operator()(bool value) { to.Bool(value); }
    void operator()(int64_t value) { to.Integer(value); }
    void operator()(double value) { to.Number(value); }
    void operator()(const std::string& value) { to.Text(value); }
    void operator()(const Json::List& list) {
      to.BeginList();
      for (const Json& element : list) WriteJson(to, element);
      to.EndList();
    }
    void operator()(const Json::Map& map) {
      to.BeginMap();
      for (const auto& [key, value] : map) {
        to.Key(key);
        WriteJson(to, value);
      }
      to.EndMap();
    }
  } writer{to};
  std::visit(writer, value.Data);
}

Json::Json(float value) {
  Engine::JsonWriter writer;
  writer.Number(value);
  Data = Engine::ParseNumber<double>(writer.Written()).value_or(value);
}

Json Json::Deserialize(std::string text) {
  const Engine::JsonRef json = Engine::Json::Parse(std::move(text));
  return json ? From(*json) : Json();
}

size_t Json::Count() const {
  if (const List* list = std::get_if<List>(&Data)) return list->size();
  const Map* map = std::get_if<Map>(&Data);
  return map ? map->size() : 0;
}

const Json* Json::TryGetValue(std::string_view key) const {
  const Map* map = std::get_if<Map>(&Data);
  return map ? map->Find(key) : nullptr;
}

const Json& Json::operator[](std::string_view key) const& {
  if (!std::holds_alternative<Map>(Data)) Refuse("Object isn't IDictionary: ");
  const Json* value = TryGetValue(key);
  return value ? *value : NULL_VALUE;
}

const Json& Json::operator[](size_t place) const& {
  const List* list = std::get_if<List>(&Data);
  if (!list) Refuse("Object isn't IList: ");
  return list->at(place);
}

void Json::Set(std::string_view key, Json value) {
  Map* map = std::get_if<Map>(&Data);
  if (!map) Refuse("Object isn't IDictionary: ");
  (*map)[key] = std::move(value);
}

void Json::Set(size_t place, Json value) {
  List* list = std::get_if<List>(&Data);
  if (!list) Refuse("Object isn't IList: ");
  list->at(place) = std::move(value);
}

void Json::Add(Json value) {
  List* list = std::get_if<List>(&Data);
  if (!list) Refuse("Object type cannot add value: ");
  list->push_back(std::move(value));
}

void Json::Add(std::string_view key, Json value) {
  if (!std::holds_alternative<Map>(Data)) Refuse("Object type cannot add value: ");
  if (ContainsKey(key)) throw Engine::JsonError(fmt::format("[Json] There is a value already at {}", key));
  Set(key, std::move(value));
}

void Json::Remove(const Json& value) {
  if (List* list = std::get_if<List>(&Data)) {
    const auto place = std::ranges::find(*list, value);
    if (place != list->end()) list->erase(place);
  } else if (Map* map = std::get_if<Map>(&Data)) {
    map->Remove(value.As<std::string>());
  } else {
    Refuse("Object type cannot remove value: ");
  }
}

void Json::Clear() {
  if (List* list = std::get_if<List>(&Data)) list->clear();
  else if (Map* map = std::get_if<Map>(&Data)) map->clear();
  else Refuse("Object type cannot clear values: ");
}

void Json::Refuse(std::string_view what) const {
  static constexpr const char* KINDS[] = {"nothing", "bool", "integer", "real", "text", "list", "map"};
  throw Engine::JsonError(fmt::format("[Json] {}{}", what, KINDS[Data.index()]));
}

bool Json::EqualsIgnoringCase(std::string_view word) const {
  const std::string* text = std::get_if<std::string>(&Data);
  const std::string_view own = text ? Engine::Strings::Trim(*text) : "";
  return own.size() == word.size() && strncasecmp(own.data(), word.data(), word.size()) == 0;
}

void Json::To(bool& value) const {
  const bool isText = std::holds_alternative<std::string>(Data);
  value = isText ? EqualsIgnoringCase("true") : As<double>() != 0;
  if (isText && !value && !EqualsIgnoringCase("false")) Refuse("Not a bool: ");
}

void Json::To(double& value) const {
  struct {
    const Json& json;
    double operator()(const std::string& text) {
      if (const auto number = Engine::ParseNumber<double>(Engine::Strings::Trim(text))) return *number;
      json.Refuse("Not a number: ");
    }
    double operator()(const List&) { json.Refuse("Not a number: "); }
    double operator()(const Map&) { return 0; }
    double operator()(std::monostate) { return 0; }
    double operator()(bool truth) { return truth; }
    double operator()(int64_t integer) { return double(integer); }
    double operator()(double real) { return real; }
  } reader{*this};
  value = std::visit(reader, Data);
}

int64_t Json::ToInteger() const {
  if (const int64_t* integer = std::get_if<int64_t>(&Data)) return *integer;
  if (const std::string* text = std::get_if<std::string>(&Data)) {
    if (const auto number = Engine::ParseNumber<int64_t>(Engine::Strings::Trim(*text))) return *number;
    Refuse("Not an integer: ");
  }
  const double number = std::nearbyint(As<double>());
  if (!(std::abs(number) < 0x1p63)) Refuse("Number out of range: ");
  return int64_t(number);
}

void Json::To(std::string& value) const {
  struct {
    const Json& json;
    std::string operator()(std::monostate) { return {}; }
    std::string operator()(bool truth) { return truth ? "True" : "False"; }
    std::string operator()(int64_t integer) { return std::to_string(integer); }
    std::string operator()(double real) { return fmt::format("{:.15G}", real); }
    std::string operator()(const std::string& text) { return text; }
    std::string operator()(const List&) { return {}; }
    std::string operator()(const Map&) { json.Refuse("Not a text: "); }
  } reader{*this};
  value = std::visit(reader, Data);
}

}  // namespace TobuKit::Serialization
