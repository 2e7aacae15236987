#pragma once
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Animated effect that an avatar wears. The prefix of each slot decides whether it is in front of or behind the
/// avatar: "f_", "b_", "back_f_" or "back_b_".
class AvatarEffectSkel final : public YRLayeredSkel {
 public:
  using YRLayeredSkel::Initialize;
  Task<> Initialize(std::string key, LayerDic layerDic, int posX, int posY);
  Task<> Initialize(std::string key, float scale, LayerDic layerDic, int posX, int posY);
  /// Returns the container for a slot. Logs an error and returns null if the name has no known prefix.
  Node* GetParentContainer(std::string_view slotName) const;

  void Describe(auto& field) {
    YRLayeredSkel::Describe(field);
    FIELDS(field, _frontOverContainer, _frontUnderContainer, _backOverContainer, _backUnderContainer);
  }

 private:
  WeakRef<SortingGroup> _frontOverContainer, _frontUnderContainer, _backOverContainer, _backUnderContainer;
};

/// Owns the worn effect and adapts it to the avatar's direction and movement.
class AvatarEffectManager final : public Component {
 public:
  bool HasEffect() const { return bool(_avatarEffectSkel); }
  Task<> CreateEffect(std::string code, YRLayeredSkel::LayerDic layerDic);
  void Clear();

  void ChangeDirection(int dir);
  void SetWait();
  void SetMove();
  void SetStop();
  void SetStopForShare();  // stops at the pose for shared pictures
  void SetAnimation(const std::string& animationName, bool isLoop);
  static Vec2 GetInvertScale(std::string_view key, int dir);
  bool IsFront() const { return _direction < 2; }

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _container);
  }

 private:
  bool Has(std::string_view animation) const;
  std::string Choose(std::string_view name) const;
  void Mirror(std::string_view animation) { _container->SetScale(GetInvertScale(animation, _direction)); }

  WeakRef<Node> _container;
  WeakRef<AvatarEffectSkel> _avatarEffectSkel;
  std::string _currentAnimationName;
  int _direction = 0;
  ScopedSubscription _createDelayObserver, _directionDelayObserver;
};

}  // namespace Halvo
