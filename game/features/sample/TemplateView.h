#pragma once
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// A view made in code, as an example. Most screens come from a layout, which looks better.
class TemplateView final : public BaseView {
 public:
  WeakRef<YRThickButton> PlusOneButton, PlusThreeButton, PlusFiveButton;

  void Initialize(const std::string& sceneName) override;
  WeakRef<ITextureLoader> Loader() const { return UITextureLoader(); }
  void SetText(int count) { _countText->SetText(std::to_string(count)); }
  void SetSprites(const std::vector<SpriteRef>& sprites);

 private:
  WeakRef<YRText> _countText;
  WeakRef<YRImage> _image;
};

}  // namespace Halvo
