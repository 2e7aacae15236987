#pragma once
#include "game/framework/BaseView.h"

namespace Halvo {

class MainView final : public BaseView {
 public:
  void ShowCover() { _cover->Show(); }
  void HideCover() { _cover->Hide(); }

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _cover);
  }

 private:
  WeakRef<BaseUIComponent> _cover;  // hides the screen during an automatic reload
};

}  // namespace Halvo
