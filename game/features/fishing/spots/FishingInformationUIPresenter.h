#pragma once
#include "game/features/fishing/spots/FishingInformationUIView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Where to fish, what lives there, and what it brings.
class FishingInformationUIPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "FishingInformationUI"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  // ---- what others call
  /// The area is the one where the player fishes already, if any. The shortcut is "fishList", "rewardList" or empty.
  void OpenScene(const std::string& areaCode, const std::string& shortcutKey, bool isLimitedArea);
  void HideAndCloseScene(bool doMotion);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  struct Model {
    std::string CurrentAreaCode, SelectedAreaCode;
    std::string LimitedAreaCode;  // there for a while only
    std::shared_ptr<TermData> LimitedAreaTerm;
    std::string CurrentInUseChumAreaCode, CurrentInUseChumAreaName;
    std::string ToAreaCode;  // where the player goes if he doesn't mind about the chum
  };

  // ---- opening and closing
  Task<> Open(std::string shortcutKey);
  void Welcome(bool isShortcut);
  Task<> HideAndClose();
  Task<> LoadGuide();
  void ShowLimitedAreaHint();

  // ---- spots
  void OnFishingAreaList(const FishingAreaListData& spots);
  void OpenFishing(const FishingAreaData& spot);
  void EnterArea(const std::string& code);

  // ---- the notebook
  void OpenNotebook(const std::string& code, bool isFish);
  Task<> ShowFishList();
  Task<> ShowRewardList();
  void FormatNotebook(const std::string& code);
  bool IsLimited(const std::string& code) const { return !code.empty() && code == _model.LimitedAreaCode; }

  // ---- the bumper time
  std::shared_ptr<TermData> AbundanceTerm() const;
  bool IsShowFirstAbundanceInformation() const;
  void ShowAbundanceWindow();
  void HideAbundanceWindow();

  WeakRef<FishingInformationUIView> _view;
  Model _model;
  bool _hasGuide = false;
  ScopedSubscription _opening, _closing, _asking;  // the last is for the page that the player wants to see
};

}  // namespace Halvo
