#include "game/features/quest/QuestShortcuts.h"

#include "engine/scene/Kinds.h"
#include "game/core/names/EnumType.h"

namespace Halvo {

/// Where a task is done.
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
        _isLed = false;  // the way before may have been refused
        OnTappedShortcutButton(type, code, seriesType);
      }};
}

void QuestShortcuts::Publish(Calls& calls) {
  calls.Add("OnTappedShortcutButton", *this, &QuestShortcuts::OnTappedShortcutButton);
  calls.Add("SetQuestShortcutType", [this](const std::string& label) { Model().CurrentType = label; });
  calls.Add("TakeProduct", [this] { return std::exchange(_product, {}); });
  calls.Add("TakeWhereTo", [this] { return std::exchange(_whereTo, {}); });
  calls.Add("CheckEnableBaseShortcut", [this] { return HasBegun(QuestLabel::Base); });
  calls.Add("CheckEnableEventShortcut", [this] { return HasBegun(QuestLabel::Event); });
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
  };
  static constexpr std::pair<std::string_view, const char*> SELLERS[]{
      {"buy", "shop"},          {"sell", "sell"},       {"sellCoin", "sell"},           {"coin", "sell"},
      {"exchange", "exchange"}, {"barter", "exchange"}, {"recipeExchange", "exchange"},
  };
  const std::string label = Model().CurrentType;
  CloseQuestView();
  if (IsDoneAtHome(type, code) && !Main().IsSelfArea()) return GoHome(label, type, code);
  const auto way = std::ranges::find(WAYS, type, &Way::Type);
  if (way != std::end(WAYS)) return Pipe(ProjectScene::Parse(way->Scene), std::string(way->Method));
  const auto seller = std::ranges::find(SELLERS, type, &std::pair<std::string_view, const char*>::first);
  if (seller != std::end(SELLERS)) return Visit(label, type, code, seller->second);
  if (type == "cooking" || type == "craft") return Make(label, type, code);
  if (type == "plant") return Plant();
  if (type == "water") return Water();
  if (type == "help") return Help();
  if (type == "get") return Get(label, code, seriesType);
  if (type == "use") return Use(code);
  if (type == "abundance") return Pipe(ProjectScene::InformationUI(), "OnTapped", type);
  if (type != "gacha") return;
  const bool isPast = label == QuestLabel::Archive && Model().ArchiveData;
  Pipe(ProjectScene::GlobalUI(), "OnClickGachaButton", isPast ? "gacha_" + Model().ArchiveData->EventId : std::string(),
       std::string());
}

/// Who arrives comes here again with the same words. Tasks that name nothing go on, too.
void QuestShortcuts::Remember(const std::string& label, const std::string& type, const std::string& code) {
  Main().SetQuestTaskShortcut(label, type, code.empty() ? "*" : code);
}

void QuestShortcuts::GoHome(const std::string& label, const std::string& type, const std::string& code) {
  Remember(label, type, code);
  Main().RequestSelfAreaEnter();
}

// ---- tasks that ask for more than a way

void QuestShortcuts::Plant() {
  if (Ask(ProjectScene::Area(), "GetSoilNum", 0) < 1) return ShowErrorToast("畑がないので、植物を植えられません");
  if (Ask(ProjectScene::Area(), "GetPlantableSoilNum", 0) < 1)
    return ShowErrorToast("畑に空きがないので、植物を植えられません");
  Pipe(ProjectScene::AreaUI(), "OnClickPlantModeButton");
}

void QuestShortcuts::Water() {
  if (Ask(ProjectScene::Area(), "GetGrowingPlantNum", 1) < 1) return Grow();
  Pipe(ProjectScene::AreaUI(), "OnClickWaterModeButton");
}

/// Who came late finds everything ripe, and waters or feeds what is planted next. Where little is free, the ripe plants
/// hide it: they are harvested first.
void QuestShortcuts::Grow() {
  const int soils = Ask(ProjectScene::Area(), "GetSoilNum", 0),
            free = Ask(ProjectScene::Area(), "GetPlantableSoilNum", 0);
  if (soils < 1) return Plant();
  const bool isMostlyRipe = free * 2 < soils;
  ShowErrorToast(isMostlyRipe   ? "みんな そだったよ！\nさきに しゅうかくしてね"
                 : free < soils ? "みんな そだったよ！\nあたらしく うえてね"
                                : "さきに なにか うえてね");
  Pipe(ProjectScene::AreaUI(), std::string(isMostlyRipe ? "OnClickHarvestModeButton" : "OnClickPlantModeButton"));
}

/// In somebody's garden. Newcomers have no friends to go to yet, so they see who else lives nearby.
void QuestShortcuts::Help() {
  if (Main().IsUserArea() && !Main().IsSelfArea()) return Pipe(ProjectScene::AreaUI(), "OnClickHelpModeButton");
  Pipe(ProjectScene::GlobalUI(), "OnClickFriendButton");
  PipeWakeIfNotRunning(ProjectScene::Friends(), "ShowNeighbours");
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
    if (!code.starts_with(kind)) continue;
    const bool isForYoung = kind == "instant_boost";  // ripe plants take the others, too
    if (isForYoung && Ask(ProjectScene::Area(), "GetGrowingPlantNum", 1) < 1) return Grow();
    return Pipe(ProjectScene::AreaUI(), "TryEnterItemMode", kind);
  }
  Pipe(ProjectScene::GlobalUI(), "OnClickPocketButton");
}

/// Whoever isn't at home goes there first, and comes here again with the same words.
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

/// Whoever was led there and is elsewhere after all finds the way on the map: leading on would never end.
void QuestShortcuts::Visit(const std::string& label, const std::string& type, const std::string& code,
                           const char* whom) {
  const std::string here = Main().IsSelfArea() ? "" : Ask(ProjectScene::Area(), "GetAreaId", std::string());
  const bool isThere = !here.empty() && (label == QuestLabel::Spot ? bool(Model().SpotData) : here == AreaOf(label));
  const bool wasLed = std::exchange(_isLed, false);
  if (isThere) {
    if (type == "buy") Pipe(ProjectScene::DivurShop(), "ResetShopRepetition");  // its first tab has the thing
    Pipe(ProjectScene::Area(), "TryAreaNpcTap", std::string(whom));
  } else if (wasLed) {
    Pipe(ProjectScene::GlobalUI(), "OnClickAreaListButton");
  } else {
    StartShortcut(label, type, code);
  }
}

void QuestShortcuts::StartShortcut(const std::string& label, const std::string& type, const std::string& code) {
  const std::string area = AreaOf(label);
  if (area.empty()) {
    _whereTo = WhereIs(type, code);
    return Pipe(ProjectScene::GlobalUI(), "OnClickAreaListButton");
  }
  _isLed = true;
  Remember(label, type, code);
  Main().RequestAreaEnter(area, false);
}

/// Requests have no place of their own: only their words name those where they can be done.
std::string QuestShortcuts::WhereIs(const std::string& type, const std::string& code) const {
  if (!Model().SpotData) return {};
  for (const auto& request : Model().SpotData->List) {
    for (const auto& task : request->Tasks) {
      if (task->Type == type && task->Code == code) return task->Info;
    }
  }
  return {};
}

LAYOUT_KIND(QuestShortcuts);

}  // namespace Halvo
