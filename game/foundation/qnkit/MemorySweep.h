#pragma once
// Frees the memory of objects that are still referenced.
#include <chrono>

#include "engine/data/JsonSerialization.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

namespace PrimitiveTypeChecker {
/// Whether a type holds no other objects: numbers, texts, enums, times, and optionals of these.
template <class T> constexpr bool IS_PRIMITIVE =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string>;
template <class R, class P> constexpr bool IS_PRIMITIVE<std::chrono::duration<R, P>> = true;
template <class C, class D> constexpr bool IS_PRIMITIVE<std::chrono::time_point<C, D>> = true;
template <class T> constexpr bool IS_PRIMITIVE<std::optional<T>> = IS_PRIMITIVE<T>;
}  // namespace PrimitiveTypeChecker

namespace MemorySweepExtension {

/// Empties a container. Resets the elements of an array, which can't be emptied.
template <class Collection> void ClearOrFillDefault(Collection& collection) {
  if constexpr (requires { collection.clear(); }) collection.clear();
  else
    std::fill(std::begin(collection), std::end(collection), std::remove_cvref_t<decltype(*std::begin(collection))>());
}
template <class Collection> void ClearOrFillNull(Collection& collection) { ClearOrFillDefault(collection); }

/// Destroys components at the end of the frame, or with `wholeObjects` their nodes.
template <class Collection> void DestroyComponents(Collection& components, bool wholeObjects) {
  for (auto& component : components) {
    if (wholeObjects) ComponentExtend::DestroyObjectByComponent(component);
    else if (component) component->Destroy();
  }
  ClearOrFillNull(components);
}

/// Resets all described fields except primitive ones.
template <Engine::Described T> void DisposeNonPrimitiveTypeFieldAndProperty(T& object) {
  const auto dispose = [](std::string_view, auto& field, const auto&...) {
    using Field = std::remove_reference_t<decltype(field)>;
    if constexpr (!PrimitiveTypeChecker::IS_PRIMITIVE<Field>) field = Field();
  };
  object.Describe(dispose);
}

}  // namespace MemorySweepExtension
}  // namespace QNKit
