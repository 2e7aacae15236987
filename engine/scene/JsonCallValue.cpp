#include "engine/scene/JsonCallValue.h"

namespace Engine {

void ReadJson(const Json& from, CallValue& to) {
  switch (from.GetKind()) {
    case Json::Kind::None: to = CallValue(); break;
    case Json::Kind::Bool: to = from.Bool(); break;
    case Json::Kind::Integer: to = from.Integer(); break;
    case Json::Kind::Real: to = from.Number(); break;
    case Json::Kind::Text: to = std::string(from.Text()); break;
    case Json::Kind::List: {
      CallValue::List list(from.List().size());
      for (size_t i = 0; i < list.size(); ++i) ReadJson(from[i], list[i]);
      to = std::move(list);
      break;
    }
    case Json::Kind::Map: {
      CallValue::Map map;
      for (auto& [key, value] : from.Map()) ReadJson(value, map[key]);
      to = std::move(map);
      break;
    }
  }
}

void WriteCallValue(JsonWriter& to, const CallValue& value) {
  const auto numbers = [&](std::initializer_list<float> all) {
    to.BeginList();
    for (const float one : all) to.Number(one);
    to.EndList();
  };
  if (value.IsNull()) to.Null();
  else if (auto* flag = value.GetIf<bool>()) to.Bool(*flag);
  else if (auto* whole = value.GetIf<int64_t>()) to.Integer(*whole);
  else if (auto* real = value.GetIf<double>()) to.Number(*real);
  else if (auto* text = value.GetIf<std::string>()) to.Text(*text);
  else if (auto* flat = value.GetIf<Vec2>()) numbers({flat->x, flat->y});
  else if (auto* deep = value.GetIf<Vec3>()) numbers({deep->x, deep->y, deep->z});
  else if (auto* list = value.GetIf<std::shared_ptr<const CallValue::List>>()) {
    to.BeginList();
    for (auto& element : **list) WriteCallValue(to, element);
    to.EndList();
  } else if (auto* map = value.GetIf<std::shared_ptr<const CallValue::Map>>()) {
    to.BeginMap();
    for (auto& [key, element] : **map) {
      to.Key(key);
      WriteCallValue(to, element);
    }
    to.EndMap();
  } else {
    value.ThrowTypeError("a value that JSON can express");
  }
}

}  // namespace Engine
