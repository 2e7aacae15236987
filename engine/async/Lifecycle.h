#pragma once
// Counters that the frame loop and the shutdown check.

namespace Engine {

/// Base class that counts the existing instances of T.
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

/// Exists while the app is minimised or covered by another one.
struct AppHidden : InstanceCounter<AppHidden> {};

/// While one exists, the game clock stops while the app is hidden. For animations and films that are shown only once.
struct PauseWhileHidden : InstanceCounter<PauseWhileHidden> {};

/// While one exists, the program delays its exit by up to two seconds, so that unsent changes reach the server.
struct ShutdownBlocker : InstanceCounter<ShutdownBlocker> {};

}  // namespace Engine
