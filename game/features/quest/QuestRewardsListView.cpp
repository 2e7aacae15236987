#include "game/features/quest/QuestRewardsListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/quest/PresentChanceTerm.h"
#include "game/features/quest/QuestPanelFormat.h"

namespace Halvo {

// ---- Row

void QuestRewardsListItem::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _container->SetPadding({.Paddings = {6}});
}

void QuestRewardsListItem::SetRewardStyle() {
  _presentchanceBackground->Hide();
  _presentchanceLabel->Hide();
  _presentchanceIcon->Hide();
  _termText->Hide();
  _conditionText->SetPosition(6, -10);
  _dotLine->SetColor(0xE7C596);
}

static std::string TermOf(const PresentchanceData& chance) {
  const bool isPrevious = chance.Type == "previous";
  if (chance.Status == "complete") return "<color=#6D5738>クリアしました</color>";
  if (chance.Status == "finished") {
    return isPrevious ? "<color=#6D5738>終了しました</color>" : "<color=#6D5738>在庫がなくなりました</color>";
  }
  if (isPrevious) return EndsSoon(chance) ? "まもなく終了！" : EndText(chance, 8);
  return IsStockLow(chance) ? "残りわずか！" : "あと" + StringUtility::Digit3Separator(chance.Stock) + "個";
}

void QuestRewardsListItem::SetPresentchanceStyle(std::shared_ptr<PresentchanceData> chance) {
  _data = std::move(chance);
  const bool isPrevious = _data->Type == "previous";
  if (isPrevious || _data->Type == "firstCome") {
    _presentchanceIcon->SetImage(Resources::Get<Sprite>(isPrevious ? "ui/box-present" : "ui/box-first"));
    _presentchanceLabelText->SetText(isPrevious ? "先行ボーナス" : "先着ボーナス");
    _termText->SetText(TermOf(*_data));
    _presentchanceIcon->Show();
  }
  _presentchanceBackground->Show();
  _presentchanceLabel->Show();
  _termText->Show();
  _conditionText->SetPosition(85, -10);
  _dotLine->SetColor(0xFF9997);
}

void QuestRewardsListItem::UpdateData(const DataList<QuestRewardData>& rewards, int step) {
  _container->ResetAll();
  for (const auto& reward : rewards) {
    auto& picture = *_itemThumbnailTemplate->Clone().Get<QuestRewardItemThumbnail>();
    picture.UpdateData(reward, _textureLoader,
                       {*this, [this](const std::shared_ptr<BaseItemData>& item) { OnTappedRewardItem(item); }});
    _data && _data->Status == "complete" ? picture.ShowGetIcon() : picture.HideGetIcon();
    _container->AddTop(picture);
  }
  const bool isCondition = _data && (_data->Type == "previous" || _data->Type == "firstCome");
  const std::string name = "ステップ" + std::to_string(step);
  _conditionText->SetText(isCondition ? "条件：" + name + "をクリア" : name);
  _container->Refresh();
}

// ---- List

void QuestRewardsListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _scroll->SetContent(*_scrollContainer);
  _scrollContainer->SetPadding({.Left = 6, .Top = 6, .Bottom = 6, .Paddings = {8}});
}

void QuestRewardsListView::SetStyle(const char* ribbon, const char* paper, uint32_t bar) {
  _title->SetImage(Resources::Get<Sprite>(ribbon));
  _background->SetImage(QuestSprite(paper));
  _scroll->SetVerticalScrollBarColor(bar);
}

QuestRewardsListItem& QuestRewardsListView::AddRow() {
  auto& row = *_rewardsListItemTemplate->Clone().Get<QuestRewardsListItem>();
  row.Initialize(_textureLoader);
  row.OnTappedRewardItem = [this](const std::shared_ptr<BaseItemData>& item) { OnTappedRewardItem(item); };
  _scrollContainer->AddLeft(row);
  return row;
}

void QuestRewardsListView::UpdateData(const DataList<EventData>& steps,
                                      const DataList<PresentchanceData>& presentChances) {
  _title->AddTo(*this);
  _scrollContainer->ResetAll();
  _scrollContainer->AddLeft(*_title);
  for (const auto& chance : presentChances) {
    const auto step = std::ranges::find(steps, chance->QuestId, [](auto& one) { return one->QuestId; });
    auto& row = AddRow();
    row.SetPresentchanceStyle(chance);
    row.UpdateData(chance->Rewards, step == steps.end() ? 0 : int(step - steps.begin()) + 1);
  }
  for (size_t i = 0; i < steps.size(); ++i) {
    auto& row = AddRow();
    row.SetRewardStyle();
    row.UpdateData(steps[i]->Rewards, int(i) + 1);
  }
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

REGISTER_COMPONENT(QuestRewardsListItem);
REGISTER_COMPONENT(QuestRewardsListView);

}  // namespace Halvo
