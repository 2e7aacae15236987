#include "game/features/quest/QuestShortcuts.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/EnumType.h"

namespace Halvo {

/// Task type with the scene and the method that open its screen.
struct QuestShortcuts::Way {
  std::string_view Type;
  const char *Scene = "", *Method = "";
};

static bool IsDoneAtHome(std::string_view type, std::string_view code) {
  constexpr std::string_view TYPES[]{"designSave", "skinsetSave", "areaSave", "furnitureReplace",
                                     "place",      "till",        "harvest",  "plant",
                                     "water",      "use",         "abundance"};
  return std::ranges::find(TYPES, type) != std::end(TYPES) || (type == "get" && code.starts_with("material_harvest_"));
}

void QuestShortcuts::OnInitialize() {
  View().Actions.OnTappedShortcutButton = {
      *this, [this](const std::string& type, const std::string& code, const std::string& seriesType) {
        OnTappedShortcutButton(type, code, seriesType);
      }};
}

void QuestShortcuts::Publish(MethodTable& methods) {
  methods.Add("OnTappedShortcutButton", *this, &QuestShortcuts::OnTappedShortcutButton);
  methods.Add("SetQuestShortcutType", [this](const std::string& label) { Model().CurrentType = label; });
  methods.Add("TakeProduct", [this] { return std::exchange(_product, {}); });
  methods.Add("CheckEnableBaseShortcut", [this] { return HasBegun(QuestLabel::Base); });
  methods.Add("CheckEnableEventShortcut", [this] { return HasBegun(QuestLabel::Event); });
}

bool QuestShortcuts::HasBegun(std::string_view label) const {
  const auto quests = Model().Data(label);
  return quests && quests->Step > 0;
}

void QuestShortcuts::OnTappedShortcutButton(const std::string& type, const std::string& code,
                                            const std::string& seriesType) {
  static constexpr Way WAYS[]{
      {"areaEnter", "GlobalUI", "OnClickAreaListButton"},
      {"designSave", "AreaUI", "OnClickAreaDesignButton"},
      {"skinsetSave", "GlobalUI", "OnClickSkinsetButton"},
      {"dressupSave", "GlobalUI", "OnClickDressupButton"},
      {"bodySave", "GlobalUI", "OnClickDressupButton"},
      {"areaSave", "AreaUI", "SetEditMode"},
      {"furnitureReplace", "AreaUI", "SetEditMode"},
      {"place", "AreaUI", "SetEditMode"},
      {"till", "AreaUI", "SetEditMode"},
      {"harvest", "AreaUI", "OnClickHarvestModeButton"},
      {"water", "AreaUI", "OnClickWaterModeButton"},
  };
  static constexpr std::pair<std::string_view, const char*> SELLERS[]{
      {"buy", "shop"},          {"sell", "sell"},       {"sellCoin", "sell"},           {"coin", "sell"},
      {"exchange", "exchange"}, {"barter", "exchange"}, {"recipeExchange", "exchange"},
  };
  const std::string label = Model().CurrentType;
  CloseQuestView();
  if (IsDoneAtHome(type, code) && !Main().IsSelfArea()) return Main().RequestSelfAreaEnter();
  const auto way = std::ranges::find(WAYS, type, &Way::Type);
  if (way != std::end(WAYS)) return Pipe(ProjectScene::Parse(way->Scene), std::string(way->Method));
  const auto seller = std::ranges::find(SELLERS, type, &std::pair<std::string_view, const char*>::first);
  if (seller != std::end(SELLERS)) return Visit(label, type, code, seller->second);
  if (type == "cooking" || type == "craft") return Make(label, type, code);
  if (type == "plant") return Plant();
  if (type == "help") return Help();
  if (type == "get") return Get(label, code, seriesType);
  if (type == "use") return Use(code);
  if (type == "abundance") return Pipe(ProjectScene::InformationUI(), "OnTapped", type);
  if (type != "gacha") return;
  const bool isPast = label == QuestLabel::Archive && Model().ArchiveData;
  Pipe(ProjectScene::GlobalUI(), "OnClickGachaButton", isPast ? "gacha_" + Model().ArchiveData->EventId : std::string(),
       std::string());
}

// ---- Tasks with conditions

void QuestShortcuts::Plant() {
  if (Ask(ProjectScene::Area(), "GetSoilNum", 0) < 1) return ShowErrorToast("畑がないので、植物を植えられません");
  if (Ask(ProjectScene::Area(), "GetPlantableSoilNum", 0) < 1)
    return ShowErrorToast("畑に空きがないので、植物を植えられません");
  Pipe(ProjectScene::AreaUI(), "OnClickPlantModeButton");
}

/// Opens the help mode in a friend's garden, and the list of friends elsewhere.
void QuestShortcuts::Help() {
  const bool isVisiting = Main().IsUserArea() && !Main().IsSelfArea();
  if (isVisiting) Pipe(ProjectScene::AreaUI(), "OnClickHelpModeButton");
  else Pipe(ProjectScene::GlobalUI(), "OnClickFriendButton");
}

void QuestShortcuts::Get(const std::string& label, const std::string& code, const std::string& seriesType) {
  if (code.starts_with("material_harvest_")) {
    Pipe(ProjectScene::AreaUI(), "OnClickHarvestModeButton");
  } else if (code.starts_with("material_crystal_") && (seriesType == "cooking" || seriesType == "craft")) {
    Make(label, seriesType, code);
  }
}

void QuestShortcuts::Use(const std::string& code) {
  for (const std::string kind : {"instant_boost", "instant_luck", "instant_shizukusan"}) {
    if (code.starts_with(kind)) return Pipe(ProjectScene::AreaUI(), "TryEnterItemMode", kind);
  }
  Pipe(ProjectScene::GlobalUI(), "OnClickPocketButton");
}

/// Opens the kitchen or the workbench. Outside the own garden, the area scene travels home and calls the shortcut
/// again.
void QuestShortcuts::Make(const std::string& label, const std::string& type, const std::string& code) {
  const ProductionType* const where = type == "cooking" ? &ProductionType::Cooking() : &ProductionType::Craft();
  _product = code;
  Pipe(ProjectScene::Area(), "OnSelectProductionFurniture", where, label, type, code);
}

std::string QuestShortcuts::AreaOf(std::string_view label) const {
  if (label == QuestLabel::Base && Model().BaseData) return Model().BaseData->AreaCategory;
  if (label == QuestLabel::Event && Model().EventData) return Model().EventData->AreaCategory;
  if (label == QuestLabel::Archive && Model().ArchiveData) return Model().ArchiveData->AreaCategory;
  return {};
}

/// Talks to the townsperson `whom` if this is the quest's area. From the own garden, the player first travels there. In
/// all other cases the map opens.
void QuestShortcuts::Visit(const std::string& label, const std::string& type, const std::string& code,
                           const char* whom) {
  if (Main().IsSelfArea()) return StartShortcut(label, type, code);
  const auto here = Ask(ProjectScene::Area(), "GetAreaId", std::string());
  const bool isThere = label == QuestLabel::Spot ? bool(Model().SpotData) : !here.empty() && here == AreaOf(label);
  if (isThere && Reciprocate(ProjectScene::Area(), "TryAreaNpcTap", std::string(whom)).Or(false)) return;
  Pipe(ProjectScene::GlobalUI(), "OnClickAreaListButton");
}

/// Travels to the quest's area, where the shortcut is called again.
void QuestShortcuts::StartShortcut(const std::string& label, const std::string& type, const std::string& code) {
  const std::string area = AreaOf(label);
  if (area.empty()) return Pipe(ProjectScene::GlobalUI(), "OnClickAreaListButton");
  Main().SetQuestTaskShortcut(label, type, code);
  Main().RequestAreaEnter(area, false);
}

REGISTER_COMPONENT(QuestShortcuts);

}  // namespace Halvo
