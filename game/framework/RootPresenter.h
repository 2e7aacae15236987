#pragma once
#include "game/framework/BasePresenter.h"
#include "game/framework/MainModel.h"
#include "game/framework/MultiSceneManager.h"

namespace Halvo {

/// What all root presenters are: they carry the calls between the scenes, lend them the content, and know the player.
/// Derived ones talk to the server, or answer in its place.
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
  /// To all scenes that are open. Every presenter knows the call, since the base class does.
  void PipeToAll(const MethodName& method) {
    for (auto& scene : _scenes.AllLoaded()) PipeScene({scene, method}, false);
  }
  CallValue ReciprocateScene(const PipeCommand& command) override { return _scenes.Reciprocate(command); }
  /// Whether something in any scene is being paid, shown or changed, and would be lost if the game began anew.
  bool IsUnfinished();
  void OpenScene(const ProjectScene& scene, bool toggle = false) override { _scenes.Open(scene.ToString(), toggle); }
  void CloseScene(const ProjectScene& scene) override;
  /// Ends when they are gone, with all that only they have used.
  Task<> CloseSceneAsync(std::vector<std::string> scenes);
  Task<> CloseAllScenesBut(std::vector<std::string> staying);
  bool IsLoadedScene(const ProjectScene& scene) const override { return _scenes.IsLoaded(scene.ToString()); }
  bool IsLoadedOrLoadingScene(const ProjectScene& scene) const override {
    return IsLoadedScene(scene) || _scenes.IsLoading(scene.ToString());
  }

  // ---- the player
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
  bool IsNew() const override { return Model.IsNew; }
  void SetNewFlag(bool isNew) override { Model.IsNew = isNew; }
  bool IsShowedInformationTutorial() const override { return Model.IsShowedInformationTutorial; }
  void SetShowedInformationTutorial(bool isShowed) override { Model.IsShowedInformationTutorial = isShowed; }
  bool IsShowedInformationArrow() const override { return Model.IsShowedInformationArrow; }
  void SetShowedInformationArrow(bool isShowed) override { Model.IsShowedInformationArrow = isShowed; }

  // ---- where the player is, and wants to go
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
