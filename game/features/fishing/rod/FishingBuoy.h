#pragma once
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// The buoy, and the water that moves around it. Both play the same data, which comes with each spot. Without it
/// nothing happens here.
class FishingBuoy final : public BaseUIComponent {
 public:
  /// Throws if it doesn't come.
  Task<> LoadBuoySkel(std::string code);
  void SetupBuoySkel();
  /// Another one will be loaded.
  void RestartPreparation();
  /// What flies, floats and is pulled back. Null until it is loaded.
  YRSkel* Buoy() const { return _buoySkel.Get(); }
  bool IsLoaded() const { return _buoySkel && _waterSurfaceSkel; }

  /// It leaves the rod soon, lands after so many seconds, and floats.
  void Throw(float landing);
  void Investigate();
  void Bite();
  /// It hangs at the rod again.
  void ReturnToRod();
  /// The water moves, where the buoy is now if not elsewhere.
  void Splash(std::string_view animation, std::optional<Vec2> at = {});
  void Glitter() const;

 private:
  void Place(YRSkel& skel, int canvas, std::string_view animation);
  void Play(std::string_view animation) { _buoySkel->Skeleton().Play(0, animation, false); }

  WeakRef<YRSkel> _buoySkel, _waterSurfaceSkel;
  ScopedSubscription _leaves, _lands;
};

/// An effect in front of the avatar, where the node is.
void PlayFishingEffect(EffectType type, const Node& at, float scale, std::optional<EffectCustomData> data = {});

}  // namespace Halvo
