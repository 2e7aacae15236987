#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// Updates the scenery views when AreaModel changes.
class AreaScenery final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Initialize();
  bool IsFoundationReady() const { return _isFoundationBaseReady && _isFoundationFrontReady; }
  /// Shows the scenery of the model again, after a film has replaced it.
  void Restore() const;
  /// Cancels pictures that are still loading.
  void CancelLoads();

 private:
  using Update = std::function<Task<>(std::string code)>;
  void Follow(const Event<std::string>& changed, ScopedSubscription& load, const char* failure, Update update);

  ScopedSubscription _sky, _background, _foreground, _foundation;
  bool _isFoundationBaseReady = false, _isFoundationFrontReady = false;
};

}  // namespace Halvo
