#include "engine/media/sound/Clip.h"

#include <vorbis/vorbisfile.h>

#include <cstring>
#include <numeric>

#include "engine/media/sound/Speaker.h"

namespace Engine {
namespace {

constexpr double BYTES_A_SECOND = Speaker::RATE * Speaker::CHANNELS * 2;
constexpr double MOST_FRAMES = 600.0 * Speaker::RATE;  // what a small file can blow up to must not fill the memory

/// The library keeps a little for each thread and forgets those that it has not started itself.
struct ThreadsEnd {
  ~ThreadsEnd() { SDL_TLSCleanup(); }
};

/// Takes samples of any kind and gives them as the speaker plays them.
class Converter {
 public:
  using Read = float (*)(const char* sample);

  Converter(Read read, size_t bytes, uint32_t channels, uint32_t rate) : _read(read), _bytes(bytes), _channels(channels) {
    constexpr uint32_t MOST_CHANNELS = 8, SLOWEST = 1000, FASTEST = 192000;
    const bool possible = channels >= 1 && channels <= MOST_CHANNELS && rate >= SLOWEST && rate <= FASTEST;
    _step = possible ? double(rate) / Speaker::RATE : 0;
  }

  /// False if that is too much or impossible.
  bool Add(std::string_view samples) {
    if (_step == 0) return false;
    const size_t frame = _bytes * _channels, count = samples.size() / frame;
    if (double(_count + count) / _step > MOST_FRAMES) return false;
    for (size_t i = 0; i < count; ++i) Take(samples.data() + i * frame);
    return true;
  }

  std::shared_ptr<Mix_Chunk> Finish() {
    const Frame last = _near[2];
    for (int i = 0; i < 2 && _count > 0; ++i) Take(last);
    const size_t size = _played.size() * sizeof(int16_t);
    if (size == 0) return nullptr;
    auto* const samples = static_cast<uint8_t*>(SDL_malloc(size));
    if (!samples) return nullptr;
    std::memcpy(samples, _played.data(), size);
    Mix_Chunk* const chunk = Mix_QuickLoad_RAW(samples, uint32_t(size));
    if (!chunk) {  // the speaker has been closed meanwhile
      SDL_free(samples);
      return nullptr;
    }
    chunk->allocated = true;  // the samples go with it
    return {chunk, Mix_FreeChunk};
  }

 private:
  using Frame = std::array<float, Speaker::CHANNELS>;

  /// All sides that are on the left, and all on the right. One side alone is heard on both.
  void Take(const char* from) {
    Frame sum{};
    std::array<int, 2> parts{};
    for (uint32_t i = 0; i < _channels; ++i) {
      sum[i % 2] += _read(from + i * _bytes);
      ++parts[i % 2];
    }
    if (parts[1] == 0) sum[1] = sum[0], parts[1] = parts[0];
    Take({sum[0] / float(parts[0]), sum[1] / float(parts[1])});
  }

  /// A curve through four neighbours gives what lies between the middle two.
  void Take(const Frame& next) {
    if (_count == 0) _near.fill(next);
    std::shift_left(_near.begin(), _near.end(), 1);
    _near[3] = next;
    if (++_count < 3) return;
    for (; _at < 1; _at += _step) {
      for (size_t side = 0; side < next.size(); ++side) {
        const float a = _near[0][side], b = _near[1][side], c = _near[2][side], d = _near[3][side], t = float(_at);
        const float value = b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
        _played.push_back(int16_t(std::clamp(std::lround(value * 0x8000), -0x8000l, 0x7FFFl)));
      }
    }
    _at -= 1;
  }

  const Read _read;
  const size_t _bytes, _channels;
  double _step, _at = 0;  // between the middle two of those near
  size_t _count = 0;
  std::array<Frame, 4> _near{};
  std::vector<int16_t> _played;
};

template <class T> float Sample(const char* from) {
  T value;
  std::memcpy(&value, from, sizeof value);
  if constexpr (std::same_as<T, uint8_t>) return float(value - 128) / 128;
  else if constexpr (std::integral<T>) return float(value) / -float(std::numeric_limits<T>::min());
  else return std::isfinite(value) ? value : 0;
}

/// Plain samples of 8, 16 or 32 bits.
std::shared_ptr<Mix_Chunk> FromWav(std::string_view file) {
  const auto number = [](std::string_view from, size_t at, size_t bytes) {
    uint32_t value = 0;
    for (size_t i = 0; i < bytes && at + i < from.size(); ++i) value |= uint32_t(uint8_t(from[at + i])) << 8 * i;
    return value;
  };
  if (file.size() < 12 || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE") return nullptr;
  std::string_view facts, samples;
  for (size_t at = 12; at + 8 < file.size();) {
    const size_t size = number(file, at + 4, 4);
    const std::string_view name = file.substr(at, 4), part = file.substr(at + 8, size);
    if (name == "fmt ") facts = part;
    if (name == "data") samples = part;
    at += 8 + size + size % 2;
  }

  constexpr uint32_t WHOLE = 1, FLOAT = 3, EXTENDED = 0xFFFE;
  const uint32_t named = number(facts, 0, 2), kind = named == EXTENDED ? number(facts, 24, 2) : named,
                 channels = number(facts, 2, 2), rate = number(facts, 4, 4), bits = number(facts, 14, 2);
  Converter::Read read;
  if (kind == WHOLE && bits == 8) read = Sample<uint8_t>;
  else if (kind == WHOLE && bits == 16) read = Sample<int16_t>;
  else if (kind == WHOLE && bits == 32) read = Sample<int32_t>;
  else if (kind == FLOAT && bits == 32) read = Sample<float>;
  else return nullptr;
  Converter converter(read, bits / 8, channels, rate);
  return converter.Add(samples) ? converter.Finish() : nullptr;
}

std::shared_ptr<Mix_Chunk> FromOgg(std::string_view file) {
  const auto read = [](void* to, size_t size, size_t count, void* from) {
    auto& rest = *static_cast<std::string_view*>(from);
    const size_t part = std::min(size * count, rest.size());
    std::memcpy(to, rest.data(), part);
    rest.remove_prefix(part);
    return part;
  };
  OggVorbis_File ogg;
  if (ov_open_callbacks(&file, &ogg, nullptr, 0, {read, nullptr, nullptr, nullptr})) return nullptr;
  const std::unique_ptr<OggVorbis_File, decltype(&ov_clear)> owner(&ogg, ov_clear);
  const int channels = ogg.vi->channels;
  const long rate = ogg.vi->rate;
  Converter converter(Sample<int16_t>, 2, uint32_t(channels), uint32_t(rate));
  char part[4096];
  for (int song = 0;;) {
    // The library must not be asked again once it has failed.
    const long size = ov_read(&ogg, part, sizeof part, SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, &song);
    if (size == 0) return converter.Finish();
    if (size < 0 || ogg.vi->channels != channels || ogg.vi->rate != rate) return nullptr;
    if (!converter.Add({part, size_t(size)})) return nullptr;
  }
}

}  // namespace

bool Clip::Load() {
  if (Loaded()) return true;
  static thread_local const ThreadsEnd END;
  if (_file.empty() || _file.size() > INT32_MAX || !Speaker::Open()) return false;
  _samples = _file.starts_with("OggS") ? FromOgg(_file) : FromWav(_file);
  return Loaded();
}

double Clip::Length() const { return _samples ? _samples->alen / BYTES_A_SECOND : 0; }

}  // namespace Engine
