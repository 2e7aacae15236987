#pragma once
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

/// Comes out of the right edge with a field for a word, and can be pushed in until only its handle is seen. Without a
/// field in the layout it makes one.
class SearchDrawer final : public BaseUIComponent {
 public:
  /// Also hears when there is no word any more.
  Callback<void(const std::string& word)> OnSearch;

  void Initialize();
  void Show() override;
  /// The word is forgotten, and nobody hears of that.
  void Hide() override;
  void Open();
  void Close();
  /// The same word can be searched for once more.
  void ForgetWord() { _word.clear(); }
  /// Empties the field too, unless somebody writes in it just now.
  void Clear();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _searchToggleButton, _searchArrowText, _image);
    field("searchTextField", _searchTextField, Optional);
  }

 private:
  void Search(const std::string& word);
  void Widen(float width, Callback<void()> done = {});

  WeakRef<YRBaseButton> _searchToggleButton;
  WeakRef<YRText> _searchArrowText;
  WeakRef<YRImage> _image;
  WeakRef<YRInputField> _searchTextField;
  std::string _word;  // that was searched for last
};

}  // namespace Halvo
