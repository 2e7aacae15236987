#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// What a touch means at the moment, and which screen opens over the area for it.
class AreaModes final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  /// Listens to all that the view reports.
  void DefineViewHandling();
  /// Puts away what belonged to the mode that ends.
  void WillChangeSelectMode(SelectMode next);
  void Publish(MethodTable& methods);

  void Set(SelectMode mode);
  /// Of all that may lie over the area, before the garden changes under it.
  void CloseFeatures(bool doMotion = true, bool doResetSelfMode = true);
  void CloseInformation(bool doMotion, bool doResetSelfMode);

 private:
  void DefineTaps();
  void DefineNpcs();
  void DefineGardening();
  void DefineEditing();
  void DefineAvatars();
  void ShowWhyNot(Vec3 cell);
  void OpenProduction(Vec3 cell, const ProductionType& type);
  void OpenBbs();
  void OpenShop(const std::string& code, const WeakRef<AreaAvatarView>& npc);

  /// Behind a loading screen if it isn't there yet. One that doesn't come opens nothing, and the area comes back.
  template <class... A> void Open(const ProjectScene& scene, MethodName method, A... with) {
    OpenCommand({scene, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  void OpenCommand(PipeCommand command);
  void ComeBack();
};

}  // namespace Halvo
