#include "engine/ui/PointerDispatcher.h"

#include "engine/render/Window.h"
#include "engine/ui/CanvasStack.h"
#include "engine/ui/Ui.h"

namespace Engine {

namespace {

float DragDistance() { return 10 * Screen::Dpi() / 160; }

/// Raw pointers are safe here: listeners are only freed at the end of a frame, and are removed from all lists then.
using ListenerPointers = std::vector<PointerListener*>;

struct Press {
  Pointer Now;
  bool IsDown = false, Over = false;
  bool IsBeside = false;   // whether the press began outside of all graphics
  bool Clicks = true;      // whether the press may be a click, see MayClick()
  bool Slides = true;      // whether the press sends Enter and Exit to what it touches
  bool IsRepeat = false;   // whether the press quickly repeats the last click at the same place
  bool IsHandled = false;  // whether an event of this frame has been handled
  double Made = 0;
  ListenerPointers Entered, Up, Click, Drag;  // listeners for the next events of this kind
  auto Lists() { return std::array{&Entered, &Up, &Click, &Drag}; }
};

/// One press for each finger number. Never destroyed, since listeners may outlive static variables.
std::vector<Press>& All() {
  static auto& all = *new std::vector<Press>;
  return all;
}

Press* Find(int finger) {
  const auto place = std::ranges::find(All(), finger, [](auto& press) { return press.Now.Finger; });
  return place == All().end() ? nullptr : &*place;
}

const Component& ComponentOf(const PointerListener& listener) { return dynamic_cast<const Component&>(listener); }

template <class F> void Notify(const ListenerPointers& listeners, F tell) {
  for (PointerListener* listener : listeners) {
    const Component& component = ComponentOf(*listener);
    if (component.Active()) CatchAndLog([&] { tell(*listener); }, &component);
  }
}

using Handler = void (PointerListener::*)(const Pointer&);
void Notify(const ListenerPointers& listeners, Handler handler, Pointer now) {
  Notify(listeners, [&](PointerListener& listener) { (listener.*handler)(now); });
}

/// Returns the component as a listener, or null if it handles none of these events.
PointerListener* ListenerFor(Component& component, unsigned kinds) {
  auto* const listener = dynamic_cast<PointerListener*>(&component);
  return listener && listener->HandledEvents() & kinds ? listener : nullptr;
}

/// Adds disabled listeners, too: they get no events, but the event doesn't go on to their ancestors.
void AddListeners(const Node& node, unsigned kinds, ListenerPointers& found) {
  for (auto& component : node.Components()) {
    if (auto* const listener = ListenerFor(*component, kinds)) found.push_back(listener);
  }
}

/// Finds the listeners of the nearest node, from this one upwards, that handles this kind of event.
void FindNearest(const Node* node, unsigned kind, ListenerPointers& found) {
  found.clear();
  for (; node && found.empty(); node = node->Parent()) AddListeners(*node, kind, found);
}

const Node* HostOf(const ListenerPointers& listeners) {
  return listeners.empty() ? nullptr : &ComponentOf(*listeners.front()).Host();
}

const Node* FrontAt(Vec2 screen) {
  const Node* front = nullptr;
  CanvasStack::Instance().Search(screen, [&](const Graphic& graphic) {
    front = &graphic.Host();
    return false;
  });
  return front;
}

/// Sends Exit to the listeners that the finger leaves, and Enter to those that it reaches.
void Slide(Press& press, const Node* front) {
  static ListenerPointers now, exited, entered;  // static to keep their memory
  now.clear();
  for (const Node* node = front; node; node = node->Parent()) {
    AddListeners(*node, PointerListener::Enter | PointerListener::Exit, now);
  }
  const auto pickMissing = [](const ListenerPointers& from, const ListenerPointers& in, ListenerPointers& to) {
    to.clear();
    std::ranges::copy_if(from, std::back_inserter(to),
                         [&](auto* one) { return std::ranges::find(in, one) == in.end(); });
  };
  pickMissing(press.Entered, now, exited);
  pickMissing(now, press.Entered, entered);
  press.Entered = now;
  Notify(exited, &PointerListener::OnExit, press.Now);
  Notify(entered, &PointerListener::OnEnter, press.Now);
}

/// The last click. Many players click everything twice, and the second click would hit what the first one has opened
/// there. So quick presses at the same place only count if they hit what the last click has hit.
struct LastClick {
  struct Level {
    WeakRef<const Node> Clicked;
    std::string Words;
  };
  double Time = -1e30;  // time of the click, or of the last quick press after it
  Vec2 At;
  std::vector<Level> Path;  // from the clicked node up to its canvas; empty for a click outside of all graphics

  bool IsRepeated(Vec2 at, double made) const {
    return made - Time < PointerDispatcher::DOUBLE_CLICK && (at - At).Length() < 2 * DragDistance();
  }

  void Set(const Press& press, const Node* clicked) {
    Time = World::Now();
    At = press.Now.PressPosition;
    Path.clear();
    for (; clicked; clicked = clicked->Get<Canvas>() ? nullptr : clicked->Parent()) {
      Path.push_back({*clicked, Ui::VisibleText(*clicked)});
    }
  }

  /// Returns whether `node` is the clicked one or its replacement, since a click often rebuilds the rows of a list. A
  /// replacement must show the same words as the destroyed nodes.
  bool WasFor(const Node* node) const {
    if (Path.empty() || !node) return Path.empty() && !node;
    bool hasWords = true;
    for (auto& [clicked, words] : Path) {
      if (!node) return false;
      if (clicked.Get() == node) return hasWords;
      if (clicked || words != Ui::VisibleText(*node)) return false;
      hasWords = !words.empty();
      node = node->Parent();
    }
    return false;
  }
} lastClick;

bool HasListener(const Node& node, unsigned kinds) {
  return std::ranges::any_of(node.Components(), [=](auto& component) { return ListenerFor(*component, kinds); });
}

/// Returns whether a press at this point may click what lies there; otherwise it can only begin a drag or stop a
/// movement. False on a canvas that has only just opened, and for quick repetitions of a click on something else.
bool MayClick(const Node* front, Vec2 at, double made) {
  if (front && front->FindUpwards<Canvas>()->IsInputBlocked(made)) return false;
  if (!lastClick.IsRepeated(at, made)) return true;
  const Node* target = front;
  while (target && !HasListener(*target, PointerListener::Click)) target = target->Parent();
  return (front && !target) || lastClick.WasFor(target);
}

bool WantsOneClick(const PointerListener* listener) { return listener->HandledEvents() & PointerListener::Once; }

void BeginDrag(Press& press) {
  press.Now.Dragging = true;
  const Node* const owner = HostOf(press.Drag);
  if (HostOf(press.Click) != owner) press.Click.clear();
  if (HostOf(press.Up) != owner) {
    Notify(press.Up, &PointerListener::OnUp, press.Now);
    press.Up.clear();
  }
  Notify(press.Drag, &PointerListener::OnBeginDrag, press.Now);
}

void Finish(Press& press, bool click, bool dragged) {
  press.IsDown = false;
  press.IsHandled = true;
  Notify(press.Up, &PointerListener::OnUp, press.Now);
  if (click && !press.Click.empty()) {
    lastClick.Set(press, HostOf(press.Click));
    if (press.IsRepeat) std::erase_if(press.Click, WantsOneClick);
    Notify(press.Click, &PointerListener::OnClick, press.Now);
  }
  if (dragged) Notify(press.Drag, &PointerListener::OnEndDrag, press.Now);
  Slide(press, nullptr);
  for (ListenerPointers* list : press.Lists()) list->clear();
}

}  // namespace

PointerListener::~PointerListener() {
  for (auto& press : All()) {
    for (ListenerPointers* list : press.Lists()) std::erase(*list, this);
  }
}

bool PointerDispatcher::Begin(int finger, Vec2 at, double made) {
  Press* known = Find(finger);
  Press& press = known ? *known : All().emplace_back();
  const Node* const front = FrontAt(at);
  press.IsRepeat = lastClick.IsRepeated(at, made);
  press.Now = {finger, at, at, false};
  press.IsDown = press.IsHandled = true;
  press.Over = front;
  press.Made = made;
  press.IsBeside = !front;
  press.Clicks = press.Slides = Engine::MayClick(front, at, made);
  FindNearest(front, PointerListener::Drag, press.Drag);
  static ListenerPointers down;
  down.clear();
  if (press.Clicks) {
    FindNearest(front, PointerListener::Down, down);
    FindNearest(front, PointerListener::Up, press.Up);
    FindNearest(front, PointerListener::Click, press.Click);
    Slide(press, front);
  } else if (press.IsRepeat) {
    lastClick.Time = made;
  }
  bool isCatch = false;
  Notify(press.Drag, [&](PointerListener& listener) { isCatch |= listener.OnPotentialDrag(press.Now); });
  if (isCatch) {
    if (HostOf(press.Up) != HostOf(press.Drag)) press.Up.clear();
    BeginDrag(press);
  } else {
    Notify(down, &PointerListener::OnDown, press.Now);
  }
  return press.IsRepeat;
}

void PointerDispatcher::Move(int finger, Vec2 at) {
  Press* const press = Find(finger);
  if (!press || !press->IsDown) return;
  press->IsHandled = true;
  press->Now.Position = at;
  const Node* const front = FrontAt(at);
  press->Over = front;
  const bool isFar = (at - press->Now.PressPosition).Length() >= DragDistance();
  press->Slides |= isFar;
  if (press->Slides) Slide(*press, front);
  if (!press->Now.Dragging) {
    if (press->Drag.empty() || !isFar) return;
    BeginDrag(*press);
  }
  Notify(press->Drag, &PointerListener::OnDrag, press->Now);
}

void PointerDispatcher::End(int finger, Vec2 at) {
  Press* const press = Find(finger);
  if (!press || !press->IsDown) return;
  if (at != press->Now.Position) Move(finger, at);
  const Canvas* const canvas = press->Click.empty() ? nullptr : HostOf(press->Click)->FindUpwards<Canvas>();
  if (canvas && canvas->IsInputBlocked(press->Made)) return Cancel(finger);  // the window shows something else by now
  const bool isTap = press->Clicks && (at - press->Now.PressPosition).Length() < DragDistance();
  if (press->IsBeside && isTap) lastClick.Set(*press, nullptr);
  static ListenerPointers here;
  FindNearest(FrontAt(at), PointerListener::Click, here);
  Finish(*press, HostOf(here) == HostOf(press->Click), press->Now.Dragging);
}

void PointerDispatcher::Cancel(int finger) {
  Press* const press = Find(finger);
  if (!press || !press->IsDown) return;
  Finish(*press, false, std::exchange(press->Now.Dragging, true));
}

bool PointerDispatcher::Wheel(Vec2 at, float notches) {
  const Node* const front = FrontAt(at);
  if (!front) return false;
  static ListenerPointers listeners;
  FindNearest(front, PointerListener::Wheel, listeners);
  const Pointer now{0, at, at, false};
  Notify(listeners, [&](PointerListener& listener) { listener.OnWheel(now, notches); });
  return true;
}

void PointerDispatcher::Refresh() {
  for (Press& press : All()) {
    for (ListenerPointers* list : press.Lists()) {
      std::erase_if(*list, [](auto* listener) { return !ComponentOf(*listener).Active(); });
    }
    if (std::exchange(press.IsHandled, false)) continue;
    const Node* const front = press.IsDown ? FrontAt(press.Now.Position) : nullptr;
    press.Over = front;
    if (press.IsDown && press.Slides) Slide(press, front);
  }
}

bool PointerDispatcher::MayClick(int finger) {
  const Press* const press = Find(finger);
  return !press || press->Clicks;
}

bool PointerDispatcher::IsRepeat(int finger) {
  const Press* const press = Find(finger);
  return press && press->IsRepeat;
}

bool PointerDispatcher::MayClick(Vec2 at) {
  const double now = World::Now();
  const Node* const front = FrontAt(at);
  if (!Engine::MayClick(front, at, now)) return false;
  if (!lastClick.IsRepeated(at, now)) return true;
  static ListenerPointers here;
  FindNearest(front, PointerListener::Click, here);
  return front && std::ranges::none_of(here, WantsOneClick);
}

bool PointerDispatcher::IsOverUi(int finger) {
  const Press* const press = Find(finger);
  return press && press->Over;
}

}  // namespace Engine
