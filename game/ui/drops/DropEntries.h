#pragma once
#include "game/framework/IPresenter.h"
#include "game/ui/drops/DropBurst.h"
#include "game/ui/drops/GiftBoxes.h"

namespace Halvo {

struct AreaMakeData;
struct ExchangeItemData;
struct GridsHarvestData;
struct GridsHelpData;
struct GridsWaterData;
struct SellItemData;

/// Receives from other scenes what the player has earned, shows it as falling icons at the right place and reports when
/// they have landed. What is earned behind another screen waits until that has closed.
class DropEntries final : public Component {
 public:
  using Drops = DropBurst::Drops;

  WeakRef<DropBurst> Burst;
  WeakRef<GiftBoxes> Boxes;
  Callback<void()> ShowBasketIcon;  // items begin to fly to the menu's basket
  // An icon has landed in the menu or the status column.
  Callback<void(DropGroup, int amount, bool isLast)> UpdateFromDrop;

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader);
  /// Registers the methods by which other scenes report earnings. The scene's presenter registers the same ones.
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    Component::Describe(field);
    field("burst", Burst);
    field("boxes", Boxes);
  }

 private:
  void OnGridsWater(std::shared_ptr<GridsWaterData> waterData);
  void OnGridsHarvest(std::shared_ptr<GridsHarvestData> harvestData);
  void OnGridsHelp(std::shared_ptr<GridsHelpData> helpData);
  void OnEventDrop(const OrderedMap<CallValue>& event);
  void OnAreaMake(std::shared_ptr<AreaMakeData> makeData);
  void OnQuestClear(const Drops& drops);
  void ShowGiftBox(const std::string& presentChanceType, bool hasNormalBox, bool isSpot);

  void ReservationDropItem(const Drops& drops);
  void StartReservationDropItem(float delay);
  void ShowDropItem(const Drops& drops, int dropX, int dropY, int waitMS, bool hasAbundanceRare);
  void Earn(const Drops& drops, Vec3 place, int waitMS, bool hasAbundanceRare = false);

  Vec3 AskArea(MethodName method, std::vector<CallValue> with = {});
  Vec3 SelfPosition() { return AskArea("SelfAvatarUIPosition"); }
  Vec3 GardenerPosition();
  void CompleteDropAll();
  void Pipe(const ProjectScene& scene, MethodName method, std::vector<CallValue> with = {});

  WeakRef<IMainPresenter> _main;
  Drops _reservationDropData;
};

}  // namespace Halvo
