#include "engine/render/Texture.h"

#include "engine/base/Log.h"
#include "engine/data/Pixels.h"
#include "engine/render/Gpu.h"
#include "engine/render/ShelfAllocator.h"
#include "engine/render/TextureSource.h"

namespace Engine {
namespace {

// Pages for textures that change are small, since some drivers copy a whole page when one pixel changes.
constexpr int PAGE = 1024, PAGES = 3;
constexpr int EDGE = 1;  // pixels around a texture that repeat its border, for smooth filtering

struct Pages {
  unsigned card = 0;
  std::vector<ShelfAllocator> all;
};
Pages& pages = *new Pages;  // never destroyed: textures may outlive static objects

Texture::GpuRegion FindRoom(int width, int height) {
  if (pages.card != Gpu::ContextId()) {
    pages = {Gpu::ContextId(), std::vector<ShelfAllocator>(PAGES, ShelfAllocator(PAGE))};
    Gpu::MakeShared(Gpu::CHANGING, PAGE, PAGES, Gpu::Format::Pixels);
  }
  for (const bool any : {false, true}) {
    for (size_t layer = 0; layer < pages.all.size(); ++layer) {
      const auto room = pages.all[layer].Take(width + 2 * EDGE, height + 2 * EDGE, any);
      if (room) return {Gpu::CHANGING, int(layer), room->x + EDGE, room->y + EDGE, {}, {}};
    }
  }
  return {};
}

}  // namespace

// ---- Textures with a TextureSource

std::function<TextureRef()> Texture::Prepare(Picture picture, bool keepPixels) {
  // Awaiting the returned function copies it, so everything large is shared.
  if (keepPixels || picture.Empty()) {
    return [picture = std::make_shared<Picture>(std::move(picture))] {
      return std::make_shared<Texture>(std::move(*picture));
    };
  }
  const auto package = std::make_shared<const PicturePackage>(picture);
  return [package,
          pixels = std::make_shared<CompressedTextureSource::Unpacked>(CompressedTextureSource::Unpack(*package))] {
    const TextureRef texture = CompressedTextureSource::Make(package);
    static_cast<CompressedTextureSource&>(*texture->Source()).QueueUpload(std::exchange(*pixels, {}));
    return texture;
  };
}

Texture::Texture(int width, int height, std::unique_ptr<TextureSource> content)
    : _content(std::move(content)), _width(width), _height(height), _updates(1) {}

/// Reads the pixels from the TextureSource and keeps them from now on.
void Texture::Join() {
  if (!_content) return;
  _pixels = std::exchange(_content, nullptr)->Read();
  _fresh = {0, 0, _width, _height};
}

// ---- Textures that keep their pixels

Texture::Texture() = default;

Texture::Texture(Picture picture, bool keepPixels) {
  if (keepPixels || picture.Empty()) {
    _pixels = std::move(picture);
    Changed();
  } else {
    const TextureRef still = Prepare(std::move(picture), false)();
    _content = std::move(still->_content);
    _width = still->_width;
    _height = still->_height;
    _updates = 1;
  }
}

Texture::~Texture() { Leave(); }

void Texture::Changed() {
  _content = nullptr;
  if (_pixels.Width != _width || _pixels.Height != _height) Leave();
  _width = _pixels.Width;
  _height = _pixels.Height;
  _fresh = {0, 0, _width, _height};
  ++_updates;
}

void Texture::Set(const Picture& picture) {
  _pixels = picture;
  Changed();
}

void Texture::Put(int x, int y, const Picture& part) {
  const Area area{std::max(x, 0), std::max(y, 0), std::min(x + part.Width, _width), std::min(y + part.Height, _height)};
  if (area.x >= area.right || area.y >= area.top) return;
  ++_updates;
  if (_content && _content->Put(x, y, part)) return;
  Join();
  _pixels.Paste(x, y, part);
  if (_fresh.right == 0) _fresh = area;
  _fresh = {std::min(_fresh.x, area.x), std::min(_fresh.y, area.y), std::max(_fresh.right, area.right),
            std::max(_fresh.top, area.top)};
}

Picture Texture::Read() const { return _content ? _content->Read() : _pixels; }

void Texture::Destroy() {
  Set({});
  _half = nullptr;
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

/// It may have to lie elsewhere now.
void Texture::Move() {
  Join();
  Leave();
  _fresh = {0, 0, _width, _height};
}

// ---- Uploading

void Texture::UploadSome(double seconds) { CompressedTextureSource::UploadSome(seconds); }

bool Texture::IsUploading() const { return _content && _content->IsUploading(); }

const Texture::GpuRegion& Texture::EnsureUploaded() { return EnsureUploaded(1); }

const Texture::GpuRegion& Texture::EnsureUploaded(float crowd) {
  if (_content) {
    if (_content->IsWhole()) return _content->EnsureUploaded(crowd);
    Join();  // the caller needs it as one quad
  }
  if (crowd >= MAX_MINIFICATION && std::max(_width, _height) > 1 && Plain()) {
    if (std::exchange(_halved, _updates) != _updates) Shrink();
    return _half->EnsureUploaded(crowd / 4);
  }
  if (Gpu::Ready() && (_fresh.right || _card != Gpu::ContextId())) Upload();
  return _spot;
}

void Texture::Shrink() {
  if (!_half) _half = std::make_unique<Texture>();
  _half->_unit = _unit / 2;
  _half->Set(_pixels.Half());
}

void Texture::Leave() {
  const GpuRegion spot = std::exchange(_spot, {});
  if (!spot.Array || !Gpu::Ready() || _card != Gpu::ContextId()) return;
  if (spot.Array != Gpu::CHANGING) return Gpu::FreeArray(spot.Array);
  pages.all[size_t(spot.Layer)].Give({spot.X - EDGE, spot.Y - EDGE}, _width + 2 * EDGE);
}

/// Uploads all that has changed.
void Texture::Upload() {
  if (std::exchange(_card, Gpu::ContextId()) != Gpu::ContextId()) {
    _spot = {};
    _fresh = {0, 0, _width, _height};
  }
  const Area fresh = std::exchange(_fresh, {});
  if (_pixels.Empty()) return;
  if (!_spot.Array) {
    if (std::max(_width, _height) > Gpu::LargestTexture()) {
      return Log::WriteThrottled(LogLevel::Error, "the texture " + Name + " is too large for the graphics card");
    }
    if (Plain()) _spot = FindRoom(_width, _height);
    if (!_spot.Array) {
      _spot = {Gpu::MakeArray(_width, _height, {_filter == Filter::Point, _wrap == Wrap::Repeat, _mips})};
    }
    const auto [width, height] = Gpu::SizeOf(_spot.Array);
    const Vec2 whole{float(width), float(height)};
    _spot.TexelSize = Vec2{_unit, _unit} / whole;
    _spot.Origin = Vec2{float(_spot.X), float(_spot.Y)} / whole;
  }

  // Includes the edges, which repeat the border.
  const int edge = _spot.Array == Gpu::CHANGING ? EDGE : 0;
  const int x = fresh.x - edge, y = fresh.y - edge, width = fresh.right + edge - x, height = fresh.top + edge - y;
  static std::vector<Colour32> pixels;
  pixels.resize(size_t(width) * size_t(height));
  const int left = std::max(0, -x), right = std::min(width, _width - x);
  Colour32* to = pixels.data();
  for (int row = y; row < y + height; ++row, to += width) {
    Pixels::PremultiplyAlpha(&_pixels.At(x + left, std::clamp(row, 0, _height - 1)), to + left, right - left);
    std::fill(to, to + left, to[left]);
    std::fill(to + right, to + width, to[right - 1]);
  }
  Gpu::Write(_spot.Array, _spot.Layer, _spot.X + x, _spot.Y + y, width, height, pixels.data());
  if (pixels.size() > 1 << 18) pixels = {};
}

}  // namespace Engine
