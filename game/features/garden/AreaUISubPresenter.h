#pragma once
#include "game/framework/SubPresenter.h"

namespace Halvo {

class AreaUIPresenter;
class AreaUIModel;
class AreaUIView;

/// Handles one part of the garden's tools. It is a component on the node of the AreaUIPresenter, which initialises it
/// and forwards the events below.
class AreaUISubPresenter : public SubPresenter {
 public:
  using SubPresenter::Initialize;
  /// Connects buttons and callbacks. Called once, after all views were initialised.
  virtual void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader);

  virtual void WillEnterArea() {}
  /// Called when the area is shown and its tools are in normal mode.
  virtual void DidEnterArea() {}
  virtual void OnOpenGardeningMenu() {}
  virtual void OnCloseGardeningMenu() {}
  /// Hides balloons that explain why a button is locked, without animation.
  virtual void HideLockBalloon() {}

 protected:
  AreaUIPresenter& Presenter() const { return *_tools; }
  AreaUIModel& Model() const;
  AreaUIView& View() const;

  /// Plays an effect on `button` and opens `page` of the manual.
  void OpenManual(Node& button, const std::string& page, int order) const;
  void OpenManual(const std::string& page) const;
  /// Sorting order for the effect on help buttons, in front of the information icons.
  static int HintSortingOrder();

 private:
  WeakRef<AreaUIPresenter> _tools;
};

}  // namespace Halvo
