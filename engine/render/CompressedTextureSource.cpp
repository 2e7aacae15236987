#include <chrono>
#include <climits>
#include <deque>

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
void SetUploadLimit() { uploadBudget = Gpu::TakesBlocks() ? 1 << 23 : 1 << 17; }
bool isFullQuality = false;  // set by FullQualityScope
constexpr int BLOCK = CompressedPicture::BLOCK;
constexpr int STEP = 1 << 16;  // pixels to unpack or upload at once, which takes a millisecond at most

/// Memory for the pixels of an upload, reused by the next one.
template <class T> std::vector<T>& Buffer(size_t size) {
  static auto& buffer = *new std::vector<T>;
  if (buffer.size() < size) buffer.resize(size);
  return buffer;
}

}  // namespace

/// A sheet on the GPU, with its smaller copies.
struct CompressedTextureSource::Sheet {
  const CompressedPictureRef picture;
  const CompressedPicture& blocks = *picture;
  const size_t count;  // number of copies that may be drawn
  std::array<DynamicAtlas::Entry, 4> entries{};
  size_t wanted = 0;
  bool isQueued = false;             // `wanted` is in the queue for uploads
  std::deque<PixelStripRef> strips;  // the next rows of `wanted` for the GPU

  Sheet(CompressedPictureRef sheet, size_t maxCopies)
      : picture(std::move(sheet)), count(std::min(maxCopies, blocks.MipLevels().size())) {}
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

  int RowsUploaded(size_t copy) const { return entries[copy].Region.Array ? entries[copy].UploadedRows : 0; }
  /// Returns how many pixels of a copy aren't uploaded yet.
  int64_t PixelsLeft(size_t copy) const {
    const auto& blocks = this->blocks.MipLevels()[copy];
    return int64_t(blocks.Rows - RowsUploaded(copy)) * blocks.Columns * BLOCK * BLOCK;
  }

  /// Lets other threads unpack what is to be uploaded next. `most`: number of pixels that may be kept for that.
  void UnpackAhead(int64_t& most) {
    const auto& copy = blocks.MipLevels()[wanted];
    const int uploaded = RowsUploaded(wanted), row = copy.Columns * BLOCK * BLOCK;
    while (!strips.empty() && !HasStrip(wanted, uploaded)) strips.pop_front();
    int from = strips.empty() ? uploaded : strips.back()->To;
    most -= int64_t(from - uploaded) * row;
    while (from < copy.Rows && most > 0) {
      const int to = std::min(copy.Rows, from + STEP / row + 1);
      strips.push_back(std::make_shared<PixelStrip>(picture, wanted, from, to));
      PixelStrip::UnpackInBackground(strips.back());
      most -= int64_t(to - from) * row;
      from = to;
    }
  }
  /// Returns whether `row` of a copy has been unpacked, or is being unpacked.
  bool HasStrip(size_t copy, int row) const {
    const PixelStrip* const next = strips.empty() ? nullptr : strips.front().get();
    return next && next->Copy == copy && next->From <= row && row < next->To && !Gpu::TakesBlocks();
  }
  bool IsUnpacking() const { return HasStrip(wanted, RowsUploaded(wanted)); }
  /// Returns whether no other thread has begun to unpack the next rows.
  bool IsWaiting() const { return IsUnpacking() && !strips.front()->IsTaken(); }
  /// Returns whether UploadStep() would take no longer than the upload itself.
  bool IsReady() const {
    return Gpu::TakesBlocks() || IsUploaded(wanted) || (IsUnpacking() && strips.front()->IsReady());
  }

  /// Returns this copy, or a smaller one to show for some frames if uploading this one would delay the frame.
  size_t FindAffordable(size_t copy) const {
    constexpr size_t COARSER = 2;
    constexpr int64_t SMALL = 1 << 14;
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
    constexpr int AT_ONCE = 2048;  // maximum number of blocks in a step
    const auto& copy = blocks.MipLevels()[number];
    DynamicAtlas::Entry& entry = entries[number];
    GpuRegion& region = entry.Region;
    const bool hasPlace = region.Array || DynamicAtlas::Allocate(entry, copy.Columns * BLOCK, copy.Rows * BLOCK,
                                                                 1.f / float(1 << number));
    if (!hasPlace) return false;
    const int to = entry.UploadedRows + std::min(copy.Rows - entry.UploadedRows, rows),
              step = std::max(1, AT_ONCE / copy.Columns);
    const auto write = [&](const void* data, int until) {
      Gpu::Write(region.Array, region.Layer, region.X, region.Y + entry.UploadedRows * BLOCK, copy.Columns * BLOCK,
                 (until - entry.UploadedRows) * BLOCK, data);
      entry.UploadedRows = until;
    };
    const auto unpack = [&](auto& buffer, int until) {
      blocks.Unpack(copy, entry.UploadedRows, until, buffer.data());
      write(buffer.data(), until);
    };
    while (entry.UploadedRows < to) {
      if (HasStrip(number, entry.UploadedRows)) {
        const PixelStripRef strip = strips.front();
        const int until = std::min(to, strip->To);
        const Colour32* const pixels = strip->Pixels(entry.UploadedRows);
        if (pixels) write(pixels, until);
        if (!pixels || until == strip->To) strips.pop_front();
        continue;
      }
      const int until = std::min(to, entry.UploadedRows + step);
      const size_t count = size_t(until - entry.UploadedRows) * size_t(copy.Columns);
      if (Gpu::TakesBlocks()) unpack(Buffer<uint8_t>(count * CompressedPicture::BYTES), until);
      else unpack(Buffer<Colour32>(count * BLOCK * BLOCK), until);
    }
    return true;
  }

  /// Uploads some more rows of the wanted copy. Removes it from the queue once it is complete, or if there is no space.
  /// Returns the number of uploaded pixels.
  int64_t UploadStep() {
    const int64_t missing = PixelsLeft(wanted);
    const int row = blocks.MipLevels()[wanted].Columns * BLOCK * BLOCK;
    const bool isStarted = !IsUploaded(wanted) && Upload(wanted, STEP / row + 1);
    const int64_t uploaded = isStarted ? missing - PixelsLeft(wanted) : 0;
    if (Gpu::TakesBlocks()) uploadBudget -= uploaded;
    if (!isStarted || IsUploaded(wanted)) {
      isQueued = false;
      strips.clear();
      std::erase(Queue(), this);
    }
    return uploaded;
  }
};

TextureRef CompressedTextureSource::Make(PicturePackageRef package) {
  const int width = package->Width, height = package->Height;
  return std::make_shared<Texture>(width, height, std::make_unique<CompressedTextureSource>(std::move(package)));
}

std::function<TextureRef()> CompressedTextureSource::Prepare(PicturePackageRef package) {
  const auto strips = std::make_shared<std::vector<PixelStripRef>>(Unpack(*package));
  return [package = std::move(package), strips] {
    const TextureRef texture = Make(package);
    static_cast<CompressedTextureSource&>(*texture->Source()).QueueUpload(std::exchange(*strips, {}));
    return texture;
  };
}

CompressedTextureSource::CompressedTextureSource(PicturePackageRef package) : _package(std::move(package)) {
  const size_t maxCopies = _package->Pieces.empty() ? SIZE_MAX : Mosaic::COPIES + 1;
  for (const auto& sheet : _package->Sheets) _sheets.push_back(std::make_unique<Sheet>(sheet, maxCopies));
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

std::vector<PixelStripRef> CompressedTextureSource::Unpack(const PicturePackage& package) {
  constexpr int64_t LARGE = 1 << 19;  // pixels; larger pictures are unpacked step by step
  std::vector<PixelStripRef> all;
  if (!Gpu::NeedsPixels() || int64_t(package.Width) * package.Height > LARGE) return all;
  for (const auto& sheet : package.Sheets) {
    auto& strip = all.emplace_back();
    if (sheet->MipLevels().empty()) continue;
    strip = std::make_shared<PixelStrip>(sheet, 0, 0, sheet->MipLevels().front().Rows);
    strip->Unpack();
  }
  return all;
}

void CompressedTextureSource::QueueUpload(const std::vector<PixelStripRef>& strips) {
  for (size_t i = 0; i < _sheets.size(); ++i) {
    if (i < strips.size() && strips[i]) _sheets[i]->strips = {strips[i]};
    _sheets[i]->Request(0);
  }
}

bool CompressedTextureSource::IsUploading() const {
  return Gpu::Ready() &&
         std::ranges::any_of(_sheets, [](auto& sheet) { return sheet->isQueued && sheet->wanted == 0; });
}

void CompressedTextureSource::UnpackAhead() {
  int64_t most = 1 << 22;  // pixels
  if (!Gpu::NeedsPixels()) return;
  for (Sheet* const sheet : Sheet::Queue()) {
    if (most > 0) sheet->UnpackAhead(most);
  }
}

void CompressedTextureSource::BeginUploads() {
  SetUploadLimit();
  DynamicAtlas::NextFrame();
  DynamicAtlas::UpdateContext();
}

void CompressedTextureSource::UploadSome(double seconds) {
  using Time = std::chrono::steady_clock;
  constexpr int64_t LEAST = 1 << 18;  // pixels in each frame, so that no picture stays coarse for long
  static bool isStuck = false;        // nothing was uploaded in the last frame
  const auto end = Time::now() + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds));
  if (!Gpu::Ready()) return;
  BeginUploads();
  auto& queue = Sheet::Queue();
  int64_t uploaded = 0;
  while (!queue.empty() && (uploaded < LEAST || Time::now() < end)) {
    auto next = std::ranges::find_if(queue, &Sheet::IsReady);
    if (next == queue.end() && uploaded < LEAST) next = std::ranges::find_if(queue, &Sheet::IsWaiting);
    // On a busy machine, waiting for another thread may take long.
    if (next == queue.end() && isStuck && uploaded < LEAST) next = std::ranges::find_if(queue, &Sheet::IsUnpacking);
    if (next == queue.end()) break;
    uploaded += (*next)->UploadStep();
  }
  isStuck = uploaded == 0 && !queue.empty();
  UnpackAhead();
}

void CompressedTextureSource::UploadAll() {
  if (!Gpu::Ready()) return;
  BeginUploads();
  for (auto& queue = Sheet::Queue(); !queue.empty(); queue.front()->UploadStep()) UnpackAhead();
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
