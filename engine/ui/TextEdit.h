#pragma once
#include <string>
#include <string_view>

namespace Engine {

/// A text that is being written: where the caret stands and what is selected. Places are bytes between characters.
class TextEdit {
 public:
  int MaxLength = 0;       // in UTF-16 units; 0: none
  bool Multiline = false;  // takes line ends

  const std::string& Text() const { return _text; }
  /// Cut to the limit. The caret goes to its end.
  void SetText(std::string_view text);

  size_t Caret() const { return _caret; }
  /// The selection lies between them.
  size_t Anchor() const { return _anchor; }
  std::string_view Selected() const;

  /// In place of what is selected, as far as there is room. These tell whether the text has changed.
  bool Insert(std::string_view typed);
  /// What is selected, else the sign before the caret (-1) or behind it (1).
  bool Erase(int way);

  void SetCaret(size_t place, bool select = false);
  void MoveCaret(int way, bool select);
  /// The one at the caret.
  void SelectWord();
  void SelectAll();

 private:
  size_t Beside(size_t place, int way) const;
  bool Replace(size_t from, size_t to, std::string_view by);

  std::string _text;
  size_t _caret = 0, _anchor = 0;
};

}  // namespace Engine
