#pragma once
#include <optional>

#include "engine/render/Texture.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/platform/QNBase.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

/// Whether the player's account with the phone's manufacturer is linked to this garden.
enum class SocialAccountLinkState { NONE, SAME, USER_DIFFER, NOT_CONNECT, FAILED, TIME_OUT };

/// Gives the game access to the device and the account service.
class NativePlatformManager final : public QNKit::ComponentSingleton<NativePlatformManager> {
 public:
  using Error = QNB::DTO::Error;

  using Execute = Callback<void(std::shared_ptr<ServerRequestCommand>)>;

  /// `execute` sends a command to the game server. `showErrorToast` shows an error to the player.
  void Init(Execute execute, Callback<void(std::string)> showErrorToast);

  // ---- Identity of the player
  /// Gets the player's token and the data for the login. Throws a TimeoutError if the network fails.
  Task<> ExecuteStartUp();
  Task<> GetUserToken();
  /// Checks the token, and requests a new one if it is no longer valid.
  void CheckUserToken(Callback<void()> complete, Callback<void(const Error&)> error);
  /// Like the other overload, but returns whether the token is valid now.
  AsyncResult<bool> CheckUserToken();

  // ---- Account with the phone's manufacturer
  Halvo::SocialAccountLinkState SocialAccountLinkState() const { return _socialAccountLinkState; }
  Task<Halvo::SocialAccountLinkState> GetSocialAccountLinkState();
  Task<> UpdateSocialAccountLinkState();
  /// Returns whether to suggest linking the account now, at most twice in all.
  bool CheckAccountLinking();
  Task<> CreateMigration(bool overwrite);
  Task<std::string> ApplyMigration();
  Task<> RemoveMigration();

  // ---- Moving a garden with an id and a password
  void GetUserIdHash(Callback<void(std::string)> complete, Callback<void(const Error&)> error);
  void CreateAccountMigration(std::string id, std::string password, Callback<void(bool)> complete,
                              Callback<void(const Error&)> error);
  void ApplyAccountMigration(std::string id, std::string password, Callback<void(bool)> complete,
                             Callback<void(const Error&)> error);
  static bool IsNetworkError(const Error& error);
  /// Returns whether the account service can't be reached or hasn't answered. It may have carried out the call.
  static bool IsUnreachable(const Error& error);

  // ---- Device
  std::string GetAppVersion() const;
  /// Free space for downloads in megabytes. Null if unknown.
  std::optional<int64_t> GetDiscFreeSpaceMB() const;
  void RequestBirthUpdate(const std::string& year, const std::string& month, const std::string& day,
                          Callback<void(std::shared_ptr<UserBirthUpdateData>)> callback);
  // Return whether the picture was saved or shared.
  Task<bool> Save(TextureRef picture);
  /// An empty message is replaced by the default one.
  Task<bool> Share(TextureRef picture, std::string userCode, std::string message);

 private:
  Task<> InitQNBase();
  Task<> CheckUser();
  /// Signs in and returns a code that the account service accepts once.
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
