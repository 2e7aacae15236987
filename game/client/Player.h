#pragma once
// For tests of the whole game: a player without a window, who touches visible elements by their names.
#include <gmock/gmock.h>

#include <chrono>
#include <mutex>

#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/scene/World.h"
#include "engine/ui/Input.h"
#include "game/core/Halvo.h"

namespace Sandbox {
class Program;
}

namespace Halvo {

/// Simulates a player without a display.
///
/// Elements have the names of their layouts: "gameStartView/submitButton" is a submitButton anywhere below
/// gameStartView, and "Faq/closeButton" one in the scene Faq. Elements without a name are found by their text, such as
/// "Quest/?", objects and avatars in an area by their codes, and cells by their coordinates, such as "8_4".
class Player {
 public:
  // ---- time

  /// Advances the game by a fixed time, but takes at least 2 ms, so that files and answers can arrive.
  static void RunFrame();
  /// Called for each frame. Benchmarks replace it to draw the frame, too.
  static inline std::function<void()> StepWorld = [] { World::Step(1 / 30.0); };
  static void Wait(double seconds);
  /// Maximum wait in real time, long enough for a busy machine.
  static inline std::chrono::seconds Timeout{180};
  static void WaitUntil(const std::function<bool()>& done, const std::string& what);

  // ---- seeing and touching

  static bool IsVisible(const std::string& name);
  static void WaitForVisible(const std::string& name);
  /// Returns whether a touch would reach the element.
  static bool IsTouchable(const std::string& name) { return Find(name).has_value(); }
  /// Waits until the player is in a garden or another area, with all menus available.
  static void WaitForGarden();
  /// Returns the element's text, or an empty string if it can't be seen.
  static std::string Read(const std::string& name);
  static void WaitForText(const std::string& name, const std::string& text);
  // These functions wait until the element can be touched and no longer moves.
  static void Touch(const std::string& name);
  /// Drags from the element. `distance` is in screen heights.
  static void Drag(const std::string& name, Vec2 distance);
  /// Drags from one element to another.
  static void DragTo(const std::string& name, const std::string& to);
  static void Type(const std::string& text);
  static void Press(Engine::Key key);
  /// Presses the back button of the phone.
  static void GoBack();
  /// Returns the names of all elements that can be touched now.
  static std::string ListTouchable();

  /// All touches, drags and key presses so far.
  static inline std::vector<std::string> InputLog;

  // ---- state of the game

  /// Returns whether the scene is open.
  static bool IsOpen(std::string_view scene);
  /// Returns whether the avatar is in the current area, visible or not.
  static bool IsInArea(std::string_view who);
  /// Returns the code of the plant in a cell, or an empty string if there is none.
  static std::string PlantAt(const std::string& cell);
  static bool IsRipe(const std::string& cell);
  /// Returns code and direction of the furniture in a cell, for example "furniture_tree_1 0", or an empty string if
  /// there is none.
  static std::string FurnitureAt(const std::string& cell);

 private:
  static std::optional<Vec2> Find(const std::string& name);
  static Vec2 AwaitStill(const std::string& name);
};

/// The whole game with its own server, both with empty data.
class GameWithServer {
 public:
  explicit GameWithServer(std::string folder);
  ~GameWithServer();

  /// Changes the server's world with POST /world.
  void ChangeWorld(const std::string& json) const { Post("/world", json); }
  /// Provokes errors with POST /faults.
  void InjectFaults(const std::string& json) const { Post("/faults", json); }
  /// Pauses the server. It handles messages that arrive in the meantime when it is resumed.
  void PauseServer() const;
  void ResumeServer() const;
  /// Sends a command as another player and returns the answer.
  Engine::JsonRef AskAsFriend(const std::string& command, const std::string& arguments);
  /// Returns the errors that were logged since the last call.
  std::vector<std::string> TakeErrors();

 private:
  struct Friend;

  void Post(const std::string& path, const std::string& json) const;

  const std::string _folder;
  std::unique_ptr<Sandbox::Program> _server;
  std::unique_ptr<Friend> _friend;
  std::mutex _lock;  // other threads also log
  std::vector<std::string> _errors;
  std::shared_ptr<void> _log;
};

}  // namespace Halvo
