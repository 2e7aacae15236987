#pragma once
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// One thing that the player's avatar says, with a button that lets them say it.
class ProfileReactionSceneView final : public BaseUIComponent {
 public:
  Callback<void()> Preview;

  std::string Message() const { return _messageInputField->GetInputText(); }
  void Initialize(YRScroll& scroll);
  void UpdateData(const std::shared_ptr<UserReactionData>& reaction);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _previewButton, _messageInputField);
  }

 private:
  Ref<YRThickButton> _previewButton;
  Ref<YRInputField> _messageInputField;
};

/// All that the player's avatar says, to be written anew.
class ProfileReactionView final : public BaseUIComponent {
 public:
  Callback<void(std::string message)> Preview;
  Callback<void()> Close;

  void Initialize();
  void UpdateData(const UserReactionGetData& reactions);
  /// As written now.
  std::shared_ptr<UserReactionGetData> Written() const;
  std::string Word() const { return _profileView->Message(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContent, _welcomeView, _thanksView, _profileView, _waitingView, _closeButton);
  }

 private:
  Ref<YRScroll> _scroll;
  Ref<BaseUIComponent> _scrollContent;
  Ref<ProfileReactionSceneView> _welcomeView, _thanksView, _profileView, _waitingView;
  Ref<YRThickButton> _closeButton;
};

}  // namespace Halvo
