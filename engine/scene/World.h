#pragma once
// The world: all scenes, and the frame that drives them.
#include "engine/scene/Node.h"

namespace Engine {

/// Nodes that come and go together. Scenes are described by layouts and lie beside each other in the world.
class Scene final : public Owner {
 public:
  const std::string Name;

  explicit Scene(std::string name);
  ~Scene() override;
  std::vector<Node*> Roots() const { return _top->Children(); }
  /// Above its roots. Nobody sees it as a parent.
  Node& Top() const { return *_top; }
  std::string DebugName() const override { return Name; }

 private:
  friend class World;
  std::unique_ptr<Node> _top;
};

/// What the folders above do in a frame, in this order. Between `Input` and `Tweens` come posted calls, starts, steps,
/// updates, timers and tasks; between `Animation` and `Layout` late updates; after `Draw` the end of the frame.
enum class Stage { Input, Tweens, Animation, Layout, Draw, Closed };

class World {
 public:
  static void Step(double dt);  // one frame
  static void Close();          // ends everything, the newest first
  static bool Closing();
  static Owner& GlobalOwner();  // for what outlives its scene
  static void Post(Callback<void()> call) { Loop::Post(std::move(call)); }
  static double Now(Clock clock = Clock::Game) { return Loop::Now(clock); }
  static double Delta() { return Loop::Delta(); }  // of this frame, on the game clock

  /// An active component, in all scenes; none once the world is closing.
  template <class T> static T* FindComponent();
  /// An active node.
  static Node* FindNode(std::string_view name);
  /// Calls a method that one of the node's components publishes. Throws a CallError if there is none.
  static CallValue CallMethod(std::string_view node, std::string_view method, const std::vector<CallValue>& with = {});

  /// Another number after each change of which nodes and active components there are, and in which order. What is
  /// worked out from the tree, like a drawing order, stays right as long as this does.
  static uint64_t TreeVersion();

  /// Plays it in each frame from now on, until the program ends.
  static void AddFrameFunction(Stage stage, void (*play)());

  // Device events. They reach the hooks of active components.
  static void Pause(bool paused);
  static void Focus(bool focused);
  static void Quit();
  /// Whoever can do without something lets go of it now.
  static const Event<>& LowMemory();

  /// The first one is the world's own: it holds what code makes without a parent, and stays.
  static const std::vector<std::unique_ptr<Scene>>& AllScenes();

 private:
  friend class Component;
  friend class Node;
  friend class Scenes;
  static Scene& Open(std::unique_ptr<Scene> scene);
  static void Unload(Scene& scene);
  static void RunStarts();
  static Departure& Remove(Departure departure);
  static void SayGoodbye(Departure& departure);
  static void ClearAway();
  static void Tell(void (*hook)(Component&));
};

template <class T> T* World::FindComponent() {
  if (Closing()) return nullptr;
  for (auto& scene : AllScenes()) {
    if (const auto found = scene->Top().FindAllInSubtree<T>(false); !found.empty()) return found.front();
  }
  return nullptr;
}

}  // namespace Engine
