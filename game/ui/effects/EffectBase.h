#pragma once
#include <optional>

#include "engine/motion/Particles.h"
#include "game/core/Halvo.h"

namespace Halvo {

class EffectPool;

/// How something flies that an effect follows: from the effect's place up to a height, then down to the target.
struct EffectCustomData {
  float ToX = 0, ToY = 0, ToTime = 0, Delay = 0;
  float HiY = 0;          // the height
  float MotionSpPer = 0;  // which part of the time it rises

  EffectCustomData() = default;
  EffectCustomData(float toX, float toY, float toTime) : ToX(toX), ToY(toY), ToTime(toTime) {}
  void SetDelay(float delay) { Delay = delay; }
};

/// Something inside an effect that takes the colour given at play.
class IEffectApplyColor {
 public:
  virtual ~IEffectApplyColor() = default;
  virtual void SetColor(std::optional<Colour> color) = 0;
};

/// An effect, at the root of its template. It comes from its pool, plays, and goes back there by itself or when it is
/// stopped. Then somebody else may get it: who keeps a handle to a looping one forgets it after the stop.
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

  /// Once, when its pool has made it.
  virtual void Initalize();
  virtual EffectBase& Play() { return *this; }
  /// Its particles finish, and it goes back. A looping one can vanish at once.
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

/// Plays nothing, where an effect is off, unknown or used up. So callers always get one.
class CommonEmptyEffect final : public EffectBase {
 public:
  EffectBase& Play() override;
};

/// What effects made of particles have in common.
class ParticleEffectBase : public EffectBase {
 public:
  void SetLayer(int layer) override;
  void SetSortingLayerName(const LayerName& name) override;
  void SetSortingOrder(int order) override;
  void Initalize() override;
  EffectBase& Play() override;
  void Stop(bool isImmediately = false) override;

 protected:
  /// Whether it has been stopped and all its particles are gone.
  bool HasFadedOut() const;

  std::vector<Particles*> _particleSystems;

 private:
  std::vector<Renderer*> _renderers;
  bool _stopping = false;
};

/// Goes back when its particles have had their time.
class ParticleEffect : public ParticleEffectBase {
 public:
  float Duration();
  void SetSortingOrder(int order) override;
  void Initalize() override;
  EffectBase& Play() override;
  void OnUpdate(float dt) override;

 private:
  bool _hasEffectForceSortingOrder = false;
  float _duration = -1, _left = 0;  // seconds
};

/// Plays until it is stopped.
class ParticleLoopEffect final : public ParticleEffectBase {
 public:
  void Stop(bool isImmediately = false) override;
  void ImmediatelyStop();
  void Pause();
  void Resume();
  void OnUpdate(float dt) override;
};

/// Gives the particles beside it the effect's colour, or their own one back.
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

/// An effect with this in it keeps the sorting orders of its layout.
class EffectForceSortingOrder final : public Component {
 public:
  void SetSortingOrder(int order);
};

}  // namespace Halvo
