#pragma once
#include "engine/motion/Skeleton.h"
#include "game/core/records/FieldNames.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// A small animal that runs while an answer from the server is awaited. Short waits never show it.
class YRMiniLoading final : public BaseUIComponent {
 public:
  void SetAnimal(std::string_view key, int posX, int posY, bool flipX);
  /// Not to be seen yet.
  void Show() override;
  void StartAnimation();
  /// By the loading screen, whose hint it would stand on.
  void SetCovered(bool isCovered) { _skelSkeleton->Host().SetActive(!isCovered); }
  /// It vanishes at once, and is gone a moment later.
  void StartHideAnimation();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _skelSkeleton);
  }

 private:
  WeakRef<Engine::Skeleton> _skelSkeleton;
  ScopedSubscription _next;  // it appears, or it goes
  bool _isShowAnime = false;
};

}  // namespace Halvo
