#include "engine/scene/MethodTable.h"

#include "engine/base/Format.h"

namespace Engine {

static constexpr std::array KINDS{"none",   "bool",   "integer",  "real", "text", "vector",        "vector",
                                  "record", "object", "callback", "list", "map",  "something else"};

void CallValue::ThrowTypeError(const std::string& expected) const {
  throw CallError("expected " + expected + ", got " + KINDS[_held.index()]);
}

std::string CallValue::Text() const {
  if (auto* value = GetIf<bool>()) return *value ? "True" : "False";
  if (auto* value = GetIf<int64_t>()) return std::to_string(*value);
  if (auto* value = GetIf<double>()) return Format::Shortest(*value);
  if (auto* value = GetIf<std::string>()) return *value;
  if (auto* value = GetIf<Vec2>()) return Format::Text(*value);
  if (auto* value = GetIf<Vec3>()) return Format::Text(*value);
  return IsNull() ? "" : KINDS[_held.index()];
}

void MethodTable::Put(std::string_view name, Method::Form form) {
  auto& [key, method] = *_table.try_emplace(std::string(name)).first;
  method._name = key;
  std::erase_if(method._forms,
                [&](auto& other) { return other.takes == form.takes; });  // replaces the method of the base class
  method._forms.push_back(std::move(form));
}

}  // namespace Engine
