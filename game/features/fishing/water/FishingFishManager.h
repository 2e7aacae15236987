#pragma once
#include "game/features/fishing/water/FishingSwimFish.h"

namespace Halvo {

/// Manages the fish of a spot, one for each entry ("sign") that the server sends. They swim, keep their distance, and
/// one at a time comes to the buoy.
class FishingFishManager final : public Component {
 public:
  using Signs = DataList<FishingSignData>;

  // Set by the view to add fish to their layers. Called again to bring a fish to the front.
  Callback<void(BaseUIComponent& fish)> AddFishAction;
  Callback<void(YRImage& image, bool isAbundanceHit)> AddFishImageAction;
  // Events of the fish at the buoy.
  Callback<void()> StartCogntion, DoInvestigate, DoBite, DoEscape;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  /// Loads the skeleton of the spot's fish. Throws if it can't be loaded.
  Task<> LoadFishSkel(std::string code);
  void UpdateFishSignsData(Signs signs);
  void UpdateAreaFishMinMax(double min, double max) { _fishSizeMin = min, _fishSizeMax = max; }
  double FishSizeMin() const { return _fishSizeMin; }
  double FishSizeMax() const { return _fishSizeMax; }
  /// Sets the x coordinate that fish don't cross towards the shore.
  void SetSwimLine(float x) { _swimLine = x; }
  int GetSignsLength() const { return int(_signsData.size()); }
  int GetSwimmingFishCount() const;

  void PreparationFish();
  void StartSwimFish();
  /// Returns a fish to the water after `delay` seconds. `isRetry`: it keeps its sign if that still exists.
  void ResetFish(FishingSwimFish& fish, float delay, bool isRetry);
  /// Lets all fish escape whose signs don't exist any more.
  void RemoveAllUnknownFish();

  // ---- Items
  void SetChum(bool isChum) { _isChum = isChum; }
  void EndChum() { _isChum = false; }
  bool IsChum() const { return _isChum; }
  /// Adds fish for the additional signs.
  void DoChum();
  /// Exchanges the fish.
  void DoShell();

  // ---- While the fish of the spot are being requested, none comes to the buoy and none is created
  void SetWaitRequestFishingAreaStatus() { _waitRequestFishingAreaStatus = true, _maxFishCount = 0; }
  void OnCompleteRequestFishingAreaStatus();
  bool IsWaitRequestFishingAreaStatus() const { return _waitRequestFishingAreaStatus; }

  // ---- Buoy
  void StartSearch(BaseUIComponent& buoy);
  void StopSearch();
  /// Returns the fish at the buoy, or null.
  FishingSwimFish* GetHitFish() const { return _targetFish.Get(); }

  /// Removes all fish.
  void RestartPreparation();
  void OnCloseScene() { RestartPreparation(); }

  void OnFixedStep(float dt) override;

 private:
  /// Values of a fish that are read once per step.
  struct Swimmer {
    FishingSwimFish* Fish;
    Vec2 Place;
    double Size;
    bool MakesRoom = false;
  };

  bool IsKnown(const FishingSwimFish& fish) const;
  FishingSwimFish::Sign GetNewFishData(const FishingSwimFish* except = nullptr) const;
  FishingSwimFish* MakeFish(bool isFirstOne);
  void SetFishParam(FishingSwimFish::Sign sign, FishingSwimFish& fish, bool isFirstOne);
  void AddMissingFish(float delay, float apart);
  void DeleteFish(FishingSwimFish& fish);

  void LookForFish(Vec2 buoy);
  Task<> MealProcess(WeakRef<FishingSwimFish> fish, WeakRef<BaseUIComponent> buoy);
  void KeepApart();

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRSkel> _fishSkel;  // original of which each fish gets a copy
  double _fishSizeMin = 0, _fishSizeMax = 0;
  float _swimLine = 0;
  Signs _signsData;
  int _maxFishCount = 1;
  bool _isOpen = false, _waitRequestFishingAreaStatus = false, _isChum = false;

  std::vector<WeakRef<FishingSwimFish>> _fishList;
  std::vector<Swimmer> _swimmers;  // rebuilt in each step
  WeakRef<BaseUIComponent> _searchTarget;
  WeakRef<FishingSwimFish> _targetFish;
  ScopedSubscription _startSearchDisposer, _mealProcess;
};

}  // namespace Halvo
