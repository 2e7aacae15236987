#pragma once
#include <ranges>
#include <vector>

namespace Engine {

/// Base class that lists all living instances of T, including inactive ones, in the order of their creation.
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
    // Never destroyed, since static instances may outlive it otherwise.
    static auto& list = *new std::vector<InstanceList*>;
    return list;
  }
};

}  // namespace Engine
