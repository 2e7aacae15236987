#pragma once
// What the frame and the end of the program must know of, for as long as it goes on.

namespace Engine {

/// Each kind counts its own.
template <class T> class Going {
 public:
  Going() { ++_count; }
  Going(const Going&) { ++_count; }
  Going& operator=(const Going&) = default;
  ~Going() { --_count; }
  static bool Any() { return _count > 0; }

 private:
  static inline int _count = 0;
};

/// Nobody sees or hears the game: it lies behind others, or is minimised.
struct Absence : Going<Absence> {};

/// What plays by itself and is seen only once. Meanwhile the game's clock stands still as long as nobody sees it.
struct Performance : Going<Performance> {};

/// What the player believes done, and somebody else has yet to hear of. The program doesn't end before that, though it
/// waits no longer than two seconds.
struct Errand : Going<Errand> {};

}  // namespace Engine
