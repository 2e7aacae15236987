#include "engine/scene/ComponentRegistry.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// Empty scene. It opens and closes like any other.
class AreaActionPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "AreaAction"; }
  void OnInitialize() override { _view->Initialize(SceneName()); }
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  WeakRef<BaseView> _view;
};

REGISTER_COMPONENT(AreaActionPresenter);

}  // namespace Halvo
