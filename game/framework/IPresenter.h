#pragma once
#include "engine/data/Json.h"
#include "engine/scene/Node.h"
#include "game/core/names/PipeCommand.h"

namespace Halvo {

class ContentLoader;
class IMainPresenter;
class ServerRequestCommand;
struct AreaEnterData;
struct AvatarData;
struct BindingCommand;
struct DropData;
struct IResponse;
struct StaminaData;
struct UserStatusData;

/// A scene's presenter, as MultiSceneManager uses it.
class IPresenter {
 public:
  virtual ~IPresenter() = default;
  virtual std::string SceneName() const = 0;
  int NowRequiredTaskCount = 0;  // number of tasks that keep the scene from closing
  virtual void SetMainPresenter(IMainPresenter& root) = 0;
  virtual void OnInitialize() = 0;
  virtual void Close() = 0;
  /// Returns the methods that other scenes may call.
  virtual const MethodTable& Published() = 0;
};

/// The root presenter, as other scenes use it.
class IMainPresenter {
 public:
  virtual ~IMainPresenter() = default;
  virtual Halvo::ContentLoader* ContentLoader() = 0;
  virtual void OnLowMemory() = 0;
  virtual bool IsExecutingMemCachePurge() const = 0;

  // ---- scenes
  virtual void OnStartPresenter(WeakRef<IPresenter> presenter) = 0;
  /// Calls a method of another scene. If the scene isn't loaded, the call is dropped, or with `force` the scene is
  /// opened and then called.
  virtual void PipeScene(PipeCommand command, bool force) = 0;
  /// Calls a method of another scene and returns its result. Empty if the scene isn't loaded.
  virtual CallValue ReciprocateScene(const PipeCommand& command) = 0;
  virtual void OpenScene(const ProjectScene& scene, bool toggle = false) = 0;
  virtual void CloseScene(const ProjectScene& scene) = 0;
  virtual bool IsLoadedScene(const ProjectScene& scene) const = 0;
  /// Returns whether the scene is loaded or will be, so that the caller can wait for it.
  virtual bool IsLoadedOrLoadingScene(const ProjectScene& scene) const = 0;

  // ---- server
  virtual void OpenClient() = 0;
  /// Sends a request, made with Request(...), which has callbacks for the reply.
  virtual void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) = 0;
  virtual void Receive(const std::string& push, const Json& content) = 0;
  virtual void Receive(const std::shared_ptr<ServerRequestCommand>& command,
                       const std::shared_ptr<IResponse>& reply) = 0;

  // ---- player
  virtual std::shared_ptr<UserStatusData> GetUserStatus() const = 0;
  virtual std::shared_ptr<StaminaData> GetUserStamina() const = 0;
  virtual std::shared_ptr<AvatarData> GetSelfAvatarData() const = 0;
  virtual void SetSelfAvatarData(std::shared_ptr<AvatarData> data, bool isForce) = 0;
  virtual std::string GetZovivuriId() const = 0;
  /// Subscribes to a value of the player. The listener is called at once, and after each change.
  virtual void Binding(BindingCommand command) = 0;
  virtual void Unbinding(const std::string& key) = 0;
  /// Called when drops have reached their counters.
  virtual void OnEndDropItem(const std::vector<std::shared_ptr<DropData>>& drops) = 0;
  virtual int GiftCount() const = 0;
  virtual void SetGiftCount(int count) = 0;
  virtual void RequestFrontSetting(const std::vector<std::string>& keys) = 0;

  // ---- area
  virtual void RequestAreaEnter(const std::string& code, bool isLand) = 0;
  virtual void RequestSelfAreaEnter() = 0;
  virtual std::shared_ptr<AreaEnterData> GetAreaEnterData() const = 0;
  virtual std::string AreaName() const = 0;
  virtual bool IsSelfArea() const = 0;
  virtual bool IsUserArea() const = 0;

  // ---- tutorial, and shortcuts that wait until their scene is open
  virtual bool IsTutorial() const = 0;
  virtual bool IsNew() const = 0;
  virtual void SetNewFlag(bool isNew) = 0;
  virtual bool IsShowedInformationTutorial() const = 0;
  virtual void SetShowedInformationTutorial(bool isShowed) = 0;
  virtual bool IsShowedInformationArrow() const = 0;
  virtual void SetShowedInformationArrow(bool isShowed) = 0;
  virtual void SuperShortcut() = 0;
  virtual void ClearSuperShortcut() = 0;
  virtual bool HasShortcut() const = 0;
  virtual bool HasQuestTaskShortcut() const = 0;
  virtual void SetShortcut(const std::string& type) = 0;
  virtual void SetQuestTaskShortcut(const std::string& questType, const std::string& type, const std::string& code) = 0;
};

}  // namespace Halvo
