#include "game/features/shop/DivurStallView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

using View = ViewConfiguration;

void DivurShopListItemView::UpdateData(const ShopListItemData& item, WeakRef<ITextureLoader> loader) {
  _item->LoadItem(item, loader);
  Prices::ShowPrice(*_priceText, item.Price ? *item.Price : PriceData());
  _currencyContainer->SetSize(_priceText->X() + _priceText->TextPreferredWidth(), _currencyContainer->Height());
  SetVisible(*_flagBackground, item.Term && item.Term->End > 0);
  SetVisible(*_lockLayer, item.IsLocked);
  SetVisible(*_questTaskContainer, item.QuestTaskCount >= 1);
  _questTaskText->SetText(std::to_string(item.QuestTaskCount));
}

void DivurStallView::Initialize(WeakRef<ITextureLoader> loader) {
  BaseShopView::Initialize(std::move(loader));
  _goodsScroll->Initialize(_goodsScroll->Width(), _goodsScroll->Height());
  _goods.Initialize(*_goodsScroll, "shop/DivurShopListItem",
                    {.Rows = 2, .Gap = {6, 4}, .Left = 10, .Right = 10, .Top = 8});
  _goods.Fill = [this](DivurShopListItemView& cell, const Item& item) { cell.UpdateData(*item, _textureLoader); };
  _goods.OnTouch = [this](const Item& item) { OnSelectItem(item); };
  _goods.OnNearEnd = [this] { OnScrolledNearEnd(); };
  _tabsView->Initialize().OnSelectTab = [this](const std::string& type, const std::string&) { OnSelectTab(type, ""); };
  _subTabsView->Initialize().OnSelectTab = [this](const std::string& category, const std::string&) {
    OnSelectTab(_type, category);
  };
  _types = {{"top", "おすすめ"}, {"material", "素材"}, {"cloth", "きせかえ"}, {"furniture", "家具"}};
  _tabsView->SetTabList(_types);
}

const ShopTabTitles::Titles* DivurStallView::SubTabs(const std::string& type) {
  if (type == "furniture") return &ShopTabTitles::DivurFurniture();
  return type == "cloth" ? &ShopTabTitles::Cloth() : nullptr;
}

void DivurStallView::SelectTab(const std::string& type, const std::string& category) {
  const ShopTabTitles::Titles* const titles = SubTabs(type);
  if (titles && type != _type) _subTabsView->SetTabList(*titles);
  _type = type;
  if (_types.Has(type)) _tabsView->UpdateSelectTab(type);
  if (titles) _subTabsView->UpdateSelectTab(category);
  SetVisible(*_subTabsView, titles);
  SetVisible(*_words, !titles);
}

/// Updates the tabs. Selects the first one if the current one doesn't exist any more.
void DivurStallView::UpdateTabs(const ShopListTabData& tabs) {
  ShopTabTitles::Titles types;
  const auto add = [&](const std::shared_ptr<ShopListTabInfoData>& tab, const char* type, const char* title) {
    if (tab && tab->IsView) types[std::string(type)] = title;
  };
  add(tabs.Top, "top", "おすすめ");
  add(tabs.Material, "material", "素材");
  add(tabs.Cloth, "cloth", "きせかえ");
  add(tabs.Furniture, "furniture", "家具");
  if (std::ranges::equal(types, _types)) return;
  _types = types;
  _tabsView->SetTabList(types);
  if (types.empty()) return;
  if (types.Has(_type)) _tabsView->UpdateSelectTab(_type);
  else OnSelectTab(types.begin()->first, "");
}

void DivurStallView::ShowUIMotion() {
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(Host());
  Motion::Cancel(_modeTitlePanel->Host());
  Motion::MoveX(Host(), (View::CanvasWidth() - Width()) * 0.5f - 18 - View::SafeAreaFeelingRight(),
                motion.UIPanelShowDuration)
      .With(motion.UIPanelShowEase);
  Motion::MoveY(_modeTitlePanel->Host(), 3, motion.UIPanelTitleShowDuration)
      .With(motion.UIPanelTitleShowEase)
      .Delay(motion.UIPanelTitleShowDalay);
}

void DivurStallView::HideUIMotion(bool doMotion) {
  constexpr float ABOVE = 110, MUSHROOM = 10;  // the mushroom is wider than the stall
  const float right = (View::CanvasWidth() + Width()) * 0.5f + MUSHROOM;
  Motion::Cancel(Host());
  Motion::Cancel(_modeTitlePanel->Host());
  if (doMotion) {
    Motion::MoveX(Host(), right, 0.28f).With(Ease::InCubic);
    Motion::MoveY(_modeTitlePanel->Host(), ABOVE, 0.24f).With(Ease::InCubic);
    return;
  }
  SetPosition(right, Y());
  _modeTitlePanel->SetPosition(View::SafeAreaLeft() + 6 + View::SafeAreaFeelingLeft(), ABOVE);
}

REGISTER_COMPONENT(DivurShopListItemView);
REGISTER_COMPONENT(DivurStallView);

}  // namespace Halvo
