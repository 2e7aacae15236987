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
  WeakRef<YRImage> RealFishImage;

  void Initialize(WeakRef<ITextureLoader> loader, YRSkel& body, float swimLine);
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
  TaskHandle StartEscape(Callback<void()> action = {}, Callback<void(FishingSwimFish&)> complete = {});
  /// It stays where it is, and ends whatever it was doing.
  void Reset();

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
  Vec2 GetFishCanvasPosition() const { return UIRect().Position() + Place(); }

  // ---- a meal: one motion after the other. Each ends with a CancelledError if the fish is reset meanwhile
  void StartMealProcess() { _doSwimUpdate = false; }
  /// Comes to the buoy and looks at it.
  Task<> StartCogntion(WeakRef<BaseUIComponent> buoy);
  /// Pecks once; the action comes shortly before.
  Task<> StartInvestigate(WeakRef<BaseUIComponent> buoy, Callback<void()> action);
  /// Ends in the moment of the bite, right after the action.
  Task<> StartBite(WeakRef<BaseUIComponent> buoy, Callback<void()> action);
  /// The rod is pulled.
  void DoPullUp() { StopBiteLoop(); }

  void OnDestroy() override { StopBiteLoop(); }

 private:
  enum Track { Swim, Facing = 2, Appearance };
  /// How it comes to a place: in a bow to one side, the more it has to turn.
  struct Bow {
    float Weight = 0, Bend = 0;
  };

  Node& Body() const { return _fishSkel->Host(); }
  // Both nodes lie in the middle of what is around them, which has no size: so the anchored place is the local one.
  Vec2 Place() const { return _fishSkel->UIRect().Position(); }
  float Heading() const { return Body().Rotation(); }
  void Put(Vec2 place) { _fishSkel->UIRect().SetPosition(place); }

  void DoSwim();
  void ChangeNewton(float dt);
  bool IsInside(Vec2 place) const;
  void TurnBack();
  Tween TurnTo(float heading, float seconds);
  void ChangeFishDirection();
  void PlaySwimLoopAnimation(std::string_view name) { _fishSkel->Skeleton().Play(Swim, name, true); }
  void PlaySingleAnimation(std::string_view name, std::string_view loop);
  Task<> Leave(bool isHidden, Callback<void(FishingSwimFish&)> complete);

  Vec2 Hook(const BaseUIComponent& buoy) const;
  Tween Halt(Vec2 hook);
  Bow RotateAnimation(float heading, std::string_view straight);
  Tween SwimTo(Vec2 end, Bow bow, float seconds);
  Task<> Snap(WeakRef<BaseUIComponent> buoy, float heading, Ease ease, Callback<void()> soon = {});
  void Struggle(BaseUIComponent& buoy);
  void StopBiteLoop();

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRSkel> _fishSkel;
  Sign _sign;
  float _swimLine = 0;
  const char* _nowDirectionAngle = nullptr;
  WeakRef<EffectBase> _biteLoopEffect;

  float _mass = 1;                // large fish are slower
  float _newton = 0, _accel = 0;  // the force that drives it, and its speed in units per second
  float _angle = 0;               // degrees that it drifts in each step
  bool _toForward = true;         // it drives on, else it slows down
  bool _updateNewton = false;     // until it has the force that it wants
  bool _isFirst = true;           // since it came it hasn't slowed down yet
  bool _doSwimUpdate = false, _isOutside = false, _isShowFish = true, _isSwimming = false, _isBiteHide = false;

  ScopedSubscription _changeNewtonDisposer, _fishDisposer, _buoyDisposer, _escape;
};

}  // namespace Halvo
