#pragma once
#include "game/area/model/AreaModel.h"
#include "game/area/model/AreaResponse.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/names/UserKey.h"
#include "game/core/services/Logger.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

class AreaPresenter;

/// Base for the parts of AreaPresenter. They share its view and model.
class AreaSubPresenter : protected SceneCalls {
 public:
  explicit AreaSubPresenter(AreaPresenter& area) : _area(area) {}
  AreaSubPresenter(const AreaSubPresenter&) = delete;

 protected:
  ~AreaSubPresenter() = default;
  AreaBehaviour& View() const;
  AreaModel& Model() const;
  AvatarDirector& Director() const { return View().GardenAvatarDirector; }
  SyncAreaAvatarManager& Sync() const { return View().GardenSyncAreaAvatarManager; }
  WeakRef<AreaAvatarView> Self() const { return View().SelfAvatarView; }
  IMainPresenter& Main() const override;

  AreaPresenter& _area;
};

}  // namespace Halvo
