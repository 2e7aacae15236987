#pragma once
// Buttons that are configured by a style.
#include "engine/ui/Button.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/Styles.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Takes its size, tap sound and lock icon from a style.
class YRSimpleButton : public InteractiveUIComponent {
 public:
  std::shared_ptr<Halvo::SimpleButtonStyle> SimpleButtonStyle;
  bool Selected = false;

  YRSimpleButton& Initialize(std::shared_ptr<Halvo::SimpleButtonStyle> style);
  void SetStyle(std::shared_ptr<Halvo::SimpleButtonStyle> style);
  Button& ButtonComponent() const { return *_buttonComponent; }

  virtual void ApplyStyle();
  virtual YRSimpleButton& AddContent(BaseUIComponent& content, float x = 0, float y = 0);
  /// Creates the lock icon, which is hidden at first.
  virtual void ApplyLock();
  virtual void Lock(bool disable = true);
  virtual void Unlock();
  virtual void Select() { Selected = true; }
  virtual void Unselect() { Selected = false; }

  YRSimpleButton& SetSize(float width, float height) override;
  void Enable() override;
  void Disable() override;
  void OnClick(const Pointer& pointer) override;

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    field("base", _base);
    field("button", _buttonComponent, Optional);
  }

 protected:
  WeakRef<BaseUIComponent> _base;
  WeakRef<Button> _buttonComponent;
  WeakRef<YRImage> _lockIcon;
};

/// Button with one picture in the colours of its style.
class YRImageButton : public YRSimpleButton {
 public:
  std::shared_ptr<Halvo::ImageButtonStyle> ImageButtonStyle;

  YRImageButton& Initialize(std::shared_ptr<Halvo::ImageButtonStyle> style);
  void SetStyle(std::shared_ptr<Halvo::ImageButtonStyle> style);
  template <class Picture> YRImageButton& SetImage(const Picture& picture) { return _image->SetImage(picture), *this; }
  void UnsetImage(bool isDestroy = false) { _image->UnsetImage(isDestroy); }
  YRImageButton& SetImageType(Fill::Kind type) { return _image->SetImageType(type), *this; }
  YRImageButton& EnableHorizontalFlip() { return _image->EnableHorizontalFlip(), *this; }
  YRImageButton& DisableHorizontalFlip() { return _image->DisableHorizontalFlip(), *this; }

  void ApplyStyle() override;
  YRImageButton& SetSize(float width, float height) override;
  void Enable() override;
  void Disable() override;

  void Describe(auto& field) {
    YRSimpleButton::Describe(field);
    field("image", _image);
  }

 protected:
  WeakRef<YRImage> _image;
};

/// Button whose face sinks onto a thick base when it is pressed.
class YRButton final : public YRImageButton {
 public:
  std::shared_ptr<Halvo::ButtonStyle> ButtonStyle;

  YRButton& Initialize(std::shared_ptr<Halvo::ButtonStyle> style);
  void SetStyle(std::shared_ptr<Halvo::ButtonStyle> style);
  YRButton& SetOutlineImage(SpriteRef sprite) { return _outlineImage->SetImage(std::move(sprite)), *this; }
  YRButton& SetThickImage(SpriteRef sprite) { return _thickImage->SetImage(std::move(sprite)), *this; }
  YRButton& SetOutlineImageType(Fill::Kind type) { return _outlineImage->SetImageType(type), *this; }
  YRButton& SetThickImageType(Fill::Kind type) { return _thickImage->SetImageType(type), *this; }
  void SetEnableColor();
  void SetDisableColor();
  void SetDefaultPosition() override { _outlineImage->SetPosition(0, 0); }
  /// A button that is hidden under a finger isn't notified when the finger is released.
  void OnDisable() override {
    if (_outlineImage) SetDefaultPosition();
  }
  void SetTappedPosition() override;

  void ApplyStyle() override;
  /// Changes the size in the style, too, which other buttons may share.
  YRButton& SetSize(float width, float height) override;
  void Enable() override;
  void Disable() override;

  void Describe(auto& field) {
    YRImageButton::Describe(field);
    field("thick", _thickImage);
    field("outline", _outlineImage);
  }

 private:
  WeakRef<YRImage> _thickImage, _outlineImage;
};

}  // namespace Halvo
