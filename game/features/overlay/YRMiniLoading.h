#pragma once
#include "engine/motion/Skeleton.h"
#include "game/core/records/FieldNames.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Small running animal, shown while a reply from the server takes longer than usual.
class YRMiniLoading final : public BaseUIComponent {
 public:
  void SetAnimal(std::string_view key, int posX, int posY, bool flipX);
  /// Activates the animal, which stays invisible until StartAnimation().
  void Show() override;
  void StartAnimation();
  /// Hides the animal while the loading screen is shown, because it would cover the tips.
  void SetCovered(bool isCovered) { _skelSkeleton->Host().SetActive(!isCovered); }
  /// Hides the animal at once and deactivates it a moment later.
  void StartHideAnimation();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _skelSkeleton);
  }

 private:
  WeakRef<Engine::Skeleton> _skelSkeleton;
  ScopedSubscription _next;  // timer for the animal's appearance or its end
  bool _isShowAnime = false;
};

}  // namespace Halvo
