#include "game/features/gacha/GachaSelectView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

using Canvas = SceneCanvas::Gacha;

static constexpr float CHOICE_SIZE = 1.2f;

void GachaSelectView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  for (size_t i = 0; i < _itemList.size(); ++i) {
    const int index = int(i);
    _itemList[i]->RarityLabel().SetSortingOrder(ProjectScene::Gacha(), int(Canvas::Base));
    _itemList[i]->OnTappedHandler = [this, index](const Pointer&) { ChoiceThumbnail(index); };
    _choiceButtonList[i]->OnClick([this, index] { TransitionToResult(index); });
  }
}

void GachaSelectView::Reset() {
  _appearing.Cancel();
  for (size_t i = 0; i < _itemList.size(); ++i) {
    for (Node* node : {&_itemList[i]->Host(), &_itemList[i]->Thumbnail().Host()}) {
      Motion::Cancel(*node);
      node->SetScale({1, 1});
    }
    _itemList[i]->Hide();
    _choiceButtonList[i]->Hide();
    _itemInformationButtonList[i]->Hide();
    _crystalUpIconList[i]->Hide();
  }
  _selectLabel->Show();
  _attentionText->Show();
}

void GachaSelectView::UpdateData(const GachaExchangeData& result) {
  Reset();
  const size_t count = std::min(_itemList.size(), result.Items.size());
  _items = {result.Items.begin(), result.Items.begin() + int(count)};
  for (size_t i = 0; i < count; ++i) {
    const std::shared_ptr<GachaItemData> item = _items[i];
    GachaUtility::ShowItem(_itemList[i]->Thumbnail(), *item, _textureLoader);
    _itemList[i]->CheckIcon().Host().SetActive(item->HasItem);
    _itemList[i]->NameLabel().SetText(item->Name);
    _itemInformationButtonList[i]->OnClick([this, item] { TappedItemInformation(item); });
  }
  _appearing = Start(*this, Appear(_items));
}

/// Shows the items one after the other.
Task<> GachaSelectView::Appear(DataList<GachaItemData> items) {
  constexpr double APART = 0.15;
  for (size_t i = 0; i < items.size(); ++i) {
    if (i > 0) co_await Seconds(APART);
    const std::string& rarity = items[i]->Rarity;
    GachaSelectItem& view = *_itemList[i];
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceGachaBreak);
    view.Show();
    const ItemThumbnail& picture = view.Thumbnail();
    GachaUtility::Play(GachaUtility::EffectsOf(rarity).Appears, Canvas::Front, picture, {0, picture.Height() / 2, 0});
    view.RarityLabel().Host().SetActive(rarity != "normal");
    view.RarityLabel().Skeleton().Play(0, rarity, false);
    _crystalUpIconList[i]->UpdateData(items[i]->CrystalCode, rarity, _textureLoader);
  }
}

void GachaSelectView::OnChoiceThumbnail(int index) {
  constexpr float SECONDS = 0.05f;
  const auto scale = [](Node& node, float size, float seconds) {
    return Motion::Scale(node, {size, size}, seconds).With(Ease::OutQuad);
  };
  for (size_t i = 0; i < _itemList.size(); ++i) {
    Node &item = _itemList[i]->Host(), &picture = _itemList[i]->Thumbnail().Host();
    const bool isChosen = int(i) == index;
    _itemInformationButtonList[i]->Host().SetActive(isChosen);
    _choiceButtonList[i]->Host().SetActive(isChosen);
    Motion::Cancel(item);
    Motion::Cancel(picture);
    if (isChosen) {
      Motion::Sequence(item, {{scale(item, CHOICE_SIZE * 1.02f, SECONDS)}, {scale(item, CHOICE_SIZE, 0.01f)}});
      Motion::Sequence(picture, {{scale(picture, 1.3f, SECONDS)},
                                 {scale(picture, 1.25f, 0.2f).With(MotionParameter::Instance().UIBtnOutEase)}});
    } else {
      scale(item, 1, SECONDS);
      scale(picture, 1, SECONDS);
    }
  }
}

void GachaSelectView::SetDecided(int index, bool isDecided) {
  const auto i = size_t(index);
  _selectLabel->Host().SetActive(!isDecided);
  _attentionText->Host().SetActive(!isDecided);
  _itemList[i]->CheckIcon().Host().SetActive(!isDecided && _items[i]->HasItem);
  _itemInformationButtonList[i]->Host().SetActive(!isDecided);
  _choiceButtonList[i]->Host().SetActive(!isDecided);
}

Task<> GachaSelectView::OnTransitionToResult(int index) {
  constexpr float POWER = 50, SECONDS = 1.1f;
  for (size_t i = 0; i < _itemList.size(); ++i) {
    _crystalUpIconList[i]->Hide();
    if (int(i) != index) _itemList[i]->Hide();
  }
  GachaSelectItem& item = *_itemList[size_t(index)];
  Node& picture = item.Thumbnail().Host();
  const Vec3 rest = picture.Position();
  item.NameLabel().Hide();
  item.RarityLabel().Hide();
  Motion::Cancel(picture);
  const Tween jump = Motion::Jump(picture, {-item.X() / CHOICE_SIZE, 0}, POWER, 1, SECONDS).With(Ease::Linear);
  Motion::Scale(picture, Vec2{1, 1} / CHOICE_SIZE, SECONDS);
  co_await jump;
  item.NameLabel().Show();
  item.Hide();
  picture.SetPosition(rest);
}

REGISTER_COMPONENT(GachaSelectItem);
REGISTER_COMPONENT(GachaSelectView);

}  // namespace Halvo
