#pragma once
#include <typeinfo>

#include "engine/data/JsonSerialization.h"
#include "engine/scene/Node.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Converts described records to bytes that also contain the name of the record's type.
class BinaryUtility {
 public:
  template <class T> static Bytes Serialize(const T& record) { return Head<T>() + ToJson(record); }
  /// Returns none if the bytes contain another type or are damaged.
  template <class T> static std::optional<T> Deserialize(std::string_view bytes) {
    const std::string head = Head<T>();
    if (!bytes.starts_with(head)) return std::nullopt;
    try {
      return FromJson<T>(std::string(bytes.substr(head.size())));
    } catch (const JsonError&) {
      return std::nullopt;
    }
  }

 private:
  template <class T> static std::string Head() { return TypeName(typeid(T)) + "\n"; }
};

}  // namespace Halvo
