#include "game/client/Player.h"

#include <thread>

#include "engine/base/Format.h"
#include "engine/data/Resources.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Input.h"
#include "engine/ui/PointerDispatcher.h"
#include "engine/ui/Ui.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/client/Prepare.h"
#include "game/client/TouchTarget.h"
#include "game/framework/IPresenter.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRText.h"
#include "sandbox/PlainClient.h"
#include "sandbox/Program.h"

namespace Halvo {
namespace {

const std::string NOTHING = "nothing";

std::string NameOf(const Node& node) {
  const Node* const above = node.Parent();
  return node.GetScene().Name + "/" + (above ? above->Name + "/" : "") + node.Name;
}

bool IsOnScreen(Vec2 at) {
  const Vec2 screen = Screen::Size();
  return at.x >= 0 && at.y >= 0 && at.x < screen.x && at.y < screen.y;
}

/// Returns where a touch would reach the node, or none if it is covered, disabled or off the screen.
std::optional<Vec2> TouchPosition(const Node& node) {
  const Node* const target = FindTouchTarget(&node);
  if (!target || !node.RectangleOrNull()) return std::nullopt;
  const auto* const button = target->Get<InteractiveUIComponent>();
  if (button && !button->Enabled()) return std::nullopt;
  const Vec2 at = Ui::ToScreen(node, node.RectangleOrNull()->Area().Centre());
  if (!IsOnScreen(at)) return std::nullopt;
  const auto touched = Ui::GraphicsAt(at);
  return !touched.empty() && FindTouchTarget(touched.front()) == target ? std::optional(at) : std::nullopt;
}

/// Returns where a touch on this text would reach a button that covers the whole card, or none.
std::optional<Vec2> TouchPositionOnCard(const Node& words) {
  if (!words.Get<YRText>()) return std::nullopt;
  const Vec2 at = Ui::ToScreen(words, words.RectangleOrNull()->Area().Centre());
  const auto touched = IsOnScreen(at) ? Ui::GraphicsAt(at) : std::vector<Node*>();
  const Node* const button = touched.empty() ? nullptr : FindTouchTarget(touched.front());
  const Node *const card = words.Parent(), *const outer = card->Parent();
  return button && (button->Parent() == card || button->Parent() == outer) ? std::optional(at) : std::nullopt;
}

/// Returns where a touch would reach the node, or its first descendant that handles touches.
std::optional<Vec2> TouchPositionIn(const Node& node) {
  std::optional<Vec2> found = FindTouchTarget(&node) == &node ? TouchPosition(node) : std::nullopt;
  for (const Node* child = node.FirstChild(); child && !found; child = child->NextSibling()) {
    if (child->Active()) found = TouchPositionIn(*child);
  }
  return found;
}

/// Calls `accept` for each active node that the name denotes, until it returns true.
void FindNode(const std::string& name, const std::function<bool(const Node&)>& accept) {
  const auto path = Strings::Split(name, '/');
  const auto fits = [&](const Node* node) {
    const auto* const words = node->Get<YRText>();
    if (node->Name != path.back() && !(words && words->Text() == path.back())) return false;
    const std::string& scene = node->GetScene().Name;
    for (size_t i = path.size() - 1; i-- > 0;) {
      do node = node->Parent();
      while (node && node->Name != path[i]);
      if (!node) return i == 0 && scene == path[0];
    }
    return true;
  };
  const std::function<bool(const Node&)> search = [&](const Node& node) {
    if (!node.Active() || node.IsTemplate()) return false;
    const auto* const text = node.Get<YRText>();
    if ((fits(&node) || (text && text->Text() == name)) && accept(node)) return true;
    for (const Node* child = node.FirstChild(); child; child = child->NextSibling()) {
      if (search(*child)) return true;
    }
    return false;
  };
  for (auto& scene : World::AllScenes()) {
    if (search(scene->Top())) return;
  }
}

std::optional<Vec3> CellOf(const std::string& name) {
  const auto cell = Strings::Split(name, '_');
  if (cell.size() != 2) return std::nullopt;
  const auto x = ParseNumber<float>(cell[0]), y = ParseNumber<float>(cell[1]);
  return x && y ? std::optional(Vec3(*x, *y)) : std::nullopt;
}

std::optional<Vec2> FindControl(const std::string& name) {
  std::optional<Vec2> found;
  FindNode(name, [&](const Node& node) {
    found = TouchPositionIn(node);
    if (!found) found = TouchPosition(node);  // the name may be the text on a button
    if (!found) found = TouchPositionOnCard(node);
    return found.has_value();
  });
  return found;
}

/// Returns where a touch would reach a cell, avatar or piece of furniture in the current area.
std::optional<Vec2> FindInArea(const std::string& code) {
  const AreaBehaviour* const area = AreaBehaviour::Instance();
  if (!area || !area->Active()) return std::nullopt;
  const auto reach = [&](Vec3 point) {
    const Vec2 at = area->MainCamera().ToScreen(point).Flat();
    return IsOnScreen(at) && Ui::GraphicsAt(at).empty() ? std::optional(at) : std::nullopt;
  };
  if (const auto cell = CellOf(code)) {
    for (const float dy : {0.f, 10.f, 20.f, 30.f, -10.f}) {
      for (const float dx : {0.f, -20.f, 20.f}) {  // positions at which no plant in front covers the cell
        const Vec3 point = area->Grid().CoordToPosition(*cell) + Vec3(dx, dy);
        if (area->Gestures.ToCellCoord(point) != *cell) continue;
        if (const auto at = reach(point)) return at;
      }
    }
    return std::nullopt;
  }
  const auto touch = [&](const Node& node) -> std::optional<Vec2> {
    // The origin of furniture is its rear corner.
    for (const float dy : {10, 20, 30, 40, 60, 80, -10, -20, -40, -60, -80}) {
      for (const float dx : {0, -20, 20, -50, 50}) {
        const Vec3 point = node.WorldPosition() + Vec3(dx, dy);
        const auto shapes = Ui::ShapesAt(point.Flat());
        if (shapes.empty() || !shapes.front()->IsIn(node)) continue;
        if (const auto at = reach(point)) return at;
      }
    }
    return std::nullopt;
  };
  for (auto* const person : area->ObjectsLayer().FindAllInSubtree<AreaAvatarView>(false)) {
    if (person->Code() != code) continue;
    if (const auto at = touch(person->Host())) return at;
  }
  for (auto* const piece : area->ObjectsLayer().FindAllInSubtree<FurnitureBehaviour>(false)) {
    if (piece->Code() != code) continue;
    if (const auto at = touch(piece->Host())) return at;
  }
  return std::nullopt;
}

void PressAt(Vec2 at) {
  for (const auto what : {InputEvent::Press, InputEvent::Release}) {
    Input::QueueEvent({.Action = what, .Position = at});
    for (int i = 0; i < 3; ++i) Player::RunFrame();
  }
}

}  // namespace

// ---- time

void Player::RunFrame() {
  constexpr std::chrono::milliseconds MIN(2);
  const auto next = std::chrono::steady_clock::now() + MIN;
  StepWorld();
  std::this_thread::sleep_until(next);
}

void Player::Wait(double seconds) {
  for (const double end = World::Now() + seconds; World::Now() < end;) RunFrame();
}

void Player::WaitUntil(const std::function<bool()>& done, const std::string& what) {
  using Time = std::chrono::steady_clock;
  for (const auto start = Time::now(); !done(); RunFrame()) {
    if (Time::now() - start > Timeout) {
      throw std::runtime_error("timed out waiting for " + what + ". Can be touched: " + ListTouchable());
    }
  }
}

// ---- seeing and touching

bool Player::IsVisible(const std::string& name) {
  bool isSeen = false;
  FindNode(name, [&](const Node& node) {
    const AnchoredRect* const place = node.RectangleOrNull();
    return isSeen = place && IsOnScreen(Ui::ToScreen(node, place->Area().Centre()));
  });
  return isSeen || FindInArea(name);
}

void Player::WaitForGarden() {
  const auto isFree = [] {  // no screen lock covers these buttons
    return (IsTouchable("gardenmenu_menu") || IsTouchable("gardenmenu_home")) && IsTouchable("メニュー") &&
           IsTouchable("newsIcon") && IsTouchable("SelfUserThumbnail");
  };
  WaitUntil(isFree, "the garden with all tools");
}

void Player::WaitForVisible(const std::string& name) {
  WaitUntil([&] { return IsVisible(name); }, name);
}

std::string Player::Read(const std::string& name) {
  std::string words;
  FindNode(name, [&](const Node& node) { return TouchPositionIn(node) && !(words = Ui::VisibleText(node)).empty(); });
  if (words.empty()) FindNode(name, [&](const Node& node) { return !(words = Ui::VisibleText(node)).empty(); });
  return words;
}

void Player::WaitForText(const std::string& name, const std::string& text) {
  WaitUntil([&] { return Read(name) == text; }, name + " to show " + text);
}

Vec2 Player::AwaitStill(const std::string& name) {
  std::optional<Vec2> at;
  WaitUntil(
      [&] {
        const auto before = std::exchange(at, Find(name));
        return at && at == before && PointerDispatcher::MayClick(*at);
      },
      name);
  return *at;
}

void Player::Touch(const std::string& name) {
  const Vec2 at = AwaitStill(name);
  InputLog.push_back("touch " + name);
  PressAt(at);
}

static void Slide(Vec2 from, Vec2 to) {
  constexpr int STEPS = 12;
  Input::QueueEvent({.Action = InputEvent::Press, .Position = from});
  for (int i = 1; i <= STEPS; ++i) {
    Player::RunFrame();
    Input::QueueEvent({.Action = InputEvent::Move, .Position = from + (to - from) * (float(i) / STEPS)});
  }
  Player::RunFrame();
  Input::QueueEvent({.Action = InputEvent::Release, .Position = to});
  Player::RunFrame();
}

void Player::Drag(const std::string& name, Vec2 distance) {
  const Vec2 from = AwaitStill(name);
  InputLog.push_back("drag " + name);
  Slide(from, from + distance * Screen::Size().y);
}

void Player::DragTo(const std::string& name, const std::string& to) {
  const Vec2 end = AwaitStill(to), from = AwaitStill(name);
  InputLog.push_back("drag " + name);
  Slide(from, end);
}

void Player::Type(const std::string& text) {
  WaitUntil([] { return Input::Focus(); }, "a focused text field");
  InputLog.push_back("type " + text);
  Input::QueueEvent({.Action = InputEvent::Type, .Text = text});
  RunFrame();
}

void Player::Press(Key key) {
  InputLog.push_back("press a key");
  for (const auto what : {InputEvent::KeyDown, InputEvent::KeyUp}) Input::QueueEvent({.Action = what, .Code = key});
  RunFrame();
}

void Player::GoBack() {
  // A screen that is still opening can't be closed.
  WaitUntil([] { return ListTouchable() != NOTHING; }, "anything that can be touched");
  InputLog.push_back("go back");
  Input::QueueEvent({.Action = InputEvent::Back});
  RunFrame();
}

std::string Player::ListTouchable() {
  std::string all;
  for (auto& scene : World::AllScenes()) {
    for (auto* const listener : scene->Top().FindAllInSubtree<PointerListener>(false)) {
      const auto* const part = dynamic_cast<const Component*>(listener);
      if (!part || !TouchPosition(part->Host())) continue;
      all += (all.empty() ? "" : ", ") + NameOf(part->Host());
      if (const std::string words = Ui::VisibleText(part->Host()); !words.empty()) all += " \"" + words + "\"";
    }
  }
  return all.empty() ? NOTHING : all;
}

std::optional<Vec2> Player::Find(const std::string& name) {
  if (const auto control = FindControl(name)) return control;
  const AreaBehaviour* const area = AreaBehaviour::Instance();
  const bool isLocked = area && (area->Gestures.IsQuestmotionLocked() || area->Gestures.IsWaitingMotionLocked());
  return isLocked ? std::nullopt : FindInArea(name);  // touches are locked during a celebration
}

// ---- state of the game

bool Player::IsOpen(std::string_view scene) {
  return std::ranges::any_of(World::AllScenes(), [&](auto& one) { return one->Name == scene; });
}

bool Player::IsInArea(std::string_view who) {
  const auto all = AreaBehaviour::Instance()->ObjectsLayer().FindAllInSubtree<AreaAvatarView>(false);
  return std::ranges::any_of(all, [&](auto* one) { return one->Code() == who; });
}

static const PlantBehaviour* FindPlant(const std::string& cell) {
  return AreaBehaviour::Instance()->Garden().GetObjectByCoord<PlantBehaviour>(CellOf(cell).value());
}

std::string Player::PlantAt(const std::string& cell) {
  const auto* const plant = FindPlant(cell);
  return plant ? plant->Code() : "";
}

bool Player::IsRipe(const std::string& cell) {
  const auto* const plant = FindPlant(cell);
  return plant && plant->GrowthLevel() == AreaConstant::PlantMaxLevel;
}

std::string Player::FurnitureAt(const std::string& cell) {
  const auto* const piece =
      AreaBehaviour::Instance()->Garden().GetObjectByCoord<FurnitureBehaviour>(CellOf(cell).value());
  return piece ? piece->Code() + " " + std::to_string(int(piece->Direction())) : "";
}

// ---- game and server

struct GameWithServer::Friend {
  boost::asio::io_context Io;
  Sandbox::PlainClient Client;
  explicit Friend(const std::string& settings) : Client(Io, settings) { Client.LogIn("みはり"); }
};

GameWithServer::GameWithServer(std::string folder)
    : _folder(std::move(folder)),
      _server(std::make_unique<Sandbox::Program>(
          SANDBOX, _folder + "/server", std::vector<std::string>{"--content", HOST, "--hurry", "20", "--faults"})) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Log::SetLevel(LogLevel::Warning);
  _log = Log::Listen([this](const LogEntry& entry) {
    const std::lock_guard guard(_lock);
    if (entry.Level == LogLevel::Error) _errors.emplace_back(entry.Text);
  });
  Screen::SetSize({1136, 640});
  PrepareGame({.Root = _folder + "/phone", .Packaged = Resources::Root(), .Memory = 6000, .Space = 20000},
              _server->Settings());
  Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Main"); });
}
GameWithServer::~GameWithServer() { World::Close(); }

void GameWithServer::Post(const std::string& path, const std::string& json) const {
  boost::asio::io_context io;
  Sandbox::PlainClient(io, _server->Settings()).Post(path, json);
}

void GameWithServer::PauseServer() const { _server->Pause(); }
void GameWithServer::ResumeServer() const { _server->Resume(); }

JsonRef GameWithServer::AskAsFriend(const std::string& command, const std::string& arguments) {
  if (!_friend) _friend = std::make_unique<Friend>(_server->Settings());
  return _friend->Client.Ask(command, arguments);
}

std::vector<std::string> GameWithServer::TakeErrors() {
  const std::lock_guard guard(_lock);
  return std::exchange(_errors, {});
}

}  // namespace Halvo
