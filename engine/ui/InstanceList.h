#pragma once
#include <ranges>
#include <vector>

namespace Engine {

/// A base class whose heirs can be found: all that live, also sleeping ones, in the order in which they came.
template <class T> class InstanceList {
 public:
  static auto All() {
    return List() | std::views::transform([](InstanceList* one) { return static_cast<T*>(one); });
  }

 protected:
  InstanceList() { List().push_back(this); }
  InstanceList(const InstanceList&) = delete;
  ~InstanceList() { std::erase(List(), this); }

 private:
  static std::vector<InstanceList*>& List() {
    static auto& list = *new std::vector<InstanceList*>;  // outlives them all
    return list;
  }
};

}  // namespace Engine
