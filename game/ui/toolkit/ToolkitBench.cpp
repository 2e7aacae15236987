// Compares a window with many controls from templates to one with the same nodes and engine components, made in code.
#include "engine/data/Resources.h"
#include "engine/render/DrawList.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/YRFixedItemHScrollView.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int BUTTONS = 100, TEXTS = 200, IMAGES = 100;
constexpr float FRAME = 1 / 30.f;

class Screen {
 public:
  Screen() {
    _canvas.Add<Canvas>();
    Node& eye = Node::Create("eye", &_canvas);
    _camera = &eye.Add<Camera>();
    _camera->HalfHeight = 640;
    Frame();
  }
  ~Screen() {
    _canvas.Destroy();
    World::Step(FRAME);
  }

  void Frame() {
    World::Step(FRAME);
    _painter.Clear();
    DrawList::Paint(*_camera, nullptr, Engine::Screen::Size(), _painter);
  }

  void ChangeGround() {
    _camera->ClearColour = Colour(0, 0, _camera->ClearColour && _camera->ClearColour->b > 0 ? 0.f : 1.f);
  }
  size_t Corners() const { return _painter.Vertices().size(); }

  Node& Window() {
    Node& window = Node::Create("window", &_canvas);
    window.Rectangle().SetAnchors({0, 0}, {1, 1});
    window.Rectangle().SetOffsets({}, {});
    return window;
  }
  static Vec2 Place(int i) { return {float(i % 20) * 28, float(i / 20) * -16}; }

  Node& FromTemplates() {
    Node& window = Window();
    auto& factory = UIComponentFactory::Instance();
    const auto put = [&](BaseUIComponent& element, int i) {
      element.Host().SetParent(&window);
      element.SetPosition(Place(i));
    };
    for (int i = 0; i < BUTTONS; ++i) put(factory.CreateThickButton("うえる", 60, 30, "green", 12), i);
    for (int i = 0; i < TEXTS; ++i) {
      auto& text = factory.CreateText(60, 16, 12, UIConstant::FontNameHiragino, 0x99784C, 1, 1);
      put(text.SetText("トマト"), i);
    }
    for (int i = 0; i < IMAGES; ++i) put(factory.CreateImage(30, 30, 0xFFFFFF, 1).SetImage(_coin), i);
    return window;
  }

  /// Creates the same nodes and components without the toolkit.
  Node& InCode() {
    Node& window = Window();
    for (int i = 0; i < BUTTONS; ++i) {
      Node& button = Bare(window, {60, 30}, Place(i));
      AddImage(button, _shadow, 0xFFFFFF);
      Node& base = AddImage(button, _base, 0x3F9C7C);
      AddImage(base, _face, 0x78DBAD);
      AddImage(base, _face, 0x4A3020).SetActive(false);
      AddImage(base, _glint, 0xFFFFFF);
      AddText(Bare(base, {52, 22}, {4, -2}), "うえる", 0xFFFFFF);
    }
    for (int i = 0; i < TEXTS; ++i) AddText(Bare(window, {60, 16}, Place(i)), "トマト", 0x99784C);
    for (int i = 0; i < IMAGES; ++i) Bare(window, {30, 30}, Place(i)).Add<Image>().Picture = _coin;
    return window;
  }

 private:
  static Node& Prepare() {
    static const bool READY = [] {
      RegisterRenderTypes(ComponentRegistry::Instance());
      RegisterUiTypes(ComponentRegistry::Instance());
      RegisterMotionTypes(ComponentRegistry::Instance());
      return true;
    }();
    (void)READY;
    return Node::Create("canvas");
  }
  static SpriteRef Find(const char* name) { return Resources::Get<Sprite>(name); }

  static Node& Bare(Node& parent, Vec2 size, Vec2 place) {
    Node& node = Node::Create("", &parent);
    node.Layer = 5;
    node.Rectangle().SetSizeDelta(size);
    node.Rectangle().SetPosition(place);
    return node;
  }
  static Node& AddImage(Node& parent, const SpriteRef& sprite, uint32_t colour) {
    Node& node = Bare(parent, {}, {});
    node.Rectangle().SetAnchors({0, 0}, {1, 1});
    auto& image = node.Add<Image>();
    image.Picture = sprite;
    image.Draw.Mode = Fill::Sliced;
    image.Tint = Colour::Rgb(colour);
    return node;
  }
  static void AddText(Node& node, const char* words, uint32_t colour) {
    auto& text = node.Add<Text>();
    text.SetFont(UIConstant::FontNameHiragino);
    text.Set(words);
    text.FontSize = 12;
    text.Tint = Colour::Rgb(colour);
  }

  Node& _canvas = Prepare();
  Camera* _camera;
  Painter _painter;
  SpriteRef _shadow = Find("ui/btn-shadow"), _base = Find("ui/btn-base"), _face = Find("ui/btn-face"),
            _glint = Find("ui/btn-glint"), _coin = Find("ui/coin");
};

const Bench::Row WINDOW("toolkit-window", 2, [] {
  Screen screen;
  const auto close = [](Node& window) {
    window.DestroyNow();
    World::Step(FRAME);  // frees the memory; otherwise each turn would wait for new pages from the operating system
  };
  return Bench::Compare([&] { close(screen.FromTemplates()); }, [&] { close(screen.InCode()); });
});

const Bench::Row STILL("toolkit-window-allocations", 0, [] {
  Screen screen;
  screen.FromTemplates();
  for (int i = 0; i < 5; ++i) screen.Frame();
  return Bench::Result{double(Bench::Allocations([&] {
                         for (int i = 0; i < 10; ++i) screen.Frame();
                       })),
                       0};
});

// ---- a long list

struct Plant final : Record {
  std::string Name;
  SpriteRef Picture;
};

class Cell final : public BaseUIComponent, public IYRFixedContentScrollItem {
 public:
  BaseUIComponent& Element() override { return *this; }
  void UpdateData(const DataRef& data) override {
    _plant = std::static_pointer_cast<const Plant>(data);
    _thumbnail->SetImage(_plant->Picture);
    _name->SetText(_plant->Name);
  }
  std::string Code() const override { return _plant->Name; }
  bool IsUpdated() const override { return _plant != nullptr; }
  void OnWake() override {
    auto& factory = UIComponentFactory::Instance();
    SetSize(54, 70);
    _thumbnail = factory.CreateItemThumbnail(54, 46, false);
    _thumbnail->AddTo(*this);
    _name =
        factory.CreateText(54, 14, 10, UIConstant::FontNameHiragino, 0x99784C, 1, 1).SetAlignment(TextAnchor::Middle);
    _name->AddTo(*this);
    _name->SetPosition(0, -56);
  }

 private:
  std::shared_ptr<const Plant> _plant;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRText> _name;
};

class LongList {
 public:
  LongList() {
    if (_screen.Frame(), _screen.Corners()) throw std::runtime_error("something else is visible");
    YRFixedItemHScrollView::Data plants;
    for (int i = 0; i < ENTRIES; ++i) {
      auto plant = std::make_shared<Plant>();
      plant->Name = "うめ" + std::to_string(i);
      plant->Picture = Resources::Get<Sprite>(i % 2 ? "garden/tulip-4" : "garden/tomato-4");
      plants.push_back(std::move(plant));
    }
    _list.Host().SetParent(&_screen.Window());
    _list.Initialize(568, 70);
    _list.Reset();
    std::vector<YRFixedItemHScrollView::Item> views;
    for (size_t i = 0; i < 15; ++i) {
      Cell& cell = Node::Create("cell", &_list.ScrollContainer().Host()).Add<Cell>();
      cell.UpdateData(plants[i]);
      views.push_back(WeakRef<IYRFixedContentScrollItem>(cell));
    }
    _list.SetContent(std::move(views), 4, ENTRIES, 1, std::move(plants));
    for (int i = 0; i < 2 * ENTRIES; ++i) Fling();  // scrolls to the end and back, so that all glyphs have been drawn
    if (_screen.Frame(), !_screen.Corners()) throw std::runtime_error("the list is not visible");
  }

  void Fling() {
    constexpr float SPEED = 2000, LENGTH = 58 * ENTRIES;  // units per second: more than one entry per frame
    _way += SPEED * FRAME;
    const float place = std::fmod(_way / LENGTH, 2.f);
    _list.Scroll().SetScrollPosition({place > 1 ? 2 - place : place, 1});
    World::Step(FRAME);
  }
  /// Changes the background, since the window doesn't redraw an unchanged picture.
  void Rest() {
    _screen.ChangeGround();
    World::Step(FRAME);
  }

 private:
  static constexpr int ENTRIES = 1000;

  /// Hidden window, without which nothing is drawn.
  struct Hidden {
    Hidden() { Window::Open({.Width = 1136, .Height = 640, .Hidden = true}); }
    ~Hidden() { Window::Close(); }
  };
  Hidden _window;
  Screen _screen;
  YRFixedItemHScrollView& _list = UIComponentFactory::Make<YRFixedItemHScrollView>("ui/FixedItemScroll");
  float _way = 0;
};

const Bench::Row FLING("list-fling", 1.5, [] {
  LongList list;
  return Bench::Compare([&] { list.Fling(); }, [&] { list.Rest(); }, 60);
});

const Bench::Row FLING_MEMORY("list-fling-allocations", 0, [] {
  LongList list;
  return Bench::Result{double(Bench::Allocations([&] {
                         for (int i = 0; i < 100; ++i) list.Fling();
                       })),
                       0};
});

}  // namespace
}  // namespace Halvo
