// A full garden with its user interface, beside plain programs that draw the same quads.
#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <random>

#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Card.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "tools/bench/Bench.h"

using namespace Engine;

namespace {

constexpr int SIDE = 28, FURNITURE = 1000, PANELS = 400, TEXTS = 100, LETTERS = 10;
constexpr int WIDTH = 1136, HEIGHT = 640;

/// Something on the canvas: a picture, or a text as a row of letters.
class Panel final : public Visual {
 public:
  SpriteRef Image;
  Vec2 Size;
  int Count = 1;

  DrawOrder Standing() const override { return {Host().Layer, 0, 10, 0}; }
  void Paint(Painter& painter) override {
    for (int i = 0; i < Count; ++i) {
      painter.Image(*Image, Host().Placed().World, {float(i) * Size.x, 0, Size.x, Size.y}, {}, Colour());
    }
  }
};

/// One quad as every program draws it.
struct Quad {
  SpriteRef Image;
  Vec2 Corners[4];  // pixels
};

class Garden {
 public:
  static Garden& Get() {
    static Garden garden;
    return garden;
  }

  void Frame() {
    World::Step(1 / 30.0);
    glFinish();
  }
  const std::vector<Quad>& Quads() const { return _quads; }

 private:
  Garden() {
    Kinds kinds;
    AddRender(kinds);
    if (const char* folder = std::getenv("TOBUVESK_ASSETS")) Resources::SetRoot(folder);
    Window::Open({.Width = WIDTH, .Height = HEIGHT, .Hidden = true});
    _world = &Node::Create("eye").Add<Camera>();
    _world->HalfHeight = SIDE * 34;
    _world->Mask = 1;
    _world->Clear = Colour::Rgb(0x93C653);
    _world->Host().SetPosition({0, -SIDE * 32, 0});
    _canvas = &Node::Create("front").Add<Camera>();
    _canvas->HalfHeight = HEIGHT / 2;
    _canvas->Mask = 32;
    _canvas->Order = 10;

    std::mt19937 dice(1);
    const auto pick = [&](auto&... names) {
      const std::array all{names...};
      return Resources::Get<Sprite>(std::string("garden/") + all[dice() % all.size()]);
    };
    const MaterialRef plant = Material::Of("Plant");
    for (int row = 0; row < SIDE; ++row) {
      for (int column = 0; column < SIDE; ++column) {
        const Vec2 place{float(column - row) * 64, float(column + row) * -32 - 32};
        AddSprite(pick("soil-dry", "soil-wet"), {place, 900}, -1);
        auto& sprite = AddSprite(pick("tomato-2", "tomato-3", "tomato-4", "tulip-3", "tulip-4"), {place, 0}, row + column);
        sprite.Look = plant;
        sprite.Own.Set("_HeightSeed", 1.f);
        sprite.Own.Set("_AjstSin", float(column));
      }
    }
    for (int i = 0; i < FURNITURE; ++i) {
      const float column = float(dice() % SIDE), row = float(dice() % SIDE);
      AddSprite(pick("lamb", "lantern", "fence", "flowers", "path"), {(column - row) * 64, (column + row) * -32, 0},
                int(column + row));
    }
    const SpriteRef panel = Resources::Get<Sprite>("ui/btn-green"), letter = Resources::Get<Sprite>("ui/coin");
    for (int i = 0; i < PANELS + TEXTS; ++i) {
      const int place = i % PANELS;
      const Vec2 at{float(place % 20) * 56 - 560, float(place / 20) * 31 - 310};
      i < PANELS ? AddPanel(panel, at, {50, 28}, 1) : AddPanel(letter, at + Vec2{3, 8}, {4.4f, 12}, LETTERS);
    }
    Frame();
    Collect();
  }

  SpriteRenderer& AddSprite(SpriteRef image, Vec3 place, int order) {
    auto& node = Node::Create("thing");
    node.SetPosition(place);
    auto& sprite = node.Add<SpriteRenderer>();
    sprite.Image = std::move(image);
    sprite.Order = order;
    _sprites.push_back(&sprite);
    return sprite;
  }
  void AddPanel(const SpriteRef& image, Vec2 place, Vec2 size, int count) {
    auto& node = Node::Create("panel");
    node.Layer = 5;
    node.SetPosition(place);
    auto& panel = node.Add<Panel>();
    panel.Image = image;
    panel.Size = size;
    panel.Count = count;
    _panels.push_back(&panel);
  }

  /// The same quads in the same order.
  void Collect() {
    std::ranges::stable_sort(_sprites, {}, [](auto* sprite) { return sprite->Order; });
    const auto add = [&](const Camera& camera, const SpriteRef& image, const Node& node, Box area) {
      const Affine way = camera.SeenOn({WIDTH, HEIGHT}).ToPixels * node.Placed().World;
      _quads.push_back({image, {way(area.Min()), way({area.x + area.w, area.y}), way(area.Max()), way({area.x, area.y + area.h})}});
    };
    for (auto* sprite : _sprites) add(*_world, sprite->Image, sprite->Host(), sprite->Area());
    for (auto* panel : _panels) {
      for (int i = 0; i < panel->Count; ++i) {
        add(*_canvas, panel->Image, panel->Host(), {float(i) * panel->Size.x, 0, panel->Size.x, panel->Size.y});
      }
    }
  }

  Camera *_world = nullptr, *_canvas = nullptr;
  std::vector<SpriteRenderer*> _sprites;
  std::vector<Panel*> _panels;
  std::vector<Quad> _quads;
};

struct Run {
  Texture* texture;
  int first, count;  // quads
};

std::vector<Run> Runs(const std::vector<Quad>& quads) {
  std::vector<Run> runs;
  for (int i = 0; i < int(quads.size()); ++i) {
    Texture* const texture = quads[size_t(i)].Image->Source.get();
    if (runs.empty() || runs.back().texture != texture) runs.push_back({texture, i, 0});
    ++runs.back().count;
  }
  return runs;
}

Vec2 PictureAt(const Sprite& sprite, int corner) {
  const Vec2 size = sprite.Source->Size(), from = sprite.Pixels.Min() / size, to = sprite.Pixels.Max() / size;
  return {corner == 1 || corner == 2 ? to.x : from.x, corner >= 2 ? to.y : from.y};
}

Picture Premultiplied(Picture picture) {
  for (auto& [r, g, b, a] : picture.Pixels) {
    for (uint8_t* channel : {&r, &g, &b}) *channel = uint8_t((*channel * a + 127) / 255);
  }
  return picture;
}

/// Nothing but OpenGL: all quads in one buffer that is made once, a draw call for each run of one texture.
class Bare {
 public:
  explicit Bare(const std::vector<Quad>& quads) : _runs(Runs(quads)) {
    const auto shader = [](GLenum kind, const char* text) {
      const GLuint shader = glCreateShader(kind);
      glShaderSource(shader, 1, &text, nullptr);
      glCompileShader(shader);
      return shader;
    };
    _program = glCreateProgram();
    glAttachShader(_program, shader(GL_VERTEX_SHADER, R"(#version 300 es
      layout(location = 0) in vec4 place;
      layout(location = 1) in vec4 tint;
      out highp vec2 at;
      out mediump vec4 colour;
      void main() { at = place.zw; colour = tint; gl_Position = vec4(place.xy, 0.0, 1.0); })"));
    glAttachShader(_program, shader(GL_FRAGMENT_SHADER, R"(#version 300 es
      precision mediump float;
      uniform sampler2D picture;
      in highp vec2 at;
      in vec4 colour;
      out vec4 result;
      void main() { result = texture(picture, at) * colour; })"));
    glLinkProgram(_program);

    struct Vertex {
      float x, y, u, v;
      uint32_t tint;
    };
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    for (auto& quad : quads) {
      const uint32_t first = uint32_t(vertices.size());
      for (int i = 0; i < 4; ++i) {
        const Vec2 place = quad.Corners[i] / Vec2{WIDTH / 2.f, HEIGHT / 2.f} - Vec2{1, 1}, at = PictureAt(*quad.Image, i);
        vertices.push_back({place.x, place.y, at.x, at.y, ~0u});
      }
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    glGenVertexArrays(1, &_layout);
    glBindVertexArray(_layout);
    GLuint buffers[2];
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, false, sizeof(Vertex), nullptr);
    glEnableVertexAttribArray(1);
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), reinterpret_cast<void*>(16));

    for (auto& run : _runs) {
      GLuint& name = _textures[run.texture];
      if (name) continue;
      const Picture picture = Premultiplied(run.texture->Read());
      glGenTextures(1, &name);
      glBindTexture(GL_TEXTURE_2D, name);
      glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, picture.Width, picture.Height);
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
      for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
      for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    }
  }

  void Frame() {
    glClearColor(0x93 / 255.f, 0xC6 / 255.f, 0x53 / 255.f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glUseProgram(_program);
    glBindVertexArray(_layout);
    for (auto& run : _runs) {
      glBindTexture(GL_TEXTURE_2D, _textures[run.texture]);
      glDrawElements(GL_TRIANGLES, run.count * 6, GL_UNSIGNED_INT, reinterpret_cast<void*>(size_t(run.first) * 24));
    }
    SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow());
    glFinish();
  }

 private:
  std::vector<Run> _runs;
  std::map<Texture*, GLuint> _textures;
  GLuint _program = 0, _layout = 0;
};

const Bench::Row DRAW("garden-draw", [] {
  Garden& garden = Garden::Get();
  Bare bare(garden.Quads());
  return Bench::Compare([&] { garden.Frame(); }, [&] { bare.Frame(); });
});

/// The same through SDL's own renderer, which gets all its corners ready made.
class Simple {
 public:
  explicit Simple(const std::vector<Quad>& quads) : _runs(Runs(quads)) {
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    _window = SDL_CreateWindow("", 0, 0, WIDTH, HEIGHT, SDL_WINDOW_OPENGL);
    _renderer = SDL_CreateRenderer(_window, -1, SDL_RENDERER_ACCELERATED);
    if (!_renderer) throw std::runtime_error(SDL_GetError());
    for (auto& quad : quads) {
      const int first = int(_vertices.size());
      for (int i = 0; i < 4; ++i) {
        const Vec2 at = PictureAt(*quad.Image, i);
        _vertices.push_back({{quad.Corners[i].x, HEIGHT - quad.Corners[i].y}, {255, 255, 255, 255}, {at.x, at.y}});
      }
      for (const int corner : {0, 1, 2, 0, 2, 3}) _indices.push_back(first + corner);
    }
    for (auto& run : _runs) {
      SDL_Texture*& texture = _textures[run.texture];
      if (texture) continue;
      const Picture picture = run.texture->Read();
      texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, picture.Width, picture.Height);
      SDL_UpdateTexture(texture, nullptr, picture.Pixels.data(), picture.Width * 4);
      SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
      SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    }
  }
  ~Simple() {
    SDL_DestroyRenderer(_renderer);
    SDL_DestroyWindow(_window);
  }

  void Frame() {
    SDL_SetRenderDrawColor(_renderer, 0x93, 0xC6, 0x53, 255);
    SDL_RenderClear(_renderer);
    for (auto& run : _runs) {
      SDL_RenderGeometry(_renderer, _textures[run.texture], _vertices.data(), int(_vertices.size()),
                         _indices.data() + run.first * 6, run.count * 6);
    }
    SDL_RenderPresent(_renderer);
    glFinish();
  }

 private:
  std::vector<Run> _runs;
  std::vector<SDL_Vertex> _vertices;
  std::vector<int> _indices;
  std::map<Texture*, SDL_Texture*> _textures;
  SDL_Window* _window = nullptr;
  SDL_Renderer* _renderer = nullptr;
};

const Bench::Row SDL("garden-sdl", [] {
  Garden& garden = Garden::Get();
  SDL_Window* const window = SDL_GL_GetCurrentWindow();
  const SDL_GLContext context = SDL_GL_GetCurrentContext();
  Bench::Result result;
  {
    Simple simple(garden.Quads());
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

/// Draw calls of a frame, beside the most that it may need.
const Bench::Row CALLS("garden-calls", [] {
  Garden::Get().Frame();
  return Bench::Result{double(Card::Calls()), 60};
});

const Bench::Row ALLOCATIONS("garden-allocations", [] {
  Garden& garden = Garden::Get();
  garden.Frame();
  return Bench::Result{double(Bench::Allocations([&] { garden.Frame(); })), 0};
});

}  // namespace
