#include "game/features/quest/spot/SpotQuestItem.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"
#include "game/features/quest/QuestEffects.h"

namespace Halvo {

void SpotQuestItem::UpdateData(const SpotQuestData& quest, WeakRef<ITextureLoader> loader,
                               Callback<void(const std::shared_ptr<BaseItemData>&)> tappedReward) {
  const bool isRecommended = std::ranges::count(quest.Flags, "recommend") > 0;
  const uint32_t rim = isRecommended ? 0xFFADD3 : 0xCFAC7D;
  Initialize(loader, quest.Tasks.front(), false, false, {.SeparateColor = rim, .TaskProgressBackgroundColor = rim}, "");
  _background->SetColor(rim);
  _termBackgroundImage->SetColor(rim);
  _paper->To = Colour::Rgb(isRecommended ? 0xFFF1FD : 0xFFF5DF);
  SetHintBalloon(isRecommended ? "play/quest-hint-recommend" : "ui/balloon");
  ShowTerm(quest);
  ShowReward(quest, std::move(loader), std::move(tappedReward));
  _newIcon->Hide();
  _hasNoti = quest.IsNew;
}

void SpotQuestItem::ShowTerm(const SpotQuestData& quest) {
  constexpr int SMALL = 8;
  const double end = quest.Term ? quest.Term->End : 0;
  std::string term, repeat;
  if (quest.Type == "daily") term = "毎日" + DateUtility::ResetTerm(end, SMALL) + "リセット";
  else if (quest.Type == "weekly") term = "毎週" + DateUtility::ResetTermOfWeek(end, SMALL) + "リセット";
  else if (quest.Term) term = DateUtility::EndTerm(end, SMALL, "まで", true);
  if (quest.Type == "repeat") repeat = quest.Limit > 1 ? "あと" + std::to_string(quest.Limit) + "回可能" : "繰り返しOK";
  term.empty() ? _termBackgroundImage->Hide() : _termBackgroundImage->Show();
  repeat.empty() ? _repeatText->Hide() : _repeatText->Show();
  _termText->SetText(std::move(term));
  _repeatText->SetText(std::move(repeat));

  _termBar->StopTimer();
  if (!quest.Term) return _termBar->Hide();
  _termBar->OnComplete = [this] { ShortcutButton().Disable(); };
  _termBar->Show();
  _termBar->UpdateData(*quest.Term);
}

void SpotQuestItem::ShowReward(const SpotQuestData& quest, WeakRef<ITextureLoader> loader,
                               Callback<void(const std::shared_ptr<BaseItemData>&)> tapped) {
  if (quest.Rewards.empty()) return _itemThumbnail->Hide();
  _itemThumbnail->Show();
  _itemThumbnail->UpdateData(quest.Rewards.front(), std::move(loader), std::move(tapped));
}

// ---- "New" mark

void SpotQuestItem::ShowNotiImage() {
  if (!std::exchange(_hasNoti, false)) return;
  Node& mark = _newIcon->Host();
  Motion::Cancel(mark);
  mark.SetScale({1, 1});
  _newIcon->Show();
  Motion::Scale(mark, {1.2f, 1.2f}, 0.8f).With(Ease::InOutSine).Loops(0);
  PlayQuestEffect(EffectType::CommonGlittersmalllongyw, TaskIcon().Host(), {});
}

void SpotQuestItem::HideNotiImage() {
  Motion::Cancel(_newIcon->Host());
  _newIcon->Hide();
}

REGISTER_COMPONENT(SpotQuestItem);

}  // namespace Halvo
