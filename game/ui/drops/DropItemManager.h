#pragma once
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/framework/InstancePool.h"
#include "game/ui/drops/DropItemView.h"

namespace Halvo {

class DropItemPool final : public InstancePool<DropItemView> {};

/// Pool of the icons for everything that players earn.
class DropItemManager final : public QNKit::ComponentSingleton<DropItemManager> {
 public:
  void Initialize();
  /// Creates the first icons. Returns true when they are ready.
  Task<bool> Load();
  bool IsLoaded() const { return _isLoaded; }

  /// Returns null before Initialize().
  DropItemView* GetDropItemView();
  void ReturnDropItemView(DropItemView& icon);
  int DropCount() const { return _pool ? _pool->IdleCount() : 0; }
  /// Destroys half of the idle icons, but keeps at least 20.
  void Shrink();
  void Remove();

 private:
  WeakRef<DropItemPool> _pool;
  bool _isLoaded = false;
};

}  // namespace Halvo
