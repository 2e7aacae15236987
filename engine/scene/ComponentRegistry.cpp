#include "engine/base/DuplicateNameError.h"
#include "engine/scene/Layout.h"

namespace Engine {

/// Makes templates available as assets, so that components can have fields for them.
static std::shared_ptr<Template> FindTemplate(const std::string& name) {
  if (!Resources::Read("layouts/" + name + ".xml")) return nullptr;
  return std::const_pointer_cast<Template>(Template::Load(name));
}

ComponentRegistry& ComponentRegistry::Instance() {
  static ComponentRegistry registry;
  static const bool KNOWN = (Resources::Register<Template>("template", FindTemplate), true);
  (void)KNOWN;
  return registry;
}

static std::string TypeOf(const ComponentRegistry::Entry& entry) {
  const std::unique_ptr<Component> instance = entry.type->make();
  const Component& sample = *instance;
  return TypeName(typeid(sample));
}

void ComponentRegistry::Put(Entry entry) {
  const Entry* const same = Find(entry.name);
  if (same && same->type != entry.type)
    throw DuplicateNameError("components", entry.name, TypeOf(*same), TypeOf(entry));
  const Entry& stored = *_entries.emplace_back(std::make_unique<const Entry>(std::move(entry)));
  _byName[stored.name] = &stored;
  _byType[stored.type] = &stored;
}

const ComponentRegistry::Entry* ComponentRegistry::Find(std::string_view name) const {
  const auto found = _byName.find(name);
  return found == _byName.end() ? nullptr : found->second;
}

const ComponentRegistry::Entry* ComponentRegistry::Of(const Component& component) const {
  const auto found = _byType.find(&component.GetComponentType());
  return found == _byType.end() ? nullptr : found->second;
}

}  // namespace Engine
