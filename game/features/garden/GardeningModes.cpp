#include "game/features/garden/GardeningModes.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/features/garden/PlantBalloonTracker.h"
#include "game/features/garden/PlantChoice.h"
#include "game/framework/GardenSight.h"

namespace Halvo {

static std::string NoHelpsToday(const HelpLeftData& left) {
  return left.IsFirstHalf() ? "お手伝い回数が足りません。PM5時に全回復します。"
                            : "お手伝い回数が足りません。AM5時に全回復します。";
}
static constexpr const char* NO_HELPS_HERE = "本日、このお庭でのお手伝いは終わりました。";

void GardeningModes::Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  AreaUISubPresenter::Initialize(tools, main, std::move(loader));
  auto& menu = View().GardeningMenu();
  menu.PlantButton().OnClick([this] { SetPlantMode(); });
  menu.WaterButton().OnClick([this] { StartWater("StartWater"); });
  menu.HarvestButton().OnClick([this] { StartHarvest("StartHarvest"); });
  View().OtherAreaMenu().HelpButton().OnClick([this] { OnClickHelpModeButton(); });
  auto& bar = View().GardeningUI();
  bar.OnDecide = [this](SelectMode mode) { Decide(mode); };
  bar.OnEnd = [this](SelectMode mode) { End(mode); };
  bar.ModeHintButton().OnUp([this] { ShowHelp(); });
  View().PlantList().OnClose = [this] { CancelSelectPlantItem(); };
  View().UsableItems().DecideUseItem = [this](Item item) { EnterItemMode(std::move(item)); };
}

void GardeningModes::Publish(MethodTable& methods) {
  methods.Add("OnClickPlantModeButton", *this, &GardeningModes::SetPlantMode);
  methods.Add("OnClickWaterModeButton", [this] { StartWater("StartWater"); });
  methods.Add("OnClickHarvestModeButton", [this] { StartHarvest("StartHarvest"); });
  methods.Add("OnClickHelpModeButton", *this, &GardeningModes::OnClickHelpModeButton);
  methods.Add("OnEndShowPlantList", *this, &GardeningModes::CancelSelectPlantItem);
  methods.Add("TryEnterItemMode", *this, &GardeningModes::TryEnterItemMode);
  methods.Add("EnterItemMode", [this](Item item, Plant) { EnterItemMode(std::move(item)); });
  methods.Add("SetSelectMode", [this](Plant plant, Vec3, float) {
    if (plant) SetSelectMode(*plant);
  });
  methods.Add("AskAnew", [this] {
    if (View().UsableItems().IsActive()) RequestUsableInstant();
  });
  auto& bar = View().GardeningUI();
  methods.Add("EnableDecideButton", [&bar] { bar.EnableDecideButton(); });
  methods.Add("DisableDecideButton", [&bar] { bar.DisableDecideButton(); });
  methods.Add("AlertItemMaxCount", [&bar] { bar.AlertItemMaxCount(); });
  methods.Add("ShowGardeninguUIDiscriprion", [&bar] { bar.ShowDiscription(); });
  methods.Add("HideGardeninguUIDiscriprion", [&bar] { bar.HideDiscription(); });
}

// ---- Carrying out and cancelling

void GardeningModes::Decide(SelectMode mode) {
  Pipe(ProjectScene::Area(), "WaitingMotionLockScreen", -1.0f);  // locks the screen until the garden has done the work
  switch (mode) {
    case SelectMode::Plant: Pipe(ProjectScene::Area(), "DecidePlant"); break;
    case SelectMode::Water: Pipe(ProjectScene::Area(), "DecideWater"); break;
    case SelectMode::Harvest: Pipe(ProjectScene::Area(), "DecideHarvest"); break;
    case SelectMode::Help: Pipe(ProjectScene::Area(), "DecideHelp"); break;
    default: Pipe(ProjectScene::Area(), "DecideItem", Model().ItemInUse);
  }
}

void GardeningModes::End(SelectMode mode) {
  switch (mode) {
    case SelectMode::Plant: Pipe(ProjectScene::Area(), "CancelPlant"); break;
    case SelectMode::Water: Pipe(ProjectScene::Area(), "CancelWater"); break;
    case SelectMode::Harvest: Pipe(ProjectScene::Area(), "CancelHarvest"); break;
    case SelectMode::Help: Pipe(ProjectScene::Area(), "CancelHelp"); break;
    default: Pipe(ProjectScene::Area(), "CancelItem");
  }
}

// ---- Planting

void GardeningModes::SetPlantMode() {
  Pipe(ProjectScene::Area(), "StartSelectPlant");
  Host().Get<PlantChoice>()->ShowPlantList();
  ShowTutorial(Model().IsShowedPlantTutorial);
}

void GardeningModes::OnSelectedPlant(std::shared_ptr<GardeningItemData> plant) {
  Model().PlantPrice = plant->Price ? plant->Price->Coin : 0;
  Pipe(ProjectScene::Area(), "StartPlant", plant);
  View().SelectedPlantInfoBalloon().SetPlantData(plant);
  View().WillPlantBalloon().SetPlantData(std::move(plant));
  Host().Get<PlantBalloonTracker>()->ShowWillPlantBalloon(false);
}

void GardeningModes::CancelSelectPlantItem() { Pipe(ProjectScene::Area(), "EndSelectPlant"); }

// ---- Watering and harvesting

template <class... A> void GardeningModes::StartWater(MethodName start, A... with) {
  RequestUsableInstant();
  Pipe(ProjectScene::Area(), std::move(start), with...);
  ShowTutorial(Model().IsShowedWaterTutorial);
}

template <class... A> void GardeningModes::StartHarvest(MethodName start, A... with) {
  RequestUsableInstant();
  Pipe(ProjectScene::Area(), std::move(start), with...);
  ShowTutorial(Model().IsShowedHarvestTutorial);
}

void GardeningModes::EnterWaterMode(const PlantStatusData& plant) {
  if (plant.IsWaterable) return StartWater("StartWaterWithInitialItem", plant.Coord);
  StartWater("StartWater");
  if (plant.WaterLevel >= 3) ShowPlantError(plant, "お水が満タンです");
  else if (plant.NextWaterableTime > 0) ShowPlantError(plant, "", std::ceil(plant.NextWaterableTime * 0.001));
  else ShowPlantError(plant, "お水があげられません");
}

// ---- Helping in another player's garden

std::shared_ptr<HelpLeftData> GardeningModes::HelpLeft() const {
  const auto left = Reciprocate(ProjectScene::GlobalUI(), "GetHelpLeftData").Or(std::shared_ptr<HelpLeftData>());
  return left ? left : std::make_shared<HelpLeftData>();
}

void GardeningModes::OnClickHelpModeButton() {
  const auto left = HelpLeft();
  if (left->Today <= 0) return ShowErrorToast(NoHelpsToday(*left));
  if (left->Area <= 0) return ShowErrorToast(NO_HELPS_HERE);
  StartHelp("StartHelp");
}

template <class... A> void GardeningModes::StartHelp(MethodName start, A... with) {
  Pipe(ProjectScene::Area(), std::move(start), with...);
  if (!LocalPreferences::IsFirstHelp.Get()) return;
  ShowHelp();
  LocalPreferences::IsFirstHelp.Set(false);
}

void GardeningModes::HelpPlant(const PlantStatusData& plant) {
  const auto left = HelpLeft();
  if (left->Area < 1) return RefuseHelp(plant, NO_HELPS_HERE);
  if (left->Today < 1) return RefuseHelp(plant, NoHelpsToday(*left));
  if (plant.IsHelpable) return StartHelp("StartHelpWithInitialItem", plant.Coord);
  OnClickHelpModeButton();
  ShowPlantError(plant, plant.WaterLevel >= 3 ? "お水が満タンです" : "お手伝い済みです");
}

void GardeningModes::RefuseHelp(const PlantStatusData& plant, std::string why) {
  Presenter().SetMode(SelectMode::Select);
  Pipe(ProjectScene::Area(), "SingleSelect", plant.Coord);
  ShowPlantError(plant, std::move(why));
}

// ---- Tapping a plant

void GardeningModes::SetSelectMode(const PlantStatusData& plant) {
  if (!Main().IsSelfArea()) return HelpPlant(plant);
  if (!plant.IsHarvestable) return EnterWaterMode(plant);
  StartHarvest("StartHarvestWithInitialItem", plant.Coord);
}

void GardeningModes::ShowPlantError(const PlantStatusData& plant, std::string text,
                                    std::optional<double> nextWaterSeconds) const {
  Pipe(ProjectScene::Area(), "ShowPlantErrorStatusByCoord", plant.Coord.ToVector3(), std::move(text), nextWaterSeconds);
}

// ---- Items

void GardeningModes::RequestUsableInstant(Callback<void()> then) {
  const bool isEventLock = Reciprocate(ProjectScene::InformationUI(), "IsEventLock").Or(false);
  DataList<EventTaskData> tasks;
  if (isEventLock) tasks = Reciprocate(ProjectScene::Quest(), "GetQuestProceedTaskData", "use").Or(tasks);
  View().UsableItems().SetupArrow(tasks);
  Send(UserItemListCommand{.Type = "instant", .Size = -1},
       {*this,
        [this, isEventLock, then = std::move(then)](auto& reply) {
          AreaUIModel& model = Model();
          model.SetUserItemListData(*reply, isEventLock);
          View().UsableItems().SetUsableItemData(
              {model.GridsBoostItemMergeData, model.GridsLuckItemMergeData, model.GridsShizukusanItemMergeData});
          if (then) then();
        }},
       // Without a handler of its own, a failure would make the root presenter deselect all plants.
       {*this, [this](const VeskClientException& error) { RequestError(error, Main()).Report(); }});
}

void GardeningModes::TryEnterItemMode(const std::string& type) {
  RequestUsableInstant([this, type] {
    const bool isCovered = !GardenSight::Cover(ProjectScene::Quest().ToString()).empty();
    if (!Main().IsSelfArea() || ModeUtility::CurrentAreaMode != SelectMode::Normal || isCovered)
      return;  // the player has started something else meanwhile
    if (type == "instant_boost") EnterItemMode(Model().GridsBoostItemMergeData);
    if (type == "instant_luck") EnterItemMode(Model().GridsLuckItemMergeData);
    if (type == "instant_shizukusan") EnterItemMode(Model().GridsShizukusanItemMergeData);
  });
}

/// Enters the mode even if the player has none of the item, to show what it does.
void GardeningModes::EnterItemMode(Item item) {
  if (!item) return;
  if (item->Quantity < 1) ShowErrorToast("アイテムがありません。\nzizeのお店でアイテムを手に入れよう！");
  Model().ItemInUse = item;
  Pipe(ProjectScene::Area(), "StartItem", item);
  View().GardeningUI().UseItemCategory = item->Category;
  Pipe(ProjectScene::GlobalUI(), "SetUseSoilItemData", item);
  ShowItemTutorial(item->Code);
}

// ---- Manual

void GardeningModes::ShowItemTutorial(const std::string& code) {
  const std::string quest = Reciprocate(ProjectScene::Quest(), "GetBaseQuestId").Or(std::string());
  const bool isBoost = quest == "story01_02" || quest == "story02_02_v2";
  const bool isShizukusan = quest == "story02_04_v2", isLuck = quest == "story02_02" || isShizukusan;
  const auto show = [&](bool isWanted, std::string_view kind, bool& isShown) {
    if (!isWanted || !code.starts_with(kind) || std::exchange(isShown, true)) return;
    ShowHelp();
  };
  show(isBoost, "instant_boost", _showedTutorialItemBoostFaq);
  show(isLuck, "instant_luck", _showedTutorialItemLuckFaq);
  show(isShizukusan, "instant_shizukusan", _showedTutorialItemShizukusanFaq);
}

void GardeningModes::ShowTutorial(bool& isShown) {
  if (Main().IsTutorial() && !std::exchange(isShown, true)) ShowHelp();
}

static std::string ManualPage(SelectMode mode, std::string_view itemCategory) {
  switch (mode) {
    case SelectMode::ShowPlantList:
    case SelectMode::Plant: return "plant";
    case SelectMode::Water: return "water1";
    case SelectMode::Harvest: return "harvest1";
    case SelectMode::Help: return "help";
    case SelectMode::Item:
      return itemCategory == "luck" ? "item_magical" : itemCategory == "shizukusan" ? "item_shizukusan" : "item_boost";
    default: return "";
  }
}

void GardeningModes::ShowHelp() {
  auto& bar = View().GardeningUI();
  OpenManual(bar.ModeHintButton().Host(), ManualPage(bar.GardeningMode(), bar.UseItemCategory), HintSortingOrder());
}

REGISTER_COMPONENT(GardeningModes);

}  // namespace Halvo
