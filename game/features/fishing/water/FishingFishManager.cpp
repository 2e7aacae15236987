#include "game/features/fishing/water/FishingFishManager.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/water/Headings.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using Headings::Random;

Task<> FishingFishManager::LoadFishSkel(std::string code) {
  YRSkel* const skel =
      co_await UIComponentFactory::Instance().CreateSkel("fishing", std::move(code), 1, 0, false, true);
  if (_fishSkel) _fishSkel->Host().Destroy();  // skeleton of the former spot
  _fishSkel = skel;
  AddFishAction(*skel);
  skel->Hide();
}

void FishingFishManager::UpdateFishSignsData(Signs signs) {
  _signsData = std::move(signs);
  _maxFishCount = GetSignsLength();
}

int FishingFishManager::GetSwimmingFishCount() const {
  return int(std::ranges::count_if(_fishList, [](auto& fish) { return fish->IsSwimming(); }));
}

// ---- Fish and their signs

/// Returns whether the server still has the fish's sign.
bool FishingFishManager::IsKnown(const FishingSwimFish& fish) const {
  return std::ranges::any_of(_signsData, [&](auto& sign) { return sign->Hash == fish.SignData()->Hash; });
}

/// Returns the first sign without a fish. Ignores the fish `except`.
FishingSwimFish::Sign FishingFishManager::GetNewFishData(const FishingSwimFish* except) const {
  for (auto& sign : _signsData) {
    const auto has = [&](auto& fish) { return fish.Get() != except && fish->SignData()->Hash == sign->Hash; };
    if (std::ranges::none_of(_fishList, has)) return sign;
  }
  return nullptr;
}

FishingSwimFish* FishingFishManager::MakeFish(bool isFirstOne) {
  const FishingSwimFish::Sign sign = GetNewFishData();
  if (!sign) return nullptr;
  auto& fish = UIComponentFactory::Make<FishingSwimFish>("fishing/SwimFish");
  fish.Initialize(_textureLoader, Clone(*_fishSkel), _swimLine);
  SetFishParam(sign, fish, isFirstOne);
  AddFishAction(fish);
  _fishList.emplace_back(fish);
  return &fish;
}

void FishingFishManager::SetFishParam(FishingSwimFish::Sign sign, FishingSwimFish& fish, bool isFirstOne) {
  if (fish.RealFishImage) fish.RealFishImage->Host().Destroy();
  fish.RealFishImage = UIComponentFactory::Make<YRImage>("fishing/FishImage").EnableHorizontalFlip();
  AddFishImageAction(*fish.RealFishImage, false);
  sign->SetScaleMinMax(_fishSizeMin, _fishSizeMax);
  fish.SetSignData(sign);
  fish.SetRealFishImage();
  if (sign->Flags.empty()) fish.SetRarity(sign->Rarity);
  else fish.SetLimited();
  fish.PreparationTransform(isFirstOne);
}

void FishingFishManager::DeleteFish(FishingSwimFish& fish) {
  if (fish.RealFishImage) fish.RealFishImage->Host().Destroy();
  std::erase(_fishList, WeakRef(fish));
  fish.Host().Destroy();
}

void FishingFishManager::PreparationFish() {
  for (int i = 0; i < _maxFishCount && MakeFish(i == 0); ++i) {}
}

void FishingFishManager::StartSwimFish() {
  _isOpen = true;
  float root = 1;  // each fish appears later than the one before, at growing intervals
  for (auto& fish : _fishList) {
    fish->StartSwim(root * root);
    root += 0.4f;
  }
  AddMissingFish(root * root, 0.4f);  // the signs may have changed since the fish were created
}

void FishingFishManager::ResetFish(FishingSwimFish& fish, float delay, bool isRetry) {
  if (isRetry && IsKnown(fish)) {
    fish.PreparationTransform(false);
    return fish.StartSwim(delay);
  }
  fish.Reset();
  // Until the server knows of a catch, it still lists the caught fish's sign. Then no further fish is needed.
  const FishingSwimFish::Sign sign = int(_fishList.size()) > _maxFishCount ? nullptr : GetNewFishData(&fish);
  if (!sign) return DeleteFish(fish);
  SetFishParam(sign, fish, false);
  fish.StartSwim(delay);
}

void FishingFishManager::RemoveAllUnknownFish() {
  bool hasLostTarget = false;
  for (auto& fish : std::vector(_fishList)) {
    if (IsKnown(*fish)) continue;
    if (fish == _targetFish) hasLostTarget = true;
    else fish->StartEscape({}, {*this, [this](FishingSwimFish& escaped) { ResetFish(escaped, 0, false); }});
  }
  if (hasLostTarget) DoEscape();  // lets the view pull in the line
}

// ---- Items

/// Creates fish for signs that have none.
void FishingFishManager::AddMissingFish(float delay, float apart) {
  for (int missing = _maxFishCount - int(_fishList.size()); missing > 0; --missing, delay += apart) {
    FishingSwimFish* const fish = MakeFish(false);
    if (!fish) return;
    fish->StartSwim(delay);
  }
}

/// Fish may have left while the signs were being requested.
void FishingFishManager::OnCompleteRequestFishingAreaStatus() {
  _waitRequestFishingAreaStatus = false;
  if (_isOpen) AddMissingFish(1.6f, 0.4f);
}

void FishingFishManager::DoChum() {
  _isChum = true;
  AddMissingFish(1.6f, 0.4f);
}

void FishingFishManager::DoShell() {
  std::vector leaving = _fishList;
  if (int(leaving.size()) > _maxFishCount) leaving.resize(size_t(_maxFishCount));
  AddMissingFish(1, 0.6f);
  for (auto& fish : leaving) {
    fish->StartEscape({}, {*this, [this](FishingSwimFish& escaped) { ResetFish(escaped, Random(1, 1.8f), false); }});
  }
}

// ---- Buoy

void FishingFishManager::StartSearch(BaseUIComponent& buoy) {
  constexpr double QUIET = 0.6;
  StopSearch();
  _startSearchDisposer = After(*this, QUIET, [this, buoy = WeakRef(buoy)] { _searchTarget = buoy; });
}

void FishingFishManager::StopSearch() {
  _startSearchDisposer.Cancel();
  _mealProcess.Cancel();
  _searchTarget = nullptr;
  _targetFish = nullptr;
}

/// Chooses the nearest fish within reach of the buoy, and starts its meal.
void FishingFishManager::LookForFish(Vec2 buoy) {
  float least = 85;
  for (const Swimmer& one : _swimmers) {
    const float distance = (one.Place - buoy).Length();
    if (distance >= least || one.Fish->IsOutSide()) continue;
    least = distance;
    _targetFish = one.Fish;
  }
  if (!_targetFish) return;
  _targetFish->StartMealProcess();
  if (_targetFish->RealFishImage) AddFishImageAction(*_targetFish->RealFishImage, false);
  AddFishAction(*_targetFish);
  StartCogntion();
  _mealProcess = Start(*this, MealProcess(_targetFish, _searchTarget));
}

Task<> FishingFishManager::MealProcess(WeakRef<FishingSwimFish> fish, WeakRef<BaseUIComponent> buoy) {
  co_await fish->StartCogntion(buoy);
  for (int pecks = fish->SignData()->InvestigateCount(_isChum); pecks > 0; --pecks) {
    co_await fish->StartInvestigate(buoy, DoInvestigate);
  }
  co_await fish->StartBite(buoy, DoBite);
  co_await Seconds(fish->SignData()->GetEscapeTime());
  DoEscape();
}

// ---- Swimming

void FishingFishManager::OnFixedStep(float dt) {
  constexpr float CLEAR = 100;  // distance that other fish keep from the buoy
  _swimmers.clear();
  for (auto& fish : _fishList) {
    FishingSwimFish& one = *fish;
    if (one.IsShowFish() && one.IsSwimming())
      _swimmers.push_back({&one, one.GetFishCanvasPosition(), one.SignData()->Size});
  }
  if (_swimmers.empty()) return;
  const Node& water = *_swimmers.front().Fish->Host().Parent();
  std::optional<Vec2> buoy;
  if (_searchTarget) buoy = water.ToLocal(_searchTarget->Host().WorldPosition()).Flat();
  if (buoy && !_targetFish && !_waitRequestFishingAreaStatus) LookForFish(*buoy);

  KeepApart();
  for (const Swimmer& one : _swimmers) {
    if (!one.Fish->SwimsFreely()) continue;
    const bool isAtTheBuoy = buoy && _targetFish && (one.Place - *buoy).Length() < CLEAR;
    if (!one.Fish->IsMoveForward() && (isAtTheBuoy || one.MakesRoom)) one.Fish->DoMoveForward();
    one.Fish->MoveUpdate(dt);
  }
}

/// Marks fish that must move away because another one is close: the smaller of the two, or both if they are equal.
void FishingFishManager::KeepApart() {
  constexpr float APART = 35;
  for (auto one = _swimmers.begin(); one != _swimmers.end(); ++one) {
    for (auto other = _swimmers.begin(); other != one; ++other) {
      const Vec2 offset = other->Place - one->Place;
      if (offset.x * offset.x + offset.y * offset.y < APART * APART) {
        one->MakesRoom |= one->Size <= other->Size;
        other->MakesRoom |= other->Size <= one->Size;
      }
    }
  }
}

void FishingFishManager::RestartPreparation() {
  StopSearch();
  _isOpen = false;
  for (auto& fish : std::exchange(_fishList, {})) {
    if (fish) DeleteFish(*fish);
  }
}

REGISTER_COMPONENT(FishingFishManager);

}  // namespace Halvo
