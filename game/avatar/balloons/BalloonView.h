#pragma once
#include "engine/render/Renderer.h"
#include "engine/render/text/WorldText.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// Speech balloon with text and the speaker's name. It has nine shapes.
class BalloonView final : public Component {
 public:
  void Initialize();
  /// `type`: "normal", "surprise" or "heart", followed by "_s", "_m" or "_l". Unknown types show "normal_l".
  void UpdateBalloon(std::string_view type, bool adjustPosition);
  void UpdatePosition();
  void UpdateNamePosition();

  void SetText(const std::string& text);
  /// Shows the speaker's name; nullopt hides the label.
  void SetName(const std::optional<std::string>& name);
  void HideName();
  /// Sets the colour of the label: "pink", "green", "blue", "yellow" or "purple".
  void SetNameLabelColor(std::string_view colorStr);
  void SetNameLabelColor(std::optional<uint32_t> color);
  void Reverse(bool isReverse);
  void SetSystemFont() { ShowFonts(false); }
  void SetShinMaruGoFont() { ShowFonts(true); }

  void SetSortingLayer(const std::string& layer);
  void SetSortingOrder(int order);

  void ShowBalloon();  // shows the balloon with a short upward motion
  void HideBalloon();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _body, _background, _nameBackground, _nameText, _nameTextRound, _talkText, _talkTextRound);
  }

 private:
  void ShowFonts(bool round);
  void UpdateTail();

  WeakRef<Node> _body;
  WeakRef<SpriteRenderer> _background, _nameBackground;
  // Texts in the system font and in the rounded font.
  WeakRef<WorldText> _nameText, _nameTextRound, _talkText, _talkTextRound;
  std::string _type = "normal_l";
};

}  // namespace Halvo
