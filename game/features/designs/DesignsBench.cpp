// Measures how long saving a garden keeps the main thread busy, compared with drawing its picture alone.
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "game/area/model/AreaUtility.h"
#include "game/protocol/commands/Designs.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

class Garden {
 public:
  Garden() {
    RegisterRenderTypes(ComponentRegistry::Instance());
    Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
    for (int i = 0; i < PIECES; ++i) {
      Node& piece = Node::Create("piece", &_all);
      piece.SetPosition({float(i % 50 - 25) * 150, float(i / 50 - 20) * 80 - 450});
      piece.Add<SpriteRenderer>().Image = Resources::Get<Sprite>(i % 2 ? "garden/tomato-4" : "garden/tulip-4");
    }
    _camera.HalfHeight = 2000;  // shows the whole garden, as for the saved picture
    _camera.Host().SetWorldPosition({0, -450});
    for (int i = 0; i < 5; ++i) World::Step(1 / 30.f);
    _save.StorageCode = "design:1", _save.Title = "2026.12.24";
    _save.Image = Base64Image{AreaUtility::DrawAreaDesign(_camera).ToPng()};
  }
  ~Garden() {
    _all.Destroy();
    World::Step(1 / 30.f);
    Window::Close();
  }

  void Draw() { _pixels = _camera.Render(1705, 640); }
  /// Does the main thread's work besides drawing. PNG encoding runs in another thread.
  void Send() {
    const TextureRef picture = Texture::From(_pixels);
    _pixels = picture->Read();
    _sent = ToJson(_save).size();
  }

 private:
  static constexpr int PIECES = 2000;

  Node& _all = Node::Create("garden");
  Camera& _camera = Node::Create("eye", &_all).Add<Camera>();
  DesignSaveCommand _save;
  Picture _pixels;
  size_t _sent = 0;
};

const Bench::Row STALL("design-stall", 1.2, [] {
  Garden garden;
  // The time for drawing varies much on a busy machine, so the same measurement is used on both sides.
  const auto [send, draw] = Bench::Compare([&] { garden.Send(); }, [&] { garden.Draw(); }, 60);
  return Bench::Result{draw + send, draw};
});

}  // namespace
}  // namespace Halvo
