#pragma once
// Plays written notes on small wooden instruments. What can be written is told in assets/README.md.
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Sound {

constexpr int RATE = 44100;

struct Note {
  std::string Instrument;
  double Start = 0, Length = 0;        // seconds
  double Pitch = 440, PitchEnd = 440;  // hertz; some instruments slide
  double Volume = 1, Pan = 0;          // -1 left to 1 right
};

struct Piece {
  std::vector<Note> Notes;
  double Length = 0;   // seconds from one start to the next; 0: once, until the last note has died away
  double Room = 0.15;  // how much of it comes back from the walls
  double Level = 0;    // decibels louder than others of its kind
};

struct Track {
  std::vector<float> Left, Right;
};

/// Music: voices that play sections over chords. Throws a runtime_error that names the line, as ReadEffect does.
Piece ReadScore(std::string_view text);
/// A list of single sounds.
Piece ReadEffect(std::string_view text);

/// One note, dry. Throws a runtime_error if nobody can play it.
std::vector<float> Play(const Note& note);
Track Play(const Piece& piece);
std::string ToOgg(const Track& track);

/// "a4", "c#5" or hertz.
double Pitch(std::string_view word);

/// Always the same numbers from the same seed, everywhere.
class Dice {
 public:
  explicit Dice(uint32_t seed) : _state(seed * 2654435761u + 12345u) {}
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
