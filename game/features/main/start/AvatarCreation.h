#pragma once
#include "engine/async/Task.h"
#include "engine/base/Ownership.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

class AvatarCreateView;
class StartUIPresenter;

/// Lets a new player choose an avatar, registers the player, and enters the first area of the story.
class AvatarCreation {
 public:
  explicit AvatarCreation(StartUIPresenter& presenter) : _presenter(presenter) {}

  /// Loads the three avatars, once for each AvatarCreateView.
  Task<> LoadPresets();
  void ShowAvatarCreateView();
  /// Shows the avatar and name from the older service.
  void ShowZamuStep(std::shared_ptr<UserTobuCheckData> data);
  /// Call this after a login during the opening. Makes up for the answer to the registration if it was lost.
  void Resume(const std::shared_ptr<UserTobuCheckData>& player);
  /// Converts the number of a beard from the older service.
  static int ConvertBeard(int beard);

 private:
  /// Returns the present view or creates one.
  AvatarCreateView& View();
  Task<> ShowLoaded();
  Task<> RequestUserStart(std::shared_ptr<AvatarData> avatar, std::string name, std::string platform);
  Task<> DrawThumbnails(UserStartCommand& command, bool isFromComputer);
  void SetButtonsEnabled(bool isEnabled);
  void SetInitialNotificationSetting();
  void OnUserStart(const UserTobuCheckData& udata, const std::string& platform);
  void Register(const UserTobuCheckData& udata, const std::string& platform);

  StartUIPresenter& _presenter;
  std::shared_ptr<AvatarData> _zamuAvatarData;
  WeakRef<AvatarCreateView> _loaded;  // the view that contains the three avatars, or is loading them
  TaskHandle _loading, _showing;
};

}  // namespace Halvo
