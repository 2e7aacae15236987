#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Profile.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Button that shows a title with its badge.
class HonorItemView final : public YRBaseButton {
 public:
  using Title = std::shared_ptr<UserTrophyData>;

  /// Returns the title that is shown for players who have none.
  static Title EmptyTitle();

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(Title data);
  const Title& Data() const { return _data; }

  // Unlike other buttons, a disabled one looks the same.
  void Enable() override { InteractiveUIComponent::Enable(); }
  void Disable() override { InteractiveUIComponent::Disable(); }
  void Select() override;
  void Unselect() override;

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _nameText, _badgeBackground, _badgeFront, _selectedBackground);
  }

 private:
  void SetStyle(std::string_view badge);

  WeakRef<YRText> _nameText;
  WeakRef<YRImage> _badgeBackground, _badgeFront, _selectedBackground;
  WeakRef<ITextureLoader> _textureLoader;
  Title _data;
};

}  // namespace Halvo
