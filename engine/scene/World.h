#pragma once
// The world consists of all open scenes. Its Step() runs a frame.
#include "engine/scene/Node.h"

namespace Engine {

/// Tree of nodes that is created from a layout and destroyed as a whole.
class Scene final : public Owner {
 public:
  const std::string Name;

  explicit Scene(std::string name);
  ~Scene() override;
  std::vector<Node*> Roots() const { return _top->Children(); }
  /// Returns the invisible root, for which Node::Parent() returns null.
  Node& Top() const { return *_top; }
  std::string DebugName() const override { return Name; }

 private:
  friend class World;
  std::unique_ptr<Node> _top;
};

/// When the functions of AddFrameFunction() run. Between `Input` and `Tweens` run posted calls, OnStart, OnFixedStep,
/// OnUpdate, timers and tasks; between `Animation` and `Layout` OnLateUpdate; after `Draw` objects are destroyed.
/// `Closed` runs once, in Close().
enum class Stage { Input, Tweens, Animation, Layout, Draw, Closed };

class World {
 public:
  static void Step(double dt);  // runs a frame
  static void Close();          // destroys all scenes, the newest first
  static bool Closing();
  static Owner& GlobalOwner();  // for timers and tasks that no scene owns
  static void Post(Callback<void()> call) { Loop::Post(std::move(call)); }
  static double Now(Clock clock = Clock::Game) { return Loop::Now(clock); }
  static double Delta() { return Loop::Delta(); }  // seconds of game time in this frame

  /// Returns the first active component of class T in all scenes, or null if there is none or the world is closing.
  template <class T> static T* FindComponent();
  /// Returns the first active node with this name, or null.
  static Node* FindNode(std::string_view name);
  /// Calls a published method of a node's components. Throws a CallError if there is none.
  static CallValue CallMethod(std::string_view node, std::string_view method, const std::vector<CallValue>& with = {});

  /// Changes whenever nodes or active components are added, removed or reordered. Data derived from the tree, such as a
  /// drawing order, is valid as long as this number stays the same.
  static uint64_t TreeVersion();

  /// Calls `play` at this stage of each frame until the program ends.
  static void AddFrameFunction(Stage stage, void (*play)());

  // Device events. They call the hooks of all active components.
  static void Pause(bool paused);
  static void Focus(bool focused);
  static void Quit();
  /// Raised when the system is short of memory. Listeners should free what they can load again.
  static const Event<>& LowMemory();

  /// Returns all scenes. The first one always exists and holds the nodes that are created without a parent.
  static const std::vector<std::unique_ptr<Scene>>& AllScenes();

 private:
  friend class Component;
  friend class Node;
  friend class Scenes;
  static Scene& Open(std::unique_ptr<Scene> scene);
  static void Unload(Scene& scene);
  static void RunStarts();
  static PendingDestruction& Remove(PendingDestruction pending);
  static void RunDestroyHooks(PendingDestruction& pending);
  static void FreeDestroyed();
  static void CallHooks(void (*hook)(Component&));
};

template <class T> T* World::FindComponent() {
  if (Closing()) return nullptr;
  for (auto& scene : AllScenes()) {
    if (const auto found = scene->Top().FindAllInSubtree<T>(false); !found.empty()) return found.front();
  }
  return nullptr;
}

}  // namespace Engine
