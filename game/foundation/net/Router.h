#pragma once
#include <memory>
#include <stdexcept>

#include "engine/base/Values.h"
#include "game/foundation/net/Uri.h"

namespace TobuKit {

/// A way that a path may go: a method and components, each a name, a parameter (":id") or "*" for anything.
class RouteBase {
 public:
  using Path = std::vector<std::string>;
  using Parameters = Engine::OrderedMap<std::string>;

  Path Components;
  std::string Method;  // "*" takes all

  explicit RouteBase(std::string method = "*", Path components = {});
  virtual ~RouteBase() = default;

  std::string ToString() const { return VirtualPath::Combine(Components); }
  virtual bool IsStatic() const;
  /// The route that fits, or null. Parameters are filled by the route that has them.
  virtual const RouteBase* Match(std::string_view method, const Path& path, Parameters& parameters) const;

 protected:
  bool Takes(std::string_view method) const { return Method == "*" || Method == method; }
};

template <class T> class Route : public RouteBase {
 public:
  T Value{};

  explicit Route(std::string method = "*", Path components = {}, T value = {})
      : RouteBase(std::move(method), std::move(components)), Value(std::move(value)) {}

  // Written as Route<T>::Get() / "news" / Route<T>::Param("id") | value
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

/// Finds the value that belongs to a path. Fixed routes win over those with parameters, among which the first added
/// wins. A router can be a route of another one, below its own path.
class RouterBase : public RouteBase {
 public:
  explicit RouterBase(std::string_view path) : RouteBase("*", VirtualPath::Split(path)) {}

  void Add(std::shared_ptr<const RouteBase> route);
  /// Of a fixed route all with the same path go.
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

  /// Null if no route fits.
  const TobuKit::Route<T>* Route(std::string_view path, Parameters& parameters) const {
    return Route("GET", path, parameters);
  }
  const TobuKit::Route<T>* Route(std::string_view method, std::string_view path, Parameters& parameters) const {
    return dynamic_cast<const TobuKit::Route<T>*>(Match(method, VirtualPath::Split(path), parameters));
  }
};

}  // namespace TobuKit
