#pragma once
#include "game/features/main/MainPresenter.h"

namespace Halvo {

/// Prepares fonts, logs and services for the root presenter, moves cached files to their folders, and deletes some of
/// them if the disk is almost full.
class Vesk final : public Component {
 public:
  void OnStart() override;
  /// Deletes what can be spared on an almost full disk.
  static void AutoCacheClear();
  /// Deletes all files that the game can download again.
  static void DeleteContentCache();
  /// Whether the text has only digits, optionally after a minus sign.
  static bool IsNumber(std::string_view text);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _mainPresenter);
  }

 private:
  WeakRef<MainPresenter> _mainPresenter;
};

}  // namespace Halvo
