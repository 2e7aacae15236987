#pragma once
#include "game/features/profile/HonorView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Presenter of the window in which players choose the title for their profile.
class HonorPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Honor().ToString(); }
  void OnInitialize() override;
  void OpenHonor();

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  void RequestUserTrophySave();
  Task<> Save(HonorItemView::Title title);
  void CloseHonorScene();

  WeakRef<HonorView> _view;
  HonorItemView::Title _currentHonorData;  // the title that was clicked last
};

}  // namespace Halvo
