#include "game/ui/drops/DropEntries.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"
#include "game/protocol/commands/Exchange.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/commands/Selling.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/drops/DropItemManager.h"

namespace Halvo {

void DropEntries::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  _main = main;
  Burst->SetTextureLoader(std::move(loader));
  Burst->CompleteDropAllHandler = [this] { CompleteDropAll(); };
  Burst->OnStartManualCollectHandler = [this] { Pipe(ProjectScene::Area(), "StartManualDropCollect"); };
  Burst->OnEndManualCollectHandler = [this] { Pipe(ProjectScene::Area(), "EndManualDropCollect"); };
  Burst->CollectStartHandler = [this](DropGroup group) {
    if (group == DropGroup::Furniture) Pipe(ProjectScene::AreaUI(), "ShowBasketIcon");
    if (group == DropGroup::Item || group == DropGroup::Rare) ShowBasketIcon();
  };
  Burst->CollectHandler = [this](DropGroup group, int amount, bool isLast) {
    if (group == DropGroup::Furniture) Pipe(ProjectScene::AreaUI(), "UpdateItemFromDrop", {amount, isLast});
    else UpdateFromDrop(group, amount, isLast);
  };
}

void DropEntries::Publish(MethodTable& methods) {
  methods.Add("OnGridsWater", *this, &DropEntries::OnGridsWater);
  methods.Add("OnGridsHarvest", *this, &DropEntries::OnGridsHarvest);
  methods.Add("OnGridsHelp", *this, &DropEntries::OnGridsHelp);
  methods.Add("OnEventDrop", *this, &DropEntries::OnEventDrop);
  methods.Add("OnAreaMake", *this, &DropEntries::OnAreaMake);
  methods.Add("OnExchangeItem", [this](std::shared_ptr<ExchangeItemData> data, int waitMS) {
    if (data) Earn(data->Drops, SelfPosition(), waitMS);
  });
  methods.Add("OnDelivery", [this](std::shared_ptr<SellItemData> data, int waitMS) {
    if (data) Earn(data->Drops, SelfPosition(), waitMS);
  });
  methods.Add("OnBuy", [this](std::shared_ptr<DropData> drop, int waitMS) {
    if (drop) Earn({drop}, SelfPosition(), waitMS);
  });
  methods.Add("OnQuestClear", *this, &DropEntries::OnQuestClear);
  methods.Add("ShowGiftBox", *this, &DropEntries::ShowGiftBox);
  methods.Add("ReservationDropItem", *this, &DropEntries::ReservationDropItem);
  methods.Add("HasReservationDropItem", [this] { return !_reservationDropData.empty(); });
  methods.Add("StartReservationDropItem", *this, &DropEntries::StartReservationDropItem);
  methods.Add("ShowDropItem", *this, &DropEntries::ShowDropItem);
  methods.Add("CollectAllDrops", *Burst, &DropBurst::CollectAllDrops);
  methods.Add("OnMoveCamera", *Burst, &DropBurst::OnMoveCamera);
}

// ---- positions on the screen

void DropEntries::Pipe(const ProjectScene& scene, MethodName method, std::vector<CallValue> with) {
  _main->PipeScene({scene, std::move(method), std::move(with)}, false);
}

/// Asks the area for a position in pixels, measured right and down. Returns the middle of the screen if there is no
/// area.
Vec3 DropEntries::AskArea(MethodName method, std::vector<CallValue> with) {
  const Vec3 middle{ViewConfiguration::ScreenWidth() / 2, ViewConfiguration::ScreenHeight() / 2, 0};
  return _main->ReciprocateScene({ProjectScene::Area(), std::move(method), std::move(with)}).Or(middle);
}

/// Returns the position above the cell where the player's avatar stands.
Vec3 DropEntries::GardenerPosition() {
  const Vec3 cell = _main->ReciprocateScene({ProjectScene::Area(), "GetSelfAvatarCoords"}).Or(Vec3());
  return AskArea("CoordToUIPositionWithHeight",
                 {Vec3{std::trunc(cell.x), std::trunc(cell.y), std::trunc(cell.z)}, std::string("area")});
}

// ---- earnings by action

void DropEntries::Earn(const Drops& drops, Vec3 place, int waitMS, bool hasAbundanceRare) {
  ShowDropItem(drops, int(place.x), int(place.y), waitMS, hasAbundanceRare);
}

void DropEntries::OnGridsWater(std::shared_ptr<GridsWaterData> waterData) {
  if (waterData) Earn(waterData->Drops, GardenerPosition(), 1300);
}

void DropEntries::OnGridsHarvest(std::shared_ptr<GridsHarvestData> harvestData) {
  if (!harvestData) return;
  const bool isBoosted = harvestData->Abundance && harvestData->Abundance->IsActive;
  Earn(harvestData->Drops, GardenerPosition(), 1300, isBoosted);
}

void DropEntries::OnGridsHelp(std::shared_ptr<GridsHelpData> helpData) {
  if (!helpData) return;
  Earn(helpData->Drops, GardenerPosition(), 1300);
  Pipe(ProjectScene::GlobalUI(), "OnHelpLeft", {helpData->Left});
}

void DropEntries::OnEventDrop(const OrderedMap<CallValue>& event) {
  const auto value = [&]<class T>(std::string_view key, T otherwise) -> T {
    const CallValue* const found = event.Find(key);
    return found ? found->Or(otherwise) : otherwise;
  };
  const Vec2 cell{value("targetGridX", 0.f), value("targetGridY", 0.f)};
  Earn(value("drops", Drops()), AskArea("CoordToUIPosition", {cell, value("gardenType", std::string("area"))}), 0);
}

void DropEntries::OnAreaMake(std::shared_ptr<AreaMakeData> makeData) {
  if (!makeData) return;
  const Vec3 place = SelfPosition();
  makeData->X = int(place.x);
  makeData->Y = int(place.y);
  Earn(makeData->Drops, place, 1600);
}

void DropEntries::OnQuestClear(const Drops& drops) {
  if (drops.empty()) return;
  const Vec3 place = SelfPosition();
  Boxes->HideGiftBox();
  ShowDropItem(drops, int(place.x), int(place.y), 0, false);
}

void DropEntries::ShowGiftBox(const std::string& presentChanceType, bool hasNormalBox, bool isSpot) {
  const Vec3 place = SelfPosition();
  const float x = std::trunc(place.x), y = std::trunc(place.y);
  if (hasNormalBox) Boxes->ShowGiftBox(x, y);
  if (!presentChanceType.empty()) Boxes->ShowPresentBox(x, y, presentChanceType);
  if (isSpot) Boxes->ShowSpotGiftBox(x, y, hasNormalBox, !presentChanceType.empty());
}

// ---- earnings that wait until a screen has closed

void DropEntries::ReservationDropItem(const Drops& drops) {
  _reservationDropData.insert(_reservationDropData.end(), drops.begin(), drops.end());
}

void DropEntries::StartReservationDropItem(float delay) {
  if (_reservationDropData.empty()) return;
  const Vec3 place = SelfPosition();
  ShowDropItem(std::exchange(_reservationDropData, {}), int(place.x), int(place.y), int(delay * 1000), false);
}

// ---- falling icons

void DropEntries::ShowDropItem(const Drops& drops, int dropX, int dropY, int waitMS, bool hasAbundanceRare) {
  Burst->ShowDropItem(drops, float(dropX), float(dropY), waitMS, hasAbundanceRare);
  After(*this, waitMS / 1000.0 + 1.6, [this, drops] {
    if (_main) _main->OnEndDropItem(drops);
  });
  const auto isPoint = [](auto& drop) { return drop && drop->Type == "rankingPoint"; };
  if (std::ranges::any_of(drops, isPoint)) Pipe(ProjectScene::Quest(), "EnableUpdateRanking");
}

void DropEntries::CompleteDropAll() {
  DropItemManager::Instance().Shrink();
  Pipe(ProjectScene::Area(), "EndManualDropCollect");
}

REGISTER_COMPONENT(DropEntries);

}  // namespace Halvo
