#pragma once
#include <optional>

#include "engine/motion/Particles.h"
#include "game/core/Halvo.h"

namespace Halvo {

class EffectPool;

/// Flight of an icon that an effect follows: from the effect's position up to a height, then down to the target.
struct EffectCustomData {
  float ToX = 0, ToY = 0, ToTime = 0, Delay = 0;
  float HiY = 0;          // maximum height of the flight
  float MotionSpPer = 0;  // part of the flight time in which the icon rises, from 0 to 1

  EffectCustomData() = default;
  EffectCustomData(float toX, float toY, float toTime) : ToX(toX), ToY(toY), ToTime(toTime) {}
  void SetDelay(float delay) { Delay = delay; }
};

/// Component inside an effect that takes the colour given to Play().
class IEffectApplyColor {
 public:
  virtual ~IEffectApplyColor() = default;
  virtual void SetColor(std::optional<Colour> color) = 0;
};

/// Root component of an effect's template. An effect comes from a pool and returns to it when it ends or is stopped.
/// Since the pool then reuses it, callers must drop their handles to looping effects after Stop().
class EffectBase : public Component {
 public:
  std::optional<EffectCustomData> CustomData;

  int Layer() const { return Host().Layer; }
  virtual void SetLayer(int layer) { Host().Layer = layer; }
  const std::string& SortingLayerName() const { return _sortingLayerName; }
  virtual void SetSortingLayerName(const LayerName& name) { _sortingLayerName = name; }
  int SortingOrder() const { return _sortingOrder; }
  virtual void SetSortingOrder(int order) { _sortingOrder = order; }
  std::optional<Colour> Color() const { return _color; }
  void SetColor(std::optional<Colour> color);

  /// Called once, when the pool has created the effect.
  virtual void Initalize();
  virtual EffectBase& Play() { return *this; }
  /// Lets the remaining particles finish, then returns the effect to its pool. `isImmediately` removes a looping effect
  /// at once.
  virtual void Stop(bool isImmediately = false);

  void OnDestroy() override;

 protected:
  void ReturnToPool();

 private:
  friend EffectPool;
  WeakRef<EffectPool> _pool;
  std::vector<IEffectApplyColor*> _colorChangeTargets;
  std::optional<Colour> _color;
  LayerName _sortingLayerName;
  int _sortingOrder = 0;
};

/// Invisible effect, returned when an effect is disabled, unknown or exhausted, so that callers always get one.
class CommonEmptyEffect final : public EffectBase {
 public:
  EffectBase& Play() override;
};

/// Base of effects that consist of particles.
class ParticleEffectBase : public EffectBase {
 public:
  void SetLayer(int layer) override;
  void SetSortingLayerName(const LayerName& name) override;
  void SetSortingOrder(int order) override;
  void Initalize() override;
  EffectBase& Play() override;
  void Stop(bool isImmediately = false) override;

 protected:
  /// Returns whether the effect has been stopped and all particles are gone.
  bool HasFadedOut() const;

  std::vector<Particles*> _particleSystems;

 private:
  std::vector<Renderer*> _renderers;
  bool _stopping = false;
};

/// Effect that ends when its particles have finished.
class ParticleEffect : public ParticleEffectBase {
 public:
  float Duration();
  void SetSortingOrder(int order) override;
  void Initalize() override;
  EffectBase& Play() override;
  void OnUpdate(float dt) override;

 private:
  bool _hasEffectForceSortingOrder = false;
  float _duration = -1, _left = 0;  // duration and remaining time in seconds
};

/// Effect that plays until it is stopped.
class ParticleLoopEffect final : public ParticleEffectBase {
 public:
  void Stop(bool isImmediately = false) override;
  void ImmediatelyStop();
  void Pause();
  void Resume();
  void OnUpdate(float dt) override;
};

/// Applies the effect's colour to the particles of its node, or restores their original colour.
class EffectParticleSystemApplyColor final : public Component, public IEffectApplyColor {
 public:
  void SetColor(std::optional<Colour> color) override;
  void OnWake() override;

  void Describe(auto& field) {
    Component::Describe(field);
    field("useDefaultAlpha", _useDefaultAlpha);
  }

 private:
  bool _useDefaultAlpha = false;
  Colour _defaultColor;
};

/// Component that keeps the sorting orders of an effect's layout.
class EffectForceSortingOrder final : public Component {
 public:
  void SetSortingOrder(int order);
};

}  // namespace Halvo
