// Draws a full garden with its user interface, and compares that with programs that draw the same quads.
#include <random>

#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Gpu.h"
#include "engine/render/PlainGlRenderer.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tools/bench/Bench.h"

using namespace Engine;

namespace {

constexpr int SIDE = 28, FURNITURE = 1000, PANELS = 400, TEXTS = 100;
constexpr int WIDTH = 1136, HEIGHT = 640;

class Garden {
 public:
  /// With `wind` the plants sway, so that each frame differs from the last one.
  explicit Garden(bool wind = true) {
    ComponentRegistry kinds;
    RegisterRenderTypes(kinds);
    Window::Open({.Width = WIDTH, .Height = HEIGHT, .Hidden = true});
    _world = &Node::Create("eye", &_stage).Add<Camera>();
    _world->HalfHeight = SIDE * 34;  // the whole garden is visible
    _world->Mask = 1;
    _world->ClearColour = Colour::Rgb(0x93C653);
    _world->Host().SetPosition({0, -SIDE * 32, 0});
    _front = &Node::Create("front", &_stage).Add<Camera>();
    _front->HalfHeight = 640;
    _front->Mask = 32;
    _front->Order = 10;
    Plant(wind);
    Furnish();
    Cover();
    for (int i = 0; i < 4; ++i) Frame();
    Collect();
  }
  ~Garden() {
    _stage.Destroy();
    World::Step(1 / 30.0);
    Window::Close();  // other measures need no window
  }

  void Frame() { Bench::DrawFrame(); }
  const std::vector<Quad>& Quads() const { return _quads; }
  /// Returns a page of our textures, for the reference programs.
  static Picture Page(int page) {
    const unsigned array = unsigned(page / Gpu::MAX_LAYERS) + 1;
    const auto [width, height] = Gpu::SizeOf(array);
    return Gpu::Read(array, page % Gpu::MAX_LAYERS, 0, 0, width, height);
  }

 private:
  SpriteRenderer& AddSprite(std::initializer_list<const char*> names, Vec3 place, int order) {
    auto& node = Node::Create("thing", &_stage);
    node.SetPosition(place);
    auto& sprite = node.Add<SpriteRenderer>();
    sprite.Image = Resources::Get<Sprite>(std::string("garden/") + names.begin()[_dice() % names.size()]);
    if (!sprite.Image) throw std::runtime_error("the garden's sprites are missing");
    sprite.Order = order;
    _sprites.push_back(&sprite);
    return sprite;
  }
  void Plant(bool wind) {
    const MaterialRef plant = Material::Of("Plant");
    for (int row = 0; row < SIDE; ++row) {
      for (int column = 0; column < SIDE; ++column) {
        const Vec2 place{float(column - row) * 64, float(column + row) * -32 - 32};
        AddSprite({"soil-dry", "soil-wet"}, {place, 900}, -1);
        auto& sprite = AddSprite({"tomato-2", "tomato-3", "tomato-4", "tulip-3", "tulip-4"}, place, row + column);
        sprite.Material = plant;
        sprite.Overrides.Set("_HeightSeed", wind ? 1.f : 0.f);
        sprite.Overrides.Set("_AjstSin", float(column));
      }
    }
  }
  void Furnish() {
    for (int i = 0; i < FURNITURE; ++i) {
      const float column = float(_dice() % SIDE), row = float(_dice() % SIDE);
      AddSprite({"lamb", "lantern", "fence", "flowers", "path"}, Vec2{(column - row) * 64, (column + row) * -32},
                int(column + row));
    }
  }
  void Cover() {
    auto& canvas = Node::Create("canvas", &_stage);
    canvas.Layer = 5;
    canvas.Add<Canvas>();
    const auto add = [&](int number, Vec2 size) -> Node& {
      auto& node = Node::Create("element", &canvas);
      node.Rectangle().SetPosition({float(number % 20) * 28 + 5, float(number / 20) * -16});
      node.Rectangle().SetSize(size);
      return node;
    };
    for (int i = 0; i < PANELS; ++i) add(i, {25, 14}).Add<Image>().Picture = Resources::Get<Sprite>("ui/btn-green");
    for (int i = 0; i < TEXTS; ++i) {
      auto& text = add(i * 4, {25, 14}).Add<Text>();
      text.Set("にわ" + std::to_string(i));
      text.FontSize = 8;
    }
  }

  /// Collects the quads that the game draws, in the same order. Corners of sprites are computed, those of the canvas
  /// are copied.
  void Collect() {
    std::ranges::stable_sort(_sprites, {}, [](auto* sprite) { return sprite->Order; });
    for (auto* sprite : _sprites) {
      const Affine transform = _world->GetView({WIDTH, HEIGHT}).ToPixels * sprite->Host().GetWorldTransform().World;
      Texture& texture = *sprite->Image->Source;
      const Vec2 own = sprite->Image->Pixels.Size(), visible = transform.TransformVector(sprite->Area().Size());
      // Uses the same copy of the texture as the game.
      const auto region = texture.EnsureUploaded(own.x * own.y / std::abs(visible.x * visible.y));
      Quad& quad = _quads.emplace_back(Quad{Gpu::Page(region.Array, region.Layer), {}, {}});
      for (int i = 0; i < 4; ++i) {
        const Vec2 corner{i == 1 || i == 2 ? 1.f : 0.f, i >= 2 ? 1.f : 0.f};
        quad.Corners[i] = transform(sprite->Area().Min() + sprite->Area().Size() * corner);
        const Vec2 pixel = sprite->Image->Pixels.Min() + sprite->Image->Pixels.Size() * corner;
        quad.Places[i] = region.Origin + pixel * region.TexelSize;
      }
    }
    Painter painter;
    DrawList::Paint(*_front, nullptr, {WIDTH, HEIGHT}, painter);
    const auto vertices = painter.Vertices();
    if (vertices.size() < (PANELS + TEXTS * 3) * 4) throw std::runtime_error("the canvas is not full");
    for (size_t first = 0; first < vertices.size(); first += 4) {
      Quad& quad = _quads.emplace_back(Quad{std::bit_cast<Colour32>(vertices[first].plus).a, {}, {}});
      for (size_t i = 0; i < 4; ++i) {
        const auto& vertex = vertices[first + i];
        quad.Corners[i] = (Vec2{vertex.x, vertex.y} + Vec2{1, 1}) / 2 * Vec2{WIDTH, HEIGHT};
        quad.Places[i] = {vertex.u, vertex.v};
      }
    }
  }

  Node& _stage = Node::Create("stage");
  std::mt19937 _dice{1};
  Camera *_world = nullptr, *_front = nullptr;
  std::vector<SpriteRenderer*> _sprites;
  std::vector<Quad> _quads;
};

const Bench::Row DRAW("garden-draw", 1.3, [] {
  Garden garden;
  PlainGlRenderer reference(garden.Quads(), [&](int page) { return garden.Page(page); }, {WIDTH, HEIGHT});
  return Bench::Compare([&] { garden.Frame(); }, [&] { reference.Frame(); });
});

/// A frame in which nothing changes, compared with one that is drawn.
const Bench::Row STILL("still-frame", 0.05, [] {
  Garden garden(false);
  return Bench::Compare([] { World::Step(1 / 30.0); }, [&] { garden.Frame(); });
});

/// Draws the same quads with SDL's own renderer.
class SdlProgram {
 public:
  explicit SdlProgram(const Garden& garden) : _runs(Runs(garden.Quads())) {
    std::map<int, Picture> pages;  // atlas pages, read back before SDL's renderer makes its GL context current
    for (auto& run : _runs) {
      if (!pages.contains(run.page)) pages[run.page] = garden.Page(run.page);
    }
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    _window = SDL_CreateWindow("", 0, 0, WIDTH, HEIGHT, SDL_WINDOW_OPENGL);
    _renderer = SDL_CreateRenderer(_window, -1, SDL_RENDERER_ACCELERATED);
    if (!_renderer) throw std::runtime_error(SDL_GetError());
    for (auto& quad : garden.Quads()) {
      const int first = int(_vertices.size());
      for (int i = 0; i < 4; ++i) {
        const Vec2 at = quad.Places[i];
        _vertices.push_back({{quad.Corners[i].x, HEIGHT - quad.Corners[i].y}, {255, 255, 255, 255}, {at.x, at.y}});
      }
      for (const int corner : {0, 1, 2, 0, 2, 3}) _indices.push_back(first + corner);
    }
    for (auto& run : _runs) {
      SDL_Texture*& texture = _textures[run.page];
      if (texture) continue;
      const Picture& picture = pages[run.page];
      texture =
          SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, picture.Width, picture.Height);
      SDL_UpdateTexture(texture, nullptr, picture.Pixels.data(), picture.Width * 4);
      SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
      SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    }
  }
  ~SdlProgram() {
    SDL_DestroyRenderer(_renderer);
    SDL_DestroyWindow(_window);
  }

  void Frame() {
    SDL_SetRenderDrawColor(_renderer, 0x93, 0xC6, 0x53, 255);
    SDL_RenderClear(_renderer);
    for (auto& run : _runs) {
      SDL_RenderGeometry(_renderer, _textures[run.page], _vertices.data(), int(_vertices.size()),
                         _indices.data() + run.first * 6, run.count * 6);
    }
    SDL_RenderPresent(_renderer);
    glFinish();
  }

 private:
  std::vector<Run> _runs;
  std::vector<SDL_Vertex> _vertices;
  std::vector<int> _indices;
  std::map<int, SDL_Texture*> _textures;
  SDL_Window* _window = nullptr;
  SDL_Renderer* _renderer = nullptr;
};

const Bench::Row SDL("garden-sdl", 1, [] {
  Garden garden;
  SDL_Window* const window = SDL_GL_GetCurrentWindow();
  const SDL_GLContext context = SDL_GL_GetCurrentContext();
  Bench::Result result;
  {
    SdlProgram simple(garden);
    result = Bench::Compare(
        [&] {
          SDL_GL_MakeCurrent(window, context);
          garden.Frame();
        },
        [&] { simple.Frame(); });
  }
  SDL_GL_MakeCurrent(window, context);
  return result;
});

/// Draw calls in a frame.
const Bench::Row CALLS("garden-calls", 25, [] {
  const Garden garden;
  return Bench::Result{double(Gpu::DrawCalls()), 0};
});

const Bench::Row ALLOCATIONS("garden-allocations", 0, [] {
  Garden garden;
  garden.Frame();
  return Bench::Result{double(Bench::Allocations([&] { garden.Frame(); })), 0};
});

}  // namespace
