#pragma once
#include "engine/motion/Motion.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Button whose labelled face lies on a thick base, sinks under a finger and springs back. The colour of the face
/// determines the tap sound.
class YRThickButton : public YRBaseButton {
 public:
  WeakRef<YRImage> Face;
  WeakRef<YRText> Label;         // null if the button has no label
  bool IsDismissButton = false;  // whether the button only closes a message, so that the back key may press it

  void Enable() override;
  void Disable() override;
  void SetEnableColor() override;
  void SetDisableColor() override;
  void SetEnableBaseColor(Colour color) { EnableBaseColor = color; }
  void SetEnableFaceColor(Colour color) { _enableFaceColor = color; }
  void ApplyEnableColor();
  /// Returns whether this is a green button, such as "OK".
  bool IsConfirmButton() const { return HasFace(YRColor::Green78DBAD); }
  void SetDefaultPosition() override;
  void SetTappedPosition() override;
  void SetEnableImage();
  void SetDisableImage();
  YRThickButton& SetText(std::string text) override;
  YRThickButton& SetFontSize(int size) override;
  virtual void SetTextColor(uint32_t color);

  void OnWake() override;
  void OnDisable() override;
  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    field("face", Face);
    field("label", Label, Optional);
    field("glint", _glint, Optional);
    field("shade", _shade, Optional);
    field("disableFaceColor", _disableFaceColor);
    field("disableFontColor", _disableFontColor);
    field("disableFaceImage", _disableFaceImage, Optional);
    field("distance", _distanceY);
    field("acknowledges", IsDismissButton);
  }

 protected:
  void PrepareTap() override;

 private:
  bool HasFace(YRColor color) const;
  /// Shows a highlight on the face at rest, and a shade while it is pressed.
  void ShowPressed(bool pressed);
  void MoveTo(float y, float seconds, const Curve& ease);

  WeakRef<Node> _glint, _shade;
  Colour _disableFaceColor{1, 1, 1, 1}, _enableFaceColor;
  Colour _enableFontColor, _disableFontColor{0, 0, 0, 0};  // if transparent, the label keeps its colour
  SpriteRef _disableFaceImage, _enableFaceImage;
  bool _isLabelOutlined = false;
  Vec2 _default;  // position of the base at rest
  float _distanceY = 2;
  float _targetY = 0;  // target of the current movement, or the current height
  Tween _move;
};

/// Button with a different look while it is selected.
class YRSelectThickButton : public YRThickButton {
 public:
  void SetSelected();
  void SetUnselect();
  void Enable() override;
  void Select() override;
  void Unselect() override;

  void OnWake() override;
  void Describe(auto& field) {
    YRThickButton::Describe(field);
    field("selectedBaseColor", _selectedBaseColor);
    field("selectedFaceColor", _selectedFaceColor);
    field("selectedFontColor", _selectedFontColor);
    field("selectedFaceImage", _selectedFaceImage, Optional);
  }

 private:
  Colour _selectedBaseColor, _selectedFaceColor, _selectedFontColor;
  SpriteRef _selectedFaceImage;
};

/// Button that toggles its selection with each tap.
class YRToggleThickButton final : public YRSelectThickButton {
  void PrepareTap() override;
};

/// Wooden button with different pictures and label colours while it is enabled and disabled.
class YRWoodButton final : public YRThickButton {
 public:
  void Enable() override;
  void Disable() override;
  void Describe(auto& field) {
    YRThickButton::Describe(field);
    field("faceEnabled", _faceImageEnabled);
    field("faceDisabled", _faceImageDisabled);
    field("enableLabelColor", _enableLabelColor);
    field("disableLabelColor", _disableLabelColor);
  }

 private:
  SpriteRef _faceImageEnabled, _faceImageDisabled;
  Colour _enableLabelColor = Colour::Rgb(0x99784C), _disableLabelColor = Colour::Rgb(0xA8A8A8);
};

/// Wooden button that shows an additional picture while it is selected.
class YRWoodSelectButton final : public YRSelectThickButton {
 public:
  void Select() override;
  void Unselect() override;
  void OnWake() override;
  void Describe(auto& field) {
    YRSelectThickButton::Describe(field);
    field("selectedImage", _selectedImage);
  }

 private:
  WeakRef<YRImage> _selectedImage;
};

}  // namespace Halvo
