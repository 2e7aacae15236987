#pragma once
#include "game/framework/PendingDrops.h"
#include "game/protocol/BindingCommand.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// State of the player: identity, possessions and current area. Listeners bound to the status, the stamina or the
/// avatar are called each time it is set.
///
/// The status is as in the server's last answer. Its Display values leave out drops that are still on their way to the
/// counters.
class MainModel {
 public:
  // Complete once the first area has been entered.
  std::shared_ptr<UserStatusData> UserStatus = std::make_shared<UserStatusData>();
  Halvo::PendingDrops Pending;  // drops that are part of the status, but still on their way to the counters
  std::shared_ptr<StaminaData> UserStamina = std::make_shared<StaminaData>();
  std::shared_ptr<AvatarData> UserAvatar = std::make_shared<AvatarData>();
  bool IsTutorial = false;
  int GiftCount = 0;
  bool IsShowedInformationTutorial = false, IsShowedInformationArrow = false;
  std::shared_ptr<FrontSettingData> FrontSetting;

  // ---- area
  std::shared_ptr<Halvo::AreaEnterData> AreaEnterData;
  bool IsSelfArea = false, IsUserArea = false;
  std::string AreaName;

  // ---- shortcuts that wait until their scene is open
  std::string QuestShortcutType, QuestTaskShortcutType, QuestTaskShortcutCode;
  std::string ShortcutType;
  bool HasQuestTaskShortcut() const {
    return !IsTutorial && !QuestTaskShortcutType.empty() && !QuestTaskShortcutCode.empty();
  }
  bool HasShortcut() const { return !IsTutorial && !ShortcutType.empty(); }

  /// Ignores a second binding with the same id and key. For status and stamina, the listener is called at once.
  void Bind(BindingCommand command);
  void Unbind(const std::string& key);
  void SetUserStatusData(std::shared_ptr<UserStatusData> status);
  void SetUserStaminaData(std::shared_ptr<StaminaData> stamina);
  /// Notifies the listeners only if the avatar has changed, unless `isForce`.
  void SetUserAvatarData(std::shared_ptr<AvatarData> avatar, bool isForce);
  bool AnyChangeUserAvatarData(const AvatarData* avatar) const;

  /// Whether the player has yet to see the opening film to its end. Kept on the device, so that the film comes again if
  /// the game was closed before.
  bool IsNew() const;
  void SetNew(bool isNew);

  const std::string& ZovivuriId() const { return _zovivuriId; }
  /// Sets the player's id, which is empty without an avatar. If it changes, all data of the other player is cleared.
  void SetZovivuriId(std::string id);

 private:
  void Notify(std::string_view id, const std::shared_ptr<IBindableData>& data);
  void ForgetPlayer();

  std::vector<BindingCommand> _bindings;
  std::string _zovivuriId;
};

}  // namespace Halvo
