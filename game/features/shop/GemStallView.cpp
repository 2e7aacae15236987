#include "game/features/shop/GemStallView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

using View = ViewConfiguration;

// ---- Goods

void GemShopItemButton::UpdateData(const std::shared_ptr<ShopListItemData>& item, WeakRef<ITextureLoader> loader) {
  constexpr float ICON = 6;  // half of the currency icon's width
  const PriceData price = item->Price ? *item->Price : PriceData();
  _nameText->SetText(item->Name);
  _priceText->SetText(StringUtility::Digit3Separator(price.TesselCoin));
  _priceText->SetPosition((_button->Width() - _priceText->TextPreferredWidth()) * 0.5f + ICON, _priceText->Y());
  _thumbnail->LoadItem(*item, loader);
  _thumbnail->SetBackgroundColor(0xFFFFFF, 0).SetFrameColor(0xFFFFFF, 0);
  Prices::ShowSale(*_saleRateBadge, *_saleRateText, price);
  SetVisible(*_soldLabel, item->Limit == 0);
  ShowTerm(*item);
  ChangeFormat(item->Template == "pink");
}

/// Shows a countdown on the last day, and a label before that.
void GemShopItemButton::ShowTerm(const ShopListItemData& item) {
  constexpr auto LAST = std::chrono::hours(24);
  const bool ends = item.Term && item.Term->End > 0;
  const bool isLast = ends && VeskClock::TimeSpanFromNow(VeskClock::At(item.Term->End)) < LAST;
  if (ends) _timeBar->UpdateData(*item.Term);
  SetVisible(*_timeBar, isLast);
  SetVisible(*_termLimitedLabel, ends && !isLast);
}

void GemShopItemButton::ChangeFormat(bool isPink) {
  const uint32_t frame = isPink ? 0xFFADD3 : 0x85DCDE;
  _button->SetColor(frame);
  _button->SetEnableBaseColor(Colour::Rgb(frame));
  _headerBackground->SetColor(frame);
  _gradientBackground->From = Colour::Rgb(isPink ? 0xFDFFFA : 0xFFFFFF);
  _gradientBackground->To = Colour::Rgb(isPink ? 0xFFF1FD : 0xFEFFEF);
}

void GemShopItemSetButton::UpdateData(const std::shared_ptr<ShopListItemData>& item, WeakRef<ITextureLoader> loader) {
  GemShopItemButton::UpdateData(item, loader);
  _setInfoButton->OnClick([this, item] { OnClickItemSetInfoButton(item); });
  _setQuantityText->SetText(StringUtility::join(item->InnerItems.size(), "点"));
  for (size_t i = 0; i < _itemThumbnails.size(); ++i) {
    ItemThumbnail& picture = *_itemThumbnails[i];
    SetVisible(picture, i < item->InnerItems.size());
    if (i >= item->InnerItems.size()) continue;
    const BaseItemData& inner = *item->InnerItems[i];
    picture.LoadItem(inner, loader);
    picture.SetValueText(inner.Value, TextAnchor::LowerRight, inner.Value > 999 ? std::optional(8) : std::nullopt);
  }
}

void GemShopItemSetButton::ChangeFormat(bool isPink) {
  GemShopItemButton::ChangeFormat(isPink);
  _setInfoButton->SetEnableBaseColor(Colour::Rgb(isPink ? 0xFFBCD5 : 0x97E6C2));
  _setInfoButton->SetEnableFaceColor(Colour::Rgb(isPink ? 0xFFA8C8 : 0x78DBAD));
  _setInfoButton->ApplyEnableColor();
}

// ---- Tabs

void GemShopCategoryTab::Initialize(const ShopListTabInfoData& tab, const char* title) {
  _button->SetText(title);
  SetVisible(*_newIcon, tab.IsNew);
  if (!_timeBar) return;
  const bool ends = tab.Term && tab.Term->End > 0;
  _timeBar->SetEndStrFontSize(7);
  if (ends) _timeBar->UpdateData(*tab.Term);
  SetVisible(*_timeBar, ends);
}

void GemShopCategoryTab::Selected(bool isSelected) {
  _button->SetImage(isSelected ? _currentBackgroundImage : _backgroundImage);
  _button->BaseLabel->SetColor(isSelected ? Colour::Rgb(0x41AB12) : _unselectedColor);
}

/// Updates the tabs in place, because a finger may be pressing one.
void GemStallView::UpdateTabs(const ShopListTabData& tabs) {
  const Tabs before = std::exchange(_tabDic, {});
  _tabListContainer->ResetList();
  if (!tabs.Special || !tabs.Special->IsView) _tabListContainer->Add(*_specialTabEmpty);
  AddTab(tabs.Special, before, "special", "SALE", "shop/GemShopSpecialTab");
  constexpr const char* BOARD = "shop/GemShopCategoryTab";
  AddTab(tabs.Top, before, "top", "おすすめ", BOARD);
  AddTab(tabs.Expendables, before, "expendables", "アイテム", BOARD);
  AddTab(tabs.Cloth, before, "cloth", "きせかえ", BOARD);
  AddTab(tabs.Furniture, before, "furniture", "家具", BOARD);
  AddTab(tabs.Skinset, before, "skinset", "Myフレーム", BOARD);
  _tabListContainer->Refresh();
  for (auto& [type, tab] : before) {
    if (!_tabDic.Has(type)) tab->Host().Destroy();
  }
  for (auto& [type, tab] : _tabDic) tab->Selected(type == _type);
}

void GemStallView::AddTab(const std::shared_ptr<ShopListTabInfoData>& tab, const Tabs& before, const char* type,
                          const char* title, const char* layout) {
  if (!tab || !tab->IsView) return;
  const auto* const known = before.Find(type);
  auto& board = known ? **known : UIComponentFactory::Make<GemShopCategoryTab>(layout);
  board.Initialize(*tab, title);
  board.Button().OnClick([this, &board, type] {
    // The server removes the other tabs' marks with its next reply.
    if (type == std::string_view("special")) board.HideNewIcon();
    OnSelectTab(type, "");
  });
  _tabListContainer->Add(board);
  _tabDic[std::string(type)] = board;
}

void GemStallView::SelectTab(const std::string& type, const std::string& category) {
  _type = type;
  _category = category;
  for (auto& [key, tab] : _tabDic) tab->Selected(key == type);
  const ShopTabTitles::Titles* const titles = type == "cloth"         ? &ShopTabTitles::Cloth()
                                              : type == "furniture"   ? &ShopTabTitles::GemFurniture()
                                              : type == "expendables" ? &ShopTabTitles::Expendables()
                                                                      : nullptr;
  SetVisible(*_sortPulldown, titles);
  if (titles) _sortPulldown->SetContents(*titles, category);
}

// ---- Shop

void GemStallView::Initialize(WeakRef<ITextureLoader> loader) {
  BaseShopView::Initialize(std::move(loader));
  FitScreen();
  _tabListContainer->SetPadding({.Paddings = {6, 5}});
  _specialTabEmpty = UIComponentFactory::Instance().CreateBaseComponent(86, 38);
  _specialTabEmpty->AddTo(*_tabListContainer);
  const auto row = std::make_shared<HorizontalLayoutStyle>();
  _gemShopItemContainer->Initialize(row);
  _gemShopItemContainer->SetPadding({.Left = 10, .Right = View::SafeAreaRight() + 10, .Paddings = {10}});
  _sortPulldown->SelectChild = [this](const std::string& category) { OnSelectTab(_type, category); };
}

/// Fits the background and the roof to the screen. On high screens the roof and everything below it move down, but not
/// so far that they cover the goods.
void GemStallView::FitScreen() {
  constexpr float ROOF = 49, HIGHEST_ROOF = 86, BELOW_ROOF = 82, TABS = 269, GOODS = 238, POST = 91;
  const float left = View::SafeAreaLeft(), right = View::SafeAreaRight(), bottom = View::SafeAreaBottom();
  _background->SetOffsetMin(-left, -bottom).SetOffsetMax(right, View::SafeAreaTop());
  _partition->SetPosition(left + POST, _partition->Y());

  const float height = View::CanvasHeight(), room = std::max(0.f, height - bottom - GOODS - BELOW_ROOF);
  const float down = std::min(room + ROOF, HIGHEST_ROOF) - ROOF;
  _header->SetOffsetMin(-left, -ROOF - down).SetOffsetMax(right, 0);
  const auto lower = [](BaseUIComponent& element, float by) { element.SetPosition(element.X(), element.Y() - by); };
  for (BaseUIComponent* element :
       std::initializer_list<BaseUIComponent*>{_deco.Get(), _dedazav.Get(), _sortPulldown.Get()}) {
    lower(*element, down);
  }
  lower(*_tabListContainer, room > 0 ? down + std::clamp(height + _tabListContainer->Y() - down - TABS, 0.f, 20.f) : 0);
  const float floor = room > 0 ? (height - bottom - BELOW_ROOF - down - GOODS) * 0.5f : 0;
  _scroll->SetOffsetMin(POST + 1, floor).SetOffsetMax(right, floor + GOODS);
  _emptyItemText->SetPosition(_emptyItemText->X(), floor);
}

void GemStallView::Clear() {
  _goods.clear();
  _buttons.clear();
  _gemShopItemContainer->ResetAll();
  _emptyItemText->Hide();
  _others->Hide();
  _scroll->SetViewportSize(0, 0, true);
}

/// Updates the goods in place if they are the same, because a finger may be pressing one.
void GemStallView::Add(const ShopListData& page) {
  const auto before = _goods;
  const size_t from = size_t(std::max(0, page.Page - 1) * page.Size);
  const size_t left = std::min(_goods.size(), size_t(std::max(0, page.Total)));  // the list can have become shorter
  _goods.resize(std::max(left, from + page.List.size()));
  std::ranges::copy(page.List, _goods.begin() + int(from));
  const auto isSame = [](const Item& one, const Item& other) {
    return one && other && one->Code == other->Code && one->HasSetItem() == other->HasSetItem();
  };
  if (_goods.empty() || !std::ranges::equal(before, _goods, isSame)) {
    LayOut();
  } else {
    for (size_t i = 0; i < _goods.size(); ++i) Prepare(*_buttons[i], _goods[i]);
  }
  OnScrolledNearEnd();
}

GemShopItemButton& GemStallView::Prepare(GemShopItemButton& button, const Item& item) {
  button.UpdateData(item, _textureLoader);
  button.Button().OnClick([this, item] { OnSelectItem(item); });
  return button;
}

/// Creates all buttons: first the sets, then single items in two rows, column by column.
void GemStallView::LayOut() {
  _gemShopItemContainer->ResetAll();
  _buttons.clear();
  std::vector<BaseUIComponent*> rows[2];
  size_t singles = 0;
  for (auto& item : _goods) {
    if (!item) continue;
    if (item->HasSetItem()) {
      auto& set = UIComponentFactory::Make<GemShopItemSetButton>("shop/GemShopItemSetButton");
      set.OnClickItemSetInfoButton = [this](const Item& one) { OnClickItemSetInfoButton(one); };
      _gemShopItemContainer->Add(Prepare(set, item));
      _buttons.emplace_back(set);
    } else {
      auto& single = UIComponentFactory::Make<GemShopItemButton>("shop/GemShopItemButton");
      rows[singles++ % 2].push_back(&Prepare(single, item));
      _buttons.emplace_back(single);
    }
  }
  if (singles > 0) {
    auto& grid = UIComponentFactory::Instance().CreateBaseComponent(0, 0).Host().Add<YRGridLayout>();
    const auto style = std::make_shared<GridLayoutStyle>();
    *style = {int(rows[0].size()), 102, 106};
    grid.Initialize(style);
    grid.SetItemPadding({.Left = 10, .Top = 8});
    for (auto& row : rows) grid.Add(row);
    grid.Refresh();
    _gemShopItemContainer->Add(grid);
  }
  SetVisible(*_emptyItemText, _gemShopItemContainer->ListCount() == 0);
  _gemShopItemContainer->Refresh();
  _scroll->SetViewportSize(_gemShopItemContainer->Width(), _gemShopItemContainer->Height());
  const bool isRoomy = _gemShopItemContainer->Width() + _others->Width() < _scroll->Width();
  SetVisible(*_others, _gemShopItemContainer->ListCount() > 0 && isRoomy);
}

void GemStallView::ShowUIMotion() {
  HideUIMotion(false);
  Motion::MoveY(Host(), 0, 0.64f).Delay(0.32f).With(MotionParameter::Instance().UIPanelShowEase);
}

void GemStallView::HideUIMotion(bool doMotion) {
  const float away = View::CanvasHeight() + 10;  // parts of the shop reach above its upper edge
  Motion::Cancel(Host());
  if (doMotion) Motion::MoveY(Host(), away, 0.4f).With(MotionParameter::Instance().UIAreaListHideYEase);
  else SetPosition(0, -away);
}

REGISTER_COMPONENT(GemShopItemButton);
REGISTER_COMPONENT(GemShopItemSetButton);
REGISTER_COMPONENT(GemShopCategoryTab);
REGISTER_COMPONENT(GemStallView);

}  // namespace Halvo
