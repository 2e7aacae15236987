#pragma once
#include "game/framework/BasePresenter.h"
#include "game/framework/MainModel.h"
#include "game/framework/MultiSceneManager.h"

namespace Halvo {

/// Base class of the root presenters. It passes on calls between scenes, provides the content loader, and keeps the
/// player's data. Derived classes talk to the server or simulate it.
class RootPresenter : public BasePresenter, public IMainPresenter {
 public:
  MainModel Model;

  RootPresenter();
  ~RootPresenter() override;
  std::string SceneName() const override { return ProjectScene::Main().ToString(); }

  // ---- IMainPresenter: content and scenes
  Halvo::ContentLoader* ContentLoader() override { return _contentLoader.get(); }
  bool IsExecutingMemCachePurge() const override;
  void OnStartPresenter(WeakRef<IPresenter> presenter) override { _scenes.OnStartPresenter(presenter, *this); }
  void PipeScene(PipeCommand command, bool force) override { _scenes.Pipe(std::move(command), force); }
  /// Calls a method of all open scenes. It must be one that BasePresenter publishes.
  void PipeToAll(const MethodName& method) {
    for (auto& scene : _scenes.AllLoaded()) PipeScene({scene, method}, false);
  }
  CallValue ReciprocateScene(const PipeCommand& command) override { return _scenes.Reciprocate(command); }
  /// Returns whether a restart would lose something that the player is doing in any scene, like a payment or an edit.
  bool IsUnfinished();
  void OpenScene(const ProjectScene& scene, bool toggle = false) override { _scenes.Open(scene.ToString(), toggle); }
  void CloseScene(const ProjectScene& scene) override;
  /// Closes scenes. Finishes when they have been destroyed and their unused assets released.
  Task<> CloseSceneAsync(std::vector<std::string> scenes);
  Task<> CloseAllScenesBut(std::vector<std::string> staying);
  bool IsLoadedScene(const ProjectScene& scene) const override { return _scenes.IsLoaded(scene.ToString()); }
  bool IsLoadedOrLoadingScene(const ProjectScene& scene) const override {
    return IsLoadedScene(scene) || _scenes.IsLoading(scene.ToString());
  }

  // ---- player
  std::shared_ptr<UserStatusData> GetUserStatus() const override { return Model.UserStatus; }
  std::shared_ptr<StaminaData> GetUserStamina() const override { return Model.UserStamina; }
  std::shared_ptr<AvatarData> GetSelfAvatarData() const override { return Model.UserAvatar; }
  void SetSelfAvatarData(std::shared_ptr<AvatarData> data, bool isForce) override {
    Model.SetUserAvatarData(std::move(data), isForce);
  }
  std::string GetSelfCode() const { return Model.UserAvatar->Code; }
  std::string GetZovivuriId() const override { return Model.ZovivuriId(); }
  void Binding(BindingCommand command) override { Model.Bind(std::move(command)); }
  void Unbinding(const std::string& key) override { Model.Unbind(key); }
  int GiftCount() const override { return Model.GiftCount; }
  void SetGiftCount(int count) override { Model.GiftCount = count; }
  bool IsTutorial() const override { return Model.IsTutorial; }
  bool IsNew() const override { return Model.IsNew(); }
  void SetNewFlag(bool isNew) override { Model.SetNew(isNew); }
  bool IsShowedInformationTutorial() const override { return Model.IsShowedInformationTutorial; }
  void SetShowedInformationTutorial(bool isShowed) override { Model.IsShowedInformationTutorial = isShowed; }
  bool IsShowedInformationArrow() const override { return Model.IsShowedInformationArrow; }
  void SetShowedInformationArrow(bool isShowed) override { Model.IsShowedInformationArrow = isShowed; }

  // ---- area and shortcuts
  std::shared_ptr<AreaEnterData> GetAreaEnterData() const override { return Model.AreaEnterData; }
  std::string AreaName() const override { return Model.AreaName; }
  bool IsSelfArea() const override { return Model.IsSelfArea; }
  bool IsUserArea() const override { return Model.IsUserArea; }
  void SuperShortcut() override;
  void ClearSuperShortcut() override;
  bool HasShortcut() const override { return Model.HasShortcut(); }
  bool HasQuestTaskShortcut() const override { return Model.HasQuestTaskShortcut(); }
  void SetShortcut(const std::string& type) override { Model.ShortcutType = type; }
  void SetQuestTaskShortcut(const std::string& questType, const std::string& type, const std::string& code) override;

  void Publish(MethodTable& methods) override;

 protected:
  std::unique_ptr<Halvo::ContentLoader> _contentLoader;
  MultiSceneManager _scenes;
};

}  // namespace Halvo
