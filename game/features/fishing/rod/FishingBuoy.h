#pragma once
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// The buoy, and the water that moves around it. Both play the same data, which comes with each spot.
class FishingBuoy final : public BaseUIComponent {
 public:
  /// Throws if it doesn't come.
  Task<> LoadBuoySkel(std::string code);
  void SetupBuoySkel();
  /// The fishing spot goes: so does the buoy, until another is loaded.
  void RestartPreparation();
  // What flies, floats and is pulled back, and its water. Null until they are loaded.
  YRSkel* Buoy() const { return _buoySkel.Get(); }
  YRSkel* Surface() const { return _waterSurfaceSkel.Get(); }

  /// After the delay. Only one waits: another takes its place.
  void PlayAnimation(std::string key, float delay);
  /// At once. Null without a buoy.
  std::shared_ptr<Track> SetAnimation(int track, std::string_view key, bool loop);
  /// Leaves all that it does.
  void MakeReady();
  /// Around the place where the buoy is now.
  void Splash(std::string_view key) { Splash(key, Buoy() ? Buoy()->Host().Position().Flat() : Vec2{}); }
  void Splash(std::string_view key, Vec2 at);

 private:
  void Place(YRSkel& skel, int canvas, std::string_view animation);

  Ref<YRSkel> _buoySkel, _waterSurfaceSkel;
  Slot _later;
};

}  // namespace Halvo
