#pragma once
// For tests of the whole game: a player without a window, who touches what can be seen, by its name.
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

/// What one can do without a display.
///
/// All is named as in the layouts: "gameStartView/submitButton" is a submitButton somewhere in the gameStartView, and
/// "Faq/closeButton" one of that scene. What has no name of its own is known by the words on it, "Quest/?", things and
/// people of a place by their codes, and cells by their numbers: "8_4".
class Player {
 public:
  // ---- time

  /// Always as long. What is loaded and answered meanwhile takes its time, and gets it.
  static void RunFrame();
  /// What a frame does. Who measures them draws them, too.
  static inline std::function<void()> StepWorld = [] { World::Step(1 / 30.0); };
  static void Wait(double seconds);
  /// In seconds of a busy machine, not of the game.
  static inline std::chrono::seconds Timeout{180};
  static void WaitUntil(const std::function<bool()>& done, const std::string& what);

  // ---- eyes and fingers

  static bool IsVisible(const std::string& name);
  static void WaitForVisible(const std::string& name);
  /// Whether a finger would reach it.
  static bool IsTouchable(const std::string& name) { return Find(name).has_value(); }
  /// Until the player stands in a garden or another place, with all tools.
  static void WaitForGarden();
  /// What is written there. Nothing if it can't be seen.
  static std::string Read(const std::string& name);
  static void WaitForText(const std::string& name, const std::string& text);
  // They wait until it can be touched and stands still, as players do.
  static void Touch(const std::string& name);
  /// Puts a finger on it, moves it by so many heights of the screen and lifts it.
  static void Drag(const std::string& name, Vec2 way);
  /// To where something else is.
  static void DragTo(const std::string& name, const std::string& to);
  static void Type(const std::string& text);
  static void Press(Engine::Key key);
  /// The phone's own button.
  static void GoBack();
  /// All that can be touched now.
  static std::string ListTouchable();

  /// All deeds so far: each touch, drag and so on.
  static inline std::vector<std::string> InputLog;

  // ---- what is so

  /// Whether this scene is open.
  static bool IsOpen(std::string_view scene);
  /// Somebody who is in the same place, seen or not.
  static bool IsInArea(std::string_view who);
  /// A plant by its cell, with its code. Nothing if none grows there.
  static std::string PlantAt(const std::string& cell);
  static bool IsRipe(const std::string& cell);
  /// Furniture by its cell: its code and how it is turned, "furniture_tree_1 0". Nothing if none stands there.
  static std::string FurnitureAt(const std::string& cell);

 private:
  static std::optional<Vec2> Find(const std::string& name);
  static Vec2 AwaitStill(const std::string& name);
};

/// The whole game on a server of its own, both from fresh data on.
class GameWithServer {
 public:
  explicit GameWithServer(std::string folder);
  ~GameWithServer();

  /// Changes the world, as POST /world does.
  void ChangeWorld(const std::string& json) const { Post("/world", json); }
  /// Lets things go wrong, as POST /faults does.
  void InjectFaults(const std::string& json) const { Post("/faults", json); }
  /// The server stands still. What it is told meanwhile it hears when it goes on.
  void PauseServer() const;
  void ResumeServer() const;
  /// What somebody else hears of the server.
  Engine::JsonRef AskAsFriend(const std::string& command, const std::string& arguments);
  /// What the log has told of since the last time.
  std::vector<std::string> TakeErrors();

 private:
  struct Friend;

  void Post(const std::string& path, const std::string& json) const;

  const std::string _folder;
  std::unique_ptr<Sandbox::Program> _server;
  std::unique_ptr<Friend> _friend;
  std::mutex _lock;  // others log, too
  std::vector<std::string> _errors;
  std::shared_ptr<void> _log;
};

}  // namespace Halvo
