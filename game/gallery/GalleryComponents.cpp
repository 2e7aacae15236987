#include "game/gallery/GalleryComponents.h"

#include <numbers>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "engine/media/page/PageView.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Ui.h"

namespace Gallery {

void Press::Show(bool pressed) {
  auto* const face = Host().Get<Image>();
  if (!face || pressed == _pressed) return;
  _pressed = pressed;
  if (pressed) _up = std::exchange(face->Picture, _down);
  else face->Picture = _up;
  if (_label) _label->SetPosition(_label->Position() + Vec2{0, pressed ? -2.f : 2.f});
}

void Rows::OnWake() {
  for (int i = 0; i < _count; ++i) {
    Node& row = _row->Clone(&Host());
    if (Node* icon = row.Find("icon")) icon->Get<Image>()->Picture = _pictures[size_t(i) % _pictures.size()];
    if (Node* title = row.Find("title")) title->Get<Engine::Text>()->Set("No. " + std::to_string(i + 1));
  }
}

void Tally::OnWake() {
  for (auto& button : _buttons) {
    button->Clicked.Subscribe(*this, [this] { Host().Get<Engine::Text>()->Set(std::to_string(++_taps) + " かい"); });
  }
}

void Gauge::OnWake() {
  auto& slider = *Host().Get<Slider>();
  slider.Changed.Subscribe(*this, [this](float value) { Show(value); });
  Show(slider.Value());
}

void Gauge::Show(float value) {
  _text->Set(Format::N0(value * 100) + "%");
  _picture->Draw.Amount = value;
}

void Carry::OnDown(const Pointer& pointer) {
  Host().ToFront();
  _touchOffset = Host().Position().Flat() - Ui::FromScreen(*Host().Parent(), pointer.Position);
}

void Carry::OnDrag(const Pointer& pointer) {
  const Box room = Host().Parent()->Rectangle().Area();
  const Vec2 middle = Host().Rectangle().Area().Centre(),
             at = Ui::FromScreen(*Host().Parent(), pointer.Position) + _touchOffset + middle;
  Host().SetPosition(
      {Vec2{std::clamp(at.x, room.Min().x, room.Max().x), std::clamp(at.y, room.Min().y, room.Max().y)} - middle,
       Host().Position().z});
}

void Mover::OnStart() {
  Node& node = Host();
  const Vec2 from = node.RectangleOrNull() ? node.Rectangle().Position() : node.Position().Flat();
  const Vec3 start = node.Position();
  const auto at = [&](float x, float y) { return Vec3(start.Flat() + _by * Vec2{x, y}, start.z); };
  Tween tween;
  switch (_how) {
    case Move: tween = Motion::Move(node, from + _by, _seconds); break;
    case Jump: tween = Motion::Jump(node, start.Flat() + Vec2{_by.x, 0}, _by.y, 3, _seconds); break;
    case Path: tween = Motion::Path(node, {at(0.3f, 1), at(0.6f, -0.6f), at(1, 0.4f)}, _seconds); break;
    case Spin: tween = Motion::Spin(node, 360, _seconds); break;
    case Punch: tween = Motion::Punch(node, _by, _seconds); break;
    case Fade: tween = Motion::Fade(*node.Get<Graphic>(), 0, _seconds); break;
    case Swell: tween = Motion::Scale(node, _by, _seconds); break;
  }
  tween.With(_ease).Loops(0, _how != Spin && _how != Punch);
}

void Cheer::OnWake() {
  Host().Get<Button>()->Clicked.Subscribe(*this, [this] {
    _who->Play(0, _cheering, false, 0.15f);
    _who->Queue(0, _idle, true, 0);
  });
}

void Burst::OnWake() {
  Host().Get<Button>()->Clicked.Subscribe(*this, [this] { _what->Play(); });
}

void Rainbow::OnWake() {
  constexpr int STEPS = 24;
  constexpr float INNER = 34, OUTER = 70;
  const std::array colours{Colour::Rgb(0xA594FE, 0), Colour::Rgb(0xA594FE), Colour::Rgb(0x78BEE8),
                           Colour::Rgb(0x93C653),    Colour::Rgb(0xFFDF5C), Colour::Rgb(0xFF7C79),
                           Colour::Rgb(0xFF7C79, 0)};  // transparent edges
  Mesh mesh;
  for (int i = 0; i <= STEPS; ++i) {
    const float angle = std::numbers::pi_v<float> * float(i) / STEPS;
    for (size_t band = 0; band < colours.size(); ++band) {
      const float radius = INNER + (OUTER - INNER) * float(band) / float(colours.size() - 1);
      mesh.Points.push_back({std::cos(angle) * radius, std::sin(angle) * radius});
      mesh.Colours.push_back(colours[band]);
    }
  }
  const int row = int(colours.size());
  for (int at = 0; at < STEPS * row; ++at) {
    if (at % row == row - 1) continue;
    mesh.Triangles.insert(mesh.Triangles.end(), {at, at + 1, at + row, at + 1, at + row + 1, at + row});
  }
  Host().Get<MeshRenderer>()->Set(std::move(mesh));
}

void Jukebox::OnWake() {
  for (const std::string& name : _names) {
    _row->Clone(&Host()).Get<Button>()->Clicked.Subscribe(*this, [this, name] { Play(name); });
  }
  ShowNames();
}

void Jukebox::ShowNames(const std::string& playing) {
  const auto rows = Host().Children();
  for (size_t i = 0; i < _names.size(); ++i) {
    const std::string note = _names[i] == playing ? "♪ " : "";
    rows[i]->Find("title")->Get<Engine::Text>()->Set(note + Strings::Replace(_names[i], "yr_sound_", ""));
  }
}

void Jukebox::Play(const std::string& name) {
  const ClipRef clip = Resources::Get<Clip>("sounds/" + name);
  if (!_music) return _source->PlayOnce(clip);
  const bool stops = _source->Playing() && _source->Clip() == clip;
  _source->SetClip(stops ? nullptr : clip);
  if (!stops) _source->Play();
  ShowNames(stops ? "" : name);
}

void Loudness::OnWake() {
  Host().Get<Slider>()->Changed.Subscribe(*this, [this](float volume) {
    for (auto& source : _sources) source->Volume = volume;
  });
}

void Photo::OnWake() {
  Host().Get<Button>()->Clicked.Subscribe(*this, [this] { Take(); });
}

void Photo::OnStart() {
  AfterFrames(*this, 2, [this] { Take(); });  // the layout is complete by then
}

void Photo::Take() {
  const Box area = _what->Rectangle().Area();
  const Vec2 size = area.Size() * 2;
  _eye->HalfHeight = (_what->ToWorld(area.Max()) - _what->ToWorld(area.Min())).y / 2;
  _shown->Picture = Sprite::FromTexture(Texture::From(_eye->Render(int(size.x), int(size.y), _what.Get())));
}

void Rope::OnLateUpdate(float) {
  constexpr int STEPS = 16;
  const Vec3 unit = Host().ToWorld(Vec2{1, 1}) - Host().ToWorld(Vec2());
  auto& line = *Host().Get<LineRenderer>();
  line.FromWidth = line.ToWidth = 2 * unit.x;
  const Vec3 from = _from->ToWorld(_from->Rectangle().Area().Centre()),
             to = _to->ToWorld(_to->Rectangle().Area().Centre());
  line.Points.resize(STEPS + 1);
  for (int i = 0; i <= STEPS; ++i) {
    const float progress = float(i) / STEPS;
    line.Points[size_t(i)] = from + (to - from) * progress - Vec3(0, 100 * unit.y * progress * (1 - progress));
  }
}

void Leaflet::OnStart() { Host().Get<PageView>()->Page.LoadText(Resources::Read(_file).value_or("")); }

REGISTER_COMPONENT(Press);
REGISTER_COMPONENT(Tally);
REGISTER_COMPONENT(Gauge);
REGISTER_COMPONENT(Carry);
REGISTER_COMPONENT(Mover);
REGISTER_COMPONENT(Cheer);
REGISTER_COMPONENT(Burst);
REGISTER_COMPONENT(Rows);
REGISTER_COMPONENT(Rainbow);
REGISTER_COMPONENT(Jukebox);
REGISTER_COMPONENT(Loudness);
REGISTER_COMPONENT(Photo);
REGISTER_COMPONENT(Rope);
REGISTER_COMPONENT(Leaflet);

}  // namespace Gallery
