#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Fish in the water, drawn as a shadow. It swims around, and can approach a buoy, peck at it and bite.
///
/// Consists of two nodes: the component's own node only bobs up and down, and the body below it has the position and
/// the heading. Heading 0 points right, to the shore. All positions are relative to the layer of the fish.
class FishingSwimFish final : public BaseUIComponent {
 public:
  using Sign = std::shared_ptr<FishingSignData>;  // the server's entry for one fish that can be caught

  /// Picture of the caught fish, hidden until then. FishingAvatarView takes it over when it pulls in the fish.
  WeakRef<YRImage> RealFishImage;

  void Initialize(WeakRef<ITextureLoader> loader, YRSkel& body, float swimLine);
  void SetSignData(Sign sign) { _sign = std::move(sign); }
  const Sign& SignData() const { return _sign; }
  void SetRarity(std::string_view rarity);
  void SetLimited() { _fishSkel->SetSkin("rd"); }
  /// Loads the picture of the caught fish. The fish also swims without it.
  void SetRealFishImage();

  // ---- Appearing and leaving
  /// Puts the hidden fish at a random place in the water.
  void PreparationTransform(bool isFirstOne);
  void StartSwim(float delay);
  void ShowFish();
  void HideFish();
  /// Lets the fish swim away. Calls `complete` when it is gone, unless Reset() is called before. The handle is active
  /// until either happens.
  TaskHandle StartEscape(Callback<void()> action = {}, Callback<void(FishingSwimFish&)> complete = {});
  /// Stops all motion where the fish is.
  void Reset();

  // ---- Swimming
  void DoMoveForward();
  /// Advances the fish by one physics step.
  void MoveUpdate(float dt);
  bool IsMoveForward() const { return _isOutside || _toForward; }
  bool IsOutSide() const { return _isOutside; }
  bool IsShowFish() const { return _isShowFish; }
  bool IsSwimming() const { return _isSwimming; }
  /// Returns whether the fish swims around, and is not at a buoy, turning back or leaving.
  bool SwimsFreely() const { return _doSwimUpdate; }
  BaseUIComponent& FishBody() const { return *_fishSkel; }
  /// Returns the position of the body.
  Vec2 GetFishCanvasPosition() const { return UIRect().Position() + Place(); }

  // ---- Meal. The tasks follow each other. Reset() cancels them
  void StartMealProcess() { _doSwimUpdate = false; }
  /// Approaches the buoy and looks at it.
  Task<> StartCogntion(WeakRef<BaseUIComponent> buoy);
  /// Pecks once. Calls `action` shortly before the mouth touches the buoy.
  Task<> StartInvestigate(WeakRef<BaseUIComponent> buoy, Callback<void()> action);
  /// Bites. Calls `action` when the buoy goes under, and ends then.
  Task<> StartBite(WeakRef<BaseUIComponent> buoy, Callback<void()> action);
  /// Ends the effects of the bite, because the line is pulled in.
  void DoPullUp() { StopBiteLoop(); }

  void OnDestroy() override { StopBiteLoop(); }

 private:
  enum Track { Swim, Facing = 2, Appearance };
  /// Curve of a way: how strong it is, and to which side it bends.
  struct Bow {
    float Weight = 0, Bend = 0;
  };

  Node& Body() const { return _fishSkel->Host(); }
  // The rectangles of both nodes are anchored to the middle of a parent without size, so their positions equal the
  // local ones.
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

  float _mass = 1;                // slows down large fish
  float _newton = 0, _accel = 0;  // driving force, and speed in units per second
  float _angle = 0;               // degrees by which the fish turns in each step
  bool _toForward = true;         // the fish accelerates; otherwise it slows down
  bool _updateNewton = false;     // the force still changes
  bool _isFirst = true;           // the fish has not slowed down since it appeared
  bool _doSwimUpdate = false, _isOutside = false, _isShowFish = true, _isSwimming = false, _isBiteHide = false;

  ScopedSubscription _changeNewtonDisposer, _fishDisposer, _buoyDisposer, _escape;
};

}  // namespace Halvo
