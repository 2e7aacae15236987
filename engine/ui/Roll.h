#pragma once
#include <ranges>
#include <vector>

namespace Engine {

/// A base class whose heirs can be found: all that live, also sleeping ones, in the order in which they came.
template <class T> class Roll {
 public:
  static auto All() {
    return List() | std::views::transform([](Roll* one) { return static_cast<T*>(one); });
  }

 protected:
  Roll() { List().push_back(this); }
  Roll(const Roll&) = delete;
  ~Roll() { std::erase(List(), this); }

 private:
  static std::vector<Roll*>& List() {
    static auto& list = *new std::vector<Roll*>;  // outlives them all
    return list;
  }
};

}  // namespace Engine
