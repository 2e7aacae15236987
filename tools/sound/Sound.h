#pragma once
// Synthesises music and sound effects from text files, whose format assets/README.md describes.
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Sound {

constexpr int RATE = 44100;

struct Note {
  std::string Instrument;
  double Start = 0, Length = 0;        // in seconds
  double Pitch = 440, PitchEnd = 440;  // in hertz; some instruments slide from one to the other
  double Volume = 1, Pan = 0;          // pan: -1 left to 1 right
};

struct Piece {
  std::vector<Note> Notes;
  double Length = 0;     // in seconds until it repeats; 0: plays once, until the last note has faded out
  double Reverb = 0.15;  // amount of reverb
  double Level = 0;      // additional volume in decibels, compared with other pieces of its kind
};

struct Track {
  std::vector<float> Left, Right;
};

/// Reads music: voices that play sections over chords. Throws a runtime_error that names the line, as ReadEffect()
/// does.
Piece ReadScore(std::string_view text);
/// Reads a sound effect: a list of single notes.
Piece ReadEffect(std::string_view text);

/// Returns the samples of a note, without reverb. Throws a runtime_error if there is no such instrument.
std::vector<float> Play(const Note& note);
Track Play(const Piece& piece);
std::string ToOgg(const Track& track);

/// Returns a frequency for "a4", "c#5" or a number in hertz.
double Pitch(std::string_view word);

/// Random numbers that are the same on every machine for the same seed.
class Random {
 public:
  explicit Random(uint32_t seed) : _state(seed * 2654435761u + 12345u) {}
  double operator()(double from, double to) {
    _state ^= _state << 13;
    _state ^= _state >> 17;
    _state ^= _state << 5;
    return from + (to - from) * (_state / 4294967296.0);
  }

 private:
  uint32_t _state;
};

}  // namespace Sound
