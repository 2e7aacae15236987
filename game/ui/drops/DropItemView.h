#pragma once
#include "game/core/records/FieldNames.h"
#include "game/ui/drops/DropPictures.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/effects/Flight.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class DropItemView;

/// Hears of the way of each icon.
class IDropListener {
 public:
  virtual ~IDropListener() = default;
  virtual void OnDropStart() = 0;
  virtual void OnCollectStart(const DropItemView& icon) = 0;
  virtual void OnCollectComplete(DropItemView& icon) = 0;
  // A finger collects them, and is lifted.
  virtual void OnStartManualCollect() = 0;
  virtual void OnEndManualCollect() = 0;
};

/// How one icon falls. Times in seconds, places in units of the canvas from its upper left corner.
struct DropPlan {
  std::shared_ptr<const DropData> Data;
  DropPictures::PictureRef Picture;
  int DispValue = 1;             // how much it stands for
  bool IsAbundanceRare = false;  // the harvest boost has brought it
  float Wait = 0;                // for the whole burst
  Vec2 Origin, Landing;          // where it was earned, and how far to the right and down from there it lands
  float ShowAjstTime = 0, DurationAjstTime = 0, DropAjstTime = 0;
};

/// One icon of what a player has earned. It pops out, lies there for a while or until a finger sweeps over it, and
/// flies to the counter of its kind, which bounces.
///
/// It moves by itself from frame to frame: tweens would take memory for each of hundreds.
class DropItemView final : public BaseUIComponent {
 public:
  /// What it flies to: the name of a header object.
  static std::string_view FlightTarget(std::string_view type, std::string_view code);

  void Initalize();
  void Initialize(DropPlan plan, WeakRef<IDropListener> listener);
  /// The garden has moved, and with it the place where it was earned.
  void UpdatePosition(Vec2 home);
  /// Flies now if it has fallen already.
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
  float _time = 0;  // in this state; while it falls and lies, since it began to fall

  // its flight, in the world
  Flight _flight;
};

}  // namespace Halvo
