#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Picture that can be tapped, with a sound and optionally a label. Changes its colour while it is disabled.
class YRBaseButton : public InteractiveUIComponent {
 public:
  WeakRef<YRImage> BaseImage;
  WeakRef<YRText> BaseLabel;  // null if the button has no label
  std::string TapSound;       // sound of a tap; if empty, "Tap"
  Colour DisableBaseColor{0.769f, 0.769f, 0.769f, 1}, EnableBaseColor;
  bool UseDisableColor = true;

  virtual bool IsSelected() const { return _isSelected; }
  virtual void Select() { _isSelected = true; }
  virtual void Unselect() { _isSelected = false; }

  // With a function as argument, these set the handler of an event. With a pointer or without arguments, they are the
  // events themselves.
  virtual void OnClick(Callback<void()> action) { OnTappedHandler = std::move(action); }
  virtual void OnEnter(Callback<void()> action) { OnEnterHandler = std::move(action); }
  virtual void OnExit(Callback<void()> action) { OnExitHandler = std::move(action); }
  virtual void OnDown(Callback<void()> action) { OnDownHandler = std::move(action); }
  virtual void OnUp(Callback<void()> action) { OnUpHandler = std::move(action); }
  using InteractiveUIComponent::OnDown;
  using InteractiveUIComponent::OnEnter;
  using InteractiveUIComponent::OnExit;
  using InteractiveUIComponent::OnUp;
  void OnClick(const Pointer& pointer) override;

  void Enable() override;
  void Disable() override;
  /// Stores the current colour as that of the enabled state.
  virtual YRBaseButton& Initialize();
  virtual void SetEnableColor() { BaseImage->SetColor(EnableBaseColor); }
  virtual void SetDisableColor() { BaseImage->SetColor(DisableBaseColor); }
  virtual void Lock() {}
  virtual void Unlock() {}
  virtual void ApplyLock(float, float) {}

  virtual YRBaseButton& AddContent(BaseUIComponent& content, float x = 0, float y = 0);
  virtual YRBaseButton& SetText(std::string text);
  virtual YRBaseButton& SetFontColor(uint32_t color);
  virtual YRBaseButton& SetFontSize(int size);
  virtual YRBaseButton& SetFontFamily(std::string_view name);
  virtual YRBaseButton& SetImageType(Fill::Kind type) { return BaseImage->SetImageType(type), *this; }
  YRBaseButton& SetImage(const TextureRef& texture, std::string destroyTextureUrl = {},
                         WeakRef<ITextureLoader> loader = {});
  YRBaseButton& SetImage(SpriteRef sprite);
  void UnsetImage(bool isDestroy = false) { BaseImage->UnsetImage(isDestroy); }
  YRBaseButton& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRBaseButton& SetColor(Colour color) { return BaseImage->SetColor(color), *this; }
  YRBaseButton& FlipHorizontal() { return *this; }

  void OnWake() override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    field("base", BaseImage);
    field("baseLabel", BaseLabel, Optional);
    field("tapSound", TapSound);
    field("disableBaseColor", DisableBaseColor);
    field("selected", _isSelected);
    field("useDisableColor", UseDisableColor);
  }

 protected:
  /// Called when the enabled button was tapped, before its handler.
  virtual void PrepareTap() {}

  bool _isSelected = false;
};

/// Check box. A tap toggles the mark, which is the label of the base, before the handler is called.
class YRCheckBox final : public YRBaseButton {
 public:
  WeakRef<YRText> Label;  // text beside the box

  void Select() override;
  void Unselect() override;
  void OnWake() override;
  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    field("label", Label, Optional);
  }

 private:
  void PrepareTap() override { IsSelected() ? Unselect() : Select(); }
};

}  // namespace Halvo
