#pragma once
#include "game/area/objects/AreaAvatarView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// A counter with somebody behind it: how one comes, pays, gets something and leaves again, whatever is traded there.
class CounterPresenter : public BasePresenter {
 public:
  void Close() override;

 protected:
  enum Layer { LOCK, BASE, POPUP, FRONT };  // the canvases of each counter, from the back

  /// The garden below stands still while somebody pays.
  class AreaTouchLock {
   public:
    explicit AreaTouchLock(IMainPresenter& main);
    AreaTouchLock(const AreaTouchLock&) = delete;
    ~AreaTouchLock();

   private:
    WeakRef<IMainPresenter> _main;
  };

  // ---- what differs
  virtual void ShowView() = 0;
  virtual void HideView() = 0;  // with all windows over it

  CanvasId At(Layer layer) const { return {SceneName(), layer}; }
  /// Without anybody behind it, or from a menu, the counter fills the screen.
  void OpenCounter(WeakRef<AreaAvatarView> npc, bool isFromArea);
  /// The garden is seen a little beside its middle while something flies into the bag.
  void LeaveCounter(bool hasDrops = false);
  /// On a device with little memory a counter doesn't wait for the next visit.
  virtual void CloseOnLowMemory();
  /// It flies into the bag when the player leaves.
  void ReserveDrops(const DataList<DropData>& drops);

  WeakRef<AreaAvatarView> _targetNpc;

 private:
  Task<> Uncover();
  Task<> GoAway();
  bool HasDrops() const;

  bool _isFromArea = false;
  ScreenLock _curtain;
  ScopedSubscription _motion;
};

}  // namespace Halvo
