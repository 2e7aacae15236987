#include "engine/media/sound/Clip.h"

#include <vorbis/vorbisfile.h>

#include <cstring>

#include "engine/media/sound/Speaker.h"

namespace Engine {
namespace {

constexpr double BYTES_A_SECOND = Speaker::RATE * Speaker::CHANNELS * 2;
constexpr int MOST = int(600 * BYTES_A_SECOND);  // what a small file can blow up to must not fill the memory

/// The library keeps a little for each thread and forgets those that it has not started itself.
struct ThreadsEnd {
  ~ThreadsEnd() { SDL_TLSCleanup(); }
};

/// Takes samples of any kind and gives them as the speaker plays them.
class Converter {
 public:
  Converter(SDL_AudioFormat format, uint32_t channels, uint32_t rate) {
    constexpr uint32_t MOST_CHANNELS = 8, SLOWEST = 1000, FASTEST = 192000;
    if (channels < 1 || channels > MOST_CHANNELS || rate < SLOWEST || rate > FASTEST) return;
    _stream.reset(
        SDL_NewAudioStream(format, uint8_t(channels), int(rate), AUDIO_S16SYS, Speaker::CHANNELS, Speaker::RATE));
  }
  /// False if that is too much or impossible.
  bool Add(const void* samples, int size) {
    return _stream && SDL_AudioStreamPut(_stream.get(), samples, size) == 0 &&
           SDL_AudioStreamAvailable(_stream.get()) <= MOST;
  }
  std::shared_ptr<Mix_Chunk> Finish() {
    if (!_stream || SDL_AudioStreamFlush(_stream.get())) return nullptr;
    const int size = SDL_AudioStreamAvailable(_stream.get());
    if (size <= 0) return nullptr;
    auto* const samples = static_cast<uint8_t*>(SDL_malloc(size_t(size)));
    SDL_AudioStreamGet(_stream.get(), samples, size);
    Mix_Chunk* const chunk = Mix_QuickLoad_RAW(samples, uint32_t(size));
    if (!chunk) {  // the speaker has been closed meanwhile
      SDL_free(samples);
      return nullptr;
    }
    chunk->allocated = true;  // the samples go with it
    return {chunk, Mix_FreeChunk};
  }

 private:
  std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> _stream{nullptr, SDL_FreeAudioStream};
};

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
  const size_t frame = channels * bits / 8;
  SDL_AudioFormat format;
  if (kind == WHOLE && bits == 8) format = AUDIO_U8;
  else if (kind == WHOLE && bits == 16) format = AUDIO_S16LSB;
  else if (kind == WHOLE && bits == 32) format = AUDIO_S32LSB;
  else if (kind == FLOAT && bits == 32) format = AUDIO_F32LSB;
  else return nullptr;
  Converter converter(format, channels, rate);
  if (frame == 0 || !converter.Add(samples.data(), int(samples.size() / frame * frame))) return nullptr;
  return converter.Finish();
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
  Converter converter(AUDIO_S16SYS, uint32_t(channels), uint32_t(rate));
  char part[4096];
  for (int song = 0;;) {
    // The library must not be asked again once it has failed.
    const long size = ov_read(&ogg, part, sizeof part, SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, &song);
    if (size == 0) return converter.Finish();
    if (size < 0 || ogg.vi->channels != channels || ogg.vi->rate != rate) return nullptr;
    if (!converter.Add(part, int(size))) return nullptr;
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
