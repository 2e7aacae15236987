#pragma once
#include <string>
#include <string_view>

namespace Engine {

/// Text with a caret and a selection, for input fields. Positions are byte indices between characters.
class TextEdit {
 public:
  int MaxLength = 0;       // in UTF-16 units; 0: no limit
  bool Multiline = false;  // whether line breaks are allowed

  const std::string& Text() const { return _text; }
  /// Cuts the text to the limit, and puts the caret at its end.
  void SetText(std::string_view text);

  size_t Caret() const { return _caret; }
  /// Returns the end of the selection that is opposite to the caret.
  size_t Anchor() const { return _anchor; }
  std::string_view Selected() const;

  /// Replaces the selection, as far as the limit allows. Returns whether the text has changed.
  bool Insert(std::string_view typed);
  /// Erases the selection, or the character before (-1) or behind (1) the caret. Returns whether the text has changed.
  bool Erase(int way);

  void SetCaret(size_t place, bool select = false);
  void MoveCaret(int way, bool select);
  /// Selects the word at the caret.
  void SelectWord();
  void SelectAll();

 private:
  size_t Beside(size_t place, int way) const;
  bool Replace(size_t from, size_t to, std::string_view by);

  std::string _text;
  size_t _caret = 0, _anchor = 0;
};

}  // namespace Engine
