#pragma once
#include "game/framework/SceneCalls.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

/// Base class of the presenters, each of which controls one scene. It registers with the root presenter when it starts,
/// and reaches other scenes only by their names.
///
/// Publish() lists the methods that other scenes may call. An override calls that of its base class first.
class BasePresenter : public Component, public IPresenter, protected SceneCalls {
 public:
  virtual bool IsOpen() const { return _isOpen; }
  /// Stores a request to the server, to be sent later by another scene's call.
  virtual void SetWaitCommand(std::string waitCommandCode, OrderedMap<CallValue> param);
  virtual void WaitToRequest() { _hasWaitCommand = false; }
  virtual bool HasWaitRequest() const { return _hasWaitCommand; }
  virtual void AdjustSafeArea() {}

  // Lock and unlock touches on one of this scene's canvases.
  void LockLocalScreen(int canvasIndex, float alpha = 0, bool fixedAlpha = false);
  void UnlockLocalScreen(int canvasIndex);
  void LockLocalFadeScreen(int canvasIndex, float duration, float fromAlpha, float toAlpha, float delay = 0,
                           Callback<void()> complete = nullptr);
  void UnlockLocalFadeScreen(int canvasIndex, bool isImmediate = false, Callback<void()> complete = nullptr);

  // ---- IPresenter
  void SetMainPresenter(IMainPresenter& root) override { _mainPresenter = root; }
  void Close() override {}
  const MethodTable& Published() override { return Component::Published(); }

  void OnStart() override;
  void Publish(MethodTable& methods) override;

 protected:
  IMainPresenter& Main() const override;
  Halvo::ContentLoader* ContentLoader() const { return Main().ContentLoader(); }

  bool _isOpen = false;
  std::string _waitCommand;
  OrderedMap<CallValue> _waitCommandParam;
  bool _hasWaitCommand = false;

 private:
  WeakRef<IMainPresenter> _mainPresenter;
};

}  // namespace Halvo
