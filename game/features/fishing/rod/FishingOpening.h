#pragma once
#include "engine/motion/Motion.h"
#include "game/features/fishing/IFishingPresenter.h"
#include "game/features/fishing/rod/ShoreLines.h"
#include "game/protocol/commands/Area.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class FishingAvatarView;
class FishingFishManager;
class FishingGroundView;
class FishingHud;
class MistCurtain;

/// Loads, shows and hides a fishing spot behind a curtain of mist. Uses the MistCurtain and the FishingFishManager of
/// the same node.
class FishingOpening final : public Component {
 public:
  Callback<void()> OnSetUp;   // the sorting order of the scenes is known; nothing is visible yet
  Callback<void()> OnHidden;  // the spot is not visible any more

  void Initialize(IFishingPresenter& presenter, WeakRef<ITextureLoader> pictures);

  /// Returns false if the spot can't be shown, because the player declined the download or it failed. The caller must
  /// then send the player home and call HideUIMotion(true).
  Task<bool> ShowUIMotion(std::shared_ptr<AreaEnterData> area, bool isOpenAlready);
  /// Hides the spot. `isCancel`: it was never visible, so only the mist is removed.
  Task<> HideUIMotion(bool isCancel);
  /// Hides everything at once.
  void HideUI();

  /// Returns the borders of water and shore on the current screen.
  const ShoreLines& Lines() const { return _lines; }

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _hud, _groundView, _avatarView, _titleImage);
  }

 private:
  Task<bool> Open(std::shared_ptr<AreaEnterData> area, bool isOpenAlready);
  Task<> ClearGarden();
  Task<bool> Download(std::vector<std::string> names);
  Task<> LoadSkeletons(AreaFishingSkelData names);
  Task<> PutAvatar();
  Task<> SetUp();
  void SetupBackGroundParameter();
  Task<> RunIn();
  void Run(int direction, float to, Ease ease);
  void ShowUI(bool on);
  FishingFishManager& Fish() const;
  MistCurtain& Mist() const;

  WeakRef<IFishingPresenter> _presenter;
  WeakRef<ITextureLoader> _pictures;
  WeakRef<FishingHud> _hud;
  WeakRef<FishingGroundView> _groundView;
  WeakRef<FishingAvatarView> _avatarView;
  WeakRef<YRImage> _titleImage;
  ShoreLines _lines;
};

}  // namespace Halvo
