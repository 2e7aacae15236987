#include "game/core/services/URLConfiguration.h"

#include "engine/base/Random.h"
#include "game/core/names/Constant.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/Logger.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {
namespace {

template <class... A> std::string Join(const A&... parts) { return StringUtility::join(parts...); }

/// Appends a random number to addresses of pictures that can change, so that no proxy answers with an old one.
std::string Fresh(int max) { return Join(".png?", Random::Between(0, max)); }

/// Players' pictures lie in folders named after the first letters of the player code.
std::string PlayerPath(std::string_view folder, std::string_view code) {
  return Join(URLConfiguration::UpcontentStatURL(), "upcontent/thumb/", folder, "/", code.substr(0, 2), "/",
              code.substr(2, 2), "/", code);
}

std::string ContentPng(std::string_view folder, std::string_view name) {
  return Join(URLConfiguration::ContentRoot(), folder, "/", name, ".png");
}

std::string ItemPng(std::string_view category, bool is2x, std::string_view name) {
  if (name.empty()) return {};
  return ContentPng(Join("item/", category, "/img"), Join(is2x ? "2x/" : "", name));
}

constexpr std::pair<std::string_view, std::string_view> STATUS_ICONS[]{
    {"garden", "icon_niwa"},       {"rankingPoint", "icon_ranking"}, {"stamina", "icon_stamina"},
    {"coin", "icon_divur"},        {"tesselCoin", "icon_gem"},       {"lune", "icon_lune"},
    {"lunepart", "icon_lunepart"}, {"design", "icon_design"},
};

}  // namespace

std::string URLConfiguration::StatURL() { return Join("https://", Settings::Text("contentHost"), "/"); }
std::string URLConfiguration::UpcontentStatURL() { return Join("https://", Settings::Text("upcontentHost"), "/"); }
std::string URLConfiguration::APIUrl() { return Settings::Text("apiHost"); }
std::string URLConfiguration::ContentRoot() { return StatURL() + "content/"; }
std::string URLConfiguration::ContentABRoot() { return StatURL() + "asset/android/"; }
std::vector<std::string> URLConfiguration::ServerUrl() { return {Join("wss://", UserSettings::Host, "/")}; }
std::string URLConfiguration::ServerOrigin() { return Join("https://", UserSettings::Host, "/"); }

std::string URLConfiguration::GetUserThumbnailURL(std::string_view code, std::string_view direction) {
  if (code.size() < 4) return {};
  if (code.starts_with("npc_")) return Join(ContentRoot(), "npc/thumb/", code, Fresh(9999));
  return PlayerPath(Join("body/", direction), code) + Fresh(9999);
}

std::string URLConfiguration::GetUserAreaDesignThumbnailURL(std::string_view storageCode, std::string_view userCode) {
  if (userCode.size() <= 3) return {};
  constexpr size_t PREFIX = 7;  // length of the prefix that all storage codes have
  return PlayerPath(Join("design/", storageCode.substr(std::min(PREFIX, storageCode.size()))), userCode) + Fresh(99);
}

std::string URLConfiguration::GetUserStyleBookThumbnailURL(std::string_view storageCode, std::string_view userCode) {
  if (userCode.size() <= 3) return {};
  return PlayerPath(Join("coordinate/", storageCode), userCode) + Fresh(99);
}

std::string URLConfiguration::GetItemThumbnailURL(const BaseItemData& item, bool is2x) {
  const auto data = item.GetItemData();
  const std::string &type = data->Type, &code = data->Code;
  const std::string& name = data->Thumbnail.empty() ? code : data->Thumbnail;
  if (type == "tips" || type == "recipe" || type == "abundance" || type == "lost") return {};
  for (auto& [status, icon] : STATUS_ICONS) {
    if (type == status) return ContentPng("item/status", Join(is2x ? "2x/" : "", icon));
  }
  if (type == "skinset") return ItemPng("skin", is2x, code);
  if (type == "itemset") return ItemPng("itemset", is2x, name);
  if (type == "faceparts") return ItemPng("faceparts", is2x, code);
  if (type.empty()) Log::Info("typeなしでサムネイル取得がリクエストされました ", code);
  return ItemPng(ContentConfiguration::GetCategory(code), is2x, name);
}

std::string URLConfiguration::GetItemThumbnailURLByCode(std::string_view code, bool is2x) {
  return ItemPng(ContentConfiguration::GetCategory(code), is2x, code);
}
std::string URLConfiguration::GetOfficialDesignThumbnailURL(std::string_view code) {
  return ContentPng("design/thumb", code);
}
std::string URLConfiguration::GetActionThumbnailURL(std::string_view code) {
  return ContentPng("item/action/img", code);
}
std::string URLConfiguration::GetQuestTaskIconURL(std::string_view code) { return ContentPng("quest/task", code); }
std::string URLConfiguration::GetInformationThumbnailURL(std::string_view code, std::string_view category) {
  return ContentPng(Join("information/", category), code);
}
std::string URLConfiguration::GetInformationImageURL(std::string_view code, std::string_view category) {
  return GetInformationThumbnailURL(code, category);
}
std::string URLConfiguration::GetTrophyIconURL(std::string_view code) { return ContentPng("trophy", code); }
std::string URLConfiguration::GetProfileImageURL(std::string_view code, std::string_view category) {
  return ContentPng(Join("profile/", category), code);
}
std::string URLConfiguration::GetGachaListBannerImageURL(std::string_view code) {
  return ContentPng("gacha/listbanner", code);
}
std::string URLConfiguration::GetGemshopImageURL(std::string_view code) { return ContentPng("gemshop/img", code); }
std::string URLConfiguration::GetFishingImageURL(std::string_view category, std::string_view code) {
  return ContentPng(Join("fishing/", category), code);
}

// ---- items

std::string_view ContentConfiguration::GetCategory(std::string_view id) { return id.substr(0, id.find('_')); }

std::string ContentConfiguration::JsonUrl(std::string_view id) {
  return Join(URLConfiguration::ContentRoot(), "item/", GetCategory(id), "/json/", id, ".json");
}

std::string ContentConfiguration::PngUrl(std::string_view id) {
  const auto begins = [&](std::string_view kind) { return id.starts_with(kind); };
  const bool large = begins("furniture_foundation_") || begins("furniture_foreground_") ||
                     begins("furniture_background_") || begins("furniture_landsky_");
  return ContentPng(Join("item/", GetCategory(id), "/object/", large ? "1x" : "2x"), id);
}

std::string ContentConfiguration::PngUrl(std::string_view id, int level) {
  return ContentPng(Join("item/", GetCategory(id), "/object/2x"), Join(id, "_level", level));
}

// ---- packaged assets

std::string ResourcesConfiguration::CreateContentPath(std::string_view category, std::string_view name,
                                                      std::string_view ext) {
  return Join(Constant::CONTENT_PATH, category, "/", name, ext);
}
std::string ResourcesConfiguration::CreateTemplatePath(std::string_view category, std::string_view name) {
  return Join(Constant::TEMPLATE_PATH, category, "/", name);
}
std::string ResourcesConfiguration::CreateMockPath(std::string_view category, std::string_view name,
                                                   std::string_view ext) {
  return Join(Constant::MOCK_PATH, category, "/", name, ext);
}
std::string ResourcesConfiguration::CreateUIAssetPath(std::string_view name) { return Join("UIAsset/", name); }

}  // namespace Halvo
