#pragma once
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// One thing that the player's avatar says, with a button that lets them say it.
class ProfileReactionSceneView final : public BaseUIComponent {
 public:
  Callback<void()> Preview;

  /// Besides the words it keeps gesture and balloon, and until somebody writes also the words' lines.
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
  std::shared_ptr<UserReactionData> _reaction;  // as the server has it
  std::string _shown;                           // its words, as the field takes them
};

/// All that the player's avatar says, to be written anew.
class ProfileReactionView final : public BaseUIComponent {
 public:
  Callback<void(std::string message)> Preview;
  Callback<void()> Close;

  void Initialize();
  void UpdateData(const UserReactionGetData& reactions);
  /// As written now.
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
