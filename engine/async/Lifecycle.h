#pragma once
// What the frame and the end of the program must know of, for as long as it goes on.

namespace Engine {

/// Each kind counts its own.
template <class T> class InstanceCounter {
 public:
  InstanceCounter() { ++_count; }
  InstanceCounter(const InstanceCounter&) { ++_count; }
  InstanceCounter& operator=(const InstanceCounter&) = default;
  ~InstanceCounter() { --_count; }
  static bool Any() { return _count > 0; }

 private:
  static inline int _count = 0;
};

/// Nobody sees or hears the game: it lies behind others, or is minimised.
struct AppHidden : InstanceCounter<AppHidden> {};

/// What plays by itself and is seen only once. Meanwhile the game's clock stands still as long as nobody sees it.
struct PauseWhileHidden : InstanceCounter<PauseWhileHidden> {};

/// What the player believes done, and somebody else has yet to hear of. The program doesn't end before that, though it
/// waits no longer than two seconds.
struct ShutdownBlocker : InstanceCounter<ShutdownBlocker> {};

}  // namespace Engine
