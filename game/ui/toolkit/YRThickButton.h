#pragma once
#include "engine/motion/Motion.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// A face with a label on a thick base, which sinks under the finger and springs back. The colour of the face decides
/// what a tap sounds like.
class YRThickButton : public YRBaseButton {
 public:
  WeakRef<YRImage> Face;
  WeakRef<YRText> Label;         // may be absent
  bool IsDismissButton = false;  // it only says that something has been read, so the back key may press it

  void Enable() override;
  void Disable() override;
  void SetEnableColor() override;
  void SetDisableColor() override;
  void SetEnableBaseColor(Colour color) { EnableBaseColor = color; }
  void SetEnableFaceColor(Colour color) { _enableFaceColor = color; }
  void ApplyEnableColor();
  /// Green ones do, like OK.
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
  /// What shines on the face at rest, and what dims it while it is pressed.
  void ShowPressed(bool pressed);
  void MoveTo(float y, float seconds, const Curve& ease);

  WeakRef<Node> _glint, _shade;
  Colour _disableFaceColor{1, 1, 1, 1}, _enableFaceColor;
  Colour _enableFontColor, _disableFontColor{0, 0, 0, 0};  // transparent: the label stays as it is
  SpriteRef _disableFaceImage, _enableFaceImage;
  bool _isLabelOutlined = false;
  Vec2 _default;  // where the base rests
  float _distanceY = 2;
  float _aim = 0;  // where it is or goes to
  Tween _move;
};

/// Has a look of its own while it is selected.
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

/// Changes between selected and not with each tap.
class YRToggleThickButton final : public YRSelectThickButton {
  void PrepareTap() override;
};

/// Shows by its face and its label whether it can be pressed.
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

/// Shows one more picture while it is selected.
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
