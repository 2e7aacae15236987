#pragma once
#include "game/features/fishing/spots/FishingInformationUIView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Scene in which the player chooses a fishing spot, and reads which fish and rewards it has.
class FishingInformationUIPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "FishingInformationUI"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  // ---- Called by other scenes
  /// `areaCode`: spot where the player is fishing, or empty. `shortcutKey`: page that opens first, "fishList",
  /// "rewardList" or empty.
  void OpenScene(const std::string& areaCode, const std::string& shortcutKey, bool isLimitedArea);
  void HideAndCloseScene(bool doMotion);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  struct Model {
    std::string CurrentAreaCode, SelectedAreaCode;
    std::string LimitedAreaCode;  // spot that is open for a limited time
    std::shared_ptr<TermData> LimitedAreaTerm;
    std::string CurrentInUseChumAreaCode, CurrentInUseChumAreaName;
    std::string ToAreaCode;  // destination if the player agrees to lose the chum
  };

  // ---- Opening and closing
  Task<> Open(std::string shortcutKey);
  void Welcome(bool isShortcut);
  Task<> HideAndClose();
  Task<> LoadGuide();
  void ShowLimitedAreaHint();

  // ---- Spots
  void OnFishingAreaList(const FishingAreaListData& spots);
  void OpenFishing(const FishingAreaData& spot);
  void EnterArea(const std::string& code);

  // ---- Notebook
  void OpenNotebook(const std::string& code, bool isFish);
  Task<> ShowFishList();
  Task<> ShowRewardList();
  void FormatNotebook(const std::string& code);
  bool IsLimited(const std::string& code) const { return !code.empty() && code == _model.LimitedAreaCode; }

  // ---- Bonus time
  std::shared_ptr<TermData> AbundanceTerm() const;
  bool IsShowFirstAbundanceInformation() const;
  void ShowAbundanceWindow();
  void HideAbundanceWindow();

  WeakRef<FishingInformationUIView> _view;
  Model _model;
  bool _hasGuide = false;
  ScopedSubscription _opening, _closing, _request;  // the last one holds the request for a notebook page
};

}  // namespace Halvo
