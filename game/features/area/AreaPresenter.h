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
#include "game/features/area/AreaResidents.h"
#include "game/features/area/AreaSave.h"
#include "game/features/area/AreaSelection.h"
#include "game/features/area/AreaVisitors.h"
#include "game/features/area/OwnAvatar.h"

namespace Halvo {

/// Steers the place where the player is: builds it, keeps up with the others who are there, and carries out what the
/// player does with plants and furniture. Other scenes reach it by the names that it publishes.
class AreaPresenter final : public BasePresenter {
 public:
  using BasePresenter::ContentLoader;
  using BasePresenter::Main;

  AreaModel Model;

  // ---- what the touches of this moment mean
  ObservableValue<Halvo::SelectMode> SelectMode;
  ObservableValue<Halvo::SelectMode> SelectForceMode;  // what the own avatar is busy with, whatever the mode is
  ObservableValue<bool> SelectAbundanceMode;

  // ---- topics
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
  AreaHooks Hooks{*this};

  std::string SceneName() const override { return ProjectScene::Area().ToString(); }
  void OnInitialize() override;
  void Close() override;
  void Publish(MethodTable& methods) override;

  AreaBehaviour& View() const { return *_view; }
  const std::string& UserAvatarId() const { return _userAvatarId; }

  // ---- the way into an area: the moves of the others wait until its end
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
