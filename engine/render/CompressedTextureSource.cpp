#include <chrono>
#include <climits>

#include "engine/base/Log.h"
#include "engine/data/Pixels.h"
#include "engine/render/DynamicAtlas.h"
#include "engine/render/Gpu.h"
#include "engine/render/Mosaic.h"
#include "engine/render/TextureSource.h"

namespace Engine {
namespace {

using GpuRegion = Texture::GpuRegion;
constexpr GpuRegion NOWHERE;

/// Number of pixels that may still be uploaded in this frame. Compressed blocks need no unpacking, so there may be more
/// of them.
int64_t uploadBudget = 0;
void SetUploadLimit() { uploadBudget = Gpu::TakesBlocks() ? 1 << 23 : 1 << 18; }
bool isFullQuality = false;  // set by FullQualityScope

/// Memory for the pixels of an upload, reused by the next one.
template <class T> std::vector<T>& Buffer(size_t size) {
  static auto& buffer = *new std::vector<T>;
  if (buffer.size() < size) buffer.resize(size);
  return buffer;
}

}  // namespace

/// A sheet on the GPU, with its smaller copies.
struct CompressedTextureSource::Sheet {
  const CompressedPicture& blocks;
  const size_t count;  // number of copies that may be drawn
  std::array<DynamicAtlas::Entry, 4> entries{};
  size_t wanted = 0;
  bool isQueued = false;         // `wanted` is in the queue for uploads
  std::vector<Colour32> pixels;  // pixels of the first copy, if they were unpacked in advance

  Sheet(const CompressedPicture& blocks, size_t maxCopies)
      : blocks(blocks), count(std::min(maxCopies, blocks.MipLevels().size())) {}
  ~Sheet() {
    if (isQueued) std::erase(Queue(), this);
  }

  static std::vector<Sheet*>& Queue() {
    static auto& queue = *new std::vector<Sheet*>;  // never destroyed: textures may outlive static objects
    return queue;
  }
  void Request(size_t copy) {
    if (count == 0) return;
    wanted = copy;
    if (!std::exchange(isQueued, true)) Queue().push_back(this);
  }

  bool IsUploaded(size_t copy) const {
    return entries[copy].Region.Array && entries[copy].UploadedRows == blocks.MipLevels()[copy].Rows;
  }

  const GpuRegion& Show(size_t copy) {
    DynamicAtlas::MarkUsed(entries[copy]);
    return entries[copy].Region;
  }

  /// Returns how many pixels of a copy aren't uploaded yet.
  int64_t PixelsLeft(size_t copy) const {
    const auto& blocks = this->blocks.MipLevels()[copy];
    const int there = entries[copy].Region.Array ? entries[copy].UploadedRows : 0;
    return int64_t(blocks.Rows - there) * blocks.Columns * CompressedPicture::BLOCK * CompressedPicture::BLOCK;
  }

  /// Returns this copy, or a smaller one to show for some frames if uploading this one would delay the frame.
  size_t FindAffordable(size_t copy) const {
    constexpr size_t COARSER = 2;
    constexpr int64_t SMALL = 1 << 15;
    const size_t last = std::min(copy + COARSER, count - 1);
    while (!isFullQuality && copy < last && !IsUploaded(copy) && PixelsLeft(copy) > std::max(uploadBudget, SMALL))
      ++copy;
    return copy;
  }

  const GpuRegion& Find(size_t copy) {
    if (IsUploaded(copy)) return Show(copy);
    for (size_t finer = copy; finer-- > 0;) {  // a larger copy is shown until there is time
      if (!IsUploaded(finer)) continue;
      Request(copy);
      return Show(finer);
    }
    const size_t affordable = FindAffordable(copy);
    if (affordable != copy) Request(copy);
    for (copy = affordable; copy < count; ++copy) {  // if there is no space, a smaller copy is shown
      if (IsUploaded(copy)) return Show(copy);
      uploadBudget -= PixelsLeft(copy);
      if (Upload(copy, INT_MAX)) return Show(copy);
    }
    Log::WriteThrottled(LogLevel::Warning, "too many pictures are visible at once for the texture memory");
    return NOWHERE;
  }

  /// Uploads up to `rows` more rows of blocks. Returns false if there is no space.
  bool Upload(size_t number, int rows) {
    // Unpacks in small steps: allocating memory for everything may take longer than the unpacking.
    constexpr int BLOCK = CompressedPicture::BLOCK, AT_ONCE = 2048;  // maximum number of blocks in a step
    const auto& copy = blocks.MipLevels()[number];
    DynamicAtlas::Entry& entry = entries[number];
    GpuRegion& region = entry.Region;
    const bool hasPlace = region.Array || DynamicAtlas::Allocate(entry, copy.Columns * BLOCK, copy.Rows * BLOCK,
                                                                 1.f / float(1 << number));
    if (!hasPlace) return false;
    const int to = entry.UploadedRows + std::min(copy.Rows - entry.UploadedRows, rows),
              step = std::max(1, AT_ONCE / copy.Columns);
    const auto write = [&](auto& buffer, int until) {
      blocks.Unpack(copy, entry.UploadedRows, until, buffer.data());
      Gpu::Write(region.Array, region.Layer, region.X, region.Y + entry.UploadedRows * BLOCK, copy.Columns * BLOCK,
                 (until - entry.UploadedRows) * BLOCK, buffer.data());
    };
    if (number == 0 && !pixels.empty()) {
      const int columns = copy.Columns * BLOCK, row = entry.UploadedRows * BLOCK;
      Gpu::Write(region.Array, region.Layer, region.X, region.Y + row, columns, to * BLOCK - row,
                 &pixels[size_t(row * columns)]);
      entry.UploadedRows = to;
      if (to == copy.Rows) pixels = {};
    }
    while (entry.UploadedRows < to) {
      const int until = std::min(to, entry.UploadedRows + step);
      const size_t count = size_t(until - entry.UploadedRows) * size_t(copy.Columns);
      if (Gpu::TakesBlocks()) write(Buffer<uint8_t>(count * CompressedPicture::BYTES), until);
      else write(Buffer<Colour32>(count * BLOCK * BLOCK), until);
      entry.UploadedRows = until;
    }
    return true;
  }
};

TextureRef CompressedTextureSource::Make(PicturePackageRef package) {
  const int width = package->Width, height = package->Height;
  return std::make_shared<Texture>(width, height, std::make_unique<CompressedTextureSource>(std::move(package)));
}

std::function<TextureRef()> CompressedTextureSource::Prepare(PicturePackageRef package) {
  const auto pixels = std::make_shared<Unpacked>(Unpack(*package));
  return [package = std::move(package), pixels] {
    const TextureRef texture = Make(package);
    static_cast<CompressedTextureSource&>(*texture->Source()).QueueUpload(std::exchange(*pixels, {}));
    return texture;
  };
}

CompressedTextureSource::CompressedTextureSource(PicturePackageRef package) : _package(std::move(package)) {
  const size_t maxCopies = _package->Pieces.empty() ? SIZE_MAX : Mosaic::COPIES + 1;
  for (const auto& sheet : _package->Sheets) _sheets.push_back(std::make_unique<Sheet>(*sheet, maxCopies));
}

CompressedTextureSource::~CompressedTextureSource() = default;

const GpuRegion& CompressedTextureSource::EnsureUploaded(size_t number, float minification) {
  if (!Gpu::Ready() || _sheets.empty() || _sheets[number]->count == 0) return NOWHERE;
  DynamicAtlas::UpdateContext();
  Sheet& sheet = *_sheets[number];
  size_t copy = 0;
  for (; minification >= Texture::MAX_MINIFICATION && copy + 1 < sheet.count; minification /= 4) ++copy;
  return sheet.Find(copy);
}

Picture CompressedTextureSource::Read() const {
  if (_package->Pieces.empty()) return _package->Sheets.empty() ? Picture() : _package->Sheets.front()->Decompress();
  std::vector<Picture> sheets;
  for (const auto& sheet : _package->Sheets) sheets.push_back(sheet->Decompress());
  Picture whole(_package->Width, _package->Height);
  for (const auto& [place, source, number] : _package->Pieces) {
    const Picture& sheet = sheets[size_t(number)];
    for (int dy = 0; dy < int(place.h); ++dy) {
      const Colour32* const from = &sheet.At(int(source.x), int(source.y) + dy);
      Colour32* const to = &whole.At(int(place.x), int(place.y) + dy);
      if (source.w == place.w) std::copy_n(from, int(place.w), to);
      else std::fill_n(to, int(place.w), *from);
    }
  }
  return whole;
}

bool CompressedTextureSource::IsOpaque() {
  if (!_isOpaque) _isOpaque = IsWhole() && !_sheets.empty() && _package->Sheets.front()->IsOpaque();
  return *_isOpaque;
}

CompressedTextureSource::FullQualityScope::FullQualityScope() { isFullQuality = true; }
CompressedTextureSource::FullQualityScope::~FullQualityScope() { isFullQuality = false; }
bool CompressedTextureSource::FullQualityScope::IsWanted() { return isFullQuality; }

CompressedTextureSource::Unpacked CompressedTextureSource::Unpack(const PicturePackage& package) {
  constexpr int64_t LARGE = 1 << 19;  // pixels; larger pictures are unpacked step by step
  Unpacked all;
  if (!Gpu::NeedsPixels() || int64_t(package.Width) * package.Height > LARGE) return all;
  for (const auto& sheet : package.Sheets) {
    auto& pixels = all.emplace_back();
    if (sheet->MipLevels().empty()) continue;
    const auto& copy = sheet->MipLevels().front();
    pixels.resize(size_t(copy.Columns * copy.Rows) * CompressedPicture::BLOCK * CompressedPicture::BLOCK);
    sheet->Unpack(copy, 0, copy.Rows, pixels.data());
  }
  return all;
}

void CompressedTextureSource::QueueUpload(Unpacked pixels) {
  for (size_t i = 0; i < _sheets.size(); ++i) {
    if (i < pixels.size()) _sheets[i]->pixels = std::move(pixels[i]);
    _sheets[i]->Request(0);
  }
}

bool CompressedTextureSource::IsUploading() const {
  return Gpu::Ready() &&
         std::ranges::any_of(_sheets, [](auto& sheet) { return sheet->isQueued && sheet->wanted == 0; });
}

void CompressedTextureSource::UploadSome(double seconds) {
  using Time = std::chrono::steady_clock;
  constexpr int PIXELS = 1 << 18;  // pixels in a step, which takes one or two milliseconds
  const auto end = Time::now() + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds));
  if (!Gpu::Ready()) return;
  SetUploadLimit();
  DynamicAtlas::NextFrame();
  DynamicAtlas::UpdateContext();
  auto& queue = Sheet::Queue();
  size_t done = 0;
  while (done < queue.size()) {
    Sheet& sheet = *queue[done];
    const int row =
        sheet.blocks.MipLevels()[sheet.wanted].Columns * CompressedPicture::BLOCK * CompressedPicture::BLOCK;
    const int64_t missing = sheet.PixelsLeft(sheet.wanted);
    const bool isStarted = !sheet.IsUploaded(sheet.wanted) && sheet.Upload(sheet.wanted, PIXELS / row + 1);
    if (isStarted) uploadBudget -= missing - sheet.PixelsLeft(sheet.wanted);
    if (!isStarted || sheet.IsUploaded(sheet.wanted)) {
      sheet.isQueued = false;
      ++done;
    }
    if (isStarted && Time::now() >= end) break;
  }
  queue.erase(queue.begin(), queue.begin() + std::ptrdiff_t(done));
}

TextureMask::TextureMask(const Texture& texture) {
  const auto* const compressed = dynamic_cast<const CompressedTextureSource*>(texture.Source());
  const bool isWhole = compressed && compressed->Package().Pieces.empty() && !compressed->Package().Sheets.empty();
  if (isWhole) _mask = &compressed->Package().Sheets.front()->Mask();
  else _own = AlphaMask(compressed ? compressed->Read() : texture.Pixels());
}

std::optional<std::string> TextOf(const Texture& texture) {
  const auto* const compressed = dynamic_cast<const CompressedTextureSource*>(texture.Source());
  return compressed ? compressed->Package().Text : Pixels::EmbeddedText(texture.Pixels());
}

}  // namespace Engine
