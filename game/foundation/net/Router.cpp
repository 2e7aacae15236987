#include "game/foundation/net/Router.h"

namespace TobuKit {

static bool IsParameter(std::string_view component) { return component.starts_with(':'); }

RouteBase::RouteBase(std::string method, Path components)
    : Components(std::move(components)), Method(std::move(method)) {}

bool RouteBase::IsStatic() const {
  return std::ranges::none_of(Components, [](auto& one) { return IsParameter(one) || one == "*"; });
}

const RouteBase* RouteBase::Match(std::string_view method, const Path& path, Parameters& parameters) const {
  parameters.clear();
  if (path.size() != Components.size() || !Takes(method)) return nullptr;
  Parameters found;
  for (size_t i = 0; i < path.size(); ++i) {
    const std::string& component = Components[i];
    if (IsParameter(component)) {
      const std::string name = component.substr(1);
      if (found.Has(name)) throw std::invalid_argument("components: the parameter " + name + " is used twice");
      found[name] = path[i];
    } else if (component != "*" && component != path[i]) {
      return nullptr;
    }
  }
  parameters = std::move(found);
  return this;
}

void RouterBase::Add(std::shared_ptr<const RouteBase> route) {
  if (!route->IsStatic()) return _parameterized.push_back(std::move(route));
  Routes& routes = _static[route->ToString()];
  const auto isSame = [&](auto& other) { return other->Method == "*" || other->Method == route->Method; };
  if (std::ranges::any_of(routes, isSame)) throw std::invalid_argument("route: Cannot add duplicate route");
  routes.push_back(std::move(route));
}

void RouterBase::Remove(const RouteBase& route) {
  if (route.IsStatic()) _static.Remove(route.ToString());
  else std::erase_if(_parameterized, [&](auto& other) { return other.get() == &route; });
}

void RouterBase::Clear() {
  _parameterized.clear();
  _static.clear();
}

const RouteBase* RouterBase::Match(std::string_view method, const Path& path, Parameters& parameters) const {
  parameters.clear();
  if (!Takes(method) || path.size() < Components.size()) return nullptr;
  // The added routes match the rest of the path, starting at the first "*" of this router's own path.
  const auto star = std::ranges::find(Components, "*");
  if (!std::equal(Components.begin(), star, path.begin())) return nullptr;
  const Path rest(path.begin() + (star - Components.begin()), path.end());

  if (const Routes* routes = _static.Find(VirtualPath::Combine(rest))) {
    for (const auto& route : *routes) {
      if (route->Method == "*" || route->Method == method) return route.get();
    }
  }
  for (const auto& route : _parameterized) {
    if (const RouteBase* found = route->Match(method, rest, parameters)) return found;
  }
  return nullptr;
}

}  // namespace TobuKit
