// The instruments: how single notes are synthesised.
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "tools/sound/Sound.h"

namespace Sound {
namespace {

using Samples = std::vector<float>;

constexpr double TURN = 2 * std::numbers::pi;

size_t Count(double seconds) { return size_t(std::max(1.0, seconds * RATE)); }

/// Returns the factor per sample for a decay by 60 dB in this time.
double Fall(double seconds) { return std::pow(0.001, 1 / (seconds * RATE)); }

/// Band-pass filter.
class Band {
 public:
  explicit Band(double width) : _width(width) {}
  double operator()(double sample, double pitch) {
    if (pitch != _pitch) {
      _pitch = pitch;
      _step = std::tan(std::numbers::pi * std::min(pitch, RATE * 0.45) / RATE);
    }
    const double band = (_one + _step * (sample - _two)) / (1 + _step * (_step + _width));
    const double low = _two + _step * band;
    _one = 2 * band - _one;
    _two = 2 * low - _two;
    return band * _width;
  }

 private:
  double _one = 0, _two = 0, _pitch = 0, _step = 0, _width;
};

// ---- Struck: bars, tines and skins, which vibrate in a few modes with a decay of their own

struct Mode {
  double Ratio, Level, Seconds;  // duration of the sound at middle C
};

struct Struck {
  std::vector<Mode> Modes;
  double Knock = 0, KnockPitch = 1000;  // noise of the mallet
  double Longer = 0.6;                  // exponent: a note an octave lower sounds 2^Longer times as long
  double Damped = 0;                    // seconds of the decay after the note's end; 0: the note sounds on
  double Drop = 0;                      // how much higher the pitch begins, as on drums: 1 doubles it
};

const std::map<std::string, Struck, std::less<>> STRUCK{
    {"marimba", {{{1, 1, 1.5}, {3.98, 0.17, 0.35}, {9.6, 0.05, 0.1}}, 0.5, 500}},
    {"kalimba", {{{1, 1, 2.0}, {2.0, 0.1, 0.9}, {5.42, 0.1, 0.22}, {8.3, 0.03, 0.1}}, 0.35, 1800}},
    {"musicbox", {{{1, 1, 3}, {2.003, 0.16, 1.8}, {3.01, 0.1, 1.1}, {5.9, 0.1, 0.4}, {9.1, 0.03, 0.15}}, 0.2, 3500}},
    {"celesta", {{{1, 1, 2.2}, {2.001, 0.1, 1.2}, {4.03, 0.2, 0.6}, {8.1, 0.03, 0.2}}, 0.12, 1500}},
    {"glocken", {{{1, 1, 2.8}, {2.76, 0.22, 1.1}, {5.4, 0.12, 0.45}, {8.9, 0.04, 0.2}}, 0.1, 3000}},
    // Strong overtones, since the loudspeakers of phones play hardly anything else of a bass.
    {"bass", {{{1, 1, 0.8}, {2, 0.6, 0.6}, {3, 0.4, 0.5}, {4, 0.3, 0.4}, {5, 0.25, 0.35}}, 0.3, 300, 0.5, 0.09}},
    {"wood", {{{1, 1, 0.11}, {2.57, 0.45, 0.07}, {4.2, 0.2, 0.04}}, 0.5, 1200, 0.3}},
    {"cup", {{{1, 1, 0.5}, {1.51, 0.4, 0.35}, {2.7, 0.35, 0.25}, {4.4, 0.15, 0.12}}, 0.2, 2500, 0.3}},
    {"drum", {{{1, 1, 0.16}, {1.59, 0.4, 0.1}, {2.3, 0.2, 0.07}}, 0.6, 400, 0.4, 0, 0.6}},
    {"metal",
     {{{1, 1, 0.6}, {1.47, 0.6, 0.5}, {2.56, 0.5, 0.35}, {3.9, 0.35, 0.25}, {5.2, 0.2, 0.15}}, 0.4, 3000, 0.3}},
};

Samples Strike(const Struck& what, const Note& note, Random& random) {
  const double longer = std::pow(262 / note.Pitch, what.Longer);
  double last = 0;
  for (auto& mode : what.Modes) last = std::max(last, mode.Seconds * longer);
  if (what.Damped > 0) last = std::min(last, note.Length + what.Damped);
  Samples sound(Count(last + 0.01));

  for (auto& mode : what.Modes) {
    const double pitch = note.Pitch * mode.Ratio, fall = Fall(mode.Seconds * longer);
    if (pitch > RATE * 0.42) continue;
    const size_t end = std::min(sound.size(), Count(mode.Seconds * longer * 1.1));
    double phase = 0, level = mode.Level * random(0.93, 1.07), drop = what.Drop;
    for (size_t i = 0; i < end; ++i, level *= fall) {
      sound[i] += float(level * std::sin(phase));
      phase += TURN * pitch * (1 + drop) / RATE;
      drop *= 0.9985;
    }
  }
  // The mallet: noise of at most 30 ms.
  Band band(0.9);
  double level = what.Knock;
  for (size_t i = 0; i < std::min(sound.size(), Count(0.03)); ++i, level *= 0.993) {
    sound[i] += float(level * band(random(-1, 1), what.KnockPitch));
  }
  for (size_t i = 0; i < std::min(sound.size(), Count(0.0015)); ++i) sound[i] *= float(i) / float(Count(0.0015));
  if (what.Damped > 0) {
    double damping = 1;
    for (size_t i = Count(note.Length); i < sound.size(); ++i) sound[i] *= float(damping *= Fall(what.Damped));
  }
  return sound;
}

// ---- Plucked: a wave travels along the string and loses its high frequencies

struct Plucked {
  double Seconds, Soft;  // duration at middle C; softness from 0 (plucked with a nail) to 1 (with a fingertip)
  double Place;          // position along the string
};

const std::map<std::string, Plucked, std::less<>> PLUCKED{{"harp", {2.6, 0.62, 0.42}},
                                                          {"guitar", {2.2, 0.5, 0.2}},
                                                          {"ukulele", {1.1, 0.55, 0.3}},
                                                          {"koto", {1.8, 0.25, 0.12}}};

Samples Pluck(const Plucked& what, const Note& note, Random& random) {
  const double round = RATE / note.Pitch - 0.5;  // the averaging below delays by half a sample
  const size_t length = size_t(round);
  const double rest = round - double(length), bend = (1 - rest) / (1 + rest);
  const double seconds = what.Seconds * std::pow(262 / note.Pitch, 0.5);
  const double keep = std::pow(0.001, 1 / (note.Pitch * seconds));

  // The string starts with fixed overtones. With random ones, melodies would seem to jump between octaves.
  std::vector<double> string(length);
  for (size_t i = 1; i <= 30 && i * 3 < length; ++i) {
    const double level = std::sin(std::numbers::pi * double(i) * what.Place) / double(i) *
                         std::pow(1 - what.Soft / 2, double(i - 1)) * random(0.85, 1.15);
    for (size_t k = 0; k < length; ++k) string[k] += level * std::sin(TURN * double(i * k) / double(length));
  }
  double power = 0;
  for (double point : string) power += point * point;
  const double gain = 0.5 / std::sqrt(power / double(string.size()) + 1e-9);

  Samples sound(Count(std::min(seconds, note.Length + 0.9)));
  double before = 0, in = 0, out = 0, damping = 1;
  for (size_t i = 0, at = 0; i < sound.size(); ++i, at = (at + 1) % length) {
    const double wave = string[at];
    const double soft = keep * 0.5 * (wave + before);
    before = wave;
    out = bend * (soft - out) + in;  // all-pass filter for the fraction of a sample in the string's length
    in = soft;
    string[at] = out;
    if (i > Count(note.Length)) damping *= 0.99985;
    sound[i] = float(gain * wave * damping * std::min(1.0, double(i) / 60));
  }
  return sound;
}

// ---- Blown and bowed: a steady tone with breath noise and vibrato

struct Blown {
  std::vector<double> Harmonics;
  double Attack, Release, Breath, Vibrato;
  double Chorus = 0;  // detuning of three players; 0: a single player
};

const std::map<std::string, Blown, std::less<>> BLOWN{
    {"flute", {{1, 0.3, 0.13, 0.04, 0.015}, 0.05, 0.13, 0.05, 0.005}},
    {"ocarina", {{1, 0.03, 0.06, 0.01}, 0.04, 0.1, 0.035, 0.006}},
    {"whistle", {{1, 0.02}, 0.015, 0.05, 0.03, 0.003}},
    {"clarinet", {{1, 0.05, 0.4, 0.04, 0.18, 0.03, 0.07}, 0.045, 0.1, 0.012, 0.002}},
    {"reed", {{1, 0.55, 0.4, 0.3, 0.2, 0.14, 0.09, 0.05}, 0.05, 0.09, 0.004, 0.001, 0.004}},
    {"strings", {{1, 0.45, 0.3, 0.18, 0.11, 0.07, 0.04}, 0.3, 0.5, 0.006, 0.003, 0.003}},
    {"hum", {{1, 0.25, 0.08, 0.02}, 0.35, 0.6, 0.012, 0.003, 0.0025}},
};

Samples Blow(const Blown& what, const Note& note, Random& random) {
  const double attack = std::min(what.Attack, note.Length * 0.6);
  Samples sound(Count(note.Length + what.Release));
  const double width = 1.0 / double(sound.size()), shake = random(4.6, 5.4), start = random(0, TURN);
  const int players = what.Chorus > 0 ? 3 : 1;
  for (int player = 0; player < players; ++player) {
    double phase = random(0, TURN);
    const double tuning = 1 + what.Chorus * (player - (players - 1) / 2.0);
    for (size_t i = 0; i < sound.size(); ++i) {
      const double t = double(i) / RATE;
      const double swell = std::clamp((t - 0.25) / 0.4, 0.0, 1.0);  // the vibrato starts with a delay
      const double scoop = what.Chorus > 0 ? 0 : 0.012 * std::exp(-t * 45);
      const double slide = std::pow(note.PitchEnd / note.Pitch, std::min(1.0, double(i) * width * 1.05));
      const double pitch = note.Pitch * slide * tuning *
                           (1 - scoop + what.Vibrato * swell * std::sin(TURN * shake * t + start + player));
      phase += TURN * pitch / RATE;
      const double rise = std::min(1.0, t / attack), fall = std::clamp((note.Length - t) / what.Release + 1, 0.0, 1.0);
      const double breath = 0.8 + 0.2 * std::sin(TURN / 2 * std::min(1.0, t / note.Length));  // long notes swell
      const double force = std::sin(rise * TURN / 4) * fall * fall * breath;
      // Computes sin(nx) from sin((n-1)x) and sin((n-2)x). Overtones rise with the volume.
      const double twice = 2 * std::cos(phase);
      double one = 0, two = std::sin(phase), tone = 0, bright = 1;
      for (double harmonic : what.Harmonics) {
        tone += harmonic * bright * two;
        const double next = twice * two - one;
        one = two;
        two = next;
        bright *= 0.4 + 0.6 * force;
      }
      sound[i] += float(tone * force / players * (1 + 0.1 * swell * std::sin(TURN * shake * t + start)));
    }
  }
  Band band(0.25);
  for (size_t i = 0; i < sound.size(); ++i) {
    const double t = double(i) / RATE, chiff = 1 + 2.5 * std::exp(-t * 40);
    const double force = std::min(1.0, t / attack) * std::clamp((note.Length - t) / what.Release + 1, 0.0, 1.0);
    sound[i] += float(what.Breath * chiff * force * 4 * band(random(-1, 1), note.Pitch * 2));
  }
  return sound;
}

// ---- Air, leaves and sand: band-filtered noise whose pitch may slide

struct Airy {
  double Peak;         // time of the maximum volume, as a fraction of the length
  double Width;        // width of the band
  double Grain = 0;    // 0: continuous to 1: broken up into grains
  double Longest = 9;  // maximum length in seconds
};

const std::map<std::string, Airy, std::less<>> AIRY{{"swish", {0.45, 0.7}},          {"puff", {0.02, 0.9}},
                                                    {"hiss", {0.15, 1.4}},           {"shaker", {0.35, 0.6, 0, 0.07}},
                                                    {"brush", {0.05, 1.6, 0, 0.16}}, {"rustle", {0.3, 0.9, 0.9}},
                                                    {"crunch", {0.05, 1.0, 0.8}},    {"squeak", {0.4, 0.05, 0.3}}};

Samples Breathe(const Airy& what, const Note& note, Random& random) {
  Samples sound(Count(std::min(note.Length, what.Longest)));
  Band first(what.Width), second(what.Width);
  double crumb = 1, wanted = 1;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double along = double(i) / double(sound.size());
    const double pitch = note.Pitch * std::pow(note.PitchEnd / note.Pitch, along);
    const double force = along < what.Peak ? std::pow(std::sin(along / what.Peak * TURN / 4), 2)
                                           : std::pow((1 - along) / (1 - what.Peak), 2.2);
    if (what.Grain > 0) {
      if (i % 160 == 0) wanted = random(0, 1) < 0.4 ? random(0.7, 1.6) : 1 - what.Grain;
      crumb += (wanted - crumb) * 0.02;
    }
    sound[i] = float(3 * force * crumb * second(first(random(-1, 1), pitch), pitch));
  }
  return sound;
}

// ---- Bubble: a soft, short tone that slides

Samples Bubble(const Note& note) {
  Samples sound(Count(note.Length * 1.6));
  double phase = 0, level = 1;
  for (size_t i = 0; i < sound.size(); ++i, level *= Fall(note.Length * 1.6)) {
    const double along = std::min(1.0, double(i) / RATE / note.Length);
    phase += TURN * note.Pitch * std::pow(note.PitchEnd / note.Pitch, along * along) / RATE;
    sound[i] = float(level * std::min(1.0, double(i) / 90) * (std::sin(phase) + 0.08 * std::sin(2 * phase)));
  }
  return sound;
}

}  // namespace

std::vector<float> Play(const Note& note) {
  Random random(uint32_t(note.Start * 1000 + note.Pitch * 7));
  if (const auto it = STRUCK.find(note.Instrument); it != STRUCK.end()) return Strike(it->second, note, random);
  if (const auto it = PLUCKED.find(note.Instrument); it != PLUCKED.end()) return Pluck(it->second, note, random);
  if (const auto it = BLOWN.find(note.Instrument); it != BLOWN.end()) return Blow(it->second, note, random);
  if (const auto it = AIRY.find(note.Instrument); it != AIRY.end()) return Breathe(it->second, note, random);
  if (note.Instrument == "bubble") return Bubble(note);
  throw std::runtime_error("there is no instrument \"" + note.Instrument + "\"");
}

}  // namespace Sound
