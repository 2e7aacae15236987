#pragma once
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Buoy and the water around it. Both use the same skeleton, which is loaded for each spot. Until then all functions do
/// nothing.
class FishingBuoy final : public BaseUIComponent {
 public:
  /// Throws if the skeleton can't be loaded.
  Task<> LoadBuoySkel(std::string code);
  void SetupBuoySkel();
  /// Removes the skeletons, before others are loaded.
  void RestartPreparation();
  /// Returns the buoy, or null until it has loaded.
  YRSkel* Buoy() const { return _buoySkel.Get(); }
  bool IsLoaded() const { return _buoySkel && _waterSurfaceSkel; }

  /// Plays the cast. `landing`: seconds until the buoy reaches the water.
  void Throw(float landing);
  void Investigate();
  void Bite();
  /// Plays the pose of the buoy at the rod.
  void ReturnToRod();
  /// Animates the water at `at`, or at the buoy if `at` is empty.
  void Splash(std::string_view animation, std::optional<Vec2> at = {});
  void Glitter() const;

 private:
  void Place(YRSkel& skel, int canvas, std::string_view animation);
  void Play(std::string_view animation) { _buoySkel->Skeleton().Play(0, animation, false); }

  WeakRef<YRSkel> _buoySkel, _waterSurfaceSkel;
  ScopedSubscription _leaves, _lands;
};

/// Plays an effect at the position of `at`, in front of the avatar.
void PlayFishingEffect(EffectType type, const Node& at, float scale, std::optional<EffectCustomData> data = {});

}  // namespace Halvo
