#pragma once
#include "game/core/records/FieldNames.h"
#include "game/ui/drops/DropPictures.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/effects/Flight.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class DropItemView;

/// Receives events about the flight of each icon.
class IDropListener {
 public:
  virtual ~IDropListener() = default;
  virtual void OnDropStart() = 0;
  virtual void OnCollectStart(const DropItemView& icon) = 0;
  virtual void OnCollectComplete(DropItemView& icon) = 0;
  // Called when a finger begins to collect icons, and when it is lifted.
  virtual void OnStartManualCollect() = 0;
  virtual void OnEndManualCollect() = 0;
};

/// Motion of one falling icon. Times are in seconds, positions in canvas units from the canvas's upper left corner.
struct DropPlan {
  std::shared_ptr<const DropData> Data;
  DropPictures::PictureRef Picture;
  int DispValue = 1;             // value of this icon
  bool IsAbundanceRare = false;  // whether the drop is a result of the harvest boost
  float Wait = 0;                // delay of the whole burst
  // Position where the drop was earned, and offset from there to its landing position, measured right and down.
  Vec2 Origin, Landing;
  float ShowAjstTime = 0, DurationAjstTime = 0, DropAjstTime = 0;
};

/// Icon of something that the player has earned. It pops out, lies there until some time has passed or a finger touches
/// it, and flies to its counter, which bounces.
///
/// Animates itself in OnUpdate(), since tweens would allocate memory for hundreds of icons.
class DropItemView final : public BaseUIComponent {
 public:
  /// Returns the counter to which a drop flies, as a header type of UIUtility.
  static std::string_view FlightTarget(std::string_view type, std::string_view code);

  void Initalize();
  void Initialize(DropPlan plan, WeakRef<IDropListener> listener);
  /// Moves the place where the drop was earned, after the camera has moved.
  void UpdatePosition(Vec2 home);
  /// Flies to its counter now, unless it hasn't fallen yet.
  void CollectAuto();
  void Reset();

  const DropPlan& Plan() const { return _plan; }
  const DropData& Data() const { return *_plan.Data; }
  bool IsRare() const { return _isRare; }
  Vec2 DefaultPosition() const { return _plan.Origin; }

  void OnUpdate(float dt) override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _icon);
  }

 private:
  enum class State { Idle, Waiting, Dropping, Lying, Flying };

  int BaseSize();
  void DropAction();
  void Fall();
  void OnDropEnd();
  void Fly();
  void OnCollectEnd();
  void OnTouch(const Pointer& pointer);
  void PlayHere(EffectType type, const EffectCustomData* flight = nullptr);
  Vec2 Rest() const { return _plan.Origin + Vec2{_plan.Landing.x, 10 - _plan.Landing.y}; }

  WeakRef<InteractiveUIComponent> _container;
  WeakRef<YRImage> _icon;
  DropPlan _plan;
  WeakRef<IDropListener> _listener;
  WeakRef<EffectBase> _rareGlowEffect;
  State _state = State::Idle;
  bool _isRare = false, _isStrong = false;
  float _time = 0;  // seconds in this state; while falling and lying, seconds since the fall began

  // current flight, in world coordinates
  Flight _flight;
};

}  // namespace Halvo
