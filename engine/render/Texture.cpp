#include "engine/render/Texture.h"

#include <array>
#include <chrono>
#include <cstring>

#include "engine/base/Log.h"
#include "engine/render/Card.h"
#include "engine/render/Shelves.h"
#include "engine/render/Sprite.h"

namespace Engine {
namespace {

constexpr int EDGE = 1;  // pixels around a texture on a page that repeat its border, for smooth filtering
constexpr int PAGE = Texture::LARGEST_SHARED + 32;  // so that halves, quarters and eighths fit with their edges
// Each layer takes 17 MB, and more of them can only be had by copying all, which holds a frame.
constexpr size_t FOR_A_GARDEN = 8;
constexpr size_t MOST_LAYERS = 256;  // a vertex has a byte for it

/// The array of pages that small textures share.
struct Pages {
  unsigned array = 0, card = 0;
  int size = 0;
  std::vector<Shelves> layers;
};
Pages& pages = *new Pages;  // never destroyed: textures may live until the very end

std::vector<Texture*>& Waiting() {
  static auto& waiting = *new std::vector<Texture*>;
  return waiting;
}

bool Fits(int width, int height) {
  const int size = std::min(PAGE, Card::LargestTexture());
  return width + 2 * EDGE <= size && height + 2 * EDGE <= size;
}

/// Room on one of the pages, for the texture with its edges. At home if there is any.
Texture::Spot FindRoom(int width, int height, int home) {
  if (pages.card != Card::Age()) pages = {.card = Card::Age(), .size = std::min(PAGE, Card::LargestTexture())};
  auto& layers = pages.layers;
  const auto take = [&](size_t layer, bool any) -> Texture::Spot {
    const auto room = layers[layer].Take(width + 2 * EDGE, height + 2 * EDGE, any);
    if (!room) return {};
    return {pages.array, int(layer), room->x + EDGE, room->y + EDGE};
  };
  if (home >= 0 && size_t(home) < layers.size()) {
    if (const auto spot = take(size_t(home), true); spot.Array) return spot;
  }
  // Best in a row of about its height, but more layers are made only when there is no room at all.
  for (const bool any : {false, true}) {
    for (size_t layer = 0; layer < layers.size(); ++layer) {
      if (const auto spot = take(layer, any); spot.Array) return spot;
    }
  }
  const size_t made = layers.size();
  if (made == MOST_LAYERS) return {};
  layers.resize(made ? std::max(FOR_A_GARDEN, made + 4) : 2, Shelves(pages.size));
  if (pages.array) Card::Grow(pages.array, int(layers.size()));
  else pages.array = Card::MakeArray(pages.size, pages.size, int(layers.size()), {});
  return take(made, true);
}

/// Colours with their alpha multiplied in. So many at a time go through the processor side by side.
void Multiply(const Colour32* from, Colour32* to, int count) {
  constexpr int BLOCK = 8;
  constexpr uint32_t RED_AND_BLUE = 0xFF00FF, HALVES = 0x800080;
  std::array<uint32_t, BLOCK> block{};
  for (; count > 0; count -= BLOCK, from += BLOCK, to += BLOCK) {
    const size_t size = count >= BLOCK ? sizeof block : size_t(count) * sizeof *from;
    std::memcpy(block.data(), from, size);
    for (uint32_t& pixel : block) {
      const uint32_t alpha = pixel >> 24;
      const uint32_t two = (pixel & RED_AND_BLUE) * alpha + HALVES, green = (pixel >> 8 & 0xFF) * alpha + 0x80;
      pixel = (pixel & 0xFF000000) | ((two + (two >> 8 & RED_AND_BLUE)) >> 8 & RED_AND_BLUE) |
              ((green + (green >> 8)) & 0xFF00);
    }
    std::memcpy(static_cast<void*>(to), block.data(), size);
  }
}

}  // namespace

std::function<TextureRef()> Texture::Prepare(Picture picture, bool keepPixels) {
  std::optional<Mosaic> mosaic;
  if (std::max(picture.Width, picture.Height) > LARGEST_SHARED) mosaic = Mosaic::Of(picture);
  if (!mosaic) {
    return [picture = std::move(picture), keepPixels]() mutable {
      return std::make_shared<Texture>(std::move(picture), keepPixels);
    };
  }
  return [mosaic = std::move(*mosaic), keepPixels]() mutable {
    const auto texture = std::make_shared<Texture>(), sheet = std::make_shared<Texture>();
    sheet->_apart = true;  // it would fill a page that others share
    sheet->_copies = Mosaic::COPIES;
    sheet->_keep = texture->_keep = keepPixels;
    sheet->_pixels = std::exchange(mosaic.Sheet, {});
    sheet->Changed();
    texture->_width = mosaic.Width;
    texture->_height = mosaic.Height;
    texture->_updates = 1;
    texture->_cuttings = std::make_unique<Cuttings>(Cuttings{std::move(mosaic), sheet});
    return texture;
  };
}

Picture Texture::Cuttings::Whole() const {
  const Picture sheet = Sheet->Read();
  return sheet.Empty() ? Picture() : What.Whole(sheet);
}

void Texture::Join() {
  if (!_cuttings) return;
  _pixels = std::exchange(_cuttings, nullptr)->Whole();
  _fresh = {0, 0, _width, _height};
}

Texture::Texture() = default;

Texture::Texture(Picture picture, bool keepPixels) : _pixels(std::move(picture)), _keep(keepPixels) { Changed(); }

Texture::~Texture() {
  Leave();
  if (_waits) std::erase(Waiting(), this);
}

void Texture::Changed() {
  _cuttings = nullptr;
  if (_pixels.Width != _width || _pixels.Height != _height) Leave();
  _width = _pixels.Width;
  _height = _pixels.Height;
  _fresh = {0, 0, _width, _height};
  ++_updates;
  Queue();
}

void Texture::Queue() {
  if (!std::exchange(_waits, true)) Waiting().push_back(this);
}

void Texture::Set(const Picture& picture) {
  _pixels = picture;
  Changed();
}

void Texture::Put(int x, int y, const Picture& part) {
  Join();
  if (_pixels.Empty()) _pixels = Read();
  _pixels.Put(x, y, part);
  const Area area{std::max(x, 0), std::max(y, 0), std::min(x + part.Width, _width), std::min(y + part.Height, _height)};
  if (area.x >= area.right || area.y >= area.top) return;
  if (_fresh.right == 0) _fresh = area;
  _fresh = {std::min(_fresh.x, area.x), std::min(_fresh.y, area.y), std::max(_fresh.right, area.right),
            std::max(_fresh.top, area.top)};
  ++_updates;
  Queue();
}

Picture Texture::Read() const {
  if (_cuttings) return _cuttings->Whole();
  if (!_pixels.Empty() || !_spot.Array || _card != Card::Age()) return _pixels;
  return Card::Read(_spot.Array, _spot.Layer, _spot.X, _spot.Y, _width, _height);
}

void Texture::Destroy() {
  Leave();
  _half = nullptr;
  _cuttings = nullptr;
  _pixels = {};
  _width = _height = 0;
  _fresh = {};
}

bool Texture::Alone() const { return _apart || !Plain() || !Fits(_width, _height); }

/// Frees its place on the card.
void Texture::Leave() {
  const Spot spot = std::exchange(_spot, {});
  if (!spot.Array || !Card::Ready() || _card != Card::Age()) return;
  if (spot.Array == pages.array) {
    pages.layers[size_t(spot.Layer)].Give({spot.X - EDGE, spot.Y - EDGE}, _width + 2 * EDGE);
  } else {
    Card::FreeArray(spot.Array);
  }
}

/// It may have to lie elsewhere now.
void Texture::Move() {
  Join();
  if (_pixels.Empty()) _pixels = Read();
  Leave();
  _fresh = {0, 0, _width, _height};
  Queue();
}

void Texture::SetFilter(Filter filter) {
  if (std::exchange(_filter, filter) != filter) Move();
}

void Texture::SetWrap(Wrap wrap) {
  if (std::exchange(_wrap, wrap) != wrap) Move();
}

void Texture::SetMips(bool on) {
  if (std::exchange(_mips, on) != on) Move();
}

bool Texture::IsComing() const {
  if (_cuttings) return _cuttings->Sheet->IsComing();
  return _waits && _fresh.right && Card::Ready();
}

const Texture::Spot& Texture::OnCard() {
  if (_fresh.right || _card != Card::Age()) Upload(_height);
  return _spot;
}

const Texture::Spot& Texture::OnCard(float crowd) {
  if (crowd < CROWDED) return OnCard();
  if (_half && _halved == _updates) return _half->OnCard(crowd / 4);
  if (_copies > 0 && std::max(_width, _height) > 1 && Plain()) {
    _crowded = true;
    Queue();
  }
  return OnCard();
}

void Texture::Shrink() {
  if (!std::exchange(_crowded, false)) return;
  if (!_half) _half = std::make_unique<Texture>();
  _half->_copies = _copies - 1;
  _half->_keep = _keep;
  _half->_apart = _apart;
  _half->_unit = _unit / 2;
  _half->_home = _spot.Array == pages.array ? _spot.Layer : -1;
  _half->_pixels = _pixels.Empty() ? Read().Half() : _pixels.Half();
  _half->Changed();
  _halved = _updates;
}

/// At most so many rows of what is new.
void Texture::Upload(int rows) {
  if (!Card::Ready()) return;
  Join();
  if (std::exchange(_card, Card::Age()) != Card::Age()) {
    _spot = {};
    _fresh = {0, 0, _width, _height};
  }
  if (_pixels.Empty()) _fresh = {};  // it was on another card alone
  if (!_fresh.right) return Shrink();
  const bool alone = Alone();
  if (!_spot.Array) {
    if (std::max(_width, _height) > Card::LargestTexture()) {
      Log::Repeated(LogLevel::Error, "the texture " + Name + " is too large for the graphics card");
      _fresh = {};
      return;
    }
    if (!alone) _spot = FindRoom(_width, _height, _home);
    if (!_spot.Array) {
      const Card::Style style{_filter == Filter::Point, _wrap == Wrap::Repeat, _mips};
      _spot = {Card::MakeArray(_width, _height, 1, style)};
    }
    const Vec2 whole = _spot.Array == pages.array ? Vec2{float(pages.size), float(pages.size)} : Size();
    _spot.Pixel = Vec2{_unit, _unit} / whole;
    _spot.At = Vec2{float(_spot.X), float(_spot.Y)} / whole;
    if (alone && rows < _height) return;  // so much room takes its time as well
  }

  // With its edges, which repeat the border.
  const int edge = _spot.Array == pages.array ? EDGE : 0;
  const int top = _mips ? _fresh.top : std::min(_fresh.top, _fresh.y + rows);
  const int x = _fresh.x - edge, y = _fresh.y - edge, width = _fresh.right + edge - x, height = top + edge - y;
  static std::vector<Colour32> pixels;
  pixels.resize(size_t(width) * size_t(height));
  const int left = std::max(0, -x), right = std::min(width, _width - x);
  Colour32* to = pixels.data();
  for (int row = y; row < y + height; ++row, to += width) {
    Multiply(&_pixels.At(x + left, std::clamp(row, 0, _height - 1)), to + left, right - left);
    std::fill(to, to + left, to[left]);
    std::fill(to + right, to + width, to[right - 1]);
  }
  Card::Write(_spot.Array, _spot.Layer, _spot.X + x, _spot.Y + y, width, height, pixels.data());
  if (pixels.size() > 1 << 20) pixels = {};
  _fresh.y = top;
  if (top < _fresh.top) return;
  _fresh = {};
  if (!_keep) _pixels = {};
}

void Texture::UploadSome(double seconds) {
  using Time = std::chrono::steady_clock;
  const auto end = Time::now() + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds));
  constexpr int PIXELS = 1 << 18;  // in one go, which takes less than a millisecond
  auto& waiting = Waiting();
  size_t done = 0;
  do {
    while (done < waiting.size() && !waiting[done]->Busy()) waiting[done++]->_waits = false;
    if (done == waiting.size()) break;
    waiting[done]->Upload(PIXELS / std::max(1, waiting[done]->_width) + 1);
  } while (Card::Ready() && Time::now() < end);
  waiting.erase(waiting.begin(), waiting.begin() + std::ptrdiff_t(done));
}

}  // namespace Engine
