#pragma once
#include "engine/scene/MethodTable.h"
#include "game/core/names/ProjectScene.h"

namespace Halvo {

/// Name of a method that is called by name. String literals are referenced, not copied.
class MethodName {
 public:
  template <size_t N> consteval MethodName(const char (&literal)[N]) : _name(std::string_view(literal, N - 1)) {}
  MethodName(std::string name) : _name(std::move(name)) {}
  operator std::string_view() const {
    const auto* literal = std::get_if<std::string_view>(&_name);
    return literal ? *literal : std::get<std::string>(_name);
  }
  bool operator==(std::string_view other) const { return std::string_view(*this) == other; }

 private:
  std::variant<std::string_view, std::string> _name;
};

/// Call of a method of another scene's presenter, by name.
struct PipeCommand {
  std::string SceneName;
  Halvo::MethodName MethodName;
  std::vector<CallValue> Args;

  PipeCommand(std::string scene, Halvo::MethodName method, std::vector<CallValue> args = {})
      : SceneName(std::move(scene)), MethodName(std::move(method)), Args(std::move(args)) {}
  PipeCommand(const ProjectScene& scene, Halvo::MethodName method, std::vector<CallValue> args = {})
      : SceneName(scene.ToString()), MethodName(std::move(method)), Args(std::move(args)) {}

  template <class... A> static std::vector<CallValue> List(A... args) {
    std::vector<CallValue> list;
    list.reserve(sizeof...(A));
    (list.emplace_back(std::move(args)), ...);
    return list;
  }
};

}  // namespace Halvo
