#include "engine/scene/Kinds.h"

namespace Engine {

Kinds& Kinds::All() {
  static Kinds kinds;
  return kinds;
}

void Kinds::Put(Entry entry) {
  const Entry& kept = *_entries.emplace_back(std::make_unique<const Entry>(std::move(entry)));
  _byName[kept.name] = &kept;
  _byKind[kept.kind] = &kept;
}

const Kinds::Entry* Kinds::Find(std::string_view name) const {
  const auto found = _byName.find(name);
  return found == _byName.end() ? nullptr : found->second;
}

const Kinds::Entry* Kinds::Of(const Component& component) const {
  const auto found = _byKind.find(&component.GetKind());
  return found == _byKind.end() ? nullptr : found->second;
}

}  // namespace Engine
