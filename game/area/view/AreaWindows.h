#pragma once
#include "game/area/objects/AreaAvatarView.h"
#include "game/core/names/EnumType.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

class AreaBehaviour;
class FurnitureBehaviour;

/// Opens shops, workbenches and boards after a tap. The windows belong to other scenes. This class lets the own avatar
/// walk up and greet, and moves the camera so that both are visible beside the window.
class AreaWindows {
 public:
  explicit AreaWindows(AreaBehaviour& area) : _area(area) {}

  // Each of these ignores calls within two seconds of the last one.
  void SelectProductionFurniture(Vec3 cell, const ProductionType& type);
  void OnSelectProductionFurniture(FurnitureBehaviour& furniture, Vec3 cell);
  void SelectGachaFurniture(const std::string& gachaCode);
  void SelectBbsFurniture();
  void OpenSellWindow(AreaAvatarView& npc, const std::string& code);
  void OpenShopWindow(AreaAvatarView& npc, const std::string& code);
  void OpenExchangeWindow(AreaAvatarView& npc, const std::string& code);
  void OpenGiveWindow(AreaAvatarView& npc, const std::string& code);
  /// Acts as if the player had tapped the first NPC of this type: "shop", "sell" or "exchange". Returns false if there
  /// is none.
  bool TryAreaNpcTap(const std::string& type);
  static std::string GetNpcCodeByBridge(const AreaBridgeData& bridge);

  // ---- Approaching
  void OpenProductionWindow(Vec3 furniture, const ProductionType& type, Vec3 stand);
  void OpenFishing(Vec3 furniture, Vec3 stand);
  std::optional<Vec3> GetProductionFurnitureFrontCoord(Coordinate coordinate, Direction direction) const;
  /// Returns a path to a cell in front of the own avatar that is well visible.
  std::optional<Isometric::World::Path> GetCameraGatherFrontCoord(Vec3 from) const;

 private:
  using NpcEvent = Event<std::string, WeakRef<AreaAvatarView>>;
  /// Returns false if less than two seconds have passed since `last`; otherwise sets `last` to now.
  static bool MayOpen(std::optional<double>& last);
  void ShowWindowAfterFocusNpc(AreaAvatarView& npc, const std::string& code, const NpcEvent& open);
  void Greet(WeakRef<AreaAvatarView> npc);
  void WalkUp(Vec3 stand, Vec3 furniture);
  struct Focus {
    Vec3 Target;
    float Duration;
  };
  Focus FocusOn(Vec3 stand, Vec3 other, float panelWidth, float zoom) const;

  AreaBehaviour& _area;
  std::optional<double> _lastSelectProductionFurnitureTime, _lastSelectBbsFurnitureTime, _lastSelectGachaFurnitureTime,
      _lastSelectExchangeFurnitureTime, _lastSelectShopFurnitureTime, _lastSelectGiveFurnitureTime,
      _lastSelectSellFurnitureTime;
};

}  // namespace Halvo
