#pragma once
#include "engine/scene/Fields.h"

namespace Engine {

/// The component classes that layouts may name. Each folder adds its own in one function: void AddUi(Kinds& kinds).
class Kinds {
 public:
  struct Entry {
    std::string name;
    const Kind* kind;
    void (*read)(Component& component, FieldReader& reader);
  };

  static Kinds& All();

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

}  // namespace Engine
