#include <numbers>

#include "engine/motion/TweenImpl.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/GraphicGroup.h"
#include "engine/ui/ScrollView.h"

namespace Engine {
namespace {

/// Interpolates. Returns exactly `to` at 1, without rounding errors.
template <class T> T Mix(const T& from, const T& to, float p) { return p == 1 ? to : from + (to - from) * p; }
Colour Mix(const Colour& from, const Colour& to, float p) {
  return {Mix(from.r, to.r, p), Mix(from.g, to.g, p), Mix(from.b, to.b, p), Mix(from.a, to.a, p)};
}

/// Tweens a property from its value at the start. `Value` reads and writes it.
template <class Value, class Target, class T> Tween Run(Target& target, unsigned channels, T to, float s) {
  return StartTween(target, channels, s, [&target, to] {
    return [&target, to, from = Value::Get(target)](float p) { Value::Set(target, Mix(from, to, p)); };
  });
}

/// Tweens a vector along some axes, and leaves changes along the others alone.
template <class Value> Tween RunAxes(Node& node, unsigned channels, unsigned axes, Vec2 to, float s) {
  if ((axes & Channel::XY) == Channel::XY) return Run<Value>(node, channels, to, s);
  return StartTween(node, channels, s, [&node, to, alongX = bool(axes & Channel::X)] {
    return [&node, to, alongX, from = Value::Get(node)](float p) {
      Vec2 now = Value::Get(node);
      (alongX ? now.x : now.y) = alongX ? Mix(from.x, to.x, p) : Mix(from.y, to.y, p);
      Value::Set(node, now);
    };
  });
}

struct LocalPosition {
  static Vec2 Get(Node& node) { return node.Position().Flat(); }
  static void Set(Node& node, Vec2 value) { node.SetPosition({value, node.Position().z}); }
};
struct AnchoredPosition {
  static Vec2 Get(Node& node) {
    return node.RectangleOrNull() ? node.Rectangle().Position() : LocalPosition::Get(node);
  }
  static void Set(Node& node, Vec2 value) {
    node.RectangleOrNull() ? node.Rectangle().SetPosition(value) : LocalPosition::Set(node, value);
  }
};
struct FlatWorldPosition {
  static Vec2 Get(Node& node) { return node.WorldPosition().Flat(); }
  static void Set(Node& node, Vec2 value) { node.SetWorldPosition({value, node.WorldPosition().z}); }
};
struct NodeScale {
  static Vec2 Get(Node& node) { return node.Scale(); }
  static void Set(Node& node, Vec2 value) { node.SetScale(value); }
};
struct RectSize {
  static Vec2 Get(Node& node) { return node.Rectangle().Size(); }
  static void Set(Node& node, Vec2 value) { node.Rectangle().SetSize(value); }
};
struct TintOf {
  static Colour Get(auto& owner) { return owner.Tint; }
  static void Set(auto& owner, Colour value) { owner.Tint = value; }
};
struct AlphaOfTint {
  static float Get(auto& owner) { return owner.Tint.a; }
  static void Set(auto& owner, float value) { owner.Tint.a = value; }
};
struct GroupAlpha {
  static float Get(GraphicGroup& group) { return group.Alpha; }
  static void Set(GraphicGroup& group, float value) { group.Alpha = value; }
};
struct ScrollPosition {
  static Vec2 Get(ScrollView& view) { return view.Position(); }
  static void Set(ScrollView& view, Vec2 value) { view.SetPosition(value); }
};

/// A smooth curve through points, approximated by short straight segments.
class SmoothPath {
 public:
  explicit SmoothPath(const std::vector<Vec3>& points) : _positions{points.front()} {
    constexpr int PIECES = 10;
    const auto at = [&](int i) {  // continues straight beyond both ends
      const int last = int(points.size()) - 1;
      return i < 0 ? points[0] * 2 - points[1] : i > last ? points[last] * 2 - points[last - 1] : points[i];
    };
    for (int i = 0; i + 1 < int(points.size()); ++i) {
      const Vec3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
      for (int piece = 1; piece <= PIECES; ++piece) {
        const float t = float(piece) / PIECES;
        const Vec3 bend = (a * 2 - b * 5 + c * 4 - d) + (b * 3 - a - c * 3 + d) * t;
        Add(piece == PIECES ? c : b + ((c - a) + bend * t) * (t / 2));
      }
    }
  }

  Vec3 At(float part) const {
    const float distance = part * _distances.back();
    const size_t next = std::clamp<size_t>(std::ranges::upper_bound(_distances, distance) - _distances.begin(), 1,
                                           _distances.size() - 1);
    const float length = _distances[next] - _distances[next - 1];
    return Mix(_positions[next - 1], _positions[next], length > 0 ? (distance - _distances[next - 1]) / length : 1);
  }

 private:
  void Add(Vec3 place) {
    const Vec3 step = place - _positions.back();
    _distances.push_back(_distances.back() + std::sqrt(step.x * step.x + step.y * step.y + step.z * step.z));
    _positions.push_back(place);
  }

  std::vector<Vec3> _positions;
  std::vector<float> _distances{0};  // length of the curve up to each position
};

}  // namespace

namespace Motion {

Tween Move(Node& node, Vec2 to, float s) { return Run<AnchoredPosition>(node, Channel::XY, to, s); }
Tween MoveX(Node& node, float to, float s) {
  return RunAxes<AnchoredPosition>(node, Channel::X, Channel::X, {to, 0}, s);
}
Tween MoveY(Node& node, float to, float s) {
  return RunAxes<AnchoredPosition>(node, Channel::Y, Channel::Y, {0, to}, s);
}
Tween MoveLocal(Node& node, Vec2 to, float s, unsigned axes) { return RunAxes<LocalPosition>(node, axes, axes, to, s); }
Tween MoveWorld(Node& node, Vec2 to, float s, unsigned axes) {
  return RunAxes<FlatWorldPosition>(node, axes, axes, to, s);
}
Tween Scale(Node& node, Vec2 to, float s, unsigned axes) {
  return RunAxes<NodeScale>(node, Channel::Scale, axes, to, s);
}
Tween Resize(Node& node, Vec2 to, float s) { return Run<RectSize>(node, Channel::Size, to, s); }

Tween Turn(Node& node, float to, float s) {
  return StartTween(node, Channel::Turn, s, [&node, to] {
    const float distance = to - node.Rotation(), whole = 360 * std::ceil((distance - 180) / 360);
    return [&node, to, from = node.Rotation() + whole](float p) { node.SetRotation(Mix(from, to, p)); };
  });
}

Tween Spin(Node& node, float by, float s) {
  return StartTween(node, Channel::Turn, s, [&node, by] {
    return [&node, by, from = node.Rotation()](float p) { node.SetRotation(from + by * p); };
  });
}

Tween Tint(Graphic& graphic, Colour to, float s) { return Run<TintOf>(graphic, Channel::Tint, to, s); }
Tween Tint(SpriteRenderer& sprite, Colour to, float s) { return Run<TintOf>(sprite, Channel::Tint, to, s); }
Tween Fade(Graphic& graphic, float alpha, float s) { return Run<AlphaOfTint>(graphic, Channel::Alpha, alpha, s); }
Tween Fade(SpriteRenderer& sprite, float alpha, float s) { return Run<AlphaOfTint>(sprite, Channel::Alpha, alpha, s); }
Tween Fade(GraphicGroup& group, float alpha, float s) { return Run<GroupAlpha>(group, Channel::Alpha, alpha, s); }
Tween Scroll(ScrollView& view, Vec2 to, float s) { return Run<ScrollPosition>(view, Channel::Scroll, to, s); }

Tween Number(Owner& owner, float from, float to, float s, Callback<void(float)> set) {
  const auto given = [from] { return from; };
  return Number(owner, given, to, s, std::move(set));
}

Tween Number(Owner& owner, Callback<float()> from, float to, float s, Callback<void(float)> set) {
  return StartTween(owner, 0, s, [from = std::move(from), to, set = std::move(set)] {
    return [from = from(), to, set](float p) { set(Mix(from, to, p)); };
  });
}

Tween Path(Node& node, std::vector<Vec3> points, float s) {
  return StartTween(node, Channel::XY, s, [&node, points = std::move(points)]() mutable {
    points.insert(points.begin(), node.Position());
    if (points.size() == 1) points.push_back(points.front());
    return [&node, path = SmoothPath(points)](float p) { node.SetPosition(path.At(p)); };
  });
}

Tween Jump(Node& node, Vec2 to, float power, int jumps, float s) {
  return StartTween(node, Channel::XY, s, [&node, to, power, jumps] {
    return [&node, to, power, jumps, from = LocalPosition::Get(node)](float p) {
      const float q = p * float(jumps) - std::floor(p * float(jumps));
      LocalPosition::Set(node, Mix(from, to, p) + Vec2{0, power * 4 * q * (1 - q)});
    };
  });
}

Tween Punch(Node& node, Vec2 scale, float s, int vibrato, float elasticity) {
  const float swings = std::max(2.f, float(vibrato) * s);
  return StartTween(node, Channel::Scale, s, [&node, scale, swings, elasticity] {
    return [&node, scale, swings, elasticity, from = node.Scale()](float p) {
      const float swing = std::sin(std::numbers::pi_v<float> * swings * p) * (1 - p);
      node.SetScale(from + scale * (swing < 0 ? swing * elasticity : swing));
    };
  });
}

Tween Sequence(Owner& owner, const std::vector<std::vector<Tween>>& steps) {
  return TweenImpl::Begin(owner, std::make_shared<Engine::Sequence>(steps));
}

Tween Pause(float s) {
  return StartTween(World::GlobalOwner(), 0, s, [] { return [](float) {}; });
}

void Cancel(Owner& target, unsigned channels) { TweenImpl::ForEach(target, channels, &TweenImpl::Cancel); }
void Complete(Owner& target, unsigned channels) { TweenImpl::ForEach(target, channels, &TweenImpl::Complete); }

}  // namespace Motion
}  // namespace Engine
