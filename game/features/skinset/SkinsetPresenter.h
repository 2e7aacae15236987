#pragma once
#include "game/features/skinset/SkinsetView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Screen for choosing the frame around the player's portrait. It also changes the gardening button.
class SkinsetPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Skinset().ToString(); }
  void OnInitialize() override;
  void OpenSkinset();
  void HideUIMotion(bool doMotion, bool doResetSelfMode, bool doCloseScene);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  Task<> RequestFrames(bool wears);
  Task<> RequestUserSkinsetSave(std::string code);
  void Wear(const std::string& code) const;

  WeakRef<SkinsetView> _view;
};

}  // namespace Halvo
