/*
 * Turns generator coroutines into ranges that can be iterated repeatedly, and builds container
 * helpers on them. A Sequence shares a start function with its iterators; each begin() calls it
 * for a new coroutine, which the iterator then resumes once per step. The lazy helpers put their
 * source, wrapped by Keep, into that function, so they do no work until iteration begins. Others,
 * such as Join, Gcd and ToHashSet, read their input at once.
 */
#pragma once
// Functions for containers, views and other ranges. Some return a lazy Sequence.
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <ranges>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/base/Values.h"
#include "game/foundation/values/Numbers.h"

namespace TobuKit {

/// Lazy range. Each iteration generates its items anew.
template <class T> class Sequence {
 public:
  /// Running iteration: a generator coroutine.
  class Generator {
   public:
    struct promise_type {
      // Points at the operand of co_yield, which lives only until the coroutine is resumed. So a
      // reference from Item() must not be kept across Next().
      const T* item = nullptr;
      Generator get_return_object() { return Generator(std::coroutine_handle<promise_type>::from_promise(*this)); }
      // Nothing of the body runs until the first Next().
      std::suspend_always initial_suspend() { return {}; }
      // Suspends at the end instead of freeing the frame, because IsDone() still has to query it.
      // The destructor of Generator frees it.
      std::suspend_always final_suspend() noexcept { return {}; }
      std::suspend_always yield_value(const T& next) {
        item = &next;
        return {};
      }
      void return_void() {}
      // Rethrows out of resume(), so an exception from the body reaches the code that advances the
      // iterator. The coroutine then counts as done.
      void unhandled_exception() { throw; }
    };

    // Empties the source, so that just one Generator destroys the frame.
    Generator(Generator&& other) noexcept : _coroutine(std::exchange(other._coroutine, nullptr)) {}
    // The parameter takes over the old coroutine in the swap and destroys it.
    Generator& operator=(Generator other) noexcept {
      std::swap(_coroutine, other._coroutine);
      return *this;
    }
    ~Generator() {
      if (_coroutine) _coroutine.destroy();
    }
    // Requires that IsDone() is false, since resuming a finished coroutine is undefined.
    void Next() { _coroutine.resume(); }
    bool IsDone() const { return _coroutine.done(); }
    const T& Item() const { return *_coroutine.promise().item; }

   private:
    explicit Generator(std::coroutine_handle<promise_type> coroutine) : _coroutine(coroutine) {}
    std::coroutine_handle<promise_type> _coroutine;
  };

  class Iterator {
   public:
    using value_type = T;
    using difference_type = std::ptrdiff_t;

    explicit Iterator(std::shared_ptr<std::function<Generator()>> start)
        : _start(std::move(start)), _generator((*_start)()) {
      // Runs to the first co_yield, or to the end if there is none, so that * and the comparison
      // with end() work at once. Hence begin() already does work: with Do, the action for the
      // first item runs here.
      _generator.Next();
    }
    const T& operator*() const { return _generator.Item(); }
    Iterator& operator++() {
      _generator.Next();
      return *this;
    }
    // Returns nothing, because the generator can't be copied to preserve the old position.
    void operator++(int) { ++*this; }
    bool operator==(std::default_sentinel_t) const { return _generator.IsDone(); }

   private:
    // Must stay declared before _generator: it is initialised first, as calling it creates the
    // generator, and destroyed last. The captures of a lambda coroutine live in this function
    // object, not in the coroutine's frame.
    std::shared_ptr<std::function<Generator()>> _start;  // keeps alive what the coroutine refers to
    Generator _generator;
  };

  explicit Sequence(std::function<Generator()> start)
      : _start(std::make_shared<std::function<Generator()>>(std::move(start))) {}
  Iterator begin() const { return Iterator(_start); }
  std::default_sentinel_t end() const { return {}; }

 private:
  std::shared_ptr<std::function<Generator()>> _start;
};

/// Uses std::hash and ==.
struct DefaultEqualityComparer {
  bool operator()(const auto& a, const auto& b) const { return a == b; }
  template <class T> size_t operator()(const T& value) const { return std::hash<T>()(value); }
};

/// Compares values by a key that is selected from them. Serves as both the hash and the equality function of a
/// container.
template <class Selector, class Comparer = DefaultEqualityComparer> struct SelectorEqualityComparer {
  Selector Select;
  // Must offer both equality with two arguments and a hash with one, and equal keys must have
  // equal hashes.
  Comparer Keys = {};

  bool operator()(const auto& a, const auto& b) const { return Keys(Select(a), Select(b)); }
  size_t operator()(const auto& value) const { return Keys(Select(value)); }
};

namespace IEnumerableExtension {

template <class Items> using ItemOf = std::ranges::range_value_t<Items>;
template <class Items> using GeneratorOf = typename Sequence<ItemOf<Items>>::Generator;

template <class Items, class Action> void Each(Items&& items, Action action) {
  for (auto&& item : items) action(item);
}

// The lazy functions refer to containers that the caller keeps alive, and take over temporary ones.
template <class Items> auto Keep(Items&& items) {
  // The view is shared because std::function needs a callable that can be copied, while a view
  // that owns a former temporary can only be moved.
  return std::make_shared<std::views::all_t<Items>>(std::views::all(std::forward<Items>(items)));
}

// The action runs when the iteration reaches an item, before the item is passed on, and again in
// each further iteration. Items that are never reached are not acted on.
template <class Items, class Action> auto Do(Items&& items, Action action) {
  const auto generate = [items = Keep(std::forward<Items>(items)), action]() -> GeneratorOf<Items> {
    for (const auto& item : *items) {
      action(item);
      co_yield item;
    }
  };
  return Sequence<ItemOf<Items>>(generate);
}

template <class Items, class More> auto AppendMany(Items&& items, More&& more) {
  const auto generate = [first = Keep(std::forward<Items>(items)),
                         second = Keep(std::forward<More>(more))]() -> GeneratorOf<Items> {
    for (const auto& item : *first) co_yield item;
    for (const auto& item : *second) co_yield item;
  };
  return Sequence<ItemOf<Items>>(generate);
}
template <class Items> auto Append(Items&& items, ItemOf<Items> value) {
  return AppendMany(std::forward<Items>(items), std::vector{std::move(value)});
}
// Swaps the operands, so the item type of the result is that of `more`.
template <class Items, class More> auto PrependMany(Items&& items, More&& more) {
  return AppendMany(std::forward<More>(more), std::forward<Items>(items));
}
template <class Items> auto Prepend(Items&& items, ItemOf<Items> value) {
  return AppendMany(std::vector{std::move(value)}, std::forward<Items>(items));
}

/// Returns only the first item with each key.
template <class Items, class Selector, class Comparer = DefaultEqualityComparer>
auto Distinct(Items&& items, Selector selector, Comparer keys = {}) {
  using ByKey = SelectorEqualityComparer<Selector, Comparer>;
  const auto generate = [items = Keep(std::forward<Items>(items)),
                         byKey = ByKey{selector, keys}]() -> GeneratorOf<Items> {
    // Local to the coroutine, so each iteration starts with an empty set. It holds copies of the
    // items returned so far.
    std::unordered_set<ItemOf<Items>, ByKey, ByKey> seen(0, byKey, byKey);
    for (const auto& item : *items) {
      // The insertion fails if an item with an equal key is present. With the key n % 3, the items
      // 1, 4, 2 yield 1, 2.
      if (seen.insert(item).second) co_yield item;
    }
  };
  return Sequence<ItemOf<Items>>(generate);
}

// Reads no more than the start of the range, but on a Sequence that runs the generator up to its
// first item.
template <class Items> bool None(Items&& items) { return std::ranges::begin(items) == std::ranges::end(items); }
// Stops at the first match; true for an empty range.
template <class Items, class Predicate> bool None(Items&& items, Predicate predicate) {
  for (auto&& item : items) {
    if (predicate(item)) return false;
  }
  return true;
}

template <class Items> auto ToHashSet(Items&& items) {
  std::unordered_set<ItemOf<Items>> set;
  for (auto&& item : items) set.insert(item);
  return set;
}

template <class Rows> auto ToJaggedArray(Rows&& rows) {
  std::vector<std::vector<ItemOf<ItemOf<Rows>>>> array;
  for (auto&& row : rows) {
    auto& copy = array.emplace_back();
    for (auto&& item : row) copy.push_back(item);
  }
  return array;
}
/// Extends all rows to the length of the longest.
template <class Rows> auto ToMultidimensionalArray(Rows&& rows) {
  auto array = ToJaggedArray(rows);
  size_t longest = 0;
  for (auto& row : array) longest = std::max(longest, row.size());
  // Fills short rows with default values: rows of 1 and 3 integers both get 3, the first ending in
  // two zeros.
  for (auto& row : array) row.resize(longest);
  return array;
}

template <class Numbers> auto Gcd(Numbers&& numbers) {
  // This check starts an iteration of its own, so the numbers must allow a second one for the
  // loop.
  if (None(numbers)) throw std::invalid_argument("numbers: must not be empty");
  ItemOf<Numbers> divisor = 0;
  // While the divisor is 0, there was no number yet or only zeros, and the next number is taken as
  // it is. For 0, 12, 18 it becomes 0, then 12, then Numeric::Gcd(12, 18).
  for (const auto number : numbers) divisor = divisor ? Numeric::Gcd(divisor, number) : number;
  return divisor;
}

template <class Texts> std::string Join(Texts&& texts, std::string_view separator) {
  std::string joined;
  bool isFirst = true;
  for (const auto& text : texts) {  // a view may create each text only when it is read
    // A flag is used rather than a test for empty `joined`, so that empty texts keep their
    // separators: "", "a" joined by ',' gives ",a".
    if (!std::exchange(isFirst, false)) joined += separator;
    joined += std::string_view(text);
  }
  return joined;
}
template <class Texts> std::string Join(Texts&& texts, char separator) {
  // The view refers to the parameter, which lives until the inner call has returned its own
  // string.
  return Join(std::forward<Texts>(texts), std::string_view(&separator, 1));
}

}  // namespace IEnumerableExtension

namespace NameValueCollectionExtension {

/// Groups the values by name.
template <class Pairs> Engine::OrderedMap<std::vector<std::string>> ToLookup(Pairs&& collection) {
  Engine::OrderedMap<std::vector<std::string>> lookup;
  // Repeated names append to one vector, so their values keep the order of the collection.
  for (const auto& [name, value] : collection) lookup[name].push_back(value);
  return lookup;
}

}  // namespace NameValueCollectionExtension
}  // namespace TobuKit
