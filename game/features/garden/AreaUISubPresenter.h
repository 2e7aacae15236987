#pragma once
#include "game/framework/SubPresenter.h"

namespace Halvo {

class AreaUIPresenter;
class AreaUIModel;
class AreaUIView;

/// One matter of the garden's tools. It lies on the presenter's node, which starts it and passes these events on.
class AreaUISubPresenter : public SubPresenter {
 public:
  using SubPresenter::Initialize;
  /// Binds what the player can touch. All views are ready by now.
  virtual void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader);

  virtual void WillEnterArea() {}
  /// The garden is there, and its tools are in normal mode again.
  virtual void DidEnterArea() {}
  /// The player is back from whatever was done.
  virtual void OnNormalMode() {}
  virtual void OnOpenGardeningMenu() {}
  virtual void OnCloseGardeningMenu() {}
  /// Balloons that tell why something can't be used yet go at once.
  virtual void HideLockBalloon() {}

 protected:
  AreaUIPresenter& Presenter() const { return *_tools; }
  AreaUIModel& Model() const;
  AreaUIView& View() const;

  /// A glitter on the button, and the page of the manual.
  void OpenManual(Node& button, const std::string& page, int order) const;
  void OpenManual(const std::string& page) const;
  /// The sorting order of what glitters on a button: in front of the menus at the side.
  static int HintSortingOrder();

 private:
  WeakRef<AreaUIPresenter> _tools;
};

}  // namespace Halvo
