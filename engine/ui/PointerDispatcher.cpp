#include "engine/ui/PointerDispatcher.h"

#include "engine/render/Window.h"
#include "engine/ui/CanvasStack.h"

namespace Engine {

namespace {

float DragDistance() { return 10 * Screen::Dpi() / 160; }

/// Their memory stays until the end of the frame, and their destructor takes them off all lists.
using Hearers = std::vector<PointerListener*>;

struct Press {
  Pointer Now;
  bool Held = false, Over = false;
  bool TooSoon = false;          // for what it has hit, so nobody hears of it
  bool Told = false;             // in this frame
  WeakRef<const Canvas> Window;  // where it was heard last, at this time
  double Made = 0;
  Hearers Entered, Up, Click, Drag;  // who hears what comes next
  auto Lists() { return std::array{&Entered, &Up, &Click, &Drag}; }
};

/// One for each finger that there ever was. They outlive all listeners.
std::vector<Press>& All() {
  static auto& all = *new std::vector<Press>;
  return all;
}

Press* Find(int finger) {
  const auto place = std::ranges::find(All(), finger, [](auto& press) { return press.Now.Finger; });
  return place == All().end() ? nullptr : &*place;
}

const Component& ComponentOf(const PointerListener& listener) { return dynamic_cast<const Component&>(listener); }

template <class F> void Tell(const Hearers& listeners, F tell) {
  for (PointerListener* listener : listeners) {
    const Component& component = ComponentOf(*listener);
    if (component.Active()) CatchAndLog([&] { tell(*listener); }, &component);
  }
}

using Handler = void (PointerListener::*)(const Pointer&);
void Tell(const Hearers& listeners, Handler handler, Pointer now) {
  Tell(listeners, [&](PointerListener& listener) { (listener.*handler)(now); });
}

/// Disabled ones too: they hear nothing, but the event ends there.
void AddListeners(const Node& node, unsigned kinds, Hearers& found) {
  for (auto& component : node.Components()) {
    auto* const listener = dynamic_cast<PointerListener*>(component.get());
    if (listener && listener->HandledEvents() & kinds) found.push_back(listener);
  }
}

/// Those of the nearest node, from this one upwards, that wants the event.
void FindNearest(const Node* node, unsigned kind, Hearers& found) {
  found.clear();
  for (; node && found.empty(); node = node->Parent()) AddListeners(*node, kind, found);
}

const Node* HostOf(const Hearers& listeners) {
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

/// Tells whom the finger leaves and whom it reaches.
void Slide(Press& press, const Node* front) {
  static Hearers now, left, reached;  // kept for their memory
  now.clear();
  for (const Node* node = front; node; node = node->Parent()) {
    AddListeners(*node, PointerListener::Enter | PointerListener::Exit, now);
  }
  const auto pickMissing = [](const Hearers& from, const Hearers& in, Hearers& to) {
    to.clear();
    std::ranges::copy_if(from, std::back_inserter(to),
                         [&](auto* one) { return std::ranges::find(in, one) == in.end(); });
  };
  pickMissing(press.Entered, now, left);
  pickMissing(now, press.Entered, reached);
  press.Entered = now;
  Tell(left, &PointerListener::OnExit, press.Now);
  Tell(reached, &PointerListener::OnEnter, press.Now);
}

/// The second of two quick clicks isn't for what lay below the window that the first one has closed.
bool IsSecondClick(const Press& first, const Node& front, Vec2 at, double made) {
  if (!first.Window || first.Window.Get() == front.FindUpwards<Canvas>()) return false;
  return made - first.Made < PointerDispatcher::DOUBLE_CLICK &&
         (at - first.Now.PressPosition).Length() < DragDistance();
}

void BeginDrag(Press& press) {
  press.Now.Dragging = true;
  const Node* const owner = HostOf(press.Drag);
  if (HostOf(press.Click) != owner) press.Click.clear();
  if (HostOf(press.Up) != owner) {
    Tell(press.Up, &PointerListener::OnUp, press.Now);
    press.Up.clear();
  }
  Tell(press.Drag, &PointerListener::OnBeginDrag, press.Now);
}

void Finish(Press& press, bool click, bool dragged) {
  press.Held = false;
  press.Told = true;
  Tell(press.Up, &PointerListener::OnUp, press.Now);
  if (click) Tell(press.Click, &PointerListener::OnClick, press.Now);
  if (dragged) Tell(press.Drag, &PointerListener::OnEndDrag, press.Now);
  Slide(press, nullptr);
  for (Hearers* list : press.Lists()) list->clear();
}

}  // namespace

PointerListener::~PointerListener() {
  for (auto& press : All()) {
    for (Hearers* list : press.Lists()) std::erase(*list, this);
  }
}

static std::optional<double> moment;
double PointerDispatcher::EventTime() { return moment.value_or(World::Now()); }

void PointerDispatcher::Begin(int finger, Vec2 at, double made) {
  Press* known = Find(finger);
  Press& press = known ? *known : All().emplace_back();
  const Node* const front = FrontAt(at);
  moment = made;
  press.TooSoon = front && (front->FindUpwards<Canvas>()->IsInputBlocked() || IsSecondClick(press, *front, at, made));
  moment.reset();
  press.Now = {finger, at, at, false};
  press.Held = press.Told = true;
  press.Over = front;
  if (press.TooSoon) return;
  press.Window = front ? front->FindUpwards<Canvas>() : nullptr;
  press.Made = made;
  static Hearers down;
  FindNearest(front, PointerListener::Down, down);
  FindNearest(front, PointerListener::Up, press.Up);
  FindNearest(front, PointerListener::Click, press.Click);
  FindNearest(front, PointerListener::Drag, press.Drag);
  Slide(press, front);
  bool isCatch = false;
  Tell(press.Drag, [&](PointerListener& listener) { isCatch |= listener.OnPotentialDrag(press.Now); });
  if (isCatch) {
    if (HostOf(press.Up) != HostOf(press.Drag)) press.Up.clear();
    return BeginDrag(press);
  }
  Tell(down, &PointerListener::OnDown, press.Now);
}

void PointerDispatcher::Move(int finger, Vec2 at) {
  Press* const press = Find(finger);
  if (!press || !press->Held) return;
  press->Told = true;
  press->Now.Position = at;
  const Node* const front = FrontAt(at);
  press->Over = front;
  if (press->TooSoon) return;
  Slide(*press, front);
  if (!press->Now.Dragging) {
    if (press->Drag.empty() || (at - press->Now.PressPosition).Length() < DragDistance()) return;
    BeginDrag(*press);
  }
  Tell(press->Drag, &PointerListener::OnDrag, press->Now);
}

void PointerDispatcher::End(int finger, Vec2 at) {
  Press* const press = Find(finger);
  if (!press || !press->Held) return;
  if (at != press->Now.Position) Move(finger, at);
  static Hearers here;
  FindNearest(FrontAt(at), PointerListener::Click, here);
  Finish(*press, HostOf(here) == HostOf(press->Click), press->Now.Dragging);
}

void PointerDispatcher::Cancel(int finger) {
  Press* const press = Find(finger);
  if (!press || !press->Held) return;
  Finish(*press, false, std::exchange(press->Now.Dragging, true));
}

bool PointerDispatcher::Wheel(Vec2 at, float notches) {
  const Node* const front = FrontAt(at);
  if (!front) return false;
  static Hearers listeners;
  FindNearest(front, PointerListener::Wheel, listeners);
  const Pointer now{0, at, at, false};
  Tell(listeners, [&](PointerListener& listener) { listener.OnWheel(now, notches); });
  return true;
}

void PointerDispatcher::Refresh() {
  for (Press& press : All()) {
    for (Hearers* list : press.Lists()) {
      std::erase_if(*list, [](auto* listener) { return !ComponentOf(*listener).Active(); });
    }
    if (std::exchange(press.Told, false)) continue;
    const Node* const front = press.Held ? FrontAt(press.Now.Position) : nullptr;
    press.Over = front;
    if (press.Held && !press.TooSoon) Slide(press, front);
  }
}

bool PointerDispatcher::IsOverUi(int finger) {
  const Press* const press = Find(finger);
  return press && press->Over;
}

}  // namespace Engine
