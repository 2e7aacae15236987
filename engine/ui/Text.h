#pragma once
#include "engine/render/text/PaintedText.h"
#include "engine/ui/Graphic.h"

namespace Engine {

/// Writes into its rectangle.
class Text final : public Graphic, public TextFormat {
 public:
  void Set(std::string text) { _text.Set(std::move(text)); }
  const std::string& Get() const { return _text.Get(); }
  /// One of the names in texts/fonts.
  void SetFont(std::string_view name) { _text.SetFont(name); }
  const std::string& Font() const { return _text.FontName(); }
  /// Whether tags like <b> or <color=#FF0000> count. See Escape for what players typed.
  void SetMarkup(bool on) { _text.SetMarkup(on); }

  /// The width that it has without wrapping, and the height that it has when it is wrapped to its present width. Up to
  /// date at once, also while it is hidden.
  Vec2 PreferredSize() const;

  /// The text so that it is shown as it stands, whatever tags it holds.
  static std::string Escape(std::string_view text) { return EscapeMarkup(text); }

  /// For input fields, whose texts have no markup. Places are bytes between characters, points lie in the node's plane.
  Box CaretBox(size_t place) const;
  size_t IndexAt(Vec2 point) const;
  /// What lies between two places, line by line.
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
