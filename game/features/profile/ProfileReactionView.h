#pragma once
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Input field for one of the avatar's phrases, with a button that previews it.
class ProfileReactionSceneView final : public BaseUIComponent {
 public:
  Callback<void()> Preview;

  /// Returns the phrase with the text of the input field and the former gesture and balloon. If the text wasn't
  /// changed, it keeps its line breaks.
  std::shared_ptr<UserReactionData> EditedReaction() const;
  void Initialize(YRScroll& scroll);
  void UpdateData(const std::shared_ptr<UserReactionData>& reaction);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _previewButton, _messageInputField);
  }

 private:
  WeakRef<YRThickButton> _previewButton;
  WeakRef<YRInputField> _messageInputField;
  std::shared_ptr<UserReactionData> _reaction;  // phrase as saved on the server
  std::string _shown;                           // text of the phrase as the input field first showed it
};

/// Editor for all phrases of the player's avatar.
class ProfileReactionView final : public BaseUIComponent {
 public:
  Callback<void(std::string message)> Preview;
  Callback<void()> Close;

  void Initialize();
  void UpdateData(const UserReactionGetData& reactions);
  /// Returns all phrases with the texts of the input fields.
  std::shared_ptr<UserReactionGetData> EditedReactions() const;
  std::string Word() const { return EditedReactions()->Word->Message; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContent, _welcomeView, _thanksView, _profileView, _waitingView, _closeButton);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent;
  WeakRef<ProfileReactionSceneView> _welcomeView, _thanksView, _profileView, _waitingView;
  WeakRef<YRThickButton> _closeButton;
};

}  // namespace Halvo
