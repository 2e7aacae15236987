#include "engine/media/sound/Clip.h"

#include <vorbis/vorbisfile.h>

#include <cstring>
#include <numeric>

#include "engine/media/sound/AudioDevice.h"

namespace Engine {
namespace {

constexpr double BYTES_A_SECOND = AudioDevice::RATE * AudioDevice::CHANNELS * 2;
constexpr double MAX_SECONDS = 600;          // limits the memory that a small but highly compressed file can take
constexpr double MIN_STREAMED_SECONDS = 10;  // seconds; longer clips are unpacked while they play

/// Frees SDL's thread-local data, which SDL does only for threads that it has created.
struct ThreadCleanup {
  ~ThreadCleanup() { SDL_TLSCleanup(); }
};

/// Converts samples of any format to that of the audio device.
class Converter {
 public:
  using Read = float (*)(const char* sample);
  std::vector<int16_t> Played;

  Converter(Read read, size_t bytes, uint32_t channels, uint32_t rate)
      : _read(read), _bytes(bytes), _channels(channels) {
    constexpr uint32_t MAX_CHANNELS = 8, SLOWEST = 1000, FASTEST = 192000;
    const bool possible = channels >= 1 && channels <= MAX_CHANNELS && rate >= SLOWEST && rate <= FASTEST;
    _step = possible ? double(rate) / AudioDevice::RATE : 0;
  }

  /// Returns false if the format isn't supported or the sound is too long.
  bool Add(std::string_view samples) {
    if (_step == 0) return false;
    const size_t frame = _bytes * _channels, count = samples.size() / frame;
    if (double(_count + count) / _step > MAX_SECONDS * AudioDevice::RATE) return false;
    for (size_t i = 0; i < count; ++i) Take(samples.data() + i * frame);
    return true;
  }

  /// Adds the last samples, which the interpolation has held back.
  void End() {
    const Frame last = _near[2];
    for (int i = 0; i < 2 && _count > 0; ++i) Take(last);
  }

  std::shared_ptr<Mix_Chunk> Finish() {
    End();
    const size_t size = Played.size() * sizeof(int16_t);
    if (size == 0) return nullptr;
    // Creates the chunk by hand, since the mixer's functions fail while the device is closed.
    auto* const samples = static_cast<uint8_t*>(SDL_malloc(size));
    auto* const chunk = static_cast<Mix_Chunk*>(SDL_malloc(sizeof(Mix_Chunk)));
    if (!samples || !chunk) {
      SDL_free(samples);
      SDL_free(chunk);
      return nullptr;
    }
    std::memcpy(samples, Played.data(), size);
    constexpr int OWNS_SAMPLES = 1;
    *chunk = {OWNS_SAMPLES, samples, uint32_t(size), MIX_MAX_VOLUME};
    return {chunk, Mix_FreeChunk};
  }

 private:
  using Frame = std::array<float, AudioDevice::CHANNELS>;

  /// Mixes all channels to left and right. A single channel is used for both.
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

  /// Resamples by cubic interpolation between the middle two of four neighbours.
  void Take(const Frame& next) {
    if (_count == 0) _near.fill(next);
    std::shift_left(_near.begin(), _near.end(), 1);
    _near[3] = next;
    if (++_count < 3) return;
    for (; _at < 1; _at += _step) {
      for (size_t side = 0; side < next.size(); ++side) {
        const float a = _near[0][side], b = _near[1][side], c = _near[2][side], d = _near[3][side], t = float(_at);
        const float value = b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
        Played.push_back(int16_t(std::clamp(std::lround(value * 0x8000), -0x8000l, 0x7FFFl)));
      }
    }
    _at -= 1;
  }

  Read _read;
  size_t _bytes, _channels;
  double _step, _at = 0;  // `_at`: position between the middle two frames of `_near`
  size_t _count = 0;
  std::array<Frame, 4> _near{};
};

template <class T> float Sample(const char* from) {
  T value;
  std::memcpy(&value, from, sizeof value);
  if constexpr (std::same_as<T, uint8_t>) return float(value - 128) / 128;
  else if constexpr (std::integral<T>) return float(value) / -float(std::numeric_limits<T>::min());
  else return std::isfinite(value) ? value : 0;
}

/// Supports samples of 8, 16 or 32 bits.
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

/// An OGG file that is unpacked step by step.
class Ogg {
 public:
  explicit Ogg(std::string_view file) : _rest{file, 0} {
    const auto read = [](void* to, size_t size, size_t count, void* from) {
      auto& [all, at] = *static_cast<Rest*>(from);
      const size_t part = std::min(size * count, all.size() - at);
      std::memcpy(to, all.data() + at, part);
      at += part;
      return part;
    };
    const auto seek = [](void* from, ogg_int64_t by, int origin) {
      auto& [all, at] = *static_cast<Rest*>(from);
      const ogg_int64_t start = origin == SEEK_SET ? 0 : ogg_int64_t(origin == SEEK_CUR ? at : all.size());
      if (start + by < 0 || start + by > ogg_int64_t(all.size())) return -1;
      at = size_t(start + by);
      return 0;
    };
    const auto tell = [](void* from) { return long(static_cast<Rest*>(from)->at); };
    _good = ov_open_callbacks(&_rest, &_file, nullptr, 0, {read, seek, nullptr, tell}) == 0;
    if (!_good) return;
    _channels = _file.vi->channels;
    _rate = _file.vi->rate;
  }
  ~Ogg() {
    if (_good) ov_clear(&_file);
  }
  Ogg(const Ogg&) = delete;

  bool Good() const { return _good; }
  /// Returns the length in seconds that the file claims.
  double Length() { return ov_time_total(&_file, -1); }
  Converter Start() const { return {Sample<int16_t>, 2, uint32_t(_channels), uint32_t(_rate)}; }
  bool Rewind() { return ov_pcm_seek(&_file, 0) == 0; }

  enum Outcome { More, End, Damaged };
  /// Must not be called again after it has returned Damaged.
  Outcome Read(Converter& to) {
    char part[4096];
    const long size = ov_read(&_file, part, sizeof part, SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, &_song);
    if (size == 0) return End;
    const bool good = size > 0 && _file.vi->channels == _channels && _file.vi->rate == _rate;
    return good && to.Add({part, size_t(size)}) ? More : Damaged;
  }

 private:
  struct Rest {
    std::string_view all;
    size_t at;
  } _rest;
  OggVorbis_File _file{};
  bool _good = false;
  int _channels = 0, _song = 0;
  long _rate = 0;
};

std::shared_ptr<Mix_Chunk> Unpack(Ogg& ogg) {
  Converter converter = ogg.Start();
  for (;;) {
    const auto outcome = ogg.Read(converter);
    if (outcome == Ogg::End) return converter.Finish();
    if (outcome == Ogg::Damaged) return nullptr;
  }
}

/// Unpacks music while it plays: a minute of samples would take 10 MB.
class Music final : public AudioStream {
 public:
  Music(std::shared_ptr<const Bytes> file, bool loop)
      : _file(std::move(file)), _ogg(*_file), _converter(_ogg.Start()), _loop(loop), _ended(!_ogg.Good()) {}

  void Fill(std::span<int16_t> to) override {
    while (!to.empty()) {
      const auto& ready = _converter.Played;
      if (_at == ready.size() && !Unpack()) break;
      const size_t count = std::min(to.size(), ready.size() - _at);
      std::copy_n(ready.begin() + std::ptrdiff_t(_at), count, to.begin());
      _at += count;
      to = to.subspan(count);
    }
    std::ranges::fill(to, int16_t(0));
  }

 private:
  /// Unpacks the next samples. Returns false after the end.
  bool Unpack() {
    _at = 0;
    _converter.Played.clear();
    while (!_ended && _converter.Played.empty()) {
      const auto outcome = _ogg.Read(_converter);
      if (outcome == Ogg::More) {
        _isEmpty = false;
        continue;
      }
      _converter.End();
      _ended = outcome == Ogg::Damaged || !_loop || std::exchange(_isEmpty, true) || !_ogg.Rewind();
      if (_ended) break;
      auto next = _ogg.Start();
      next.Played.swap(_converter.Played);
      _converter = std::move(next);
    }
    return !_converter.Played.empty();
  }

  const std::shared_ptr<const Bytes> _file;
  Ogg _ogg;
  Converter _converter;
  size_t _at = 0;  // number of samples in `Played` that were used
  const bool _loop;
  bool _ended, _isEmpty = true;
};

}  // namespace

bool Clip::Load() {
  if (Loaded()) return true;
  static thread_local const ThreadCleanup END;
  if (_file.empty() || _file.size() > INT32_MAX || !AudioDevice::Open()) return false;
  if (!_file.starts_with("OggS")) {
    _samples = FromWav(_file);
    return Loaded();
  }
  Ogg ogg(_file);
  const double length = ogg.Good() ? ogg.Length() : 0;
  if (!ogg.Good() || length > MAX_SECONDS) return false;
  if (length <= MIN_STREAMED_SECONDS) {
    _samples = Unpack(ogg);
  } else {
    const auto music = std::make_shared<PackedChunk>();
    music->allocated = PackedChunk::MARKER;
    music->Seconds = length;
    music->Begin = [file = std::make_shared<const Bytes>(_file)](bool loop) {
      return std::make_unique<Music>(file, loop);
    };
    _samples = music;
  }
  return Loaded();
}

double Clip::Length() const {
  if (!_samples) return 0;
  if (_samples->allocated == PackedChunk::MARKER) return static_cast<const PackedChunk&>(*_samples).Seconds;
  return _samples->alen / BYTES_A_SECOND;
}

}  // namespace Engine
