#include "tools/sound/Sound.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Returns the strength of a frequency in a sound.
double Strength(const std::vector<float>& sound, double pitch) {
  double real = 0, imaginary = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double angle = 2 * std::numbers::pi * pitch * double(i) / Sound::RATE;
    real += sound[i] * std::cos(angle);
    imaginary += sound[i] * std::sin(angle);
  }
  return std::hypot(real, imaginary) / double(sound.size());
}

struct PlayedNote {
  double Start, Length, Pitch;
  bool operator==(const PlayedNote&) const = default;
};

std::vector<PlayedNote> Notes(const std::string& score) {
  std::vector<PlayedNote> notes;
  for (auto& note : Sound::ReadScore(score).Notes) {
    notes.push_back({std::round(note.Start * 10) / 10, std::round(note.Length * 10) / 10, std::round(note.Pitch)});
  }
  return notes;
}

TEST(Score, DividesBarsAndFollowsChords) {
  const std::string head = "tempo 60\nvoice v flute 1 0 c4\nsection A\n";
  // A bracket fills one position, "-" prolongs the previous note, and a digit selects a tone of the chord, counted from
  // c4.
  EXPECT_THAT(Notes(head + "v a4 - [ . b ] . | c5\nplay A"),
              ElementsAre(PlayedNote{0, 1.9, 440}, PlayedNote{2.5, 0.5, 494}, PlayedNote{4, 3.8, 523}));
  EXPECT_THAT(Notes(head + "chords Am/E Dm\nv 1 4 R V\nplay A"),
              ElementsAre(PlayedNote{0, 1, 262}, PlayedNote{1, 1, 523}, PlayedNote{2, 1, 294}, PlayedNote{3, 1, 440}));
  // A short line is repeated, a section may copy lines of another one, and the piece is as long as all its sections.
  const auto piece = Sound::ReadScore(head + "v a4 | b4 | c5\nsection B like A\nv c4\nv c4\nplay A B");
  EXPECT_EQ(piece.Notes.size(), 5u);
  EXPECT_EQ(piece.Length, 20);
}

TEST(Score, ErrorsNameTheLine) {
  const std::pair<const char*, const char*> cases[]{{"tempo fast", "line 1: \"fast\" is no number"},
                                                    {"\nviolin a4", "line 2: \"violin\""},
                                                    {"section A\nchords H7", "line 2"},
                                                    {"voice v flute 1 0\nsection A\nv [ a4", "line 3: a bracket"},
                                                    {"", "nothing"}};
  for (auto& [text, why] : cases) {
    EXPECT_THAT([&] { Notes(std::string(text) + "\n"); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(why)));
  }
}

TEST(Sounds, EveryInstrumentIsInTuneAndFadesOut) {
  for (const char* name : {"marimba", "kalimba", "musicbox", "celesta", "glocken", "harp", "guitar", "ukulele", "koto",
                           "flute", "ocarina", "clarinet", "reed", "strings", "hum"}) {
    const auto sound = Sound::Play({name, 0, 0.5, 440, 440, 1, 0});
    EXPECT_GT(Strength(sound, 440), 3 * std::max(Strength(sound, 428), Strength(sound, 453))) << name;
    EXPECT_GT(Strength(sound, 440), std::max(Strength(sound, 880), Strength(sound, 1320))) << name;
    EXPECT_LT(std::abs(sound.back()), 0.01) << name;
  }
  EXPECT_THROW(Sound::Play({"tuba", 0, 1, 440, 440, 1, 0}), std::runtime_error);
}

TEST(Sounds, MusicSoundsOnWhenItRepeats) {
  const auto track = Sound::Play(Sound::ReadScore("tempo 60\nvoice v harp 1 0\nsection A\nv . . . [ . a4 ]\nplay A"));
  ASSERT_EQ(track.Left.size(), size_t(4 * Sound::RATE));
  double start = 0;
  for (size_t i = 0; i < 2000; ++i) start = std::max(start, std::abs(double(track.Left[i])));
  EXPECT_GT(start, 0.02);
  EXPECT_LT(std::abs(track.Left.front() - track.Left.back()), 0.05);
}

}  // namespace
