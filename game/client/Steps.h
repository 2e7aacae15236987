#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/async/Task.h"
#include "engine/render/Window.h"

/// Thrown for invalid command-line options. what() explains the correct form.
struct UsageError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Parses a whole number that isn't negative. Throws a UsageError.
int ParseWholeNumber(std::string_view text);

/// Step that the game carries out after its start, given on the command line: input, a call or a screenshot.
struct Step {
  std::string Option, Value;

  /// `name`: for example "--tap".
  static bool IsStep(std::string_view name);
  static bool HasValue(std::string_view name) { return name != "--touches"; }
  /// Throws a UsageError if the value is invalid.
  static Step Parse(std::string_view name, std::string value);
};

/// Starts at the title, accepts all questions and closes all notices until the player is in the garden.
Engine::Task<> GoToGarden();
Engine::Task<> RunSteps(std::vector<Step> steps, Engine::Window::Settings window);
void SaveScreenshot(const std::string& file, const Engine::Window::Settings& window);
