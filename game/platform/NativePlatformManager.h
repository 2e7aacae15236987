#pragma once
#include <optional>

#include "engine/render/Texture.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/platform/QNBase.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

/// Whether the player's account with the maker of the phone leads to this garden.
enum class SocialAccountLinkState { NONE, SAME, USER_DIFFER, NOT_CONNECT, FAILED, TIME_OUT };

/// The game's one entry to the services of the device.
class NativePlatformManager final : public QNKit::ComponentSingleton<NativePlatformManager> {
 public:
  using Error = QNB::DTO::Error;

  using Execute = Callback<void(std::shared_ptr<ServerRequestCommand>)>;

  /// How it reaches the game server, and how it tells the player that something is wrong.
  void Init(Execute execute, Callback<void(std::string)> showErrorToast);

  // ---- who plays
  /// Brings the player's token and what the login needs. Throws a TimeoutError if it is the network.
  Task<> ExecuteStartUp();
  Task<> GetUserToken();
  /// Whether the token still counts. One that does not is renewed.
  void CheckUserToken(Callback<void()> complete, Callback<void(const Error&)> error);
  /// The same for flows: whether the account is sure.
  AsyncResult<bool> CheckUserToken();

  // ---- the account with the maker of the phone
  Halvo::SocialAccountLinkState SocialAccountLinkState() const { return _socialAccountLinkState; }
  Task<Halvo::SocialAccountLinkState> GetSocialAccountLinkState();
  Task<> UpdateSocialAccountLinkState();
  /// Whether to suggest linking now. That is done twice at most.
  bool CheckAccountLinking();
  Task<> CreateMigration(bool overwrite);
  Task<std::string> ApplyMigration();
  Task<> RemoveMigration();

  // ---- an id and a password that the player writes down
  void GetUserIdHash(Callback<void(std::string)> complete, Callback<void(const Error&)> error);
  void CreateAccountMigration(std::string id, std::string password, Callback<void(bool)> complete,
                              Callback<void(const Error&)> error);
  void ApplyAccountMigration(std::string id, std::string password, Callback<void(bool)> complete,
                             Callback<void(const Error&)> error);
  static bool IsNetworkError(const Error& error);

  // ---- the device
  std::string GetAppVersion() const;
  /// Of the storage for downloads, in megabytes. None if nobody can tell.
  std::optional<int64_t> GetDiscFreeSpaceMB() const;
  void RequestBirthUpdate(const std::string& year, const std::string& month, const std::string& day,
                          Callback<void(std::shared_ptr<UserBirthUpdateData>)> callback);
  // Tell whether it has worked.
  Task<bool> Save(TextureRef picture);
  /// Without a message a usual one goes with it.
  Task<bool> Share(TextureRef picture, std::string userCode, std::string message);

 private:
  Task<> InitQNBase();
  Task<> CheckUser();
  /// A code that the account service takes once.
  Task<std::string> AuthenticateSocialAccount();
  Task<> RenewUserToken(Callback<void()> complete, Callback<void(const Error&)> error);
  static void LogError(std::string_view function, const Error& error);
  static std::string NameForPicture();

  Execute _execute;
  Callback<void(std::string)> _showErrorToast;
  bool _init = false, _successAuthAccountLink = false;
  Halvo::SocialAccountLinkState _socialAccountLinkState = Halvo::SocialAccountLinkState::NONE;
  int _tryCount = 0;
};

}  // namespace Halvo
