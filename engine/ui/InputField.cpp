#include "engine/ui/InputField.h"

#include <SDL2/SDL_clipboard.h>

#include <numbers>

#include "engine/base/Strings.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Ui.h"

namespace Engine {

namespace {

constexpr std::string_view DOT = "●";  // replaces each character of a password
constexpr float CARET_WIDTH = 1.5f;

}  // namespace

/// Paints the caret, the selection and the marks of the input method, behind the text.
class InputMark final : public Graphic {
 public:
  WeakRef<InputField> Field;

  InputMark() { Touchable = false; }
  void Paint(Painter& painter, const Brush& brush) override {
    if (!Field || !Field->Focused() || !Field->Label) return;
    const Affine& world = Field->Label->Host().GetWorldTransform().World;
    const size_t caret = Field->ToShown(Field->_edit.Caret()), anchor = Field->ToShown(Field->_edit.Anchor());
    const auto tinted = [&](Colour colour) { return colour.WithAlpha(colour.a * brush.Tint.a); };
    PaintRange(painter, world, std::min(caret, anchor), std::max(caret, anchor), 1, tinted(Field->SelectionTint));
    if (!Field->_composing.empty()) {
      const size_t composed = caret - Field->Masked(Field->_composing).size();
      PaintRange(painter, world, composed + Field->_from, composed + Field->_to, 1, tinted(Field->SelectionTint));
      PaintRange(painter, world, composed, caret, 0.08f, tinted(Field->CaretTint));
    }

    const AnchoredRect& rect = Field->Label->Host().Rectangle();
    const float left = rect.Area().x - rect.Position().x + Field->_home.x, room = rect.Area().w - CARET_WIDTH;
    Box line = Field->Label->CaretBox(caret);
    line.x =
        // Trailing spaces may lie outside of the label, but the caret stays inside.
        std::clamp(line.x - CARET_WIDTH / 2, left, left + std::max(room, 0.f));
    line.w = CARET_WIDTH;
    const float beat = float(std::fmod(World::Now(), 1.0)),
                glow = 0.6f + 0.4f * std::cos(beat * 2 * std::numbers::pi_v<float>);
    painter.Quad(world, line, tinted(Field->CaretTint.WithAlpha(Field->CaretTint.a * glow)));
  }

 private:
  /// Paints a box behind a range of the text, up to the given fraction of the line height.
  void PaintRange(Painter& painter, const Affine& world, size_t from, size_t to, float height, Colour colour) const {
    for (const Box& line : Field->Label->SelectionBoxes(from, to)) {
      painter.Quad(world, {line.x, line.y, line.w, line.h * height}, colour);
    }
  }
};

void InputField::OnWake() {
  if (Label) Set(Label->Get());
}

/// Applies the options and creates the caret. Called before each first use, since code may set the options after the
/// field was created.
void InputField::Prepare() {
  _edit.MaxLength = MaxLength;
  _edit.Multiline = Multiline;
  if (!Label || _mark) return;
  Label->SetMarkup(false);
  _home = Label->Host().Rectangle().Position();
  std::vector<Node*> above;  // the label and the siblings in front of it
  for (Node* node = &Label->Host(); node; node = node->NextSibling()) above.push_back(node);
  Node& node = Node::Create("caret", Label->Host().Parent());
  for (Node* const one : above) one->ToFront();
  _mark = node.Add<InputMark>();
  static_cast<InputMark&>(*_mark).Field = *this;
}

void InputField::Set(std::string_view text) {
  Prepare();
  _edit.SetText(text);
  Show();
}

void InputField::Refresh(std::string_view text) {
  if (Focused()) _before = text;
  else Set(text);
}

// ---- focus

void InputField::Focus() {
  if (ReadOnly || !Active() || Focused()) return;
  Prepare();
  _before = _edit.Text();
  Input::SetFocus(this);
  Show();
}

void InputField::OnFocusLost(bool cancelled) {
  const std::string composed = std::exchange(_composing, {});
  if (!composed.empty()) Apply(_edit.Insert(composed));  // a word that is still being composed counts as typed
  Show();
  cancelled ? EditingCancelled(std::string(_before)) : EditingFinished(std::string(_edit.Text()));
}

void InputField::OnDisable() {
  if (Focused()) Input::CancelFocus();
}

// ---- pointer events

void InputField::OnDown(const Pointer& pointer) {
  if (!Focused()) return;
  Input::SetFocus(this);        // otherwise the press would take the focus away
  constexpr double SOON = 0.4;  // maximum time between the presses of a double click, in seconds
  constexpr float NEAR = 16;    // maximum distance between both presses, in pixels
  const bool again = World::Now(Clock::Real) - _tapped < SOON && (pointer.Position - _tap).Length() < NEAR;
  Remember(pointer);
  GoTo(pointer, false);
  if (!again || !_composing.empty()) return;
  _edit.SelectWord();
  KeepInView();
}

void InputField::OnClick(const Pointer& pointer) {
  if (pointer.Dragging || Focused()) return;
  Focus();
  if (Focused()) GoTo(pointer, false);
  Remember(pointer);
}

void InputField::Remember(const Pointer& pointer) {
  _tapped = World::Now(Clock::Real);
  _tap = pointer.Position;
}

void InputField::OnDrag(const Pointer& pointer) {
  if (Focused() && (pointer.Position - _tap).Length() > 4) GoTo(pointer, true);
}

void InputField::GoTo(const Pointer& pointer, bool select) {
  if (!Label || !_composing.empty()) return;
  _edit.SetCaret(FromShown(Label->IndexAt(Ui::FromScreen(Label->Host(), pointer.Position))), select);
  KeepInView();
}

// ---- keys

void InputField::OnKey(const InputEvent& key) {
  if (!_composing.empty()) return;  // the input method handles the keys itself
  if (key.Command) return Command(key);
  switch (key.Code) {
    case Key::Backspace: return Apply(_edit.Erase(-1));
    case Key::Delete: return Apply(_edit.Erase(1));
    case Key::Left: _edit.MoveCaret(-1, key.Shift); break;
    case Key::Right: _edit.MoveCaret(1, key.Shift); break;
    case Key::Up: StepLine(1, key.Shift); break;
    case Key::Down: StepLine(-1, key.Shift); break;
    case Key::Home: GoToEnd(-1, key.Shift); break;
    case Key::End: GoToEnd(1, key.Shift); break;
    case Key::Tab: return FocusNext(key.Shift ? -1 : 1);
    case Key::Enter:
      if (!Multiline) return Input::SetFocus(nullptr);
      return Apply(_edit.Insert("\n"));
    default: return;
  }
  KeepInView();
}

void InputField::Command(const InputEvent& key) {
  const auto copy = [&] {
    if (!Password && !_edit.Selected().empty()) SDL_SetClipboardText(std::string(_edit.Selected()).c_str());
    return !Password && !_edit.Selected().empty();
  };
  if (key.Code == Key('a')) _edit.SelectAll();
  else if (key.Code == Key('c')) copy();
  else if (key.Code == Key('x') && copy()) Apply(_edit.Erase(-1));
  else if (key.Code == Key('v')) Apply(_edit.Insert(Input::ClipboardText()));
}

void InputField::StepLine(int way, bool select) {
  if (!Label) return;
  const Box caret = Label->CaretBox(ToShown(_edit.Caret()));
  _edit.SetCaret(FromShown(Label->IndexAt({caret.x, caret.y + caret.h * (0.5f + float(way))})), select);
}

/// Moves the caret to the start (-1) or the end (1) of the line.
void InputField::GoToEnd(int way, bool select) {
  if (!HasLines()) return _edit.SetCaret(way > 0 ? _edit.Text().size() : 0, select);
  constexpr float FAR = 1e6f;
  const Box caret = Label->CaretBox(ToShown(_edit.Caret()));
  _edit.SetCaret(FromShown(Label->IndexAt({float(way) * FAR, caret.y + caret.h / 2})), select);
}

/// Gives the focus to the next or previous field of this canvas, in the order of the tree, and from the last one to the
/// first. Fields of other canvases may be covered by this one's window.
void InputField::FocusNext(int way) {
  const auto* const canvas = Host().FindUpwards<Canvas>();
  std::vector<InputField*> fields = (canvas ? canvas->Host() : Host()).FindAllInSubtree<InputField>(false);
  std::erase_if(fields, [this](auto* field) { return field != this && (field->ReadOnly || !field->Active()); });
  const auto own = std::ranges::find(fields, this) - fields.begin(), count = std::ssize(fields);
  InputField& next = *fields[size_t((own + way + count) % count)];
  if (&next == this) return;
  next.Focus();
  if (auto* const scroll = next.Host().FindUpwards<ScrollView>()) scroll->ShowNode(next.Host());
  if (!next.HasLines()) next._edit.SelectAll();  // so that typing replaces the text, unless it has several lines
}

void InputField::OnText(const std::string& typed) {
  _composing.clear();
  Apply(_edit.Insert(typed));
}

void InputField::OnCompose(const InputEvent& word) {
  if (!word.Text.empty() && !_edit.Selected().empty()) Apply(_edit.Erase(-1));
  _composing = word.Text;
  const size_t from = size_t(std::max(word.From, 0)), count = size_t(std::max(word.Count, 0));
  const std::string shown = Masked(_composing);
  _from = Utf8::Cut(shown, from).size();
  _to = Utf8::Cut(shown, from + count).size();
  Show();
}

void InputField::Apply(bool changed) {
  Show();
  if (changed) Changed(std::string(_edit.Text()));
}

// ---- display

std::string InputField::Masked(std::string_view text) const {
  if (!Password) return std::string(text);
  std::string dots;
  for (size_t i = Utf8::Length(text); i > 0; --i) dots += DOT;
  return dots;
}

size_t InputField::ToShown(size_t place) const {
  const size_t shown = Masked(std::string_view(_edit.Text()).substr(0, place)).size();
  return place >= _edit.Caret() ? shown + Masked(_composing).size() : shown;
}

size_t InputField::FromShown(size_t place) const {
  return Password ? Utf8::Cut(_edit.Text(), place / DOT.size()).size() : place;
}

void InputField::Show() {
  if (!Label) return;
  const std::string composed = Masked(_composing);
  std::string text = Masked(_edit.Text());
  text.insert(ToShown(_edit.Caret()) - composed.size(), composed);
  if (Placeholder) Placeholder->SetEnabled(text.empty());
  Label->Set(std::move(text));
  KeepInView();
}

/// Scrolls the label so that the caret is visible, and a text that is longer than the label fills it. A Mask above
/// hides the rest.
void InputField::KeepInView() {
  if (!Label) return;
  AnchoredRect& rect = Label->Host().Rectangle();
  const Box area = rect.Area();
  Vec2 moved;
  if (Focused()) {
    const Box caret = Label->CaretBox(ToShown(_edit.Caret())), end = Label->CaretBox(Label->Get().size());
    const Vec2 text = Label->PreferredSize(), before = rect.Position() - _home, least = area.Min() - caret.Min(),
               most = area.Max() - caret.Max() - Vec2{CARET_WIDTH, 0};
    if (!HasLines() && text.x > area.w) {
      const float filled = area.Max().x - end.Max().x - CARET_WIDTH;
      moved.x = std::clamp(before.x, std::min(std::max(least.x, filled), most.x), most.x);
    }
    if (HasLines() && text.y > area.h) {
      const float filled = area.Min().y - end.Min().y;
      moved.y = std::clamp(before.y, least.y, std::max(least.y, std::min(most.y, filled)));
    }
    const Vec2 from = Ui::ToScreen(Label->Host(), caret.Min()), to = Ui::ToScreen(Label->Host(), caret.Max());
    Input::SetTextInputArea({from.x, from.y, to.x - from.x, to.y - from.y});
  }
  rect.SetPosition(_home + moved);
}

}  // namespace Engine
