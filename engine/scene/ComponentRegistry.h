#pragma once
#include "engine/scene/Fields.h"

namespace Engine {

/// The component classes that layouts may name. The engine's folders add theirs in one function each,
/// void AddUi(Kinds& kinds); the game's components say REGISTER_COMPONENT.
class ComponentRegistry {
 public:
  struct Entry {
    std::string name;
    const Kind* kind;
    void (*read)(Component& component, FieldReader& reader);
  };

  static ComponentRegistry& Instance();

  template <class T> void Add(std::string_view name) {
    Put({std::string(name), &KIND<T>,
         [](Component& component, FieldReader& reader) { static_cast<T&>(component).Describe(reader); }});
  }
  const Entry* Find(std::string_view name) const;
  const Entry* Of(const Component& component) const;

 private:
  void Put(Entry entry);
  std::vector<std::unique_ptr<const Entry>> _entries;
  std::unordered_map<std::string_view, const Entry*> _byName;
  std::unordered_map<const Kind*, const Entry*> _byKind;
};

/// At the end of a component's source: layouts may name it. Its folder is linked whole, so that nobody need call it.
#define REGISTER_COMPONENT(type) REGISTER_COMPONENT_AS(type, #type)
#define REGISTER_COMPONENT_AS(type, name) \
  [[maybe_unused]] static const bool type##IsKnown = (::Engine::ComponentRegistry::Instance().Add<type>(name), true)

}  // namespace Engine
