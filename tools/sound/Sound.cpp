#include "tools/sound/Sound.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Sound {
namespace {

/// Reverb of a small wooden room: eight delay lines, each of which feeds all others.
class ReverbFilter {
 public:
  std::pair<float, float> operator()(float left, float right) {
    float ends[WAYS], sum = 0;
    for (size_t i = 0; i < WAYS; ++i) sum += ends[i] = _ways[i][_at[i]];
    for (size_t i = 0; i < WAYS; ++i) {
      const float back = (ends[i] - sum * (2.0f / WAYS)) * _keep[i] + (i % 2 ? left : right);
      _soft[i] += (back - _soft[i]) * 0.55f;  // wooden walls absorb high frequencies
      _ways[i][_at[i]] = _soft[i];
      _at[i] = (_at[i] + 1) % _ways[i].size();
    }
    return {ends[0] - ends[2] + ends[4] - ends[6], ends[1] - ends[3] + ends[5] - ends[7]};
  }

 private:
  static constexpr size_t WAYS = 8;
  // Lengths of the delay lines in samples, without common factors.
  static constexpr size_t LENGTHS[WAYS]{887, 1013, 1151, 1283, 1447, 1621, 1823, 2039};
  static constexpr float SECONDS = 0.85f;

  std::vector<float> _ways[WAYS];
  size_t _at[WAYS]{};
  float _soft[WAYS]{}, _keep[WAYS]{};

 public:
  ReverbFilter() {
    for (size_t i = 0; i < WAYS; ++i) {
      _ways[i].resize(LENGTHS[i]);
      _keep[i] = std::pow(0.001f, float(LENGTHS[i]) / (SECONDS * RATE));
    }
  }
};

void AddReverb(Track& track, double amount, bool loop) {
  ReverbFilter room;
  const std::vector<float> left = track.Left, right = track.Right;
  const float wet = float(amount) * 0.35f;
  // Looped music starts with the reverb of its end.
  for (size_t i = loop ? left.size() - std::min<size_t>(left.size(), RATE * 3) : left.size(); i < left.size(); ++i) {
    room(left[i], right[i]);
  }
  for (size_t i = 0; i < left.size(); ++i) {
    const auto [l, r] = room(left[i], right[i]);
    track.Left[i] += wet * l;
    track.Right[i] += wet * r;
  }
}

/// Compresses loud samples softly, so that they don't clip.
float Round(float sample) {
  constexpr float FREE = 0.55f, REST = 0.25f;
  const float over = std::abs(sample) - FREE;
  return over <= 0 ? sample : std::copysign(FREE + REST * std::tanh(over / REST), sample);
}

/// Adjusts the volume: for effects by their loudest 50 ms, for music by its average.
void Balance(Track& track, double level, bool music) {
  const size_t window = music ? track.Left.size() : std::min<size_t>(track.Left.size(), RATE / 20);
  double peak = 1e-9, power = 0, loudest = 1e-12;
  for (size_t i = 0; i < track.Left.size(); ++i) {
    const auto square = [&](size_t at) { return (std::pow(track.Left[at], 2) + std::pow(track.Right[at], 2)) / 2; };
    peak = std::max({peak, double(std::abs(track.Left[i])), double(std::abs(track.Right[i]))});
    power += square(i) - (i >= window ? square(i - window) : 0);
    if (i + 1 >= window) loudest = std::max(loudest, power / double(window));
  }
  const double wanted = std::pow(10, ((music ? -21 : -13) + level) / 20);
  const float gain = float(std::min(wanted / std::sqrt(loudest), 1.3 / peak));
  for (auto* side : {&track.Left, &track.Right}) {
    for (float& sample : *side) sample = Round(sample * gain);
  }
}

}  // namespace

Track Play(const Piece& piece) {
  const bool loop = piece.Length > 0;
  std::vector<std::vector<float>> sounds;
  size_t length = size_t(piece.Length * RATE);
  for (auto& note : piece.Notes) {
    sounds.push_back(Play(note));
    if (!loop) length = std::max(length, size_t(note.Start * RATE) + sounds.back().size());
  }
  if (!loop) length += size_t(piece.Reverb > 0 ? 0.4 * RATE : 0);
  Track track{std::vector<float>(length), std::vector<float>(length)};

  for (size_t n = 0; n < sounds.size(); ++n) {
    const Note& note = piece.Notes[n];
    const double turn = (note.Pan + 1) * std::numbers::pi / 4;
    const float left = float(note.Volume * std::cos(turn)), right = float(note.Volume * std::sin(turn));
    size_t at = size_t(note.Start * RATE) % length;
    for (float sample : sounds[n]) {
      track.Left[at] += sample * left;
      track.Right[at] += sample * right;
      if (++at == length) at = 0;  // the end of looped music sounds on at its beginning
    }
  }
  if (piece.Reverb > 0) AddReverb(track, piece.Reverb, loop);
  Balance(track, piece.Level, loop);
  if (!loop) {  // removes silence at the end
    const auto isAudible = [&](size_t i) {
      return std::max(std::abs(track.Left[i]), std::abs(track.Right[i])) > 0.0006f;
    };
    while (length > 1 && !isAudible(length - 1)) --length;
    track.Left.resize(length);
    track.Right.resize(length);
    const size_t fade = std::min<size_t>(length, RATE / 50);
    for (size_t i = 0; i < fade; ++i) {
      for (auto* side : {&track.Left, &track.Right}) (*side)[length - 1 - i] *= float(i) / float(fade);
    }
  }
  return track;
}

std::string ToOgg(const Track& track) {
  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, 2, RATE, 0.4f)) throw std::runtime_error("Vorbis cannot write this");
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  vorbis_dsp_state state;
  vorbis_analysis_init(&state, &info);
  vorbis_block block;
  vorbis_block_init(&state, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);

  std::string bytes;
  ogg_page page;
  const auto add = [&] {
    bytes.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
    bytes.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
  };
  ogg_packet packet, comments, books;
  vorbis_analysis_headerout(&state, &comment, &packet, &comments, &books);
  for (auto* header : {&packet, &comments, &books}) ogg_stream_packetin(&stream, header);
  while (ogg_stream_flush(&stream, &page)) add();

  constexpr size_t PART = 4096;
  for (size_t at = 0; at <= track.Left.size(); at += PART) {
    const size_t count = std::min(PART, track.Left.size() - at);
    if (count > 0) {
      float** sides = vorbis_analysis_buffer(&state, int(count));
      std::copy_n(&track.Left[at], count, sides[0]);
      std::copy_n(&track.Right[at], count, sides[1]);
    }
    vorbis_analysis_wrote(&state, int(count));
    if (count < PART && count > 0) vorbis_analysis_wrote(&state, 0);
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      while (vorbis_bitrate_flushpacket(&state, &packet)) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page)) add();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page)) add();

  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return bytes;
}

}  // namespace Sound
