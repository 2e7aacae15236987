#include <cstdio>
#include <fstream>
#include "engine/base/Text.h"
#include "engine/base/Format.h"
#include "engine/data/Resources.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Input.h"
#include "game/gallery/Gallery.h"
using namespace Engine;
// preview page out w h insets(l) frames [script: press:x,y release ...]
int main(int argc, char** argv) {
  const int page = atoi(argv[1]), w = argc > 3 ? atoi(argv[3]) : 1136, h = argc > 4 ? atoi(argv[4]) : 640;
  if (argc > 5) Screen::SetInsets({0, float(atof(argv[5])), float(atof(argv[5])) / 2, float(atof(argv[5]))});
  const int frames = argc > 6 ? atoi(argv[6]) : 6;
  Screen::SetSize({float(w), float(h)});
  Window::Open({.Title = "preview", .Width = w, .Height = h, .Hidden = true});
  Resources::SetRoot("build/run/assets");
  AddRender(Kinds::All());
  AddUi(Kinds::All());
  Gallery::AddGallery(Kinds::All());
  bool loaded = false;
  Start(World::Root(), [&]() -> Task<> {
    co_await Scenes::Load("Gallery");
    loaded = true;
  });
  for (int i = 0; i < 200 && !loaded; ++i) { World::Step(1 / 30.); usleep(1000); }
  if (!loaded) return 1;
  World::Send("gallery", "ShowPage", {Argument(page)});
  for (int i = 0; i < frames; ++i) World::Step(1 / 30.);
  for (int i = 7; i < argc; ++i) {
    const std::string_view step = argv[i];
    const auto colon = step.find(':');
    const std::string_view kind = step.substr(0, colon), rest = colon == step.npos ? "" : step.substr(colon + 1);
    const auto parts = Strings::Split(rest, ',');
    const auto at = [&] { return Vec2{*ParseNumber<float>(parts[0]), float(h) - *ParseNumber<float>(parts[1])}; };
    if (kind == "down") Input::Add({.What = InputEvent::Press, .Position = at()});
    if (kind == "move") Input::Add({.What = InputEvent::Move, .Position = at()});
    if (kind == "up") Input::Add({.What = InputEvent::Release, .Position = at()});
    if (kind == "type") Input::Add({.What = InputEvent::Type, .Text = std::string(rest)});
    World::Step(1 / 30.);
    if (kind == "wait") for (int k = atoi(std::string(rest).c_str()); k > 0; --k) World::Step(1 / 30.);
  }
  const Bytes png = Window::Shot().ToPng();
  std::ofstream(argv[2], std::ios::binary) << png;
  World::Close();
  Window::Close();
}
