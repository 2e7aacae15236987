#include "game/features/quest/QuestPresentchanceView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/quest/PresentChanceTerm.h"
#include "game/features/quest/QuestEffects.h"
#include "game/features/quest/QuestPanelFormat.h"

namespace Halvo {

static bool IsPrevious(const PresentchanceData& chance) { return chance.Type == "previous"; }
static std::string BonusOf(const PresentchanceData& chance) {
  return IsPrevious(chance) ? "先行ボーナス" : chance.Type == "firstCome" ? "先着ボーナス" : "";
}
static SpriteRef BoxOf(const PresentchanceData& chance) {
  return Resources::Get<Sprite>(IsPrevious(chance) ? "ui/box-present" : "ui/box-first");
}

void QuestPresentchanceView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _stepText->SetOutline(0xFFFFFF, 0, 0).SetFontSize(8).MeshTextCharacterSpacing(-2.25f);
  _valueText->SetOutline(0xFFFFFF, 0, 0).SetFontSize(10).MeshTextCharacterSpacing(-2);
  _endText->SetOutline(0xFFFFFF, 0, 0).SetFontSize(8).MeshTextCharacterSpacing(-2);
  for (auto& thumbnail : {_itemThumbnail1, _itemThumbnail2}) thumbnail->Initialize();
  _itemThumbnail1->SetPosition(-26, -5);
  _itemThumbnail2->SetPosition(26, -5);
}

void QuestPresentchanceView::UpdateData(const std::shared_ptr<PresentchanceData>& chance, const StepState& place,
                                        bool doMotion) {
  if (!chance) {
    _isPresentIndex = false;
    _questId.clear();
    _status.clear();
    return Hide();
  }
  const bool isOther = _questId != chance->QuestId, wasPreview = _isPreview;
  _isPresentIndex = place.PresentStep == place.CurrentStep;
  _questId = chance->QuestId;
  _status = chance->Status;
  _isPreview = !_isPresentIndex;
  const bool isOnTheWay = _isPreview && place.CurrentStep >= place.PlayingStep && place.HasPlayable;
  if (isOnTheWay) ShowPreview(*chance, place.PresentStep);
  else ShowAll(*chance, place);
  _isPresentIndex || isOnTheWay ? Show() : Hide();
  if (doMotion || isOther || _isPreview != wasPreview) DoPopMotion();
}

void QuestPresentchanceView::ShowPreview(const PresentchanceData& chance, int step) {
  SetPosition(103, -101);
  _cloudImage->SetImage(QuestSprite("quest-cloud-preview")).SetSize(113, 42);
  _boxImage->SetImage(BoxOf(chance)).SetSize(24, 24).SetPosition(27, -37);
  _faqButton->SetPosition(-12, 18);
  _itemThumbnail1->Hide();
  _itemThumbnail2->Hide();
  _valueText->Hide();
  _endText->Hide();
  _stepText->SetFontSize(10).SetPosition(2, 11);
  const std::string bonus = BonusOf(chance);
  if (bonus.empty()) return;
  _stepText->SetText(StringUtility::join("<size=8.5>ステップ</size><size=11><color=#FF7C79>", step,
                                         "</color></size><size=5> </size><size=8.5>クリア\n", bonus,
                                         "を目指そう！</size>"));
}

void QuestPresentchanceView::ShowAll(const PresentchanceData& chance, const StepState& place) {
  SetPosition(122, -105);
  _cloudImage->SetSize(148, 100);
  _boxImage->SetImage(BoxOf(chance)).SetSize(32, 32).SetPosition(23, -22.88f);
  _faqButton->SetPosition(-6.5f, 8.7f);
  _stepText->SetFontSize(9).SetPosition(0, 42);
  const std::string bonus = BonusOf(chance);
  if (!bonus.empty()) {
    _stepText->SetText(StringUtility::join("ステップ<size=11><color=#FF7C79>", place.PresentStep,
                                           "</color></size><size=5> </size>クリア\n", bonus));
  }
  ShowRewards(chance);
  ShowStatus(chance, place);
}

void QuestPresentchanceView::ShowRewards(const PresentchanceData& chance) {
  const bool isPair = chance.Rewards.size() == 2;
  isPair ? _itemThumbnail2->Show() : _itemThumbnail2->Hide();
  if (chance.Rewards.empty()) return _itemThumbnail1->Hide();
  _itemThumbnail1->Show();
  _itemThumbnail1->SetPosition(isPair ? -26 : 0, -5);
  SetThumbnail(*_itemThumbnail1, chance.Rewards[0]);
  if (isPair) SetThumbnail(*_itemThumbnail2, chance.Rewards[1]);
}

void QuestPresentchanceView::SetThumbnail(PresentchanceItemThumbnail& thumbnail,
                                          const std::shared_ptr<QuestRewardData>& reward) {
  thumbnail.LoadItem(*reward, _textureLoader);
  thumbnail.SetValueText(reward->Value);
  thumbnail.OnClick = [this, reward] { OnTappedRewardItem(reward); };
}

// ---- Status of the bonus

void QuestPresentchanceView::ShowValue(std::string text, float spacing) {
  _valueText->SetText(std::move(text)).MeshTextCharacterSpacing(spacing);
  _valueText->Show();
}

void QuestPresentchanceView::ShowStatus(const PresentchanceData& chance, const StepState& place) {
  const bool isWon = _status == "complete";
  _endText->Hide();
  for (auto& thumbnail : {_itemThumbnail1, _itemThumbnail2}) {
    isWon ? thumbnail->GetIcon().Show() : thumbnail->GetIcon().Hide();
  }
  if (isWon) {
    _cloudImage->SetImage(QuestSprite("quest-cloud-get"));
    ShowValue("<size=10><color=#99784C>クリアしました</color></size>");
  } else if (_status == "finished") {
    ShowEnded(chance, place);
  } else if (_status == "current") {
    _cloudImage->SetImage(QuestSprite(_isPresentIndex ? "quest-cloud-target" : "quest-cloud-preview"));
    if (IsPrevious(chance)) {
      ShowValue(EndsSoon(chance) ? "<color=#FF7C79>まもなく終了！</color>" : EndText(chance, 10));
    } else if (IsStockLow(chance)) {
      ShowValue("<color=#FF7C79>残りわずか！</color>");
    } else {
      ShowValue("あと<color=#FF7C79>" + StringUtility::Digit3Separator(chance.Stock) + "</color>個", -0.5f);
    }
  }
}

void QuestPresentchanceView::ShowEnded(const PresentchanceData& chance, const StepState& place) {
  _cloudImage->SetImage(QuestSprite("quest-cloud-end"));
  _endText->SetText(IsPrevious(chance) ? "終了しました" : "在庫がなくなりました");
  _endText->Show();
  _valueText->Hide();
  if (place.IsLast) return;
  if (place.HasPlayable) ShowValue("<size=8><color=#FF7C79>次のボーナスを目指そう！</color></size>");
  _endText->SetPosition(0, place.HasPlayable ? 13 : 4);
  for (auto& thumbnail : {_itemThumbnail1, _itemThumbnail2}) thumbnail->SetValueText(-1);
}

void QuestPresentchanceView::DoPopMotion() {
  Motion::Cancel(Host());
  Host().SetScale({0.86f, 0.86f});
  Motion::Scale(Host(), {1, 1}, 0.32f).With(Ease::OutBack);
  if (IsActive() && _isPresentIndex && _status == "complete")
    PlayQuestEffect(EffectType::CommonCirclelight, Host(), {0, -7});
}

REGISTER_COMPONENT(QuestPresentchanceView);

}  // namespace Halvo
