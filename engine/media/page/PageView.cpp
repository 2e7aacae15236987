#include "engine/media/page/PageView.h"

#include "engine/async/Loop.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"

namespace Engine {

void RegisterPageTypes(ComponentRegistry& kinds) { kinds.Add<PageView>("PageView"); }

void PageView::OnWake() {
  const auto show = [this] {
    if (Page.HasContent() && _notice) _notice->Destroy();
  };
  Page.Drawn.Subscribe(*this, [this, show] {
    if (Page.HasContent()) _frame->Set(Page.Frame());  // earlier frames are blank and may be black
    show();
  });
  Page.Finished.Subscribe(*this, show);
  Page.Failed.Subscribe(*this, [this](int, const std::string& why) { OnFailed(why); });
  Page.DialogOpened.Subscribe(*this, [this, show](const std::string& text, bool mayRefuse) {
    show();  // a page may open a dialog before its first frame
    Ask(text, mayRefuse);
  });
  Page.TextFieldFocused.Subscribe(*this, [this](bool on) {
    _hasTextField = on;
    UpdateKeyboard();
  });
  Fit();
}

void PageView::OnEnable() {
  _end.Cancel();
  if (!Page.IsOpen()) Page.Reload();
}

void PageView::OnDisable() {
  // Seconds until the browser of a hidden page is closed, since the page may only be covered for a moment.
  constexpr double CLOSE_DELAY = 10;
  if (Input::Focus() == this) Input::SetFocus(nullptr);
  if (!Page.IsOpen()) return;
  const auto end = [this] {
    Page.Close();
    _hasTextField = false;
    if (_notice) _notice->Destroy();
    if (_dialog) _dialog->Destroy();
  };
  _end = After(*this, CLOSE_DELAY, end, Clock::Real);
}

void PageView::OnFailed(const std::string& why) {
  Log::Warning("a page can't be shown: " + why, DebugName());
  if (Page.HasContent()) return;  // the previous content stays visible
  Notify(WebPage::UnavailableReason().empty()
             ? "ページを ひらけませんでした。"
             : "ブラウザの ぶひん「WPE WebKit」が ないので、\nページを ひらけません。");
}

static const Colour ON_PAPER = Colour::Rgb(0x99784C);

static Text& AddText(Node& node, Colour tint) {
  Text& text = node.Add<Text>();
  text.Align = TextAnchor::Middle;
  text.FontSize = 12;
  text.BestFit = true;  // alerts may be long
  text.Tint = tint;
  return text;
}

void PageView::Notify(std::string text) {
  if (!_notice) {
    Node& node = Node::Create("notice", &Host());
    node.Rectangle().SetAnchors({0, 0}, {1, 1});
    node.Rectangle().SetOffsets({16, 8}, {-16, -8});
    AddText(node, ON_PAPER);
    _notice = node;
  }
  _notice->Get<Text>()->Set(std::move(text));
}

/// Shows a window over the page with the text and one or two buttons.
void PageView::Ask(const std::string& text, bool mayRefuse) {
  constexpr float WIDTH = 260, HEIGHT = 120, MARGIN = 12, LINE = 28;
  const auto add = [](Node& parent, Vec2 anchor, Vec2 from, Vec2 to, Colour tint) -> Node& {
    Node& node = Node::Create("part", &parent);
    node.Rectangle().SetAnchors(anchor, anchor);
    node.Rectangle().SetOffsets(from, to);
    node.Add<Image>().Tint = tint;
    return node;
  };
  if (_dialog) _dialog->Destroy();
  if (MakeDialog) {
    _dialog = MakeDialog(text, mayRefuse);
    return;
  }
  Node& shade = add(Host(), {}, {}, {}, Colour(0, 0, 0, 0.4f));
  shade.Rectangle().SetAnchors({0, 0}, {1, 1});
  shade.Add<Button>();  // keeps touches away from the page
  _dialog = shade;
  Node& sheet = add(shade, {0.5f, 0.5f}, {-WIDTH / 2, -HEIGHT / 2}, {WIDTH / 2, HEIGHT / 2}, Colour::Rgb(0xFFFDF6));
  Node& words = Node::Create("words", &sheet);
  words.Rectangle().SetAnchors({0, 0}, {1, 1});
  words.Rectangle().SetOffsets({MARGIN, LINE + 2 * MARGIN}, {-MARGIN, -MARGIN});
  AddText(words, ON_PAPER).Set(Text::Escape(text));
  const auto offer = [&](const char* name, float place, bool yes, Colour tint) {
    constexpr float HALF = 50;
    Node& button = add(sheet, {place, 0}, {-HALF, MARGIN}, {HALF, MARGIN + LINE}, tint);
    AddText(button, Colour()).Set(name);
    button.Add<Button>().Clicked.Subscribe(*this, [this, yes] {
      _dialog->Destroy();
      Page.AnswerDialog(yes);
    });
  };
  if (mayRefuse) offer("いいえ", 0.27f, false, Colour::Rgb(0xD2A46C));
  offer(mayRefuse ? "はい" : "OK", mayRefuse ? 0.73f : 0.5f, true, Colour::Rgb(0x559884));
}

// ---- Drawing

bool PageView::Format::Near(const Format& other) const {
  const float difference = std::abs(density - other.density) * float(std::max(width, height));
  return width == other.width && height == other.height && difference < 0.5f;
}

void PageView::OnLateUpdate(float) {
  if (!Page.IsOpen()) return;
  Fit();
  if (!Page.HasContent() && !_notice) Notify("よみこみちゅう…");
}

/// Adapts the page to the rectangle and the screen, once their size has stopped changing.
void PageView::Fit() {
  const Vec2 size = Host().Rectangle().Size();
  const float density = (Ui::ToScreen(Host(), {1, 0}) - Ui::ToScreen(Host(), {})).Length();
  const Format now{std::max(1, int(std::ceil(size.x))), std::max(1, int(std::ceil(size.y))),
                   density > 0 ? std::clamp(density, 0.5f, 5.f) : 1};
  const bool rests = now.Near(std::exchange(_wanted, now));
  if (now.Near(_format) || (_format.width && !rests)) return;
  _format = now;
  Page.SetSize(now.width, now.height, now.density);
}

/// Draws the frame pixel by pixel from the upper left, so that text stays sharp. While the size changes, the old frame
/// is stretched.
void PageView::Paint(Painter& painter, const Brush& brush) {
  const Box area = Host().Rectangle().Area();
  if (!painter.IsVisible(brush.World, area)) return;
  const ColourTransform shade = Shaded(brush, brush.Tint);
  const Vec2 frame = _frame->Size();
  if (frame.x <= 0 || _notice) return painter.Quad(brush.World, area, shade);
  const Affine toPixels = painter.GetView().ToPixels * brush.World;
  const auto whole = [&](Vec2 place) {
    const Vec2 pixel = toPixels(place);
    return Vec2{std::round(pixel.x), std::round(pixel.y)};
  };
  const Vec2 from = whole(area.Min()), to = whole(area.Max()), seen = to - from, over = frame - seen;
  const float unit = _format.density + 1;
  if (toPixels.X.y != 0 || over.x < 0 || over.y < 0 || over.x > unit || over.y > unit) {
    _seen.Pixels = {0, 0, frame.x, frame.y};
    return painter.Image(_seen, brush.World, area, {}, shade);
  }
  const Vec2 min = toPixels.InverseTransform(from), max = toPixels.InverseTransform(to);
  _seen.Pixels = {0, over.y, seen.x, seen.y};
  painter.Image(_seen, brush.World, {min.x, min.y, max.x - min.x, max.y - min.y}, {}, shade);
}

// ---- Touches and keys

Vec2 PageView::ToPage(const Pointer& pointer) const {
  const Box area = Host().Rectangle().Area();
  const Vec2 place = Ui::FromScreen(Host(), pointer.Position);
  return {place.x - area.x, float(_format.height) - (area.Max().y - place.y)};
}

void PageView::OnDown(const Pointer& pointer) {
  _touched = pointer.Position;
  Input::SetFocus(this);
  UpdateKeyboard();
  Page.Press(pointer.Finger, ToPage(pointer));
}
void PageView::OnUp(const Pointer& pointer) { Page.Release(pointer.Finger, ToPage(pointer)); }
void PageView::OnDrag(const Pointer& pointer) {
  if (!_dialog) Page.Move(pointer.Finger, ToPage(pointer));
}
void PageView::OnWheel(const Pointer& pointer, float notches) { Page.Wheel(ToPage(pointer), notches); }

/// Shows the keyboard while a text field has the focus. The text being composed appears where the field was touched.
void PageView::UpdateKeyboard() {
  if (Input::Focus() != this) return;
  constexpr float LINE = 12;  // height of a line of text, in units
  const float line = LINE * _format.density;
  Input::ShowKeyboard(_hasTextField);
  if (_hasTextField) Input::SetTextInputArea({_touched.x, _touched.y - line, 1, line * 2});
}

void PageView::OnKey(const InputEvent& key) {
  using enum WebPage::Key;
  static constexpr std::pair<Key, WebPage::Key> KEYS[] = {
      {Key::Enter, Enter}, {Key::Backspace, Backspace}, {Key::Delete, Delete},
      {Key::Tab, Tab},     {Key::Left, Left},           {Key::Right, Right},
      {Key::Up, Up},       {Key::Down, Down},           {Key::Home, Home},
      {Key::End, End},     {Key::PageUp, PageUp},       {Key::PageDown, PageDown}};
  if (!_composing.empty()) return;  // the input method handles these keys
  if (key.Command && key.Code == Key('v')) return Page.Type(Input::ClipboardText());
  const auto known = std::ranges::find(KEYS, key.Code, [](auto& pair) { return pair.first; });
  if (known != std::end(KEYS)) Page.Type(known->second);
}

void PageView::OnText(const std::string& typed) {
  _composing.clear();
  Page.Type(typed);
}

void PageView::OnCompose(const InputEvent& word) {
  _composing = word.Text;
  Page.Compose(word.Text);
}

void PageView::OnFocusLost(bool cancelled) {
  const std::string composed = _composing;
  cancelled || composed.empty() ? OnCompose({}) : OnText(composed);
  if (cancelled && !_hasTextField)
    Input::QueueEvent({.Action = InputEvent::Back});  // there was no keyboard that "back" could hide
}

}  // namespace Engine
