#pragma once
#include "game/area/objects/AreaAvatarView.h"
#include "game/core/names/EnumType.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

class AreaBehaviour;
class FurnitureBehaviour;

/// What a touch opens. Other scenes have the windows: here the own avatar walks up, both greet each other, and the
/// camera shows them beside the place that the window will take.
class AreaWindows {
 public:
  explicit AreaWindows(AreaBehaviour& area) : _area(area) {}

  // Each kind opens once in two seconds.
  void SelectProductionFurniture(Vec3 cell, const ProductionType& type);
  void OnSelectProductionFurniture(FurnitureBehaviour& furniture, Vec3 cell);
  void SelectGachaFurniture(const std::string& gachaCode);
  void SelectBbsFurniture();
  void OpenSellWindow(AreaAvatarView& npc, const std::string& code);
  void OpenShopWindow(AreaAvatarView& npc, const std::string& code);
  void OpenExchangeWindow(AreaAvatarView& npc, const std::string& code);
  void OpenGiveWindow(AreaAvatarView& npc, const std::string& code);
  /// As if the player had touched the first one who does that here.
  void TryAreaNpcTap(const std::string& type);
  static std::string GetNpcCodeByBridge(const AreaBridgeData& bridge);

  // ---- the way there
  void OpenProductionWindow(Vec3 furniture, const ProductionType& type, Vec3 stand);
  void OpenFishing(Vec3 furniture, Vec3 stand);
  std::optional<Vec3> GetProductionFurnitureFrontCoord(Coordinate coordinate, Direction direction) const;
  /// A way to a place in front of the own avatar that the camera sees well.
  std::optional<Isometric::World::Path> GetCameraGatherFrontCoord(Vec3 from) const;

 private:
  using NpcEvent = Event<std::string, WeakRef<AreaAvatarView>>;
  /// Whether the last time is long enough ago. Then this is the last time.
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
