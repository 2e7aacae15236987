// Compares the pixels of an off-screen window.
#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <random>

#include "engine/async/Lifecycle.h"
#include "engine/base/Files.h"
#include "engine/data/Resources.h"
#include "engine/device/LocalDevice.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/render/TextureSource.h"
#include "engine/render/Window.h"
#include "engine/render/text/WorldText.h"
#include "tools/heap/Heap.h"

using namespace Engine;

/// Mesa's software driver sometimes leaks a texture.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

namespace {

constexpr int WIDTH = 320, HEIGHT = 200;

struct Drawing : testing::Test {
  // The window is never closed: once a driver is unloaded, its unfreed memory counts as a leak.
  static void SetUpTestSuite() { Window::Open({.Width = WIDTH, .Height = HEIGHT, .Hidden = true}); }

  Drawing() : camera(Node::Create("eye").Add<Camera>()) {
    camera.HalfHeight = HEIGHT / 2;
    camera.ClearColour = Colour::Rgb(0x000000);
  }
  ~Drawing() override {
    root.Destroy();
    camera.Host().Destroy();
    World::Step(0.03);
  }
  SpriteRenderer& Add(Vec3 place, Colour32 colour, int size = 8) {
    auto& node = Node::Create("sprite", &root);
    node.SetPosition(place);
    auto& sprite = node.Add<SpriteRenderer>();
    sprite.Image = Sprite::FromTexture(Texture::From(Picture(size, size, colour)), {0.5f, 0.5f}, 1);
    return sprite;
  }
  static Colour32 Seen(int x, int y) {
    World::Step(0.03);
    return Window::Screenshot().At(WIDTH / 2 + x, HEIGHT / 2 + y);
  }

  Camera& camera;
  Node& root = Node::Create("stage");
};

constexpr Colour32 RED{255, 0, 0, 255}, BLUE{0, 0, 255, 255}, GREEN{0, 255, 0, 255};

TEST_F(Drawing, OrderIsLayerThenOrderThenDepthThenTree) {
  SortingLayers::Set({"Ground", "Sky"});
  auto& first = Add({0, 0, 0}, RED);
  auto& second = Add({2, 0, 0}, BLUE);
  EXPECT_EQ(Seen(0, 0), BLUE);  // the blue sprite is later in the tree
  first.Host().SetPosition({0, 0, -1});
  EXPECT_EQ(Seen(0, 0), RED);  // the red sprite is nearer to the camera
  second.Order = 1;
  EXPECT_EQ(Seen(0, 0), BLUE);
  first.SortingLayer = "Ground";
  EXPECT_EQ(Seen(0, 0), RED);
  second.SortingLayer = "Sky";
  EXPECT_EQ(Seen(0, 0), BLUE);

  // Outside of a group only the group's own order counts.
  auto& group = Node::Create("group", &root);
  second.Host().SetParent(&group);
  group.Add<SortingGroup>().SortingLayer = "Default";
  EXPECT_EQ(Seen(0, 0), RED);
  SortingLayers::Set({});
}

TEST_F(Drawing, TiledEdgesKeepTheirSize) {
  Picture film(8, 8, BLUE);
  for (int x = 0; x < 8; ++x) film.At(x, 0) = film.At(x, 7) = RED;
  const auto strip = std::make_shared<Sprite>(*Sprite::FromTexture(Texture::From(std::move(film)), {0.5f, 0.5f}, 1));
  strip->Border.Top = strip->Border.Bottom = 1;
  strip->RepeatEdges = true;
  auto& sprite = Add({}, GREEN);
  sprite.Image = strip;
  sprite.Draw = {Fill::Sliced};
  sprite.DrawnSize = {64, 40};
  EXPECT_EQ(Seen(0, 19), RED);
  EXPECT_EQ(Seen(0, 15), BLUE) << "however long it is";
}

TEST_F(Drawing, LettersAreDrawnOverTheirOutline) {
  if (const char* folder = std::getenv("TOBUVESK_ASSETS")) Resources::SetRoot(folder);
  auto& text = Node::Create("text", &root).Add<WorldText>();
  text.Set("\u25A0");  // a black square
  text.FontSize = 30;
  text.Align = TextAnchor::Middle;
  text.Material = std::make_shared<Material>(Material::Text);
  text.Material->Values.Set("_OutlineWidth", 0.2f);
  text.Material->Values.Set("_OutlineColor", Colour::Rgb(0xFF0000));
  EXPECT_NEAR(text.WorldBounds().Size().x, 30, 0.01);
  EXPECT_NEAR(text.WorldBounds().Centre().x, 0, 0.01);

  Colour32 last;
  std::vector<Colour32> row;  // unblended colours from the left edge to the centre
  for (int x = -32; x < 0; ++x) {
    const Colour32 seen = Seen(x, 0);
    if (seen == last && (row.empty() || row.back() != seen)) row.push_back(seen);
    last = seen;
  }
  EXPECT_EQ(row, (std::vector<Colour32>{{0, 0, 0, 255}, RED, {255, 255, 255, 255}}));

  const size_t heap = CountHeapAllocations();
  World::Step(0.03);
  EXPECT_EQ(CountHeapAllocations(), heap) << "a steady frame takes no memory";
  Resources::SetRoot("assets");
}

/// A disc with a soft edge and a colour gradient.
SpriteRef Ball() {
  Picture picture(40, 40);
  for (int y = 0; y < 40; ++y) {
    for (int x = 0; x < 40; ++x) {
      const float cover = std::clamp(19.5f - std::hypot(float(x) - 19.5f, float(y) - 19.5f), 0.f, 1.f);
      picture.At(x, y) = {uint8_t(250 - x), uint8_t(90 + y * 4), 90, uint8_t(cover * 255)};
    }
  }
  return Sprite::FromTexture(Texture::From(picture), {0.5f, 0.5f}, 1);
}

/// A square with a border of 6 pixels and a dot on each side, which shows whether the border is tiled or stretched.
std::shared_ptr<Sprite> Frame() {
  Picture picture(20, 20, {255, 246, 227, 255});
  for (int i = 0; i < 20; ++i) {
    for (const int edge : {0, 1, 18, 19}) picture.At(i, edge) = picture.At(edge, i) = {127, 88, 53, 255};
  }
  for (const int i : {9, 10}) {
    for (const int edge : {3, 16}) picture.At(i, edge) = picture.At(edge, i) = {255, 124, 121, 255};
  }
  return std::make_shared<Sprite>(Sprite{Texture::From(picture), {0, 0, 20, 20}, {0, 0}, 1, {6, 6, 6, 6}});
}

/// Draws within nested clip regions, as a canvas does.
struct Clipped final : Visual {
  ClipRegion Outer, Inner;
  SpriteRef Image;
  void Paint(Painter& painter) override {
    painter.SetClip(&Inner);
    painter.Image(*Image, Host().GetWorldTransform().World, {-30, -30, 60, 60}, {}, Colour());
  }
};

TEST_F(Drawing, LooksLikeTheStoredPicture) {
  camera.ClearColour = Colour::Rgb(0x93C653);
  const SpriteRef ball = Ball();
  const auto frame = Frame();
  const auto put = [&](SpriteRef image, Vec2 place, Node* parent = nullptr) -> SpriteRenderer& {
    auto& node = Node::Create("thing", parent ? parent : &root);
    node.SetPosition(place - Vec2{WIDTH / 2.f, HEIGHT / 2.f});
    auto& sprite = node.Add<SpriteRenderer>();
    sprite.Image = std::move(image);
    return sprite;
  };

  // First row: plain, tinted and half transparent, flipped and rotated, blended with a colour, as a silhouette, skewed.
  put(ball, {25, 170});
  put(ball, {70, 170}).Tint = {0.6f, 0.8f, 1, 0.5f};
  auto& turned = put(ball, {115, 170});
  turned.FlipX = true;
  turned.Host().SetRotation(45);
  turned.Host().SetScale({1, 0.5f});
  const auto with = [&](const char* shader, Vec2 place, auto... values) {
    auto& sprite = put(ball, place);
    sprite.Material = Material::Of(shader);
    (sprite.Overrides.Set(values.first, values.second), ...);
  };
  with("Area", {160, 170}, std::pair("_Color", Colour::Rgb(0xFF0000)), std::pair("_Opacity", 0.5f));
  with("Silhouette", {205, 170}, std::pair("_Color", Colour::Rgb(0x4F7F3B, 0.5f)));
  with("Avatar", {255, 170}, std::pair("_HorizontalSkew", 0.5f), std::pair("_VerticalSkew", 0.1f));

  // Second row: the fill modes.
  const auto fill = [&](SpriteRef image, Vec2 place, Fill draw) {
    auto& sprite = put(std::move(image), place);
    sprite.Draw = draw;
    sprite.DrawnSize = {56, 36};
  };
  fill(frame, {5, 105}, {Fill::Sliced});
  const auto stitched = std::make_shared<Sprite>(*frame);
  stitched->RepeatEdges = true;
  fill(stitched, {68, 105}, {Fill::Sliced});
  fill(frame, {131, 105}, {Fill::Tiled});
  fill(frame, {194, 105}, {Fill::Filled, Fill::Left, 0.4f});
  fill(frame, {257, 105}, {Fill::Filled, Fill::Up, 0.7f});

  // Third row: nested clips, sprite masks, sorting groups, a mesh and a line.
  auto& clipped = put(nullptr, {35, 60}).Host().Add<Clipped>();
  const Affine world = clipped.Host().GetWorldTransform().World;
  clipped.Image = frame;
  clipped.Outer = {nullptr, world * Affine::From({}, {1, 1}, 30), {-20, -20, 40, 40}};
  clipped.Inner = {&clipped.Outer, world, {-25, -25, 50, 50}, {{ball, {}, world, {-25, -25, 50, 50}}}};

  put(nullptr, {90, 60}).Host().Add<SpriteMask>().Image = ball;
  put(nullptr, {110, 50}).Host().Add<SpriteMask>().Image = ball;
  auto& masked = put(frame, {70, 35});
  masked.DrawnSize = {60, 50};
  masked.InsideMask = true;

  for (const int shift : {0, 12}) {  // within its group the blue ball is in front, whatever the orders of the groups
    auto& group = Node::Create("group", &root);
    group.Add<SortingGroup>().Order = -shift;
    auto& front = put(ball, {150.f + float(shift), 70.f - float(shift)}, &group);
    front.Order = 5;
    front.Tint = Colour::Rgb(0x8080FF);
    put(ball, {160.f + float(shift), 60.f - float(shift)}, &group);
  }

  auto& mesh = put(nullptr, {215, 60}).Host().Add<MeshRenderer>();
  mesh.Set({{{-20, -20}, {20, -20}, {0, 20}}, {0, 1, 2, 0, 1, 7}, {{1, 0, 0}, {0, 1, 0}, {0, 0, 1, 0}}});
  mesh.Material = Material::Of("Halls/VertexColor");
  Clone(mesh, &root);  // the clone has to look the same
  mesh.Host().Destroy();
  auto& line = put(nullptr, {}).Host().Add<LineRenderer>();
  for (const Vec2 point : {Vec2{250, 40}, {270, 80}, {290, 40}, {310, 80}}) {
    line.Points.push_back(point - Vec2{WIDTH / 2.f, HEIGHT / 2.f});
  }
  line.FromWidth = 2;
  line.ToWidth = 10;
  line.To = Colour::Rgb(0xE99031);

  World::Step(0.03);
  const Picture seen = Window::Screenshot();
  const std::string stored = "engine/render/RenderTest.png";
  const auto expected = Picture::FromPng(Files::Read(stored).value_or(""));
  size_t wrong = 0;
  if (expected && expected->Pixels.size() == seen.Pixels.size()) {
    for (size_t i = 0; i < seen.Pixels.size(); ++i) {
      const auto [r, g, b, a] = seen.Pixels[i];
      const auto [x, y, z, w] = expected->Pixels[i];
      wrong += std::max({std::abs(r - x), std::abs(g - y), std::abs(b - z)}) > 24;
    }
  }
  const bool good = expected && wrong <= seen.Pixels.size() / 1000;  // edges differ a little between GPUs
  EXPECT_TRUE(good) << wrong << " pixels differ from " << stored << "; the result was written to build/RenderTest.png";
  if (!good) Files::Write("build/RenderTest.png", seen.ToPng());
}

TEST_F(Drawing, CamerasGiveScreenPoints) {
  camera.Host().SetPosition({100, 50, -10});
  camera.HalfHeight = 50;
  EXPECT_TRUE(ApproxEqual(camera.ToWorld({0, 0, 0}), {20, 0, -10}));
  EXPECT_TRUE(ApproxEqual(camera.ToScreen({100, 100, 0}), {160, 200, 10}));
  auto& far = Add({100, 50, 20}, RED);
  EXPECT_EQ(Seen(0, 0), RED);
  camera.Far = 30;  // both ends of the range are included
  EXPECT_EQ(Seen(0, 0), RED);
  camera.Far = 29;
  EXPECT_EQ(Seen(0, 0).r, 0);
  camera.Far = 100;
  camera.Mask = ~2u;
  far.Host().Layer = 1;
  EXPECT_EQ(Seen(0, 0).r, 0);
}

TEST_F(Drawing, PicturesOfSubtreesHaveStraightAlpha) {
  camera.ClearColour = std::nullopt;
  Add({0, 0, 0}, BLUE, 60);
  auto& half = Add({0, 0, 0}, RED, 20);
  half.Tint = {1, 1, 1, 0.5f};
  half.Host().Layer = 7;
  camera.Mask = 1;
  const Picture picture = camera.Render(32, 20, &half.Host());
  EXPECT_EQ(picture.At(16, 10), (Colour32{255, 0, 0, 128}));
  EXPECT_EQ(picture.At(0, 0), Colour32());
  EXPECT_TRUE(camera.Render(0, 5).Empty());
}

TEST_F(Drawing, CapturesShowTheWholeFrame) {
  std::optional<Picture> seen;
  const auto capture = [&]() -> Task<> { seen = co_await CaptureScreen(); };
  Start(root, capture);
  Add({0, 0, 0}, GREEN);
  Screen::SetSize({160, 100});  // fewer pixels than the window has
  World::Step(0.03);
  Screen::SetSize({WIDTH, HEIGHT});
  ASSERT_TRUE(seen);
  EXPECT_EQ(seen->Width, 160);
  EXPECT_EQ(seen->At(80, 50), GREEN);
  EXPECT_EQ(seen->At(0, 0), (Colour32{0, 0, 0, 255}));
}

TEST_F(Drawing, SteadyFramesTakeNoMemoryAndFewCalls) {
  const SpriteRef ball = Ball();
  for (int i = 0; i < 300; ++i) {
    auto& sprite = Add({float(i % 20) * 16 - 150, float(i / 20) * 12 - 90, 0}, i % 2 ? RED : BLUE);
    if (i % 10 == 0) sprite.Host().Add<SortingGroup>();
    if (i % 50 == 0) sprite.Host().Add<SpriteMask>().Image = ball;
    sprite.InsideMask = i % 7 == 0;
  }
  for (int i = 0; i < 4; ++i) World::Step(0.03);
  const size_t heap = CountHeapAllocations();
  World::Step(0.03);
  EXPECT_EQ(CountHeapAllocations(), heap);
  EXPECT_LT(Gpu::DrawCalls(), 100);
}

TEST_F(Drawing, HiddenContentIsDropped) {
  constexpr Box ALL{0, 0, WIDTH, HEIGHT};
  Painter painter;
  const auto hides = [&](auto cover) {
    painter.Clear();
    painter.Begin({{}, {WIDTH, HEIGHT}});
    for (int i = 0; i < 5; ++i) painter.Quad({}, {10, 10, 20, 20}, Colour{1, 0, 0, 1});
    cover();
    return painter.Output().Vertices.Size() < 20;
  };
  const auto plain = [&](Box area, Colour colour) { return hides([&] { painter.Quad({}, area, colour); }); };
  EXPECT_TRUE(plain(ALL, {0, 0, 1, 1}));
  EXPECT_FALSE(plain(ALL, {0, 0, 1, 0.9f}));
  EXPECT_FALSE(plain({2, 0, WIDTH, HEIGHT}, {0, 0, 1, 1}));

  const auto picture = [&](const Picture& picture, Fill fill, float alpha = 1) {
    const SpriteRef sprite = Sprite::FromTexture(Texture::From(picture, false));
    return hides([&] { painter.Image(*sprite, {}, ALL, fill, Colour{1, 1, 1, alpha}); });
  };
  Picture whole(40, 30, BLUE), torn = whole;
  torn.At(20, 11).a = 200;
  for (const auto how : {Fill::Simple, Fill::Sliced}) {
    EXPECT_TRUE(picture(whole, {how}));
    EXPECT_FALSE(picture(torn, {how}));
    EXPECT_FALSE(picture(whole, {how}, 0.9f));
  }
  EXPECT_FALSE(picture(whole, {.Mode = Fill::Filled, .Amount = 0.9f}));
}

TEST_F(Drawing, WindowPlaysFramesUntilItQuits) {
  int frames = 0, received = 0;
  Every(root, 0, [&] { ++frames; });
  Window::Events().Subscribe(root, [&](const SDL_Event& event) { received += event.type == SDL_USEREVENT; });
  SDL_Event event{.type = SDL_USEREVENT};
  SDL_PushEvent(&event);
  After(root, 0.2, [] {
    SDL_Event quit{.type = SDL_QUIT};
    SDL_PushEvent(&quit);
  });
  Window::Run();
  EXPECT_EQ(received, 1);
  EXPECT_LE(frames, 10);  // 30 frames per second
  EXPECT_GE(frames, 2);
}

TEST_F(Drawing, ClosingTheWindowAgainQuits) {
  int asked = 0;
  Window::InterceptClose = {root, [&] { return ++asked == 1; }};
  Every(root, 0.05, [] {
    SDL_Event close{.type = SDL_WINDOWEVENT};
    close.window.event = SDL_WINDOWEVENT_CLOSE;
    SDL_PushEvent(&close);
  });
  Window::Run();
  EXPECT_EQ(asked, 2);
}

TEST_F(Drawing, TheExitWaitsForShutdownBlockers) {
  for (const double seconds : {0.3, 60.0}) {
    bool isDone = false;
    const auto begin = std::chrono::steady_clock::now();
    ScopedSubscription timer;
    timer = After(root, seconds, [&isDone, blocker = ShutdownBlocker()] { isDone = true; });
    After(root, 0, Window::Quit);
    Window::Run();
    EXPECT_EQ(isDone, seconds < 1);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5)) << "the exit has a time limit";
  }
}

TEST_F(Drawing, AMinimisedGameIsPaused) {
  struct Sleeper : Component {
    std::string received;
    void OnPause(bool paused) override { received += paused ? "sleeps " : "wakes "; }
  };
  auto& sleeper = root.Add<Sleeper>();
  for (const auto what : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED}) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = what;
    SDL_PushEvent(&event);
  }
  World::Step(0.03);
  World::Step(0.03);
  EXPECT_EQ(sleeper.received, "sleeps wakes ");
}

TEST_F(Drawing, TheScreenKeepsItsAspectRatio) {
  Vec2 received;
  Window::Resized().Subscribe(root, [&](Vec2 screen) { received = screen; });
  const auto resize = [](int width, int height) {
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), width, height);
    World::Step(0.03);
    World::Step(0.03);
  };
  resize(1280, 400);
  EXPECT_TRUE(received == Vec2(640, 400) && Screen::Size() == received);
  EXPECT_EQ(Window::ToScreen({0.25f, 1}), Vec2());
  EXPECT_EQ(Window::ToScreen({1, 0}), Vec2(960, 400)) << "on the right bar";
  resize(320, 800);
  Screen::SetSize({160, 100});  // the window scales the picture up
  EXPECT_EQ(Window::ToScreen({0.5f, 0.5f}), Vec2(80, 50));
  EXPECT_EQ(Window::FromScreen({160, 100}), Vec2(1, 0.375f));
  resize(WIDTH, HEIGHT);
  EXPECT_EQ(Screen::Size(), Vec2(WIDTH, HEIGHT));
}

TEST_F(Drawing, ThinBarsShowTheEdgeOfTheFrame) {
  Screen::SetSize({WIDTH / 2, HEIGHT / 2});  // otherwise nothing would be scaled
  Add({0, 0, 0}, RED, 2 * WIDTH);
  for (const int bar : {2, 40}) {
    World::Step(0.03);
    Gpu::FillWindow({float(bar), 0, WIDTH - 2 * float(bar), HEIGHT}, {WIDTH, HEIGHT}, {0, 0, 1, 1});
    for (const int x : {0, WIDTH - 1}) {
      Colour32 seen;
      glReadPixels(x, HEIGHT / 2, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &seen);
      EXPECT_EQ(seen, bar == 2 ? RED : BLUE) << x;
    }
  }
  Screen::SetSize({WIDTH, HEIGHT});
}

TEST_F(Drawing, FullScreenLastsWhenTheResolutionChanges) {
  SDL_Event press{.type = SDL_KEYDOWN};
  press.key.keysym.sym = SDLK_F11;
  const auto isFull = [] { return SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & SDL_WINDOW_FULLSCREEN_DESKTOP; };
  for (const bool full : {true, false}) {
    SDL_PushEvent(&press);
    World::Step(0.03);
    const WindowPort& port = WindowPort::Instance();
    port.Resize(WIDTH, HEIGHT, port.FullScreen);
    EXPECT_EQ(isFull() != 0, full);
  }
  SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), WIDTH, HEIGHT);
  World::Step(0.03);
}

// ---- Textures and atlases

TEST_F(Drawing, TexturesCanBeChangedAndReadBack) {
  const TextureRef texture = Texture::From(Picture(4, 4, RED));
  auto& sprite = Add({0, 0, 0}, RED);
  sprite.Image = Sprite::FromTexture(texture, {0.5f, 0.5f}, 0.5f);  // 8 units wide
  EXPECT_EQ(Seen(-3, -3), RED);
  texture->Put(-1, -1, Picture(3, 3, BLUE));
  EXPECT_EQ(Seen(-3, -3), BLUE);
  EXPECT_EQ(Seen(2, 2), RED);
  const Picture read = texture->Read();
  EXPECT_EQ(read.At(1, 1), BLUE);
  EXPECT_EQ(read.At(2, 2), RED);
  EXPECT_EQ(texture->Updates(), 2);

  texture->Set(Picture(9, 5, GREEN));
  EXPECT_EQ(Seen(0, 0), GREEN);
  sprite.Host().SetScale({0.3f, 0.3f});
  EXPECT_EQ(Seen(0, 0), GREEN);
  texture->Destroy();
  EXPECT_EQ(Seen(0, 0).g, 0);
}

TEST_F(Drawing, MinifiedTexturesSkipNoPixels) {
  // Only every fourth column is white: filtering that skips pixels would miss it.
  Picture stripes(255, 120, {0, 0, 0, 255});
  for (int y = 0; y < 120; ++y) {
    for (int x = 0; x < 255; x += 4) stripes.At(x, y) = {255, 255, 255, 255};
  }
  stripes.Paste(201, 0, Picture(54, 120, RED));
  auto& sprite = Add({0, 0, 0}, RED);
  sprite.Image = Sprite::FromTexture(Texture::Prepare(stripes, false)(), {0, 0}, 4);  // 63.75 units wide
  const auto looks = [&] {
    World::Step(0.03);
    World::Step(0.03);  // by now there was time for a smaller copy
    for (int x = 1; x < 49; ++x) EXPECT_NEAR(Seen(x, 10).r, 64, 3) << x;
    EXPECT_EQ(Seen(51, 10), RED);
    EXPECT_EQ(Seen(62, 10), RED);
    EXPECT_EQ(Seen(64, 10).r, 0);
  };
  looks();
  sprite.Image->Source->Put(0, 60, Picture(255, 60, GREEN));
  looks();
  World::Step(0.03);
  EXPECT_EQ(Seen(20, 20), GREEN);
  sprite.Host().SetScale({4, 4});
  EXPECT_EQ(Seen(4, 10).r, 255);
  EXPECT_EQ(Seen(6, 10).r, 0);
}

TEST_F(Drawing, LargePicturesInPiecesLookTheSame) {
  // A rhombus with soft edges and a gradient, on a transparent background.
  Picture lawn(2400, 1200);
  for (int y = 0; y < 1200; ++y) {
    for (int x = 0; x < 2400; ++x) {
      const float inside = 590 - std::abs(float(x) - 1200) / 2 - std::abs(float(y) - 600);
      if (inside > 0) lawn.At(x, y) = {uint8_t(100 + y / 10), 200, 90, uint8_t(std::min(inside * 60, 255.f))};
    }
  }
  lawn.At(1200, 600) = RED;
  const TextureRef texture = Texture::Prepare(lawn, false)();
  EXPECT_TRUE(texture->Source());
  EXPECT_EQ(TextureMask(*texture).At(1200, 600), AlphaMask::Solid);
  EXPECT_EQ(TextureMask(*texture).At(5, 5), AlphaMask::Nothing);

  auto& sprite = Add({0, 0, 0}, RED);
  sprite.Image = Sprite::FromTexture(texture, {0.5f, 0.5f}, 1);
  const std::pair<Vec2, float> views[]{{{0, 0}, 1},      {{1050, 20}, 1}, {{-400, 260.3f}, 0.7f},
                                       {{3, 500}, 1.9f}, {{1, 2}, 0.3f},  {{0.5f, 0}, 0.17f}};
  std::vector<Picture> shots;
  for (const bool whole : {false, true}) {
    if (whole) texture->Set(texture->Read());
    for (size_t i = 0; i < std::size(views); ++i) {
      const auto& [place, scale] = views[i];
      sprite.Host().SetPosition({place, 0});
      sprite.Host().SetScale({scale, scale});
      for (int copy = 0; copy < 3; ++copy) {  // each smaller copy is made after the previous one was drawn
        World::Step(0.03);
        CompressedTextureSource::UploadAll();
      }
      World::Step(0.03);
      const Picture shot = Window::Screenshot();
      if (!whole) {
        shots.push_back(shot);
        continue;
      }
      int worst = 0;
      for (size_t pixel = 0; pixel < shot.Pixels.size(); ++pixel) {
        const Colour32 a = shot.Pixels[pixel], b = shots[i].Pixels[pixel];
        worst = std::max({worst, std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
      }
      EXPECT_LE(worst, scale < 0.5f ? 24 : 8) << i;  // small copies have rounded positions and other edges
    }
  }
}

TEST_F(Drawing, LargeTexturesAreUploadedInSteps) {
  Picture picture(1500, 1500);
  for (int y = 0; y < 1500; ++y) {
    for (int x = 0; x < 1500; ++x) picture.At(x, y) = {uint8_t(x), uint8_t(y), uint8_t(y / 256), 255};
  }
  const TextureRef texture = Texture::Prepare(picture, false)();
  int pieces = 0;
  for (; texture->IsUploading() && pieces < 100; ++pieces) Texture::UploadSome(0);
  EXPECT_GT(pieces, 5);
  EXPECT_LT(pieces, 100);
}

TEST_F(Drawing, LargeUploadsStartWithASmallerCopy) {
  Picture stripes(1600, 1600, {0, 0, 0, 255});
  for (int y = 0; y < 1600; ++y) {
    for (int x = 0; x < 1600; x += 2) stripes.At(x, y) = {255, 255, 255, 255};
  }
  const auto isSharp = [](const Picture& picture) {
    return std::abs(picture.At(160, 100).r - picture.At(161, 100).r) > 200;
  };
  auto& sprite = Add({0, 0, 0}, RED);
  sprite.Image = Sprite::FromTexture(Texture::Prepare(stripes, false)(), {0.5f, 0.5f}, 1);
  World::Step(0.03);
  EXPECT_FALSE(isSharp(Window::Screenshot()));
  for (int frame = 0; frame < 30; ++frame) World::Step(0.03);
  EXPECT_TRUE(isSharp(Window::Screenshot()));

  // Rendered pictures are sharp at once.
  sprite.Image = Sprite::FromTexture(Texture::Prepare(stripes, false)(), {0.5f, 0.5f}, 1);
  EXPECT_TRUE(isSharp(camera.Render(WIDTH, HEIGHT)));
}

TEST_F(Drawing, ManyPicturesShareAFixedAmountOfMemory) {
  auto& sprite = Add({0, 0, 0}, RED);
  Seen(0, 0);
  const int arraysBefore = Gpu::ArraysCreated();
  std::vector<SpriteRef> all;
  for (int i = 0; i < 80; ++i) {  // twice as many as fit into the atlas
    const auto texture = Texture::Prepare(Picture(1200, 1300 + i, {uint8_t(i * 3), 100, 0, 255}), false)();
    all.push_back(Sprite::FromTexture(texture, {0.5f, 0.5f}, 100));
  }
  const auto look = [&](size_t i) {
    sprite.Image = all[i];
    EXPECT_EQ(Seen(0, 0), (Colour32{uint8_t(i * 3), 100, 0, 255})) << i;
    for (int frame = 0; frame < 31; ++frame) Texture::UploadSome(0);  // afterwards the picture may be evicted
  };
  for (size_t i = 0; i < all.size(); ++i) look(i);
  for (const size_t i : {0, 40, 79}) look(i);
  EXPECT_EQ(Gpu::ArraysCreated(), arraysBefore);

  // If all pictures are visible at once, some are shown as smaller copies, but none is missing.
  for (size_t i = 0; i < all.size(); ++i) {
    Add({float(i % 10) * 20 - 90, float(i / 10) * 20 - 70, 0}, RED).Image = all[i];
  }
  for (size_t i = 0; i < all.size(); i += 7) {
    const int red = Seen(int(i % 10) * 20 - 90, int(i / 10) * 20 - 70).r;
    EXPECT_EQ(red, int(i * 3)) << i;
  }
}

TEST_F(Drawing, PagesAreCompactedUntilAllPicturesAreSharp) {
  std::mt19937 dice(1);
  std::vector<TextureRef> all;
  for (int i = 0; i < 120; ++i) {
    const int width = 100 + int(dice() % 900), height = 100 + int(dice() % 900);
    all.push_back(Texture::Prepare(Picture(width, height, RED), false)());
    all.back()->EnsureUploaded();
  }
  for (size_t i = 0; i < all.size(); ++i)
    all.erase(all.begin() + std::ptrdiff_t(i), all.begin() + std::ptrdiff_t(i) + 2);
  const auto isSharp = [](const TextureRef& texture) {
    const Texture::GpuRegion& spot = texture->EnsureUploaded();
    return spot.Array && std::lround(1 / spot.TexelSize.x) == Gpu::SizeOf(spot.Array).width;
  };
  int64_t sharp = 0;
  // In some orders of uploads, a page must be compacted twice. That takes 600 frames.
  for (int frame = 0; frame < 1500 && sharp < std::ssize(all); ++frame) {
    Texture::UploadSome(0);
    sharp = std::ranges::count_if(all, isSharp);
  }
  EXPECT_EQ(sharp, std::ssize(all));
}

TEST_F(Drawing, EverythingIsUploadedToANewContext) {
  auto& still = Add({-20, 0, 0}, RED);
  still.Image = Sprite::FromTexture(Texture::Prepare(Picture(8, 8, GREEN), false)(), {0.5f, 0.5f}, 1);
  Add({20, 0, 0}, BLUE);
  auto& text = Node::Create("text", &root).Add<WorldText>();
  text.Set("\u25A0");
  text.FontSize = 30;
  text.Align = TextAnchor::Middle;
  Picture half(8, 8, RED);
  half.Paste(0, 4, Picture(8, 4, GREEN));
  Add({40, 0, 0}, RED).Image = Sprite::FromTexture(Texture::Prepare(half, false)(), {0.5f, 0.5f}, 1);
  for (const bool hasBlocks : {false, true, false}) {
    Gpu::Stop();
    Gpu::Start(hasBlocks);
    EXPECT_EQ(Gpu::TakesBlocks(), hasBlocks);
    EXPECT_EQ(Seen(-20, 0), GREEN);
    EXPECT_EQ(Seen(20, 0), BLUE);
    EXPECT_EQ(Seen(40, 2), GREEN);
    EXPECT_EQ(Seen(40, -3), RED);
    EXPECT_GT(Seen(0, 0).r, 200);
  }
}

struct Atlases : Drawing {
  Atlases() {
    ComponentRegistry kinds;
    RegisterRenderTypes(kinds);
    Resources::SetRoot(folder);
  }
  ~Atlases() override {
    Resources::SetRoot("assets");
    Files::Remove(folder);
  }
  static Bytes Packed(const std::vector<Picture>& pictures) {
    Bytes all;
    for (const Picture& picture : pictures) PicturePackage(picture).Write(all);
    return all;
  }
  void Write(const std::string& name, std::string_view list, const Bytes& pictures) {
    Files::Write(folder + "/atlas/" + name + ".json", list);
    if (!pictures.empty()) Files::Write(folder + "/atlas/" + name + "@1x.pictures", pictures);
  }
  const std::string folder = testing::TempDir() + "atlases" + std::to_string(getpid());
};

TEST_F(Atlases, GiveSpritesByPath) {
  Write("fruit", R"({"sprites":{"leaf":{"size":[8,8]},
                                "berry":{"size":[16,16],"border":[4,4,4,4]}}})",
        Packed({Picture(8, 8, RED), Picture(8, 8, BLUE)}));
  const SpriteRef berry = Resources::Get<Sprite>("fruit/berry");
  ASSERT_TRUE(berry);
  EXPECT_EQ(berry->Size(), (Vec2{16, 16}));
  EXPECT_EQ(berry->Border.Left, 2);
  EXPECT_EQ(berry->Source, Resources::Get<Atlas>("atlas/fruit")->Get("berry")->Source);
  EXPECT_FALSE(Resources::Get<Sprite>("fruit/gone"));
  Add({0, 0, 0}, RED).Image = berry;
  EXPECT_EQ(Seen(-7, -7), BLUE);
}

TEST_F(Atlases, LoadFromBundles) {
  const auto sheet = [](int width) {
    Picture sheet(width, 8, RED);
    sheet.Paste(8, 0, Picture(8, 8, BLUE));
    return sheet;
  };
  const std::pair<const char*, Bytes> FILES[]{{"whole.png", sheet(16).ToPng()},
                                              {"divided when it is loaded.png", sheet(2100).ToPng()},
                                              {"whole.picture", Packed({sheet(16)})},
                                              {"divided.pictures", Packed({Picture(8, 8, BLUE), Picture(0, 0)})}};
  for (const auto& [file, content] : FILES) {
    SCOPED_TRACE(file);
    const auto facts = Json::Parse(R"({"sprites":{"berry":{"1x":[8,0,8,8],"size":[16,16]},
                                                  "gone":{"1x":[2099,0,8,8],"size":[8,8]}},"file":")" +
                                   std::string(file) + "\"}");
    const auto atlas = Atlas::Load({"fruit", content, facts})();
    EXPECT_FALSE(atlas->Get("gone")) << "its box lies outside of the sheet";
    Add({0, 0, 0}, RED).Image = atlas->Get("berry");
    EXPECT_EQ(Seen(-7, -7), BLUE);
  }
}

TEST_F(Atlases, SwitchTo2xWhenTheScreenGrows) {
  const Vec2 before = Screen::Size();
  Write("fruit", R"({"view":100, "sprites":{"berry":{"size":[8,8]}}})", Packed({Picture(8, 8, RED)}));
  Files::Write(folder + "/atlas/fruit@2x.pictures", Packed({Picture(16, 16, BLUE)}));
  Screen::SetSize({100, 100});
  const SpriteRef berry = Resources::Get<Sprite>("fruit/berry");
  EXPECT_EQ(berry->PixelsPerUnit, 1);
  Screen::SetSize({200, 200});
  for (int i = 0; i < 1000 && berry->PixelsPerUnit == 1; ++i) {
    World::Step(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(berry->PixelsPerUnit, 2);
  EXPECT_EQ(berry->Size(), (Vec2{8, 8}));
  Screen::SetSize(before);
  Add({0, 0, 0}, RED).Image = berry;
  EXPECT_EQ(Seen(0, 0), BLUE);
}

TEST_F(Atlases, DamagedOnesDoNotAffectOthers) {
  const Bytes pictures = Packed({Picture(8, 8, RED), Picture(8, 8, RED)});
  Write("nonsense", "{\"sprites\":{\"a\":5}}", pictures);
  Write("torn", R"({"sprites":{"a":{"size":[8,8]}}})", pictures.substr(0, pictures.size() / 4));
  Write("bare", R"({"sprites":{"a":{"size":[8,8]}}})", "");
  Write("odd", R"({"sprites":{"a":{"size":[0,-8]},"b":{"size":[0,8]}}})", pictures);
  for (const char* path : {"odd/a", "odd/b", "none/a"}) EXPECT_FALSE(Resources::Get<Sprite>(path)) << path;
  for (const char* path : {"nonsense/a", "torn/a", "bare/a"}) {  // layouts that use these can still be opened
    const SpriteRef sprite = Resources::Get<Sprite>(path);
    ASSERT_TRUE(sprite) << path;
    EXPECT_FALSE(sprite->Source);
  }
}

TEST_F(Atlases, CanBeSuppliedLater) {
  Write("fruit", R"({"sprites":{"berry":{"size":[8,8]}}})", Packed({Picture(8, 8, GREEN)}));
  Write("late", R"({"late":true,"sprites":{"berry":{"1x":[0,0,8,8],"size":[8,8]}}})", "");
  Atlas::Supply give;
  int asked = 0;
  Owner listener;
  Atlas::Requested().Subscribe(listener, [&](const std::string& name, const Atlas::Supply& answer) {
    EXPECT_EQ(name, "late");
    give = answer;
    ++asked;
  });
  Add({0, 0, 0}, RED).Image = Resources::Get<Sprite>("late/berry");
  EXPECT_EQ(asked, 0);
  EXPECT_EQ(Seen(0, 0).g, 0);
  EXPECT_EQ(Seen(0, 0).g, 0);
  EXPECT_EQ(asked, 1);
  give(Resources::Get<Atlas>("atlas/fruit"));
  EXPECT_EQ(Seen(0, 0), GREEN);
}

}  // namespace
