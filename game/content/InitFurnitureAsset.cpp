#include "game/content/InitFurnitureAsset.h"

#include <algorithm>

namespace Halvo {

const std::vector<std::string>& InitFurnitureAsset() {
  static const auto& names = *new std::vector<std::string>{
      "admin_gachastand-_-1908_area.ab",
      "admin_16px-sit-_-1908_area.ab",
      "admin_16px-stand-_-1908_area.ab",
      "admin_32px-_-1908_area.ab",
      "admin_32px-put-_-1908_area.ab",
      "admin_32px-sit-_-1908_area.ab",
      "admin_32px-stand-_-1908_area.ab",
      "admin_chair-_-1908_grandpa.ab",
      "admin_falls_1-_-1908_grandpa.ab",
      "admin_falls_2-_-1908_grandpa.ab",
      "admin_flower-_-1908_grandpa.ab",
      "admin_flowerbed-_-1908_grandpa.ab",
      "admin_planter-_-1908_grandpa.ab",
      "admin_dividud-shop-_-1908_area.ab",
      "admin_stump-_-1908_grandpa.ab",
      "admin_table-_-1908_grandpa.ab",
      "admin_topiary-_-1908_grandpa.ab",
      "admin_wagon-_-1908_grandpa.ab",
      "furniture_goldenweek-chair-_-1805_campaign.ab",
      "furniture_goldenweek-table-_-1805_campaign.ab",
      "furniture_standard-deckchair_br_1310.ab",
      "furniture_standard-decktable_br_1310.ab",
      "goods_flowerbed-_-1908_standard.ab",
      "goods_gazebo-_-1908_story01.ab",
      "goods_hyacinth-fountain-_-1801_hyacinth.ab",
      "goods_post-_-1908_standard.ab",
      "goods_pottery-art_wh_1104.ab",
      "goods_pottery-basis_wh_1104.ab",
      "goods_pottery-flower_wh_1104.ab",
      "goods_step-_-1908_standard.ab",
      "goods_stone-pond_wh_1104.ab",
      "goods_vase_gerbera_yw_1111.ab",
      "goods_wood-applebasket_lbr_1104.ab",
      "goods_wood-flower_pk_1104.ab",
      "goods_wood-flower_yw_1104.ab",
      "goods_wood-orangebasket_lbr_1104.ab",
      "house_-_-1908_standard.ab",
      "other_fence-_-1908_story01.ab",
      "other_grass_big-_-1601_standard.ab",
      "other_grass_mini-_-1601_standard.ab",
      "other_jasmine-wooddeck-_-1808_jasmine.ab",
      "other_jasmine-wooddeck-fence-_-1808_jasmine.ab",
      "other_mary-tile-_-1808_mary.ab",
      "other_redturnip-postfence-_-1709_redturnip.ab",
      "other_simple-fence_wh_1104.ab",
      "other_stone-tile_wh_1104.ab",
      "other_tile_road_corner-_-1908_standard.ab",
      "other_tile_road-_-1908_standard.ab",
      "portal_garden.ab",
      "production_kitchen-_-1908_standard.ab",
      "tree_1-_-1908_standard.ab",
      "tree_2-_-1908_standard.ab",
  };
  return names;
}

bool IsInitFurnitureAsset(std::string_view file) {
  return std::ranges::find(InitFurnitureAsset(), file) != InitFurnitureAsset().end();
}

}  // namespace Halvo
