#pragma once
#include "game/area/objects/AreaAvatarView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Base of all shops and exchange counters with an NPC behind them: opening, receiving goods and leaving.
class CounterPresenter : public BasePresenter {
 public:
  void Close() override;

 protected:
  enum Layer { LOCK, BASE, POPUP, FRONT };  // canvases of every counter, back to front

  /// Blocks touches on the garden while it exists, for example during a payment.
  class AreaTouchLock {
   public:
    explicit AreaTouchLock(IMainPresenter& main);
    AreaTouchLock(const AreaTouchLock&) = delete;
    ~AreaTouchLock();

   private:
    WeakRef<IMainPresenter> _main;
  };

  // ---- Parts that differ between counters
  virtual void ShowView() = 0;
  virtual void HideView() = 0;  // hides the counter with all windows above it

  CanvasId At(Layer layer) const { return {SceneName(), layer}; }
  /// Opens the counter. It fills the screen unless `isFromArea` is set, that is, unless an NPC in the garden has opened
  /// it.
  void OpenCounter(WeakRef<AreaAvatarView> npc, bool isFromArea);
  /// Closes the counter. With `hasDrops` the camera makes room for the items that fly into the bag.
  void LeaveCounter(bool hasDrops = false);
  /// Closes the scene in low-memory mode instead of keeping it for the next visit.
  virtual void CloseOnLowMemory();
  /// Registers received items. They fly into the bag when the player leaves the counter.
  void ReserveDrops(const DataList<DropData>& drops);

  WeakRef<AreaAvatarView> _targetNpc;

 private:
  Task<> ShowWhenReady();
  Task<> FinishLeaving();
  bool HasDrops() const;

  bool _isFromArea = false;
  ScreenLock _screenLock;
  ScopedSubscription _motion;
};

}  // namespace Halvo
