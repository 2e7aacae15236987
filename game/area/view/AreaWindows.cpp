#include "game/area/view/AreaWindows.h"

#include "game/area/model/AreaUtility.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {
namespace {

constexpr double REOPEN_SECONDS = 2.001;
constexpr float PRODUCTION_PANEL = 412, NPC_PANEL = 448;  // widths of the windows in canvas units
// Time between the opening of the window and the end of the camera motion.
constexpr float OPEN_BEFORE_ARRIVAL_SECONDS = 0.4f;

}  // namespace

bool AreaWindows::MayOpen(std::optional<double>& last) {
  const double now = World::Now(Clock::Real);  // this clock never goes back, unlike the system time
  if (last && now - *last < REOPEN_SECONDS) return false;
  last = now;
  return true;
}

void AreaWindows::SelectProductionFurniture(Vec3 cell, const ProductionType& type) {
  if (MayOpen(_lastSelectProductionFurnitureTime)) _area.OnProductionFurnitureSelected(cell, &type);
}

void AreaWindows::OnSelectProductionFurniture(FurnitureBehaviour& furniture, Vec3 cell) {
  furniture.ApplySelectEffect();
  const auto* const meta = furniture.Metadata();
  if (meta && meta->Properties.ProductionType) SelectProductionFurniture(cell, *meta->Properties.ProductionType);
}

void AreaWindows::SelectGachaFurniture(const std::string& gachaCode) {
  if (MayOpen(_lastSelectGachaFurnitureTime)) _area.OnGachaFurnitureSelected(gachaCode);
}

void AreaWindows::SelectBbsFurniture() {
  if (MayOpen(_lastSelectBbsFurnitureTime)) _area.OnBbsFurnitureSelected();
}

void AreaWindows::OpenSellWindow(AreaAvatarView& npc, const std::string& code) {
  if (MayOpen(_lastSelectSellFurnitureTime)) ShowWindowAfterFocusNpc(npc, code, _area.OnSelectSellNpc);
}
void AreaWindows::OpenShopWindow(AreaAvatarView& npc, const std::string& code) {
  if (MayOpen(_lastSelectShopFurnitureTime)) ShowWindowAfterFocusNpc(npc, code, _area.OnSelectShopNpc);
}
void AreaWindows::OpenExchangeWindow(AreaAvatarView& npc, const std::string& code) {
  if (MayOpen(_lastSelectExchangeFurnitureTime)) ShowWindowAfterFocusNpc(npc, code, _area.OnSelectExchangeNpc);
}
void AreaWindows::OpenGiveWindow(AreaAvatarView& npc, const std::string& code) {
  if (MayOpen(_lastSelectGiveFurnitureTime)) ShowWindowAfterFocusNpc(npc, code, _area.OnSelectGiveNpc);
}

bool AreaWindows::TryAreaNpcTap(const std::string& type) {
  for (auto& [key, bridge] : _area.BridgeDic) {
    if (bridge->Type != type) continue;
    AreaAvatarView* const npc = _area.GardenAvatarDirector.GetAvatar(GetNpcCodeByBridge(*bridge));
    if (!npc) return false;
    if (type == "sell" && !bridge->SellCode.empty()) OpenGiveWindow(*npc, bridge->SellCode);
    else if (type == "shop" && !bridge->ShopCode.empty()) OpenShopWindow(*npc, bridge->ShopCode);
    else if (type == "exchange" && !bridge->ExchangeCode.empty()) OpenExchangeWindow(*npc, bridge->ExchangeCode);
    else return false;
    return true;
  }
  return false;
}

std::string AreaWindows::GetNpcCodeByBridge(const AreaBridgeData& bridge) {
  if (!bridge.Npc) return bridge.NpcCode;
  const bool hasSkin = bridge.Npc->Type == "spine" && !bridge.Npc->Skin.empty();
  return hasSkin ? bridge.Npc->Resource + "_" + bridge.Npc->Skin : bridge.Npc->Resource;
}

// ---- Approaching

/// Returns the camera position that shows `stand` and `other` in the centre of the space beside the window.
AreaWindows::Focus AreaWindows::FocusOn(Vec3 stand, Vec3 other, float panelWidth, float zoom) const {
  const float right = ViewConfiguration::SafeAreaFeelingRight() + panelWidth;
  const float left = ViewConfiguration::SafeAreaFeelingLeft() + 10;
  const float width = ViewConfiguration::CanvasWidth(), height = ViewConfiguration::CanvasHeight();
  const float free = width - right - left;
  const Vec3 a = _area.Grid().CoordToPosition(stand), b = _area.Grid().CoordToPosition(other);
  const Vec3 middle = (a + b) * 0.5f;
  const float unit = AreaConstant::SymbolZoomIn * 2 / height;  // world units per canvas unit at the final zoom
  const Vec3 target((free > 128 ? middle.x : a.x) - unit * (left + width * 0.5f - right - free * 0.5f),
                    middle.y + unit * height / 3);
  return {target, _area.CameraWork.GetZoomFeelingDuration(target, zoom)};
}

void AreaWindows::WalkUp(Vec3 stand, Vec3 furniture) {
  const auto& grid = _area.Grid();
  const bool isRightOfIt = grid.CoordToPosition(stand).x > grid.CoordToPosition(furniture).x;
  const Direction facing = isRightOfIt ? Direction::FrontLeft : Direction::FrontRight;
  _area.Taps.MoveSelfAvatar(stand, [this, facing] {
    if (_area.SelfAvatarView) _area.SelfAvatarView->ChangeDirection(facing);
  });
}

void AreaWindows::OpenProductionWindow(Vec3 furniture, const ProductionType& type, Vec3 stand) {
  _area.Gestures.WaitingMotionLockScreen(-1);
  _area.OnHideAreaUI();
  WalkUp(stand, furniture);
  const auto [target, duration] = FocusOn(stand, furniture, PRODUCTION_PANEL, AreaConstant::SymbolZoomIn);
  _area.CameraWork.Approach(target, AreaConstant::SymbolZoomIn, duration);
  After(_area, std::max(duration - OPEN_BEFORE_ARRIVAL_SECONDS, 0.08f), [this, furniture, &type] {
    _area.Gestures.WaitingMotionUnLockScreen(0);
    _area.OnOpenProductionWindow(furniture, &type);
  });
}

void AreaWindows::OpenFishing(Vec3 furniture, Vec3 stand) {
  _area.OnHideAreaUI();
  WalkUp(stand, furniture);
  const float zoom = std::max(AreaConstant::SymbolZoomIn, _area.MainCamera().HalfHeight - 50);
  const auto [target, duration] = FocusOn(stand, furniture, PRODUCTION_PANEL, zoom);
  _area.CameraWork.Approach(target, zoom, duration + OPEN_BEFORE_ARRIVAL_SECONDS);
  After(_area, std::max(duration - OPEN_BEFORE_ARRIVAL_SECONDS, 0.08f), [this] { _area.OnOpenFishing(); });
}

void AreaWindows::ShowWindowAfterFocusNpc(AreaAvatarView& npc, const std::string& code, const NpcEvent& open) {
  _area.Gestures.WaitingMotionLockScreen(-1);
  _area.GardenAvatarDirector.HideAllNpcNameLabel();
  const Vec3 cell = npc.Coord(), self = _area.GardenAvatarDirector.GetSelfAvatarCoords();
  const Vec3 stand = _area.World().FindZNearestWalkableCoord(cell + Vec3(1, -1)).value_or(self);
  const WeakRef<AreaAvatarView> greeter = npc;
  if (stand == self) Greet(greeter);
  else _area.Taps.MoveSelfAvatar(stand, [this, greeter] { Greet(greeter); });
  _area.OnHideAreaUI();
  const auto [target, duration] = FocusOn(cell, stand, NPC_PANEL, AreaConstant::SymbolZoomIn);
  _area.CameraWork.Approach(target, AreaConstant::SymbolZoomIn, duration);
  After(_area, std::max(duration - OPEN_BEFORE_ARRIVAL_SECONDS, 0.08f), [this, code, greeter, &open] {
    _area.Gestures.WaitingMotionUnLockScreen(0);
    open(code, greeter);  // needed even without `greeter`: closing the window restores the rest of the UI
  });
}

void AreaWindows::Greet(WeakRef<AreaAvatarView> npc) {
  if (const auto self = _area.SelfAvatarView) {
    self->ChangeDirection(Direction::FrontLeft);
    self->Avatar().PlayAction("hello", false);
  }
  if (!npc) return;
  if (!npc->IsSkelNpc()) npc->ChangeDirection(Direction::FrontRight);
  npc->Avatar().PlayAction("hello", false);
}

std::optional<Vec3> AreaWindows::GetProductionFurnitureFrontCoord(Coordinate coordinate, Direction direction) const {
  return _area.World().FindZNearestWalkableCoord(AreaUtility::InFrontOf(coordinate, direction).ToVector3());
}

std::optional<Isometric::World::Path> AreaWindows::GetCameraGatherFrontCoord(Vec3 from) const {
  static constexpr Vec2 ASIDE[]{{-2, 1}, {1, -2}, {0, -1}, {-1, 0}};  // offsets by direction
  const auto self = _area.SelfAvatarView;
  if (!self) return std::nullopt;
  const Direction facing = self->Direction();
  const Coordinate front = AreaUtility::InFrontOf(Coordinate::From(self->Coord()), facing);
  const auto inside = [](float value) { return std::clamp(value, 0.f, AreaConstant::MaxAreaWidthF - 1); };
  const Vec2 cell = front.ToVector3().Flat() + ASIDE[size_t(facing)];
  return _area.World().FindZNearestStandingCoord(from, {inside(cell.x), inside(cell.y), float(front.Z)});
}

}  // namespace Halvo
