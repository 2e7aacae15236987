#pragma once
#include "engine/async/Task.h"
#include "engine/base/Ownership.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

class AvatarCreateView;
class StartUIPresenter;

/// Lets a new player choose an avatar, tells the server, and leads to the first place of the story.
class AvatarCreation {
 public:
  explicit AvatarCreation(StartUIPresenter& presenter) : _presenter(presenter) {}

  /// The three who greet. Once for each new player.
  Task<> LoadPresets();
  void ShowAvatarCreateView();
  /// For who has played on a computer.
  void ShowZamuStep(std::shared_ptr<UserTobuCheckData> data);
  /// Goes on with a player whose start the server has, but not this device. False if there is none.
  bool Resume(const std::shared_ptr<UserTobuCheckData>& player);
  /// Computers had other beards.
  static int ConvertBeard(int beard);

 private:
  /// The one that there is, or a new one.
  AvatarCreateView& View();
  Task<> ShowLoaded();
  Task<> RequestUserStart(std::shared_ptr<AvatarData> avatar, std::string name, std::string platform);
  Task<> DrawThumbnails(UserStartCommand& command, bool isFromComputer);
  void SetButtonsEnabled(bool isEnabled);
  void SetInitialNotificationSetting();
  void OnUserStart(const UserTobuCheckData& udata, const std::string& platform);

  StartUIPresenter& _presenter;
  std::shared_ptr<AvatarData> _zamuAvatarData;
  WeakRef<AvatarCreateView> _loaded;  // where the three are, or will be soon
  TaskHandle _loading, _showing;
};

}  // namespace Halvo
