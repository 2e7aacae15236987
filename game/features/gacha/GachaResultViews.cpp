#include "game/features/gacha/GachaResultViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/platform/AnalyticsManager.h"

namespace Halvo {

using Canvas = SceneCanvas::Gacha;

void GachaResultBase::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _skelRarity->SetSortingOrder(ProjectScene::Gacha(), int(Canvas::Base));
  _nextBonusItem->Initialize(_textureLoader, true);
}

void GachaResultBase::Announce(std::string_view rarity) {
  _skelRarity->Show();
  _skelRarity->Skeleton().Play(0, "get_" + std::string(rarity), false);
}

// ---- Single item

void GachaResultView::UpdateData(const GachaItemData& item, const GachaListData& gacha) {
  _rarity = item.Rarity;
  _gachaName = gacha.Name;
  _gachaCode = gacha.GachaCode;
  GachaUtility::ShowItem(*_item, item, _textureLoader);
  _itemLabel->SetText(item.Name);
  _crystalUpIcon->UpdateData(item.CrystalCode, _rarity, _textureLoader);
  _nextBonusItem->ShowNext(gacha);
}

void GachaResultView::ShowResult() {
  constexpr Vec2 SQUEEZE{-0.06f, 0.06f};
  Show();
  Motion::Complete(_item->Host());
  Motion::Punch(_item->Host(), SQUEEZE, 0.7f);
  ResetResult();
  Announce(_rarity);
  _effectResult =
      GachaUtility::Play(GachaUtility::EffectsOf(_rarity).Result, Canvas::BackEffect, *_backEffectCanvas, {0, -15, 1});
  AnalyticsManager::Instance().TrackWithProperties(AnalyticsManager::Event_Gacha_Complete,
                                                   {{"購入ガチャ名", _gachaName}, {"購入ガチャID", _gachaCode}});
}

void GachaResultView::ResetResult() {
  if (_effectResult) _effectResult->Stop(true);
  _effectResult = nullptr;
}

void GachaResultView::Hide() {
  ResetResult();
  GachaResultBase::Hide();
}

// ---- Several items

void ConsecutiveGachaItem::UpdateData(const GachaItemData& item, const std::string& crystalCode,
                                      WeakRef<ITextureLoader> loader) {
  GachaUtility::ShowItem(*_thumbnail, item, std::move(loader));
  _checkIcon->Host().SetActive(item.HasItem);
  _crystalUpLabel->Host().SetActive(GachaUtility::CheckCrystalUpIcon(crystalCode, item.Rarity));
}

void ConsecutiveGachaItem::Appear(const std::string& rarity) {
  constexpr float SIZE = 0.75f;
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceGachaBreak);
  Show();
  GachaUtility::Play(GachaUtility::EffectsOf(rarity).Appears, Canvas::Front, *_thumbnail,
                     {_thumbnail->Width() / 2, _thumbnail->Height() / 2, 0}, SIZE);
  _rarityLabel->SetSortingOrder(ProjectScene::Gacha(), int(Canvas::Base));
  _rarityLabel->Host().SetActive(rarity != "normal");
  _rarityLabel->Skeleton().Play(0, rarity, false);
}

void ConsecutiveGachaResultView::Initialize(WeakRef<ITextureLoader> loader) {
  GachaResultBase::Initialize(std::move(loader));
  Reset();
}

void ConsecutiveGachaResultView::Reset() {
  for (BaseUIComponent* part : std::initializer_list<BaseUIComponent*>{&*_skelRarity, &*_backButton, &*_retryButton,
                                                                       &*_detailButton, &*_nextBonusItem}) {
    part->Hide();
  }
  for (auto& item : _itemList) item->Hide();
}

Task<> ConsecutiveGachaResultView::ShowItems(std::shared_ptr<GachaExchangeData> result) {
  constexpr double APART = 0.1, LAST = 0.48;
  const size_t count = std::min(_itemList.size(), result->Items.size());
  for (size_t i = 0; i < count; ++i) {
    const std::shared_ptr<GachaItemData> item = result->Items[i];
    _itemList[i]->UpdateData(*item, result->CrystalCode, _textureLoader);
    _itemList[i]->OnTappedHandler = [this, item](const Pointer&) { TappedItemInformation(item); };
  }
  _nextBonusItem->ShowNext(*result);
  _existNextBonus = _nextBonusItem->IsActive();
  _nextBonusItem->Hide();
  for (size_t i = 0; i < count; ++i) {
    if (i > 0) co_await Seconds(APART);
    _itemList[i]->Appear(result->Items[i]->Rarity);
  }
  co_await Seconds(LAST);
}

void ConsecutiveGachaResultView::TransitionToResult() {
  for (auto& button : {_backButton, _retryButton, _detailButton}) button->Show();
  _nextBonusItem->Host().SetActive(_existNextBonus);
  Announce("normal");
}

REGISTER_COMPONENT(GachaResultView);
REGISTER_COMPONENT(ConsecutiveGachaItem);
REGISTER_COMPONENT(ConsecutiveGachaResultView);

}  // namespace Halvo
