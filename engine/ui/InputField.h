#pragma once
#include "engine/ui/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextEdit.h"

namespace Engine {

/// Text field with one or more lines that supports the system's input method. A tap gives it the focus.
///
/// The player finishes the editing with Enter, Tab or a press beside the field. The back button and Escape cancel it,
/// and so does hiding or disabling the field, since what stands there may be half a word.
class InputField : public Component, public PointerListener, public TextInputListener {
 public:
  WeakRef<Engine::Text> Label;
  WeakRef<Graphic> Placeholder;  // visible while the text is empty
  int MaxLength = 0;             // in UTF-16 units; 0: no limit
  bool Multiline = false;        // whether Enter starts a new line
  bool Password = false;
  bool ReadOnly = false;
  Colour CaretTint = Colour::Rgb(0x99784C), SelectionTint = Colour::Rgb(0x78DBAD, 0.4f);
  Event<std::string> Changed;           // notified for changes by the player, not by Set()
  Event<std::string> EditingFinished;   // notified with the text, whether it has changed or not
  Event<std::string> EditingCancelled;  // notified with TextBefore()

  const std::string& Get() const { return _edit.Text(); }
  /// Sets the text without notifying anybody.
  void Set(std::string_view text);
  /// Sets a text that comes from elsewhere, as from the server. What the player is typing stays; TextBefore() changes
  /// instead.
  void Refresh(std::string_view text);
  /// Returns the text from before the current or last editing.
  const std::string& TextBefore() const { return _before; }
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
  /// Returns whether the text can have several lines, broken by the player or to fit.
  bool HasLines() const { return Label && (Multiline || Label->Wrap); }
  void Command(const InputEvent& key);
  void StepLine(int way, bool select);
  void GoTo(const Pointer& pointer, bool select);
  void GoToEnd(int way, bool select);
  void FocusNext(int way);
  void Remember(const Pointer& pointer);
  void Apply(bool changed);
  void Show();
  void KeepInView();
  /// Convert between byte indices of the text and of what is displayed, which differ for passwords and composed text.
  size_t ToShown(size_t place) const;
  size_t FromShown(size_t place) const;
  std::string Masked(std::string_view text) const;  // the text as displayed: dots for a password

  TextEdit _edit;
  std::string _before;
  std::string _composing;     // text of the input method that isn't committed yet
  size_t _from = 0, _to = 0;  // range of `_composing` that is being converted
  double _tapped = -1;        // time of the last tap, and its position
  Vec2 _tap;
  Vec2 _home;              // position of the label without scrolling
  WeakRef<Graphic> _mark;  // draws caret and selection
};

}  // namespace Engine
