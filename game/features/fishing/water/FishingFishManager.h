#pragma once
#include "game/features/fishing/water/FishingSwimFish.h"

namespace Halvo {

/// All fish of a spot: one for each sign that the server has put there. They swim, keep apart, and one of them comes to
/// the buoy.
class FishingFishManager final : public Component {
 public:
  using Signs = DataList<FishingSignData>;

  // The view puts them into their layers, also when they are to lie in front again.
  Callback<void(BaseUIComponent& fish)> AddFishAction;
  Callback<void(YRImage& image, bool isAbundanceHit)> AddFishImageAction;
  // What the fish at the buoy does.
  Callback<void()> StartCogntion, DoInvestigate, DoBite, DoEscape;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  /// How the fish of this spot look. Throws if that can't be had.
  Task<> LoadFishSkel(std::string code);
  void UpdateFishSignsData(Signs signs);
  void UpdateAreaFishMinMax(double min, double max) { _fishSizeMin = min, _fishSizeMax = max; }
  double FishSizeMin() const { return _fishSizeMin; }
  double FishSizeMax() const { return _fishSizeMax; }
  /// How far they may come to the shore.
  void SetSwimLine(float x) { _swimLine = x; }
  int GetSignsLength() const { return int(_signsData.size()); }
  int GetSwimmingFishCount() const;

  void PreparationFish();
  void StartSwimFish();
  /// Puts a fish back into the water after a while: the same one, or one with another sign.
  void ResetFish(FishingSwimFish& fish, float delay, bool isRetry);
  /// Those whose signs the server no longer knows swim off.
  void RemoveAllUnknownFish();

  // ---- helpers
  void SetChum(bool isChum) { _isChum = isChum; }
  void EndChum() { _isChum = false; }
  bool IsChum() const { return _isChum; }
  /// More fish come.
  void DoChum();
  /// Other fish come.
  void DoShell();

  // ---- while the server is asked for the state of the spot, none comes to the buoy and none comes anew
  void SetWaitRequestFishingAreaStatus() { _waitRequestFishingAreaStatus = true, _maxFishCount = 0; }
  void OnCompleteRequestFishingAreaStatus();
  bool IsWaitRequestFishingAreaStatus() const { return _waitRequestFishingAreaStatus; }

  // ---- a buoy
  void StartSearch(BaseUIComponent& buoy);
  void StopSearch();
  /// The one at the buoy, or null.
  FishingSwimFish* GetHitFish() const { return _targetFish.Get(); }

  /// As at the start, without fish.
  void RestartPreparation();
  void OnCloseScene() { RestartPreparation(); }

  void OnFixedStep(float dt) override;

 private:
  /// What a step needs to know of a fish, read once.
  struct Swimmer {
    FishingSwimFish* Fish;
    Vec2 Place;
    double Size;
    bool MakesRoom = false;
  };

  bool IsKnown(const FishingSwimFish& fish) const;
  FishingSwimFish::Sign GetNewFishData(const FishingSwimFish* besides = nullptr) const;
  FishingSwimFish* MakeFish(bool isFirstOne);
  void SetFishParam(FishingSwimFish::Sign sign, FishingSwimFish& fish, bool isFirstOne);
  void AddMissingFish(float delay, float apart);
  void DeleteFish(FishingSwimFish& fish);

  void LookForFish(Vec2 buoy);
  Task<> MealProcess(WeakRef<FishingSwimFish> fish, WeakRef<BaseUIComponent> buoy);
  void KeepApart();

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRSkel> _fishSkel;  // each fish has a copy
  double _fishSizeMin = 0, _fishSizeMax = 0;
  float _swimLine = 0;
  Signs _signsData;
  int _maxFishCount = 1;
  bool _isOpen = false, _waitRequestFishingAreaStatus = false, _isChum = false;

  std::vector<WeakRef<FishingSwimFish>> _fishList;
  std::vector<Swimmer> _swimmers;  // of the present step
  WeakRef<BaseUIComponent> _searchTarget;
  WeakRef<FishingSwimFish> _targetFish;
  ScopedSubscription _startSearchDisposer, _mealProcess;
};

}  // namespace Halvo
