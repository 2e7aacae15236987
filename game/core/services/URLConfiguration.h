#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Halvo.h"

namespace Halvo {

struct BaseItemData;

/// Addresses of the servers and of the pictures on the content host. The hosts are settings.
class URLConfiguration {
 public:
  static std::string StatURL();
  static std::string UpcontentStatURL();  // for pictures of players' avatars, garden designs and outfits
  static std::string APIUrl();            // host without scheme and slash
  static std::string ContentRoot();
  static std::string ContentABRoot();
  static std::vector<std::string> ServerUrl();
  static std::string ServerOrigin();

  static std::string GetUserThumbnailURL(std::string_view code, std::string_view direction);
  static std::string GetUserAreaDesignThumbnailURL(std::string_view storageCode, std::string_view userCode);
  static std::string GetUserStyleBookThumbnailURL(std::string_view storageCode, std::string_view userCode);
  static std::string GetOfficialDesignThumbnailURL(std::string_view code);
  /// Returns an empty string for items without a picture.
  static std::string GetItemThumbnailURL(const BaseItemData& item, bool is2x);
  static std::string GetItemThumbnailURLByCode(std::string_view code, bool is2x);
  static std::string GetActionThumbnailURL(std::string_view code);
  static std::string GetQuestTaskIconURL(std::string_view code);
  static std::string GetInformationThumbnailURL(std::string_view code, std::string_view category);
  static std::string GetInformationImageURL(std::string_view code, std::string_view category);
  static std::string GetTrophyIconURL(std::string_view code);
  static std::string GetProfileImageURL(std::string_view code, std::string_view category);
  static std::string GetGachaListBannerImageURL(std::string_view code);
  static std::string GetGemshopImageURL(std::string_view code);
  static std::string GetFishingImageURL(std::string_view category, std::string_view code);
};

/// Addresses of an item's files on the content host.
class ContentConfiguration {
 public:
  /// Returns the part before the first underscore: "furniture" for "furniture_portal_garden".
  static std::string_view GetCategory(std::string_view id);
  static std::string JsonUrl(std::string_view id);
  static std::string PngUrl(std::string_view id);
  static std::string PngUrl(std::string_view id, int level);
};

/// Paths of assets that are packaged with the client.
class ResourcesConfiguration {
 public:
  static std::string CreateContentPath(std::string_view category, std::string_view name, std::string_view ext);
  static std::string CreateTemplatePath(std::string_view category, std::string_view name);
  static std::string CreateMockPath(std::string_view category, std::string_view name, std::string_view ext);
  static std::string CreateUIAssetPath(std::string_view name);
};

}  // namespace Halvo
