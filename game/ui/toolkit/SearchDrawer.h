#pragma once
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

/// Drawer with a search field that slides in from the right edge and can be pushed back until only its handle is
/// visible. Creates the field if the layout has none.
class SearchDrawer final : public BaseUIComponent {
 public:
  /// Called with the word to search for, or with an empty one when the search ends.
  Callback<void(const std::string& word)> OnSearch;

  void Initialize();
  void Show() override;
  /// Clears the word without calling OnSearch.
  void Hide() override;
  void Open();
  void Close();
  /// Allows the same word to be searched for again.
  void ForgetWord() { _word.clear(); }
  /// Clears the word and the field, unless the player is typing in it.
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
  std::string _word;  // last searched word
};

}  // namespace Halvo
