#pragma once
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/framework/InstancePool.h"
#include "game/ui/drops/DropItemView.h"

namespace Halvo {

class DropItemPool final : public InstancePool<DropItemView> {};

/// Lends the icons of all that players earn. They are used again and again.
class DropItemManager final : public QNKit::ComponentSingleton<DropItemManager> {
 public:
  void Initialize();
  /// Makes the first ones. True when they are there.
  Task<bool> Load();
  bool IsLoaded() const { return _isLoaded; }

  /// Null before Initialize.
  DropItemView* GetDropItemView();
  void ReturnDropItemView(DropItemView& icon);
  int DropCount() const { return _pool ? _pool->IdleCount() : 0; }
  /// Gives half of the idle ones back, and keeps 20.
  void Shrink();
  void Remove();

 private:
  WeakRef<DropItemPool> _pool;
  bool _isLoaded = false;
};

}  // namespace Halvo
