#include "game/features/gacha/GachaTopView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void GachaTopView::Initialize(WeakRef<ITextureLoader> loader, PictureLoader loadPicture) {
  _textureLoader = std::move(loader);
  _loadPicture = std::move(loadPicture);
  _buttonMargin = 8;
  _imageRest = _crystalImage->Y();
  _labelRest = _crystalLabel->Y();
  GachaSummonView::Initialize();
  _nextBonusItem->Initialize(_textureLoader, true);
}

void GachaTopView::UpdateData(const GachaListData& gacha) {
  GachaSummonView::UpdateData(gacha);
  const double end = gacha.Term ? gacha.Term->End : 0;  // a beginners' gacha has no end until the first draw
  _termText->SetText(end > 0 ? "開催期間　" + DateUtility::EndTerm(end, 8, "まで", true) : "");
  if (std::exchange(_gachaCode, gacha.Code) != gacha.Code || gacha.Code.empty()) {
    _gachaBanner->SetImage(nullptr);
    Pictures::ShowSprite(*_gachaBanner, [load = _loadPicture, code = gacha.GachaCode] { return load(code); });
    const bool hasCrystal = !gacha.CrystalCode.empty();
    _crystalImage->Host().SetActive(hasCrystal);
    _crystalLabel->Host().SetActive(hasCrystal);
    if (hasCrystal) Pictures::ShowItem(*_crystalImage, gacha.CrystalCode, _textureLoader);
  }
  ShowLabel(gacha);
  _isBonusMotion = !gacha.NextBonus.empty();
  _nextBonusItem->ShowNext(gacha);
  _nextBonusItem->Hide();  // shown by StartUIMotion()
}

void GachaTopView::ShowLabel(const GachaListData& gacha) {
  struct Ribbon {
    std::string_view Label;
    const char* Text;
    float X;
  };
  static constexpr Ribbon RIBBONS[]{{"special", "スペシャル", 0},
                                    {"event", "イベント", 0},
                                    {"target", "あなただけ！", 2},
                                    {"beginner", "初心者限定", 0}};
  const auto* const ribbon = std::ranges::find(RIBBONS, gacha.Label, &Ribbon::Label);
  const bool isKnown = ribbon != std::end(RIBBONS);
  _ribbon->Host().SetActive(isKnown);
  if (isKnown) {
    _ribbon->SetImage(Resources::Get<Sprite>("play/gacha-ribbon-" + gacha.Label));
    _ribbonLabel->SetText(ribbon->Text);
    _ribbonLabel->SetPosition(ribbon->X, 0);
  }
  PlaceTerm();
}

void GachaTopView::PlaceTerm() {
  const float besideTheRibbon = _isSingle ? 68 : 67, alone = _isSingle ? 0 : 4;
  _termText->SetPosition(_ribbon->X() + (_ribbon->IsActive() ? besideTheRibbon : alone), _termText->Y());
}

void GachaTopView::UpdateButtons(const GachaListData& gacha) {
  GachaSummonView::UpdateButtons(gacha);
  const auto payment = gacha.SinglePayment();
  const bool isFree = payment && payment->Price <= 0;
  if (isFree) HideButtons();
  _freeGemButton->Host().SetActive(isFree);
}

void GachaTopView::SetMode(bool isSingle) {
  const auto at = [](BaseUIComponent& element, float x) { element.SetPosition(x, element.Y()); };
  _isSingle = isSingle;
  at(*_ribbon, isSingle ? 22 : 31);
  PlaceTerm();
  at(*DetailButton, isSingle ? 337 : 334);
  at(*_gachaBanner, isSingle ? 22 : 32);
  isSingle ? _gachaBanner->SetSize(382, 142) : _gachaBanner->SetSize(373, 139);
  _leftBottomDecoration->Host().SetActive(isSingle);
}

// ---- Animations

void GachaTopView::StartUIMotion() {
  constexpr Vec2 SMALL{0.86f, 0.86f};
  if (!IsActive()) return;
  if (_isBonusMotion) {
    Node& bonus = _nextBonusItem->Host();
    _nextBonusItem->Show();
    Motion::Cancel(bonus);
    bonus.SetScale(SMALL);
    Motion::Scale(bonus, {1, 1}, 0.32f).With(Ease::OutBack);
  }
  if (_crystalImage->IsActive()) _hopping = Start(*this, Hop());
}

void GachaTopView::StopUIMotion() {
  _nextBonusItem->Hide();
  _hopping.Cancel();
  for (auto [image, rest] : {std::pair(_crystalImage, _imageRest), std::pair(_crystalLabel, _labelRest)}) {
    Motion::Cancel(image->Host(), Channel::XY);
    image->SetPosition(image->X(), rest);
  }
}

/// Lets the crystal and its name hop, repeatedly.
Task<> GachaTopView::Hop() {
  constexpr float HEIGHT = 5, APART = 0.05f;
  const auto hop = [](YRImage& image, float rest, float delay) {
    Node& node = image.Host();
    return Motion::Sequence(node, {{Motion::MoveY(node, rest + HEIGHT, 0.3f).With(Ease::InOutCubic).Delay(delay)},
                                   {Motion::MoveY(node, rest, 0.5f).With(Ease::OutBounce)}});
  };
  for (;;) {
    co_await Seconds(1);
    hop(*_crystalImage, _imageRest, 0);
    const Tween last = hop(*_crystalLabel, _labelRest, APART);
    co_await last;
  }
}

void GachaTopView::Hide() {
  StopUIMotion();
  GachaSummonView::Hide();
}

REGISTER_COMPONENT(GachaTopView);

}  // namespace Halvo
