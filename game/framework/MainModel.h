#pragma once
#include "game/framework/PendingDrops.h"
#include "game/protocol/BindingCommand.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// Who plays, what the player has, and where the player is. Whoever has bound to the status, the stamina or the own
/// avatar hears each time that another one is published.
///
/// The status is what the server has said last. Counters to which things fly show it without what is still on its way.
class MainModel {
 public:
  std::shared_ptr<UserStatusData> UserStatus = std::make_shared<UserStatusData>();  // all of it from the first area on
  Halvo::PendingDrops Pending;                                                      // of what the status holds
  std::shared_ptr<StaminaData> UserStamina = std::make_shared<StaminaData>();
  std::shared_ptr<AvatarData> UserAvatar = std::make_shared<AvatarData>();
  bool IsNew = false, IsTutorial = false;
  int GiftCount = 0;
  bool IsShowedInformationTutorial = false, IsShowedInformationArrow = false;
  std::shared_ptr<FrontSettingData> FrontSetting;

  // ---- the area
  std::shared_ptr<Halvo::AreaEnterData> AreaEnterData;
  bool IsSelfArea = false, IsUserArea = false;
  std::string AreaName;

  // ---- ways that the player has asked for and that wait for their scene
  std::string QuestShortcutType, QuestTaskShortcutType, QuestTaskShortcutCode;
  std::string ShortcutType;
  bool HasQuestTaskShortcut() const {
    return !IsTutorial && !QuestTaskShortcutType.empty() && !QuestTaskShortcutCode.empty();
  }
  bool HasShortcut() const { return !IsTutorial && !ShortcutType.empty(); }

  /// Of two with the same id and key only the first one counts. Status and stamina are told at once.
  void Bind(BindingCommand command);
  void Unbind(const std::string& key);
  void SetUserStatusData(std::shared_ptr<UserStatusData> status);
  void SetUserStaminaData(std::shared_ptr<StaminaData> stamina);
  /// Tells nobody if the avatar is as it was, unless it is forced to.
  void SetUserAvatarData(std::shared_ptr<AvatarData> avatar, bool isForce);
  bool AnyChangeUserAvatarData(const AvatarData* avatar) const;

  const std::string& ZovivuriId() const { return _zovivuriId; }
  /// Empty for who has no avatar yet. All that is known of another player goes.
  void SetZovivuriId(std::string id);

 private:
  void Tell(std::string_view id, const std::shared_ptr<IBindableData>& data);
  void ForgetPlayer();

  std::vector<BindingCommand> _bindings;
  std::string _zovivuriId;
};

}  // namespace Halvo
