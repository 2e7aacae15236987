#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/async/Task.h"
#include "engine/render/Window.h"

/// What was asked for can't be read. What() says how it reads.
struct UsageError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// A number from 0 on.
int ParseWholeNumber(std::string_view text);

/// What the game does by itself after its start: what a player's fingers would do, and pictures on the way.
struct Step {
  std::string Option, Value;

  /// "--tap"
  static bool IsStep(std::string_view name);
  static bool HasValue(std::string_view name) { return name != "--touches"; }
  /// Throws a UsageError if that can't be done.
  static Step Parse(std::string_view name, std::string value);
};

/// Begins at the title, says yes to each question and closes the notices until the player stands in the garden.
Engine::Task<> GoToGarden();
Engine::Task<> RunSteps(std::vector<Step> steps, Engine::Window::Settings window);
void SaveScreenshot(const std::string& file, const Engine::Window::Settings& window);
