#include "game/features/quest/spot/SpotQuestView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/quest/QuestEffects.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

void SpotQuestView::Initialize(WeakRef<ITextureLoader> loader) {
  QuestPanel::Initialize(std::move(loader));
  _scroll->SetContent(*_scrollContainer);
}

void SpotQuestView::UpdateData(std::shared_ptr<InformationSpotData> spots) {
  _scrollContainer->ResetAll();
  _spotTaskDic.clear();
  const bool isEmpty = spots->List.empty();
  isEmpty ? _emptyContainer->Show() : _emptyContainer->Hide();
  isEmpty ? _scroll->Hide() : _scroll->Show();
  _making = Start(*this, MakeCards(std::move(spots)));
}

/// Creates one card per frame, so that no frame takes long.
Task<> SpotQuestView::MakeCards(std::shared_ptr<InformationSpotData> spots) {
  for (const auto& quest : spots->List) {
    if (quest->Tasks.empty()) continue;
    co_await NextFrame();
    AddCard(*quest);
  }
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void SpotQuestView::AddCard(const SpotQuestData& quest) {
  auto& card = *_spotQuestItemTemplate->Clone().Get<SpotQuestItem>();
  const auto& task = quest.Tasks.front();
  card.UpdateData(quest, _textureLoader,
                  {*this, [this](const std::shared_ptr<BaseItemData>& item) { Actions.OnTappedRewardItem(item); }});
  card.ShortcutButton().OnClick([this, type = QuestTaskItem::ShortcutTypeOf(*task), code = task->Code] {
    Actions.OnTappedShortcutButton(type, code, "");
  });
  _spotTaskDic[quest.QuestId] = card;
  _scrollContainer->Add(card);
  if (_isShown) card.ShowNotiImage();
}

void SpotQuestView::OnShow() {
  _isShown = true;
  for (auto& [id, card] : _spotTaskDic) {
    card->ShowNotiImage();
    card->ShowAppeal(0);
  }
}

void SpotQuestView::OnHide() {
  _isShown = false;
  for (auto& [id, card] : _spotTaskDic) card->HideNotiImage();
}

void SpotQuestView::HideTaskHint() {
  for (auto& [id, card] : _spotTaskDic) card->HideHint();
}

void SpotQuestView::UpdateSpotProgressData(const QuestProceedData& data) {
  const auto card = _spotTaskDic.find(data.QuestId);
  if (card != _spotTaskDic.end()) card->second->UpdateTaskView(true);
}

void SpotQuestView::AnimateHistoryButton() {
  Node& button = _historyButton->Host();
  PlayQuestEffect(EffectType::CommonGlittersmalllongyw, button, {});
  Motion::Cancel(button);
  Motion::Scale(button, {1.14f, 1.14f}, 0.06f).With(Ease::OutQuad).OnEnd([&button] {
    Motion::Scale(button, {1, 1}, 0.36f).With(MotionParameter::Instance().UIBtnOutEase);
  });
}

REGISTER_COMPONENT(SpotQuestView);

}  // namespace Halvo
