#pragma once
#include "game/framework/SceneCalls.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

/// Steers one scene. It registers with the root presenter when it starts, and reaches other scenes only by their names.
///
/// What others may call stands in Publish; derived classes call the one of their base first.
class BasePresenter : public Component, public IPresenter, protected SceneCalls {
 public:
  virtual bool IsOpen() const { return _isOpen; }
  /// A stored request for the server, which somebody will ask to be sent.
  virtual void SetWaitCommand(std::string waitCommandCode, OrderedMap<CallValue> param);
  virtual void WaitToRequest() { _hasWaitCommand = false; }
  virtual bool HasWaitRequest() const { return _hasWaitCommand; }
  virtual void AdjustSafeArea() {}

  // Keep touches from one of this scene's canvases.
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
