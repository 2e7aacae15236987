#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Profile.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// A frame in the list. Its name is shown while it is pressed.
class SkinsetItemView final : public BaseUIComponent {
 public:
  static constexpr std::string_view PLAIN = "skin_default";

  YRBaseButton& Button() const { return *_button; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const UserSkinsetData& data);
  void Select();
  void Unselect();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _selectedIconText, _selectedBlur, _thumbnail, _newIcon, _nameBalloon, _nameText, _button);
  }

 private:
  WeakRef<YRText> _selectedIconText, _nameText;
  WeakRef<YRImage> _selectedBlur, _thumbnail, _newIcon, _nameBalloon;
  WeakRef<YRBaseButton> _button;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
