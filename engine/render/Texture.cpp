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
  unsigned context = 0;
  std::vector<ShelfAllocator> all;
};
Pages& pages = *new Pages;  // never destroyed: textures may outlive static objects

Texture::GpuRegion Allocate(int width, int height) {
  if (pages.context != Gpu::ContextId()) {
    pages = {Gpu::ContextId(), std::vector<ShelfAllocator>(PAGES, ShelfAllocator(PAGE))};
    Gpu::MakeShared(Gpu::CHANGING, PAGE, PAGES, Gpu::Format::Pixels);
  }
  for (const bool any : {false, true}) {
    for (size_t layer = 0; layer < pages.all.size(); ++layer) {
      const auto place = pages.all[layer].Allocate(width + 2 * EDGE, height + 2 * EDGE, any);
      if (place) return {Gpu::CHANGING, int(layer), place->x + EDGE, place->y + EDGE, {}, {}};
    }
  }
  return {};
}

}  // namespace

// ---- Textures with a TextureSource

std::function<TextureRef()> Texture::Prepare(Picture picture, bool keepPixels) {
  if (keepPixels || picture.Empty()) {
    // The function is copied when it is awaited, so it holds large data by shared_ptr.
    return [picture = std::make_shared<Picture>(std::move(picture))] {
      return std::make_shared<Texture>(std::move(*picture));
    };
  }
  return CompressedTextureSource::Prepare(std::make_shared<const PicturePackage>(picture));
}

Texture::Texture(int width, int height, std::unique_ptr<TextureSource> source)
    : _source(std::move(source)), _width(width), _height(height), _updates(1) {}

/// Reads the pixels from the TextureSource and keeps them from now on.
void Texture::KeepPixels() {
  if (!_source) return;
  _pixels = std::exchange(_source, nullptr)->Read();
  _changed = {0, 0, _width, _height};
}

// ---- Textures that keep their pixels

Texture::Texture() = default;

Texture::Texture(Picture picture, bool keepPixels) {
  if (keepPixels || picture.Empty()) {
    _pixels = std::move(picture);
    Changed();
  } else {
    const TextureRef compressed = Prepare(std::move(picture), false)();
    _source = std::move(compressed->_source);
    _width = compressed->_width;
    _height = compressed->_height;
    _updates = 1;
  }
}

Texture::~Texture() { FreeRegion(); }

void Texture::Changed() {
  _source = nullptr;
  if (_pixels.Width != _width || _pixels.Height != _height) FreeRegion();
  _width = _pixels.Width;
  _height = _pixels.Height;
  _changed = {0, 0, _width, _height};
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
  if (_source && _source->Put(x, y, part)) return;
  KeepPixels();
  _pixels.Paste(x, y, part);
  if (_changed.right == 0) _changed = area;
  _changed = {std::min(_changed.x, area.x), std::min(_changed.y, area.y), std::max(_changed.right, area.right),
              std::max(_changed.top, area.top)};
}

Picture Texture::Read() const { return _source ? _source->Read() : _pixels; }

void Texture::Destroy() {
  Set({});
  _smaller = nullptr;
}

// ---- Uploading

void Texture::UploadSome(double seconds) { CompressedTextureSource::UploadSome(seconds); }

bool Texture::IsUploading() const { return _source && _source->IsUploading(); }

const Texture::GpuRegion& Texture::EnsureUploaded() { return EnsureUploaded(1); }

const Texture::GpuRegion& Texture::EnsureUploaded(float minification) {
  if (_source) {
    if (_source->IsWhole()) return _source->EnsureUploaded(minification);
    KeepPixels();  // the caller needs the picture as one quad
  }
  if (minification >= MAX_MINIFICATION && std::max(_width, _height) > 1) {
    if (std::exchange(_smallerUpdates, _updates) != _updates) Shrink();
    return _smaller->EnsureUploaded(minification / 4);
  }
  if (Gpu::Ready() && (_changed.right || _context != Gpu::ContextId())) Upload();
  return _region;
}

void Texture::Shrink() {
  if (!_smaller) _smaller = std::make_unique<Texture>();
  _smaller->_scale = _scale / 2;
  _smaller->Set(_pixels.Half());
}

void Texture::FreeRegion() {
  const GpuRegion region = std::exchange(_region, {});
  if (!region.Array || !Gpu::Ready() || _context != Gpu::ContextId()) return;
  if (region.Array != Gpu::CHANGING) return Gpu::FreeArray(region.Array);
  pages.all[size_t(region.Layer)].Free({region.X - EDGE, region.Y - EDGE}, _width + 2 * EDGE);
}

/// Uploads all that has changed.
void Texture::Upload() {
  if (std::exchange(_context, Gpu::ContextId()) != Gpu::ContextId()) {
    _region = {};
    _changed = {0, 0, _width, _height};
  }
  const Area changed = std::exchange(_changed, {});
  if (_pixels.Empty()) return;
  if (!_region.Array) {
    if (std::max(_width, _height) > Gpu::LargestTexture()) {
      return Log::WriteThrottled(LogLevel::Error, "the texture " + Name + " is too large for the GPU");
    }
    _region = Allocate(_width, _height);
    if (!_region.Array) {
      _region = {Gpu::MakeArray(_width, _height)};
    }
    const auto [width, height] = Gpu::SizeOf(_region.Array);
    const Vec2 whole{float(width), float(height)};
    _region.TexelSize = Vec2{_scale, _scale} / whole;
    _region.Origin = Vec2{float(_region.X), float(_region.Y)} / whole;
  }

  // Includes the edges, which repeat the border.
  const int edge = _region.Array == Gpu::CHANGING ? EDGE : 0;
  const int x = changed.x - edge, y = changed.y - edge, width = changed.right + edge - x,
            height = changed.top + edge - y;
  // In parts, since a buffer for a large picture would take longer to allocate than to fill.
  constexpr int AT_ONCE = 1 << 16;  // pixels
  static std::vector<Colour32> pixels;
  const int left = std::max(0, -x), right = std::min(width, _width - x), end = y + height;
  for (int from = y, until; from < end; from = until) {
    until = std::min(end, from + AT_ONCE / width + 1);
    pixels.resize(std::max(pixels.size(), size_t(width) * size_t(until - from)));
    Colour32* to = pixels.data();
    for (int row = from; row < until; ++row, to += width) {
      Pixels::PremultiplyAlpha(&_pixels.At(x + left, std::clamp(row, 0, _height - 1)), to + left, right - left);
      std::fill(to, to + left, to[left]);
      std::fill(to + right, to + width, to[right - 1]);
    }
    Gpu::Write(_region.Array, _region.Layer, _region.X + x, _region.Y + from, width, until - from, pixels.data());
  }
}

}  // namespace Engine
