#pragma once
#include "engine/scene/Fields.h"

namespace Engine {

/// All component classes that layouts can use. Each engine folder registers its classes in one function, such as
/// RegisterUiTypes(); the game's classes use REGISTER_COMPONENT.
class ComponentRegistry {
 public:
  struct Entry {
    std::string name;
    const ComponentType* type;
    void (*read)(Component& component, FieldReader& reader);
  };

  static ComponentRegistry& Instance();

  template <class T> void Add(std::string_view name) {
    Put({std::string(name), &COMPONENT_TYPE<T>,
         [](Component& component, FieldReader& reader) { static_cast<T&>(component).Describe(reader); }});
  }
  const Entry* Find(std::string_view name) const;
  const Entry* Of(const Component& component) const;

 private:
  void Put(Entry entry);
  std::vector<std::unique_ptr<const Entry>> _entries;
  std::unordered_map<std::string_view, const Entry*> _byName;
  std::unordered_map<const ComponentType*, const Entry*> _byType;
};

/// Lets layouts use a component class. Belongs at the end of its .cpp file. The linker keeps the whole folder, so
/// nothing else has to refer to the class.
#define REGISTER_COMPONENT(type) REGISTER_COMPONENT_AS(type, #type)
#define REGISTER_COMPONENT_AS(type, name) \
  [[maybe_unused]] static const bool type##IsKnown = (::Engine::ComponentRegistry::Instance().Add<type>(name), true)

}  // namespace Engine
