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

/// Brings a fishing spot on the screen and takes it away, behind a curtain of mist. Curtain and fish manager are beside
/// it on the view's node.
class FishingOpening final : public Component {
 public:
  Callback<void()> OnSetUp;   // the order of scenes is known now, and nothing is seen yet
  Callback<void()> OnHidden;  // the spot is seen no more

  void Initialize(IFishingPresenter& presenter, WeakRef<ITextureLoader> pictures);

  /// False if it can't be shown: the player doesn't want to download it, or it doesn't come. Then the way leads home,
  /// with HideUIMotion(true).
  Task<bool> ShowUIMotion(std::shared_ptr<AreaEnterData> area, bool isOpenAlready);
  /// If the spot has never been seen, only the mist goes.
  Task<> HideUIMotion(bool isCancel);
  /// Without motion.
  void HideUI();

  /// Of the present screen.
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
