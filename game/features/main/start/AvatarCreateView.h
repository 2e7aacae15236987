#pragma once
#include "game/avatar/AvatarView.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Number in the row of steps.
class CreateAvatarStep final : public BaseUIComponent {
 public:
  void Select(bool isSelected);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _selectedImage, _unselectedImage, _label);
  }

 private:
  WeakRef<YRImage> _selectedImage, _unselectedImage;
  WeakRef<YRText> _label;
};

/// Selectable avatar. It waves when tapped.
class AvatarViewButton final : public BaseUIComponent {
 public:
  Callback<void(std::string code)> OnTappedHandler;
  bool IsSelected = false;

  const std::string& AvatarCode() const { return _avatarCode; }
  void Initialize();
  void Select();
  void Unselect();
  void Enable() { _isEnabled = true; }
  void Disable() { _isEnabled = false; }
  Task<> CreateAvatar(std::shared_ptr<AvatarData> data);
  /// Loads the avatar again if it lacks a part. Throws if the network prevents that.
  Task<> CompleteAvatar();
  void PlayAction(const std::string& code);
  /// Returns a PNG for other players. `direction`: 0 faces left, 1 right.
  Task<std::string> CaptureToBase64(int direction);
  /// Draws the avatar in front of the canvas that contains it.
  void Refresh();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _avatarContainer, _selectedMarkText);
    field("avatarSize", _avatarSize);
  }

 private:
  void OnTapped();

  WeakRef<YRBaseButton> _button;
  WeakRef<BaseUIComponent> _avatarContainer;
  WeakRef<YRText> _selectedMarkText;  // visible while the avatar is selected
  float _avatarSize = 100;
  WeakRef<AvatarView> _avatarView;
  std::shared_ptr<AvatarData> _avatarData;
  std::string _avatarCode;
  bool _isEnabled = true;
};

/// Creation of the player: choose one of three avatars, enter a name, confirm. Players of the older service keep their
/// avatar and only confirm its name.
class AvatarCreateView final : public BaseUIComponent {
 public:
  static constexpr size_t MAX_NAME_LENGTH = 10;
  Callback<void(std::string code)> OnTappedAvatar;

  void Initialize();
  /// Shows a ready-made avatar on its button. Ignores other codes than "avatar1", "avatar2" and "avatar3".
  Task<> LoadAvatarViewButton(std::shared_ptr<AvatarData> data);
  Task<> SetZamuData(std::shared_ptr<AvatarData> data);
  void Show() override;
  void ShowTop();
  void ShowSelectStep();
  void ShowNicknameStep();
  void ShowConfirmStep();
  void ShowZamuStep();
  /// Enables the start button if the name isn't blank.
  void CheckZamuName();

  std::vector<AvatarViewButton*> Avatars() const { return {_avatar1.Get(), _avatar2.Get(), _avatar3.Get()}; }
  AvatarViewButton* SelectedAvatar() const { return _selectedAvatar.Get(); }
  AvatarViewButton& ZamuAvatar() const { return *_zamuAvatar; }
  std::string Nickname() const { return _nicknameText->Text(); }
  std::string ZamuNickname() const { return _zamuNicknameInputText->GetInputText(); }
  YRThickButton& SubmitButton() const { return *_submitButton; }
  YRThickButton& StartButton() const { return *_startButton; }

  /// Removes emoji from a name that is too long and cuts it to ten characters.
  static std::string TruncateName(const std::string& typed);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _makeButton, _avatar1, _avatar2, _avatar3, _topView, _stepView, _selectStepView, _nicknameStepView);
    FIELDS(field, _nicknameInputText, _confirmStepView, _nicknameText, _zamuAvatarView, _stepNavi1, _stepNavi2);
    FIELDS(field, _stepNavi3, _stepButton1, _stepTitle, _stepNotice, _backButton, _submitButton, _zamuAvatar);
    FIELDS(field, _startButton, _zamuNicknameInputText, _zamuIdText, _stepTitles, _nicknameTooLong,
           _zamuNicknameTooLong);
  }

 private:
  enum class Step { Top, Select, Nickname, Confirm };
  void RefreshAvatars();
  void ShowStep(Step step, const BaseUIComponent& page, std::string notice);
  void PlayGreetings();
  void MoveAvatarTo(const BaseUIComponent& page, Vec2 position);
  void ShowNextStep();
  void ShowPreviousStep();
  /// Shows `tooLong` while the typed name has to be shortened, and enables `next` while it isn't blank.
  static void WatchName(YRInputField& input, BaseUIComponent& tooLong, YRThickButton& next);

  WeakRef<YRThickButton> _makeButton, _stepButton1, _backButton, _submitButton, _startButton;
  WeakRef<AvatarViewButton> _avatar1, _avatar2, _avatar3, _zamuAvatar, _selectedAvatar;
  WeakRef<BaseUIComponent> _topView, _stepView, _selectStepView, _nicknameStepView, _confirmStepView, _zamuAvatarView;
  WeakRef<YRInputField> _nicknameInputText, _zamuNicknameInputText;
  WeakRef<YRText> _nicknameText, _stepNotice, _zamuIdText, _nicknameTooLong, _zamuNicknameTooLong;
  WeakRef<CreateAvatarStep> _stepNavi1, _stepNavi2, _stepNavi3;
  WeakRef<YRImage> _stepTitle;
  std::vector<SpriteRef> _stepTitles;
  Step _currentStep = Step::Top;
  Vec2 _selectedAvatarPosition;  // position of the selected avatar in the selection step
};

}  // namespace Halvo
