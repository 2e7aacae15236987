#include "game/area/view/TapSelection.h"

#include "engine/base/Random.h"
#include "engine/ui/Ui.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {
namespace {

constexpr std::array GRANDPA_ACTIONS{"hello", "joy", "frustrate", "surprise", "sad", "thanks"};

}  // namespace

void TapSelection::SmartSelect(Vec3 point) {
  const auto touched = Ui::ShapesAt(point.Flat());
  if (!touched.empty()) {
    const Node& front = *touched.front();
    if (auto* const furniture = front.FindUpwards<FurnitureBehaviour>()) {
      if (furniture->Code().starts_with("furniture_bbs_")) return _area.Windows.SelectBbsFurniture();
      if (TapFurniture(*furniture)) return;
    } else if (auto* const avatar = front.FindUpwards<AreaAvatarView>()) {
      if (TapAvatar(*avatar)) return;
    }
  }
  TapGround(point);
}

bool TapSelection::TapFurniture(FurnitureBehaviour& furniture) {
  const auto* const meta = furniture.Metadata();
  if (meta && meta->Properties.IsProduction() && _area.Garden().GetObjectById(furniture.Id())) {
    const ProductionType* const type = meta->Properties.ProductionType;
    if (type == &ProductionType::Cooking() || type == &ProductionType::Craft()) {
      _area.Windows.OnSelectProductionFurniture(furniture, furniture.LogicalCoord);
    }
    return true;
  }
  const auto* const bridge = _area.BridgeDic.Find(furniture.Code());
  if (!bridge) return false;
  if ((*bridge)->Type == "gacha") {
    furniture.SetSkelTapAnimation();
    SoundManager::Instance().PlaySe("yr_sound_top");
    _area.Windows.SelectGachaFurniture((*bridge)->GachaCode);
  }
  return true;
}

bool TapSelection::TapAvatar(AreaAvatarView& avatar) {
  IAvatarView& character = avatar.Avatar();
  const std::string& code = character.GetCode();
  const auto& animals = AvatarConfiguration::FarmAnimalConfigurationList;
  if (avatar.IsFarmAnimal()) {
    if (!animals || !animals->Has(code)) return false;
    TapFarmAnimal(avatar);
    return true;
  }
  if (TapBridge(avatar)) return true;
  if (avatar.IsSkelNpc()) {
    if (code != "spine_npc_grandpa") return false;
    character.PlayAction(GRANDPA_ACTIONS[size_t(Random::Between(0, GRANDPA_ACTIONS.size() - 1))], false);
  } else if (character.IsSelf()) {
    CheerSelfAvatar();
  } else if (!code.empty() && !code.starts_with("npc") && !code.starts_with("farmanimal")) {
    constexpr float ABOVE_THE_CARD = 0.4f;
    _area.CameraWork.KeepInView(avatar.Host().Position(), ABOVE_THE_CARD);
    OnTappedAvatar(code);
  }
  return true;
}

bool TapSelection::TapBridge(AreaAvatarView& avatar) {
  for (auto& [key, bridge] : _area.BridgeDic) {
    if (AreaWindows::GetNpcCodeByBridge(*bridge) != avatar.Code()) continue;
    if (bridge->Type == "shop") _area.Windows.OpenShopWindow(avatar, bridge->ShopCode);
    else if (bridge->Type == "exchange") _area.Windows.OpenExchangeWindow(avatar, bridge->ExchangeCode);
    else if (bridge->Type == "sell" && avatar.IsSkelNpc()) _area.Windows.OpenSellWindow(avatar, bridge->SellCode);
    else if (bridge->Type == "sell") _area.Windows.OpenGiveWindow(avatar, bridge->SellCode);
    return true;
  }
  return false;
}

/// The animal comes to the player or plays a happy action. Its random movement then continues.
void TapSelection::TapFarmAnimal(AreaAvatarView& animal) {
  if (Random::Between(0, 1) == 1) {
    const auto aside = [] { return float(Random::Between(-2, 1)); };
    const Vec3 self = _area.GardenAvatarDirector.GetSelfAvatarCoords();
    _area.GardenAvatarDirector.MoveAvatar(animal.Code(), Vec3(self.x + aside(), self.y + aside()));
  } else {
    animal.StopMove(false);
    animal.Avatar().PlayAction(animal.Avatar().GetCode() + "_joy", false);
  }
}

void TapSelection::CheerSelfAvatar() {
  const WeakRef<AreaAvatarView> self = _area.SelfAvatarView;
  if (!self) return;
  self->ChangeDirection(Isometric::RotateRight(self->Direction()));
  self->Avatar().PlayActionAndThen(
      "action_joy", [this, self] { _area.GardenAvatarDirector.ApplyPostureForCoord(*self, self->Coord(), {}, true); });
  _area.GardenAvatarDirector.StopMoveAvatar(self->Code(), self->Coord(), self->Direction());
  _area.RequestAvatarAction("action_joy");
}

// ---- Ground

std::optional<TapSelection::TapTarget> TapSelection::FindTapTarget(Vec3 point) const {
  // Looks for plants first: at the rear edges they extend beyond the area.
  const Vec3 cell = _area.Gestures.ToCellCoord(point);
  const CellType type = _area.Garden().GetCellType(cell);
  if (type == CellType::Soil || type == CellType::Plant) return TapTarget{cell, cell, type};
  const auto destination = _area.World().FindDestinationableCoordByPosition(point);
  if (!destination || !_area.World().IsValid(*destination)) return std::nullopt;
  return TapTarget{*destination, cell, _area.Garden().GetCellType(*destination)};
}

void TapSelection::TapGround(Vec3 point) {
  const auto tapped = FindTapTarget(point);
  if (tapped && tapped->Type == CellType::Plant) {
    if (const auto* const plant = _area.Garden().GetObjectByCoord<PlantBehaviour>(tapped->Cell)) {
      _area.OnPlantTapped(tapped->Cell, plant->Code());
    }
  } else if (tapped && tapped->Type == CellType::Soil) {
    _area.OnSoilSelected(tapped->Cell);
  } else {
    _area.OnClearSingleSelect();
    if (tapped) MoveSelfAvatar(tapped->Destination);
  }
}

void TapSelection::OnTapGestureGardenJob(const GestureInformation& tap) {
  const auto tapped = FindTapTarget(_area.MainCamera().ToWorld(tap.Origin));
  if (tapped && tapped->Type == CellType::Plant) {
    if (_area.Garden().GetObjectByCoord<PlantBehaviour>(tapped->Cell)) _area.OnWorkedPlantTapped(tapped->Cell);
  } else if (!tapped || tapped->Type != CellType::Soil || ModeUtility::CurrentAreaMode != SelectMode::Plant) {
    _area.OnHideSelectedPlantInfoBalloon();
  }
}

void TapSelection::MoveWorkingAvatar(const GestureInformation& tap) {
  const auto tapped = FindTapTarget(_area.MainCamera().ToWorld(tap.Origin));
  if (tapped && tapped->Type != CellType::Soil && tapped->Type != CellType::Plant) MoveSelfAvatar(tapped->Destination);
}

void TapSelection::OnTapGestureCamera(const GestureInformation& tap) {
  const Vec3 point = _area.MainCamera().ToWorld(tap.Origin);
  const auto touched = Ui::ShapesAt(point.Flat());
  const auto* const avatar = touched.empty() ? nullptr : touched.front()->FindUpwards<AreaAvatarView>();
  if (!avatar) {
    if (const auto destination = _area.World().FindDestinationableCoordByPosition(point)) MoveSelfAvatar(*destination);
  } else if (avatar->Avatar().IsSelf()) {
    CheerSelfAvatar();
  } else if (avatar->IsPlayer()) {
    OnTappedAvatar(avatar->Avatar().GetCode());
  }
}

// ---- Own avatar

void TapSelection::MoveSelfAvatar(Vec3 target, Callback<void()> onComplete) {
  const WeakRef<AreaAvatarView> self = _area.SelfAvatarView;
  if (!self || !_area.GardenAvatarDirector.MovableAvater(self->Code(), target)) return;
  MovingBehaviour& moving = self->Moving();
  if (moving.CurrentTo() != target || onComplete) {
    const auto start = [this, self, target, onComplete = std::move(onComplete)] {
      AvatarDirector& director = _area.GardenAvatarDirector;
      if (!director.MovableAvater(self->Code(), target)) {  // the avatar has arrived there with its last step
        director.ApplyPostureForCoord(*self, self->Coord(), {}, false);
        director.StopMoveAvatar(self->Code(), self->Coord(), self->Direction());
        return onComplete();
      }
      using WalkResult = AvatarDirector::WalkResult;
      const auto walk = director.MoveAvatar(self->Code(), target);
      _selfAvatarMoveObserver = walk.Then(_area, [onComplete](WalkResult end) {
        if (end != WalkResult::Stopped) onComplete();
      });
    };
    if (ModeUtility::CurrentAreaMode != SelectMode::Playing && moving.NextCoord()) moving.OnMoveStart(start);
    else start();
  }
  ShowTapMarks(target);
}

void TapSelection::ShowTapMarks(Vec3 target) {
  const Vec3 place = _area.Grid().CoordToPositionOfTopVertex(target) - Vec3(0, 32);
  auto& effects = YREffectManager::Instance();
  effects.Play(EffectType::AreaGridtapunder, SortingLayerDefine::Object,
               AreaObjectSorting::SortingOrder(target, InnerOrder::Back), &_area.ObjectsLayer(), place);
  effects.Play(EffectType::AreaGridtapover, SortingLayerDefine::Foreground, _area.CanvasOrder(), &_area.ObjectsLayer(),
               place);
}

void TapSelection::MoveSelfAvatarNearGrowthTarget(Vec3 cell) {
  if (_area.SelfAvatarView) _area.GardenAvatarDirector.MoveAvatarNearTarget(_area.SelfAvatarView->Code(), cell);
}

}  // namespace Halvo
