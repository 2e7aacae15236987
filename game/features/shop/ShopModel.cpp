#include "game/features/shop/ShopModel.h"

#include "game/avatar/ui/UIAvatarView.h"

namespace Halvo {

void ShopModel::SetShopData(std::shared_ptr<ShopListData> page) {
  _itemListData[page->Page] = page->List;
  ShopData = std::move(page);
}

void ShopModel::ResetShopData() {
  _itemListData.clear();
  ShopData = nullptr;
}

std::shared_ptr<ShopListItemData> ShopModel::GetItem(std::string_view code) const {
  for (auto& [number, page] : _itemListData) {
    const auto item = std::ranges::find(page, code, [](auto& one) -> const std::string& { return one->Code; });
    if (item != page.end()) return *item;
  }
  return nullptr;
}

bool ShopUtility::ContainsCloth(const ShopListItemData& item) {
  if (UIAvatarView::IsWearable(item.Code)) return true;
  return item.Code.starts_with("itemset") &&
         std::ranges::any_of(item.InnerItems, [](auto& one) { return UIAvatarView::IsWearable(one->Code); });
}

std::shared_ptr<DropData> ToDrop(const ShopItemDetailData& item) {
  constexpr std::string_view THINGS[]{"instant", "cloth", "material", "cooking", "furniture", "soil", "faceparts"};
  const auto drop = std::make_shared<DropData>();
  drop->Code = item.Code;
  drop->Name = item.Name;
  drop->Thumbnail = item.Thumbnail;
  drop->Divide = 1;
  drop->Value = item.Quantity;
  drop->Type = std::ranges::find(THINGS, item.Type) != std::end(THINGS) ? "item" : item.Type;
  drop->IsAdded = true;  // the balances were updated with the purchase
  return drop;
}

auto ShopTabTitles::Cloth() -> const Titles& {
  static const Titles TITLES{{"", "すべて"},   {"head", "あたま系"}, {"wig", "かみがた"}, {"body", "ふく"},
                             {"foot", "くつ"}, {"eye", "目"},        {"mouth", "くち"},   {"other", "その他"}};
  return TITLES;
}

auto ShopTabTitles::GemFurniture() -> const Titles& {
  static const Titles TITLES{{"", "すべて"},         {"furniture", "家具"}, {"production", "機能付き家具"},
                             {"goods", "雑貨"},      {"tree", "木"},        {"house", "家"},
                             {"foundation", "土台"}, {"landsky", "空"},     {"foreground", "前景"},
                             {"background", "背景"}};
  return TITLES;
}

auto ShopTabTitles::DivurFurniture() -> const Titles& {
  static const Titles TITLES{
      {"", "すべて"},         {"soil", "畑"},           {"furniture", "家具"},  {"production", "機能付き家具"},
      {"goods", "雑貨"},      {"other", "タイル/柵系"}, {"tree", "木"},         {"house", "家"},
      {"foundation", "土台"}, {"landsky", "空"},        {"foreground", "前景"}, {"background", "背景"}};
  return TITLES;
}

auto ShopTabTitles::Expendables() -> const Titles& {
  static const Titles TITLES{{"", "すべて"},
                             {"heal", "スタミナウォーター"},
                             {"boost", "活力剤"},
                             {"luck", "マジカルウォーター"},
                             {"shizukusan", "しずくさん"}};
  return TITLES;
}

}  // namespace Halvo
