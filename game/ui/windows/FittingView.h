#pragma once
#include "game/avatar/AvatarView.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Shows the player's avatar trying on an item.
class FittingView : public BaseUIComponent {
 public:
  Callback<void()> OnClickBackButton;

  void Initialize();
  void UpdateData(const BaseItemData& data) { _nameText->SetText(data.Name); }
  void UpdateAvatar(const AvatarData& userData, float avatarSize, int order);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _backButton, _avatarContainer);
  }

 protected:
  WeakRef<YRText> _nameText;
  WeakRef<YRThickButton> _backButton;
  WeakRef<BaseUIComponent> _avatarContainer;

 private:
  Task<> Dress(std::shared_ptr<AvatarData> data, float avatarSize, int order);
  ScopedSubscription _dressing;
};

}  // namespace Halvo
