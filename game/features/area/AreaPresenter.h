#pragma once
#include "game/features/area/AreaArrival.h"
#include "game/features/area/AreaEdit.h"
#include "game/features/area/AreaEntry.h"
#include "game/features/area/AreaFilms.h"
#include "game/features/area/AreaGardening.h"
#include "game/features/area/AreaHooks.h"
#include "game/features/area/AreaLoading.h"
#include "game/features/area/AreaModes.h"
#include "game/features/area/AreaNews.h"
#include "game/features/area/AreaProduction.h"
#include "game/features/area/AreaResidents.h"
#include "game/features/area/AreaSave.h"
#include "game/features/area/AreaScenery.h"
#include "game/features/area/AreaSelection.h"
#include "game/features/area/AreaVisitors.h"
#include "game/features/area/OwnAvatar.h"

namespace Halvo {

/// Presenter of the current area. It builds the area, keeps all users in sync with the server and carries out the
/// player's actions. Other scenes call the functions that it publishes.
class AreaPresenter final : public BasePresenter {
 public:
  using BasePresenter::ContentLoader;
  using BasePresenter::Main;

  AreaModel Model;

  // ---- Modes
  ObservableValue<Halvo::SelectMode> SelectMode;
  ObservableValue<Halvo::SelectMode>
      SelectForceMode;  // current gardening job of the own avatar; takes precedence over SelectMode for its status
  ObservableValue<bool> SelectAbundanceMode;

  // ---- Parts of the presenter
  AreaScenery Scenery{*this};
  AreaEntry Entry{*this};
  AreaLoading Loading{*this};
  AreaNews News{*this};
  AreaArrival Arrival{*this};
  AreaModes Modes{*this};
  AreaSelection Selection{*this};
  AreaGardening Gardening{*this};
  AreaEdit Edit{*this};
  AreaSave Save{*this};
  AreaResidents Residents{*this};
  AreaFilms Films{*this};
  AreaVisitors Visitors{*this};
  OwnAvatar Own{*this};
  AreaProduction Production{*this};
  AreaHooks Hooks{*this};

  std::string SceneName() const override { return ProjectScene::Area().ToString(); }
  void OnInitialize() override;
  void Close() override;
  void Publish(MethodTable& methods) override;

  AreaBehaviour& View() const { return *_view; }
  const std::string& UserAvatarId() const { return _userAvatarId; }

  // ---- Entering an area. Movements of other users are suspended until it has ended.
  bool IsEndAreaEnterProcess() const { return !_isStartAreaEnterProcess; }
  void SetAreaEnterProcess();
  void EndAreaEnterProcess();

  void Describe(auto& field) {
    Component::Describe(field);
    field("view", _view);
  }

 private:
  void FollowModes();

  WeakRef<AreaBehaviour> _view;
  std::string _userAvatarId;
  bool _isStartAreaEnterProcess = true;
};

}  // namespace Halvo
