#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// Select mode of the area, and the screens that open over it.
class AreaModes final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  /// Subscribes to all events of the view.
  void DefineViewHandling();
  /// Closes the UI of the mode that ends.
  void WillChangeSelectMode(SelectMode next);
  void Publish(MethodTable& methods);

  void Set(SelectMode mode);
  /// Closes all panels over the area.
  void CloseFeatures(bool doMotion = true, bool doResetSelfMode = true);
  void CloseInformation(bool doMotion, bool doResetSelfMode);

 private:
  void DefineTaps();
  void DefineNpcs();
  void DefineGardening();
  void DefineEditing();
  void DefineAvatars();
  void ExplainRefusal(Vec3 cell);
  void OpenProduction(Vec3 cell, const ProductionType& type);
  void OpenBbs();
  void OpenShop(const std::string& code, const WeakRef<AreaAvatarView>& npc);

  /// Loads the scene behind a loading screen if necessary. If that fails, the area's UI returns.
  template <class... A> void Open(const ProjectScene& scene, MethodName method, A... with) {
    OpenCommand({scene, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  void OpenCommand(PipeCommand command);
  void RestoreUI();
};

}  // namespace Halvo
