#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// One fish in the water, as a shadow: it swims about, and when a buoy lies there it may look at it, peck and bite.
///
/// It consists of two nodes. Its own lies still and only bobs; the body below it has the place and the heading. A
/// heading of 0 points to the shore, which lies right. All places are those of the layer in which the fish swim.
class FishingSwimFish final : public BaseUIComponent {
 public:
  using Sign = std::shared_ptr<FishingSignData>;

  /// How it really looks. Hidden until it is pulled out of the water; who does so takes it over.
  Ref<YRImage> RealFishImage;

  void Initialize(Ref<ITextureLoader> loader, YRSkel& body, float swimLine);
  void SetSignData(Sign sign) { _sign = std::move(sign); }
  const Sign& SignData() const { return _sign; }
  void SetRarity(std::string_view rarity);
  void SetLimited() { _fishSkel->SetSkin("rd"); }
  /// Downloads its picture. Without one it swims all the same.
  void SetRealFishImage();

  // ---- coming and going
  /// Somewhere in the water, and hidden.
  void PreparationTransform(bool isFirstOne);
  void StartSwim(float delay);
  void ShowFish();
  void HideFish();
  /// It swims off. `complete` is told when it has gone, unless it was reset before; the handle is active until either.
  Running StartEscape(Callback<void()> action = {}, Callback<void(FishingSwimFish&)> complete = {});
  /// It stays where it is, and ends whatever it was doing.
  void Reset();
  void OnCloseScene();

  // ---- swimming
  void DoMoveForward();
  /// One physics step.
  void MoveUpdate(float dt);
  bool IsMoveForward() const { return _isOutside || _toForward; }
  bool IsOutSide() const { return _isOutside; }
  bool IsShowFish() const { return _isShowFish; }
  bool IsSwimming() const { return _isSwimming; }
  /// Goes where it likes: it isn't busy with a buoy, turning or leaving.
  bool SwimsFreely() const { return _doSwimUpdate; }
  BaseUIComponent& FishBody() const { return *_fishSkel; }
  /// Where the body is.
  Vec2 GetFishCanvasPosition() const { return (Host().Position() + Body().Position()).Flat(); }

  // ---- a meal: one motion after the other. Each ends without success if the fish is reset meanwhile
  void StartMealProcess() { _doSwimUpdate = false; }
  /// Comes to the buoy and looks at it.
  Task<> StartCogntion(BaseUIComponent& buoy);
  /// Pecks once; the action comes shortly before.
  Task<> StartInvestigate(BaseUIComponent& buoy, Callback<void()> action);
  /// Ends in the moment of the bite, right after the action.
  Task<> StartBite(BaseUIComponent& buoy, Callback<void()> action);
  /// The rod is pulled.
  void DoPullUp() { StopBiteLoop(); }

  void OnDestroy() override { StopBiteLoop(); }

 private:
  Node& Body() const { return _fishSkel->Host(); }

  Ref<ITextureLoader> _textureLoader;
  Ref<YRSkel> _fishSkel;
  Sign _sign;
  Ref<EffectBase> _biteLoopEffect;
  bool _doSwimUpdate = false, _isOutside = false, _toForward = true, _isShowFish = true, _isSwimming = false;

  void StopBiteLoop();
};

}  // namespace Halvo
