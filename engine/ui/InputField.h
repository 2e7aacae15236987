#pragma once
#include "engine/ui/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextEdit.h"

namespace Engine {

/// A line or several that the player writes, with the system's input method. A tap gives it the focus.
class InputField : public Component, public PointerListener, public TextInputListener {
 public:
  WeakRef<Engine::Text> Label;
  WeakRef<Graphic> Placeholder;  // seen while nothing is written
  int MaxLength = 0;             // in UTF-16 units; 0: none
  bool Multiline = false;        // several
  bool Password = false;
  bool ReadOnly = false;
  Colour CaretTint = Colour::Rgb(0x99784C), SelectionTint = Colour::Rgb(0x78DBAD, 0.4f);
  Event<std::string> Changed;          // by the player
  Event<std::string> EditingFinished;  // the focus is gone, whether the text has changed or not
  // The same by the back button or Escape: nobody means what is written. With the text from before the writing.
  Event<std::string> EditingCancelled;

  const std::string& Get() const { return _edit.Text(); }
  /// Nobody is told.
  void Set(std::string_view text);
  void Focus();
  bool Focused() const { return Input::Focus() == this; }

  void Describe(auto& field) {
    Component::Describe(field);
    field("shown", Label);
    field("placeholder", Placeholder, Optional);
    field("limit", MaxLength);
    field("lines", Multiline);
    field("password", Password);
    field("readOnly", ReadOnly);
    field("caretTint", CaretTint);
    field("selectionTint", SelectionTint);
  }
  void OnWake() override;
  void OnDisable() override;

  unsigned HandledEvents() const override { return Down | Click | Drag; }
  void OnDown(const Pointer& pointer) override;
  void OnClick(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

  void OnKey(const InputEvent& key) override;
  void OnText(const std::string& typed) override;
  void OnCompose(const InputEvent& word) override;
  void OnFocusLost(bool cancelled) override;
  bool IsSecret() const override { return Password; }

 private:
  friend class InputMark;
  void Prepare();
  void Command(const InputEvent& key);
  void StepLine(int way, bool select);
  void GoTo(const Pointer& pointer, bool select);
  void GoToEnd(int way, bool select);
  void FocusNext(int way);
  void Remember(const Pointer& pointer);
  void Apply(bool changed);
  void Show();
  void KeepInView();
  /// Where a place of the text stands in what is shown, and the other way round.
  size_t ToShown(size_t place) const;
  size_t FromShown(size_t place) const;
  std::string Masked(std::string_view text) const;  // as it is shown

  TextEdit _edit;
  std::string _before;        // as it was when the focus came
  std::string _composing;     // by the input method, not part of the text yet
  size_t _from = 0, _to = 0;  // the part of it that is being converted
  double _tapped = -1;        // when a finger came last, and where
  Vec2 _tap;
  Vec2 _home;              // of what is shown
  WeakRef<Graphic> _mark;  // the caret
};

}  // namespace Engine
