#pragma once
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Made in code, to show that this works too. Most screens come from their layout, and look better.
class TemplateView final : public BaseView {
 public:
  Ref<YRThickButton> PlusOneButton, PlusThreeButton, PlusFiveButton;

  void Initialize(const std::string& sceneName) override;
  Ref<ITextureLoader> Loader() const { return UITextureLoader(); }
  void SetText(int count) { _countText->SetText(std::to_string(count)); }
  void SetSprites(const std::vector<SpriteRef>& sprites);

 private:
  Ref<YRText> _countText;
  Ref<YRImage> _image;
};

}  // namespace Halvo
