#pragma once
#include <memory>
#include <stdexcept>

#include "engine/base/Values.h"
#include "game/foundation/net/Uri.h"

namespace TobuKit {

/// Pattern for paths: an HTTP method and components. Each component is a fixed text, a parameter such as ":id", or "*"
/// for any text.
class RouteBase {
 public:
  using Path = std::vector<std::string>;
  using Parameters = Engine::OrderedMap<std::string>;

  Path Components;
  std::string Method;  // "*" matches all methods

  explicit RouteBase(std::string method = "*", Path components = {});
  virtual ~RouteBase() = default;

  std::string ToString() const { return VirtualPath::Combine(Components); }
  virtual bool IsStatic() const;
  /// Returns the matching route or null, and stores the values of its parameters.
  virtual const RouteBase* Match(std::string_view method, const Path& path, Parameters& parameters) const;

 protected:
  bool Takes(std::string_view method) const { return Method == "*" || Method == method; }
};

template <class T> class Route : public RouteBase {
 public:
  T Value{};

  explicit Route(std::string method = "*", Path components = {}, T value = {})
      : RouteBase(std::move(method), std::move(components)), Value(std::move(value)) {}

  // Build a route: Route<T>::Get() / "news" / Route<T>::Param("id") | value
  static Route Any() { return Route("*"); }
  static Route Get() { return Route("GET"); }
  static Route Post() { return Route("POST"); }
  static std::string Param(const std::string& name) { return ":" + name; }
  Route operator/(const std::string& component) const {
    Route longer(Method, Components);
    longer.Components.push_back(component);
    return longer;
  }
  Route operator|(T value) const { return Route(Method, Components, std::move(value)); }
};

/// Finds the value for a path. Routes without parameters take precedence; among the others the first one added. A
/// router can be added to another one and then handles all paths below its own.
class RouterBase : public RouteBase {
 public:
  explicit RouterBase(std::string_view path) : RouteBase("*", VirtualPath::Split(path)) {}

  void Add(std::shared_ptr<const RouteBase> route);
  /// Removes a route. If it has no parameters, removes all with the same path.
  void Remove(const RouteBase& route);
  void Clear();

  bool IsStatic() const override { return false; }
  const RouteBase* Match(std::string_view method, const Path& path, Parameters& parameters) const override;

 private:
  using Routes = std::vector<std::shared_ptr<const RouteBase>>;
  Routes _parameterized;
  Engine::OrderedMap<Routes> _static;  // by path
};

template <class T> class Router : public RouterBase {
 public:
  explicit Router(std::string_view path = {}) : RouterBase(path) {}

  using RouterBase::Add;
  void Add(TobuKit::Route<T> route) { Add(std::make_shared<const TobuKit::Route<T>>(std::move(route))); }
  void Add(std::string method, std::string_view path, T value) {
    Add(TobuKit::Route<T>(std::move(method), VirtualPath::Split(path), std::move(value)));
  }
  void Add(std::string_view path, T value) { Add("*", path, std::move(value)); }

  /// Returns null if no route matches.
  const TobuKit::Route<T>* Route(std::string_view path, Parameters& parameters) const {
    return Route("GET", path, parameters);
  }
  const TobuKit::Route<T>* Route(std::string_view method, std::string_view path, Parameters& parameters) const {
    return dynamic_cast<const TobuKit::Route<T>*>(Match(method, VirtualPath::Split(path), parameters));
  }
};

}  // namespace TobuKit
