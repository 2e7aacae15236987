#pragma once
#include "game/ui/toolkit/YRRichButton.h"

namespace Halvo {

/// Buttons at the lower right of other areas: the way home and, in gardens, helping.
class OtherAreaMenuView final : public BaseUIComponent {
 public:
  void Initialize();
  YRRichButton& BackHomeButton() const { return *_backHomeButton; }
  YRRichButton& HelpButton() const { return *_helpButton; }
  void ShowUIMotion(bool isAreaEnter, bool isGarden);
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container);
  }

 private:
  YRRichButton& MakeButton(std::string_view key, float x);

  WeakRef<BaseUIComponent> _container;
  WeakRef<YRRichButton> _backHomeButton, _helpButton;
};

}  // namespace Halvo
