#pragma once
#include "game/features/fishing/IFishingPresenter.h"
#include "game/features/fishing/rod/ShoreLines.h"
#include "game/protocol/commands/Area.h"
#include "game/ui/windows/MistCurtain.h"

namespace Halvo {

class FishingAvatarView;
class FishingFishManager;
class FishingGroundView;
class FishingHud;

/// Brings a fishing spot on the screen and takes it away, behind a curtain of mist.
class FishingOpening final : public Component {
 public:
  Callback<void()> OnSetUp;   // the order of scenes is known now, and nothing is seen yet
  Callback<void()> OnHidden;  // the spot is seen no more

  void Initialize(IFishingPresenter& presenter, Ref<ITextureLoader> pictures);

  /// False if it can't be shown: the player doesn't want to download it, or it doesn't come. Then the way leads home, with
  /// HideUIMotion(true).
  Task<bool> ShowUIMotion(std::shared_ptr<AreaEnterData> area, bool isOpenAlready);
  /// If the spot has never been seen, only the mist goes.
  Task<> HideUIMotion(bool isCancel);
  /// Without motion.
  void HideUI();

  /// Of the present screen.
  const ShoreLines& Lines() const { return _lines; }

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _hud, _groundView, _avatarView, _fishManager, _mistCurtain, _titleImage);
  }

 private:
  Task<> ClearGarden();
  Task<bool> Download(std::vector<std::string> names);
  Task<> LoadSkeletons(AreaFishingSkelData names);
  Task<> UpdateTitle(std::string areaId);
  Task<> PutAvatar();
  void SetUpSkeletons();
  void SetupBackGroundParameter();
  Task<> RunIn();
  void ShowUI(bool on);

  Ref<IFishingPresenter> _presenter;
  Ref<ITextureLoader> _pictures;
  Ref<FishingHud> _hud;
  Ref<FishingGroundView> _groundView;
  Ref<FishingAvatarView> _avatarView;
  Ref<FishingFishManager> _fishManager;
  Ref<MistCurtain> _mistCurtain;
  Ref<YRImage> _titleImage;
  ShoreLines _lines;
};

}  // namespace Halvo
