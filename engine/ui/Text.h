#pragma once
#include "engine/render/text/PaintedText.h"
#include "engine/ui/Graphic.h"

namespace Engine {

/// Shows a text in its rectangle.
class Text final : public Graphic, public TextFormat {
 public:
  void Set(std::string text) { _text.Set(std::move(text)); }
  const std::string& Get() const { return _text.Get(); }
  /// `name`: a font that texts/fonts defines.
  void SetFont(std::string_view name) { _text.SetFont(name); }
  const std::string& Font() const { return _text.FontName(); }
  /// Sets whether tags like <b> and <color=#FF0000> are interpreted. Use Escape() for text that players have typed.
  void SetMarkup(bool on) { _text.SetMarkup(on); }

  /// Returns the width without line breaks, and the height with line breaks at the present width. Always up to date,
  /// also while the text is hidden.
  Vec2 PreferredSize() const;

  /// Returns the text with its tags escaped, so that it is displayed as it was typed.
  static std::string Escape(std::string_view text) { return EscapeMarkup(text); }

  /// Functions for input fields, whose texts have no markup. Indices count bytes, points lie in the node's plane.
  Box CaretBox(size_t place) const;
  size_t IndexAt(Vec2 point) const;
  /// Returns a box for each line of the range.
  std::vector<Box> SelectionBoxes(size_t from, size_t to) const;

  void Paint(Painter& painter, const Brush& brush) override;

  void Describe(auto& field) {
    Graphic::Describe(field);
    _text.Describe(field);
    field("fontSize", FontSize);
    field("align", Align);
    field("lineSpacing", LineSpacing);
    field("characterSpacing", CharacterSpacing);
    field("wrap", Wrap);
    field("bestFit", BestFit);
  }

 private:
  PaintedText _text;
};

}  // namespace Engine
