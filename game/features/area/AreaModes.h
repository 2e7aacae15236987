#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// Select mode of the area, and the screens that open over it.
class AreaModes final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  /// Subscribes to all events of the view.
  void DefineViewHandling();
  /// Closes the UI of the mode that ends, and remembers playing and photo mode if `next` only covers them.
  void WillChangeSelectMode(SelectMode next);
  /// Shows tools, menus and icons of the current mode. `before`: the mode that has ended.
  void ShowTools(SelectMode before);
  void Publish(MethodTable& methods);

  void Set(SelectMode mode);
  /// Ends the current mode if it is one of `modes`, and returns to the one that it has covered.
  void End(std::initializer_list<SelectMode> modes);
  /// Closes all panels over the area, and ends all work there.
  void CloseAll();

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

  std::vector<SelectMode> _covered;             // playing and photo mode, while something covers them
  SelectMode _shownTools = SelectMode::Normal;  // mode whose tools are shown
};

}  // namespace Halvo
