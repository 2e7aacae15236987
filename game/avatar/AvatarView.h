#pragma once
#include "game/avatar/IAvatarView.h"
#include "game/avatar/LoadingIndicatorBehaviour.h"
#include "game/avatar/balloons/ChatBalloonView.h"
#include "game/avatar/balloons/SpeechBalloon.h"
#include "game/avatar/balloons/StatusBalloonView.h"
#include "game/avatar/effects/AvatarEffectManager.h"
#include "game/avatar/rig/AvatarBackView.h"
#include "game/avatar/rig/AvatarFrontView.h"
#include "game/core/records/TextureMetadata.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// Sprites of all layers of an avatar, and the combined flags of its clothes.
struct AvatarSpriteData {
  SpriteList FrontSpriteList, BackSpriteList;
  AvatarFlag Flag;
};

/// View of a human avatar, in areas and in the UI. It shows one of four views, depending on its direction, and chooses
/// animations that suit its clothes and status.
///
/// Create one with Make() and load it with AvatarCreator, or with UIAvatarView in the UI.
class AvatarView : public Component, public IAvatarView, public ITimelineActionListener {
 public:
  /// Returns a new copy of the template.
  static Node& Make(Node* parent = nullptr);
  using OptionItems = std::vector<std::shared_ptr<OptionSpriteData>>;

  // ---- Called by AvatarCreator
  virtual void Create(bool showIndicator);
  virtual void Initialize(uint32_t serialKey, std::shared_ptr<AvatarData> data, SpriteList sprites,
                          SpriteList backSprites, AvatarFlag flag);
  virtual const AvatarBaseView::Config& GetFrontConfigration() const { return _frontConfig; }
  virtual const AvatarBaseView::Config& GetBackConfigration() const { return _backConfig; }

  // ---- Position and visibility
  Node& RootNode() const override { return Host(); }
  void AddTo(Node& parent, bool worldPositionStays) { Host().SetParent(&parent, worldPositionStays); }
  void UpdateScale(float size);
  void FlipHorizontal(bool defaultDir);
  void UpdateSortingGroupLayer(std::string_view name);
  void UpdateSortingGroup(std::string_view name, int order);
  void UpdateSortingGroupOrder(int order) override;
  void Show() override;
  void Hide() override;
  void ShowCurrentView();
  void HideCurrentView();
  void ShowLoading();
  void HideLoading();
  virtual void ShowShadow();
  virtual void HideShadow();
  /// Shows a black silhouette.
  virtual void ApplyShadowMode() { TintAll(Colour::Rgb(0)); }
  virtual void ApplyNormalMode() { TintAll({}); }

  // ---- Identity and properties
  const std::string& GetCode() const override { return _code; }
  const std::string& Code() const { return _code; }
  uint32_t SerialKey() const override { return _serialKey; }
  bool IsSelf() const override { return _data && _data->IsSelf; }
  bool IsPrepared() const override { return _isPrepared; }
  void IsPrepared(bool isPrepared) override { _isPrepared = isPrepared; }
  /// Returns the avatar's scale in percent: 90 unless its clothes specify another one.
  int AvatarScale() const { return _flag && _flag->Scale ? *_flag->Scale : 90; }
  bool IsRunSuriashi() const override { return _flag && _flag->RunSuriashi; }
  bool IsRunKakeashi() const override { return _flag && _flag->RunKakeashi; }
  bool IsRunRideAir() const override { return _flag && _flag->RunRideAir; }
  bool IsRunRideBalloon() const override { return _flag && _flag->RunRideBalloon; }
  bool IsRunRideWitch() const override { return _flag && _flag->RunRideWitch; }
  /// Whether all sheets of the body, face and clothes were loaded.
  bool HasAllParts = true;
  /// Returns null until the avatar is loaded.
  const std::shared_ptr<const Halvo::AvatarSpriteData>& AvatarSpriteData() const { return _avatarSpriteData; }
  // Views by direction. Null if this kind of avatar lacks one.
  AvatarBaseView* FrontLeft() const { return _views[0].Get(); }
  AvatarBaseView* FrontRight() const { return _views[1].Get(); }
  AvatarBaseView* BackRight() const { return _views[2].Get(); }
  AvatarBaseView* BackLeft() const { return _views[3].Get(); }

  // ---- Actions
  Callback<void()> OnIdle;  // called after each action and each talk; if it is not set, the avatar stands
  void Move() override;
  void Sit() override;
  void Stand(bool immediate, bool isWait) override;
  AsyncResult<ActionResult> PlayAction(const std::string& actionCode, bool isLoop) override;
  AsyncResult<ActionResult> PlayActionWithTempItem(const std::string& actionCode, const OptionItems& items) override;
  void AddTemporaryItem(const std::string& itemCode, TextureRef texture) override { AddOptionItem(itemCode, texture); }
  void AddOptionItem(const std::string& clipCode, const TextureRef& texture);
  virtual void StopAction(bool immediate);
  void Leave() override;
  virtual void Clean();
  void ChangeDirection(int dir) override;
  int GetDirection() const override { return _directionNum; }
  void SetMoveWalk() override { _isWalk = true; }
  void SetMoveRun() override { _isWalk = false; }
  bool IsWalk() const override { return _isWalk; }
  bool IsSit() const override { return _isSit; }
  /// Returns whether an action is playing that was started without `isLoop`.
  bool IsPlayingOneShot() const { return !_currentActionCode.empty() && _oneShotAction && !_oneShotAction->Ready(); }
  void SetWorkingParts();
  void SetOrdinaryParts();
  static bool HasFixAction(std::string_view actionCode);
  void BeginAction() override;
  /// Some actions also turn the avatar.
  void UpdatePartsPosition(const ITimelineActionInformation& action) override;
  void EndAction(const std::string& code) override;

  // ---- Speech and icons above the head
  bool IsTalking() const { return _isTalking; }
  AsyncResult<ActionResult> Talk(std::string message, const std::string& talkExpressionCode, double displayMS) override;
  void StopTalk();
  /// Not supported: only NPCs have faces to change.
  AsyncResult<ActionResult> ChangeFace(const std::string&, double) override {
    return ActionCompletion::Completed(ActionResult::Unsupported);
  }
  void EndExpression(const std::string&) override { PlayIdle(); }
  virtual void ChatTalk(const std::string& message);
  void SetBalloonFont(std::string_view font) override;
  void SetCustomBalloon(const BalloonProperty* property) override;
  void SetBalloonName(const std::string& displayName) override;
  void ShowChatTypingBalloon() override;
  void HideChatTypingBalloon() override;
  void SetAreaAvatarStatus(AreaAvatarStatus status) override;
  AreaAvatarStatus GetAreaAvatarStatus() const override { return _areaAvatarStatus; }
  void SetAreaAvatarMode() override;
  void UpdateAreaAvatarBalloonPosition() override;
  void UpdateAreaAvatarBalloonScale(bool adjustPosition);
  void HideAreaAvatarBalloon() override;
  /// Updates balloons after the area's camera has moved.
  virtual void OnMoveCamera();
  void ShowSurpriseIcon(bool isAutoHide) { ShowInformationIcon("SurprisedMarkIcon", 1.5f, isAutoHide); }
  void ShowNoStaminaIcon(bool isAutoHide) { ShowInformationIcon("StaminaEmptyIcon", 1.2f, isAutoHide); }
  void HideInformationIcon();

  // ---- Effects
  void PlayRemainEffect(EffectType type, std::optional<Vec3> adjustPosition = {}) override;
  void PlayEffect(EffectType type, float scale, Vec3 position) override;
  /// Loads the effect among these worn items, if there is one.
  Task<> LoadEffectSkel(std::vector<std::string> items);
  void ClearAvatarEffect();
  Halvo::AvatarEffectManager* AvatarEffectManager() const { return _avatarEffectManager.Get(); }

  void OnDestroy() override;
  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _frontLeft, _frontRight, _backLeft, _backRight);
    DescribeBalloons(field);
  }

 protected:
  /// Optional balloons and effects of all kinds of avatars.
  void DescribeBalloons(auto& field) {
    field("balloon", _balloon.View, Optional);
    field("chatBalloonListView", _chatBalloonListView, Optional);
    field("chatTypingBalloon", _chatTypingBalloon, Optional);
    field("statusBalloonView", _statusBalloonView, Optional);
    field("informationIcon", _informationIcon, Optional);
    field("avatarEffectManager", _avatarEffectManager, Optional);
  }
  virtual YRLayeredSkel::LayerDic GetLayerOrderDictionary() const;
  void MoveParts(const ITimelineActionInformation& action) const;
  void ForAllViews(auto&& call) const {
    for (const auto& view : _views) {
      if (view) call(*view);
    }
  }

  std::array<WeakRef<AvatarBaseView>, 4> _views;  // views by direction
  WeakRef<AvatarBaseView> _current;
  SpeechBalloon _balloon;
  ActionCompletion _talkCompletion;
  ScopedSubscription _talking;
  AvatarBaseView::Config _frontConfig, _backConfig;
  std::shared_ptr<AvatarData> _data;
  std::string _code;
  uint32_t _serialKey = 0;
  std::optional<AvatarFlag> _flag;  // combined flags of the avatar's clothes
  int _directionNum = -1;
  bool _isSit = false, _isWalk = false, _isPrepared = false, _isAreaAvatar = false, _isTalking = false;

 private:
  SortingGroup& Group() const;
  void TintAll(Colour colour);
  void ForFloatingBalloons(auto&& call) const {
    for (FloatingBalloon* const balloon : std::initializer_list<FloatingBalloon*>{
             _chatBalloonListView.Get(), _statusBalloonView.Get(), _chatTypingBalloon.Get()}) {
      if (balloon) call(*balloon);
    }
  }
  virtual void EndTalk();
  void PlayIdle();
  void ShowInformationIcon(std::string_view icon, float height, bool isAutoHide);
  AsyncResult<ActionResult> PlayClip(const std::string& code, bool isLoop) {
    return TimelineActionPlayer::Instance().Play(*this, code, isLoop);
  }
  void UnsetOptionItems();
  std::string WithHandFixes(std::string clip) const;
  std::string RideClip() const;
  std::string GardeningClip(const std::string& onFoot) const;
  const OptionItems* FindOption(const std::string& actionCode);
  void PlayActionSound(const std::string& actionCode);

  WeakRef<AvatarFrontView> _frontLeft, _frontRight;
  WeakRef<AvatarBackView> _backLeft, _backRight;
  WeakRef<ChatBalloonListView> _chatBalloonListView;
  WeakRef<ChatTypingBalloonView> _chatTypingBalloon;
  WeakRef<StatusBalloonView> _statusBalloonView;
  WeakRef<SpriteRenderer> _informationIcon;
  WeakRef<Halvo::AvatarEffectManager> _avatarEffectManager;
  WeakRef<LoadingIndicatorBehaviour> _loading;
  std::shared_ptr<const Halvo::AvatarSpriteData> _avatarSpriteData;
  AreaAvatarStatus _areaAvatarStatus = AreaAvatarStatus::Normal;
  std::string _currentActionCode;
  std::optional<AsyncResult<ActionResult>> _oneShotAction;  // nullopt if the current action is a loop
  std::map<std::string, OptionItems, std::less<>> _optionDic;
  ScopedSubscription _informationDispose;
};

}  // namespace Halvo
