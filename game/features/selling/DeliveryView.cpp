#include "game/features/selling/DeliveryView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

void DeliveryListItemView::UpdateData(const SellListItemData& goods, const WeakRef<ITextureLoader>& loader) {
  if (std::exchange(_code, goods.Code) != goods.Code) {
    _item->LoadItem(goods, loader);
    _nameText->SetText(goods.Name);
    _questTaskText->MeshTextCharacterSpacing(-1.28f);
  }
  _hasNumText->SetText(StringUtility::join("所持数", goods.Quantity));
  _questTaskText->SetText(std::to_string(goods.QuestTaskCount));
  _questTaskContainer->Host().SetActive(!goods.HideQuestTaskCountValue && goods.QuestTaskCount >= 1);
  _lockIcon->Host().SetActive(goods.IsLocked);
  _lockLayer->Host().SetActive(goods.IsLocked);
}

void DeliveryView::Initialize(const std::string& sceneName) {
  constexpr float WIDTH = 400, HEIGHT = 218;
  BaseView::Initialize(sceneName);
  _window->Initialize();
  _deliveryPopup->Initialize(UITextureLoader());
  _goods->Initialize(WIDTH, HEIGHT);
  _list.Initialize(*_goods, "delivery/DeliveryListItem", {.Rows = 2, .Gap = {1, 0}, .Left = 10, .Right = 8, .Top = 3});
  _list.Fill = [this](DeliveryListItemView& cell, const Goods& goods) { cell.UpdateData(*goods, UITextureLoader()); };
  _list.OnTouch = [this](const Goods& goods) { OnSelectItem(goods); };
  _list.OnNearEnd = [this] { OnNearEnd(); };
  HideUIMotion(false);
}

void DeliveryView::UpdateCurrency(const UserStatusData& status) {
  _divurBar->SetValueTextMessage(StringUtility::Digit3Separator(status.Coin));
}

void DeliveryView::KeepPlaces(DataList<SellListItemData>& goods, bool isFirst) {
  const auto& shown = _list.Things();
  if (!isFirst) {  // a further page: things that are missing here are shown further up, so their places are free
    for (auto& one : goods) {
      const auto isSame = [&](const Goods& other) { return other && other->Code == one->Code; };
      if (_behind.empty() || std::ranges::none_of(shown, isSame)) continue;
      one = _behind.front();
      _behind.erase(_behind.begin());
    }
    return;
  }
  std::map<std::string_view, size_t> places;
  DataList<SellListItemData> kept(goods.size());
  for (size_t i = 0; i < std::min(shown.size(), goods.size()); ++i) {
    if (shown[i]) places.emplace(shown[i]->Code, i);
  }
  _behind.clear();
  for (auto& one : goods) {
    const auto place = places.find(one->Code);
    if (place == places.end() || kept[place->second]) _behind.push_back(one);
    else kept[place->second] = one;
  }
  for (size_t i = 0; i < kept.size(); ++i) {
    if (kept[i]) continue;
    if (i < shown.size() && shown[i] && shown[i]->Quantity == 0) {
      kept[i] = shown[i];
    } else {
      kept[i] = _behind.front();
      _behind.erase(_behind.begin());
    }
  }
  goods = std::move(kept);
}

void DeliveryView::SetPage(const SellListData& page) {
  _list.Add(page.List, page.Page, page.Size, page.Max);
  const auto open =
      std::ranges::find(page.List, _deliveryPopup->ExcuteView().ItemCode(), [](auto& one) { return one->Code; });
  if (open != page.List.end()) _deliveryPopup->ExcuteView().UpdateCount(**open);
}

void DeliveryView::ShowUIMotion(Callback<void()> complete) {
  const auto& motion = MotionParameter::Instance();
  const float x = (View::CanvasWidth() - _window->Width()) / 2 - 3 - View::SafeAreaFeelingRight();
  SetTouchBlocked(*_window, false);
  Motion::Cancel(_window->Host());
  Motion::MoveX(_window->Host(), x, motion.UIPanelShowDuration).With(motion.UIPanelShowEase);
  Motion::Cancel(_modeTitlePanel->Host());
  Motion::MoveY(_modeTitlePanel->Host(), 4, motion.UIPanelTitleShowDuration)
      .With(motion.UIPanelTitleShowEase)
      .Delay(motion.UIPanelTitleShowDalay)
      .OnEnd(std::move(complete));
}

void DeliveryView::HideUIMotion(bool doMotion) {
  constexpr float ABOVE = 112;
  const float aside = (View::CanvasWidth() + _window->Width()) / 2;
  SetTouchBlocked(*_window, true);
  Motion::Cancel(_window->Host());
  Motion::Cancel(_modeTitlePanel->Host());
  if (doMotion) {
    Motion::MoveX(_window->Host(), aside, 0.28f).With(Ease::InCubic);
    Motion::MoveY(_modeTitlePanel->Host(), ABOVE, 0.24f).With(Ease::InCubic);
  } else {  // without motion, when the scene is created
    _window->SetPosition(aside, _window->Y());
    _modeTitlePanel->SetPosition(_modeTitlePanel->X() + View::SafeAreaLeft() + View::SafeAreaFeelingLeft(), ABOVE);
  }
}

REGISTER_COMPONENT(DeliveryListItemView);
REGISTER_COMPONENT(DeliveryView);

}  // namespace Halvo
