#pragma once
#include "game/features/main/MainPresenter.h"

namespace Halvo {

/// Makes ready what the root presenter needs from outside the scenes: fonts, logs, the way to the web, and caches that
/// lie in the right place and leave the device some room.
class Vesk final : public Component {
 public:
  void OnStart() override;
  static void AutoCacheClear();
  /// Digits, perhaps behind a minus.
  static bool IsNumber(std::string_view text);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _mainPresenter);
  }

 private:
  WeakRef<MainPresenter> _mainPresenter;
};

}  // namespace Halvo
