#include "game/features/fishing/FishingCelebration.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/features/fishing/dialogs/FishingAbundanceFish.h"
#include "game/features/fishing/dialogs/FishingItemGetView.h"
#include "game/features/fishing/dialogs/FishingResultView.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingShareView.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/features/fishing/water/FishingSwimFish.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/windows/YRUIAvatarView.h"

namespace Halvo {

using Canvas = SceneCanvas::Fishing;

static constexpr int COMBO_STEP = 10;

static int OrderOf(Canvas canvas) { return SceneCanvasManager::Instance().GetSortingOrder("Fishing", int(canvas)); }

void FishingCelebration::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr int GUIDE_SIZE = 100;
  _textureLoader = loader;
  _decorationLockAndDoButton->TakesDoubleClicks = true;
  _timerY = _hud->TimerDisplay->Y();
  _itemGetView->Initialize(loader);
  _shareView->Initialize(loader);
  _avatarView->UpdateBucket.Subscribe(*this, [this] { UpdateBucket(); });
  _roderaView->Initialize(OrderOf(Canvas::OverFront), true, "raza");
  _roderaView->SetAvatarSize(GUIDE_SIZE);
  _roderaView->SetBalloonNameLabelColor("green");
  _roderaView->Hide();
  auto guide = std::make_shared<AvatarData>();
  guide->Code = "npc_rodera";
  guide->Body = std::make_shared<BodyData>();
  Start(*this, _roderaView->SetAvatar(std::move(guide)));
  Reset();
}

void FishingCelebration::UpdateSortingOrder() {
  for (auto& skel : {_decoSkel, _comboSkel, _hud->HitListButtonSkel}) {
    skel->SetSortingOrder(ProjectScene::Fishing(), int(Canvas::Front));
  }
}

void FishingCelebration::Reset() {
  _caught = {};
  _comboCount = _fishCount = 0;
  _combo.Cancel();
  _decoration.Cancel();
  _decoSkel->Hide();
  _comboSkel->Hide();
  _resultView->Hide();
  _itemGetView->Hide();
  _roderaView->Hide();
  _decorationLockAndDoButton->Hide();
  HideZoom();
  _hud->FishTxt->SetText("x 0");
  PlayBucket("ready");
}

void FishingCelebration::ResetCombo() {
  _comboCount = 0;
  _combo.Cancel();
}

// ---- Showing a catch

Task<> FishingCelebration::Show(FishingCatch caught) {
  constexpr double FIRST_SECONDS = 0.6, SECOND_SECONDS = 0.8, BETWEEN = 0.2;
  _caught = std::move(caught);
  const auto collect = [this] {
    HideResult();
    if (YRImage* const fish = _avatarView->GetFishImage()) fish->AddTo(*_moveImageFrontContainer, true);
    _avatarView->ReserveFish(_hud->OpenHitListButton->Host());
  };
  ShowResult(*_caught.Fish, false);
  co_await Admire(FIRST_SECONDS);
  collect();
  YRImage* const second = _avatarView->GetAbundanceFishImage();
  if (second && _caught.AbundanceFish) {
    second->AddTo(*_zoomFrontContainer, true);
    _avatarView->ChangeAbundanceFish(*_caught.AbundanceFish);
    co_await Seconds(BETWEEN);
    ShowResult(*_caught.AbundanceFish, true);
    co_await Admire(SECOND_SECONDS);
    collect();
  }
  _decorationLockAndDoButton->Hide();
  HideZoom();
}

void FishingCelebration::ShowResult(const FishingFishData& fish, bool isAbundanceHit) {
  constexpr double DELAY = 0.2, BEHIND_DECORATION = 0.4;
  const bool isStep = !isAbundanceHit && ++_comboCount % COMBO_STEP == 0;
  const bool isRare = fish.Rarity == "highRare" || fish.Rarity == "superRare" || fish.Rarity == "ultraRare";
  const bool isBoth = isStep && isRare;
  _shareView->UpdateData(fish);
  _resultView->UpdateData(fish);
  _resultView->Show();
  _resultView->Host().SetScale({0.9f, 0.9f});
  Motion::Scale(_resultView->Host(), {1, 1}, 0.26f).With(Ease::OutBack);
  if (isRare) ShowDecoration(fish.Rarity, isBoth ? 25.4f : 26);
  if (isStep) ShowCombo(isBoth ? 3 : 14, isBoth ? BEHIND_DECORATION : DELAY);
  const bool isNear = fish.IsNew || isRare || fish.IsKingSize;
  const float top = isNear ? DoZoom(fish.Scale()) : ViewConfiguration::CanvasHeight() / 2;

  // Keeps the card below the upper edge of the screen, with room for the decoration.
  const float room = isRare ? 50 : isStep ? 30 : 4;
  const float aside = -88 - 10 * std::clamp(fish.Scale(), 0.6f, 1.f);
  const Vec2 feet = _avatarView->UIRect().Position();
  _resultView->SetPosition(feet.x + aside, std::min(feet.y + 9, top - room - _resultView->Height()));
}

Task<> FishingCelebration::Admire(double seconds) {
  YRBaseButton& beside = *_decorationLockAndDoButton;
  beside.OnClick(nullptr);
  beside.Show();
  co_await Seconds(seconds);
  const AsyncResult<> seen;
  beside.OnClick([this, seen] {
    if (!CheckAndShowGetItemResult()) seen();
  });
  co_await seen;
  beside.OnClick(nullptr);
}

bool FishingCelebration::Continue() {
  const bool isShown = _decorationLockAndDoButton->IsActive();
  if (isShown) _decorationLockAndDoButton->OnTappedHandler({});
  return isShown;
}

void FishingCelebration::HideResult() {
  constexpr double SECONDS = 0.8;
  _decoration = After(*this, SECONDS, [this] { _decoSkel->Hide(); });
  _combo = After(*this, SECONDS, [this] { _comboSkel->Hide(); });
  _resultView->Hide();
}

void FishingCelebration::ShowDecoration(const std::string& rarity, float y) {
  _decoSkel->Hide();
  _decoSkel->SetPosition(-5, y);
  _decoration = After(*this, 0, [this, rarity] {
    _decoSkel->Show();
    _decoSkel->Skeleton().Play(0, rarity, false);
  });
}

void FishingCelebration::ShowCombo(float y, double delay) {
  const std::string badge = _comboCount > 100 ? "combo_max" : "combo_" + std::to_string(_comboCount);
  _comboSkel->Hide();
  _comboSkel->SetPosition(0, y);
  _combo = After(*this, delay, [this, badge] {
    _comboSkel->Show();
    _comboSkel->Skeleton().Play(0, badge, false);
  });
}

std::shared_ptr<FishingAbundanceFish> FishingCelebration::CreateAbundanceFish(const FishingSwimFish& first,
                                                                              const FishingFishData& fish) const {
  const auto sign = std::make_shared<FishingSignData>();
  sign->FishingFishData::operator=(fish);
  const auto second = std::make_shared<FishingAbundanceFish>();
  second->SetSignData(sign);
  if (!first.RealFishImage) return second;
  second->RealFishImage = Clone(*first.RealFishImage, &_zoomFrontContainer->Host());
  second->RealFishImage->Host().SetScale({-1, 1});
  second->RealFishImage->Host().ToBack();  // behind the first fish
  second->SetRealFishImage(_textureLoader);
  return second;
}

// ---- Zoom

/// Zooms in on the avatar. Returns the y coordinate of the upper screen edge in the zoomed layers.
float FishingCelebration::DoZoom(float fishScale) {
  constexpr float SECONDS = 0.32f, SMALL = 0.6f;
  // Large fish hang lower, so zoom in less to keep them visible.
  const float large = std::clamp((fishScale - SMALL) / (1 - SMALL), 0.f, 1.f);
  const float zoom = std::lerp(1.4f, 1.22f, large), above = std::lerp(60.f, 42.f, large);
  const AnchoredRect& ruler = _groundView->AreaRulerImage().UIRect();
  const Vec2 to = (_avatarView->UIRect().Position() + Vec2{-60, above}) * zoom;
  const Vec2 excess = (ruler.Size() * zoom - ViewConfiguration::CanvasSize) / 2, middle = ruler.Position() * zoom;
  const auto inside = [](float at, float space, float centre) {  // keeps the view inside the scenery
    return at > 0 ? std::min(at, space + centre - 1) : std::max(at, -(space - centre - 1));
  };
  const Vec2 seen{inside(to.x, excess.x, middle.x), inside(to.y, excess.y, middle.y)};
  // The spot's title and the bonus countdown would overlap the decoration.
  Motion::Fade(_titleImage->ImageComponent(), 0, SECONDS);
  Motion::MoveY(_hud->TimerDisplay->Host(), _timerY + _hud->TimerDisplay->Height(), SECONDS).With(Ease::InCubic);
  for (auto& layer : _zoomContainerList) {
    Motion::Cancel(layer->Host());
    Motion::Move(layer->Host(), -seen, SECONDS).With(Ease::OutCubic);
    Motion::Scale(layer->Host(), {zoom, zoom}, SECONDS).With(Ease::OutCubic);
  }
  return (ViewConfiguration::CanvasHeight() / 2 + seen.y) / zoom;
}

void FishingCelebration::HideZoom() {
  Motion::Cancel(_titleImage->ImageComponent());
  _titleImage->SetColor(0xFFFFFF, 1);
  Motion::Cancel(_hud->TimerDisplay->Host());
  _hud->TimerDisplay->SetPosition(_hud->TimerDisplay->X(), _timerY);
  for (auto& layer : _zoomContainerList) {
    Motion::Cancel(layer->Host());
    layer->SetPosition(0, 0);
    layer->Host().SetScale({1, 1});
  }
}

// ---- Received items

bool FishingCelebration::CheckAndShowGetItemResult() {
  static const BaseItemData NOTHING;
  const auto take = [](auto& list) {
    auto first = list.front();
    list.erase(list.begin());
    return first;
  };
  const auto firstOf = [](const QuestCompleteData& quest) -> const BaseItemData& {
    return quest.Drops.empty() ? NOTHING : *quest.Drops.front();
  };
  if (!_caught.Drops.empty()) {
    ShowItemGetView("surprise", *take(_caught.Drops), false);
  } else if (!_caught.HiddenQuests.empty()) {
    ShowItemGetView("figure", firstOf(*take(_caught.HiddenQuests)), false);
  } else if (!_caught.Quests.empty()) {
    const auto quest = take(_caught.Quests);
    ShowItemGetView("reward", firstOf(*quest), _caught.Quests.empty());
  } else {
    return false;
  }
  return true;
}

void FishingCelebration::ShowItemGetView(const std::string& type, const BaseItemData& item, bool isLastReward) {
  const float scale = ViewConfiguration::EffectCanvasScale * 2;
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceClearQuest);
  _itemGetView->ApplyFormat(type);
  _itemGetView->UpdateData(item, isLastReward);
  _itemGetView->Show();
  _uiLayer->Show(true);
  Node& cloud = _itemGetView->CloudImage().Host();
  Motion::Cancel(cloud);
  cloud.SetScale({0.7f, 0.7f});
  Motion::Scale(cloud, {1, 1}, 0.24f).With(Ease::OutBack);
  YREffectManager::Instance().Play(EffectType::CommonGlittersmallyw, SortingLayerDefine::BaseUI, OrderOf(Canvas::Over),
                                   &_itemGetView->Host(), cloud.Position(), Vec2{scale, scale});
  CallRodera(type);
}

void FishingCelebration::CallRodera(const std::string& type) {
  _roderaView->SetPosition(200, -56);
  _roderaView->Show();
  _roderaView->ChangeDirection(0);
  const bool isSurprise = type == "surprise";
  _roderaView->Talk(isSurprise         ? "どひゃーっ！\nいっしょにつれたっパ！"
                    : type == "figure" ? "すごいっパ！"
                                       : "おめでとう！\nおいらもほしいなぁ",
                    isSurprise ? "surprise_m" : "normal_m", 0);
  _roderaView->PlayAction("joy");
}

void FishingCelebration::HideItemGetView() {
  if (CheckAndShowGetItemResult()) return;
  _itemGetView->Hide();
  _uiLayer->Hide();
  _roderaView->StopAction(true);
  _roderaView->Hide();
}

// ---- Bucket

void FishingCelebration::UpdateBucket() {
  _hud->FishTxt->SetText("x " + std::to_string(++_fishCount));
  _hud->FishTxt->Show();
  if (_fishCount % COMBO_STEP == 0) PlayBucket(_fishCount > 100 ? "overfish" : std::to_string(_fishCount) + "fish");
}

void FishingCelebration::PlayBucket(const std::string& animation) {
  _hud->HitListButtonSkel->Skeleton().Play(0, animation, false);
}

REGISTER_COMPONENT(FishingCelebration);

}  // namespace Halvo
