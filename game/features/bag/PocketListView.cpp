#include "game/features/bag/PocketListView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

using View = ViewConfiguration;

// ---- PocketItemView

std::shared_ptr<BaseItemData> PictureOf(const UserItemData& item) {
  auto plain = item.GetItemData();
  plain->Code = plain->Code.substr(0, plain->Code.find(':'));
  return plain;
}

void PocketItemView::UpdateData(const UserItemData& item, const WeakRef<ITextureLoader>& loader) {
  Host().Name = item.Code;
  _nameText->SetText(item.Name);
  _quantityText->SetText(StringUtility::join("x", item.Quantity));
  HideName();
  item.End ? _limitedRibbon->Show() : _limitedRibbon->Hide();
  item.IsExpired() ? _button->SetDisableColor() : _button->SetEnableColor();
  Pictures::ShowItem(*_thumbnailImage, *PictureOf(item), loader);
}

void PocketItemView::ShowName(float fromLeft, float width) {
  constexpr float EDGE = 4, CORNER = 18;  // keeps the tip below the balloon's straight edge
  const float half = _nameBalloon->Width() / 2, middle = fromLeft + Width() / 2;
  const float aside = std::clamp(middle, half + EDGE, std::max(half, width - half) - EDGE) - middle;
  _nameBalloon->SetPosition(aside, _nameBalloon->Y());
  _tip->Host().Rectangle().SetX(std::clamp(-aside, CORNER - half, half - CORNER));
  _nameBalloon->Show();
}

// ---- PocketListView

void PocketListView::Initialize(WeakRef<ITextureLoader> loader) {
  static const OrderedMap<std::string> TABS{{"all", "すべて"},     {"heal", "スタミナ"}, {"instant", "アイテム"},
                                            {"harvest", "収穫物"}, {"food", "食材"},     {"craft", "資材"},
                                            {"cooking", "料理"},   {"crystal", "結晶"}};
  constexpr float TITLE = 16, ROW = 70, GAP = 5, EDGE = 6;
  _textureLoader = std::move(loader);
  _title->SetPosition(View::SafeAreaLeft() + TITLE, _title->Y());
  _closeButton->SetPosition(_closeButton->X() - View::SafeAreaRight(), _closeButton->Y());
  const auto& strip = _tabsView->UIRect();  // space between the tabs and the close button
  _tabsView->SetOffsetMin(strip.OffsetMin().x + View::SafeAreaLeft(), strip.OffsetMin().y);
  _tabsView->SetOffsetMax(strip.OffsetMax().x - View::SafeAreaRight(), strip.OffsetMax().y);
  _tabsView->Initialize().SetTabList(TABS);
  _tabsView->UpdateSelectTab("");
  _tabsView->OnSelectTab = [this](const std::string& category, const std::string&) { OnSelectTab(category); };
  _scrollController->Initialize(View::CanvasWidth(), ROW);
  _scrollController->DisableScrollMask();
  _items.Initialize(*_scrollController, "pocket/PocketItem",
                    {.Gap = {GAP, 0}, .Left = View::SafeAreaLeft() + EDGE, .Right = View::SafeAreaRight() + EDGE});
  _items.Fill = [this](PocketItemView& cell, const auto& item) { Fill(cell, *item); };
  _items.OnTouch = [this](const auto& item) { OnSelectItem(item); };
  _items.OnNearEnd = [this] { OnNearEnd(); };
  Lower(false, {});
}

void PocketListView::Fill(PocketItemView& cell, const UserItemData& item) {
  cell.UpdateData(item, _textureLoader);
  cell.Button().OnDown([this, &cell] {
    const float column = cell.Host().Parent()->Rectangle().Position().x;
    cell.ShowName(column - _scrollController->Scroll().ContentHorizontalMoveDistance(), View::CanvasWidth());
  });
  cell.Button().OnExit([&cell] { cell.HideName(); });
}

void PocketListView::Open(const std::string& category) {
  _tabsView->UpdateSelectTab(category);
  _items.Clear();
}

void PocketListView::SetThumbnail(const UserItemListData& page) {
  _items.Add(page.List, page.Page, page.Size, page.Total);
}

// ---- Opening and closing

void PocketListView::Upper(Callback<void()> complete) {
  constexpr float OPEN = 14;
  SetTouchBlocked(*this, false);
  Motion::Cancel(Host());
  Motion::Move(Host(), {0, OPEN + View::SafeAreaBottom() / 2}, 0.3f).With(Ease::OutCubic).OnEnd(std::move(complete));
}

void PocketListView::Lower(bool doMotion, Callback<void()> complete) {
  constexpr Vec2 LOWERED{0, -158};
  SetTouchBlocked(*this, true);
  Motion::Cancel(Host());
  if (doMotion) Motion::Move(Host(), LOWERED, 0.28f).With(Ease::InCubic).OnEnd(std::move(complete));
  else SetPosition(LOWERED);
}

REGISTER_COMPONENT(PocketItemView);
REGISTER_COMPONENT(PocketListView);

}  // namespace Halvo
