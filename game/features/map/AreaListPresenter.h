#pragma once
#include "game/features/map/AreaListView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/Throttle.h"

namespace Halvo {

/// Map of all areas to which the player can travel.
class AreaListPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "AreaList"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- Called by other scenes
  void OpenAreaList();
  /// Marks the data as outdated, so that the next opening reloads it.
  void SetDataUpdate();
  void CloseAreaListScene() { Main().CloseScene(ProjectScene::AreaList()); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Area = std::shared_ptr<AreaMapInfoData>;

  Task<> LoadList();
  /// Updates the icons of the open map. If that fails, the map stays as it is.
  Task<> Refresh();
  void SetAreaMap(const AreaMapData& map);
  void Prepare(AreaListMapIconView& icon, const Area& area, std::optional<Vec2> arrow = {});
  void ShowLoadingCount();
  void ShowPopup(const Area& area);
  void HidePopup();
  void RequestEnterArea(const AreaMapInfoData& area);
  Task<> Travel(std::string code, TipsType tips);
  void HideUIMotion();
  void OnTappedCloseSceneButton();

  WeakRef<AreaListView> _view;
  bool _isUpdate = false;
  Throttle _requests{1};
  ScopedSubscription _loading, _refreshing, _travelling;
  std::string _shown;  // latest reply, in JSON
  int _loadedCount = 0, _iconNum = 0;
};

}  // namespace Halvo
