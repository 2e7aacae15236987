// Reads the scores and effects in assets/sounds.
#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <optional>
#include <sstream>

#include "tools/sound/Sound.h"

namespace Sound {
namespace {

using Words = std::vector<std::string>;

double Number(std::string_view word) {
  double number = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  if (error != std::errc() || end != word.data() + word.size())
    throw std::runtime_error(fmt::format("\"{}\" is no number", word));
  return number;
}

/// Calls `read` with the words of each line. Skips comments and empty lines, and adds the line's number to errors.
template <class F> void EachLine(std::string_view text, F read) {
  std::istringstream lines{std::string(text)};
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    if (const size_t comment = line.find("//"); comment != line.npos) line.resize(comment);
    std::istringstream parts(line);
    Words words;
    for (std::string word; parts >> word;) words.push_back(word);
    try {
      if (!words.empty()) read(words);
    } catch (const std::runtime_error& error) {
      throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
    }
  }
}

const std::string& At(const Words& words, size_t i) {
  if (i >= words.size()) throw std::runtime_error("something is missing here");
  return words[i];
}

constexpr double Hertz(int key) { return 440 * std::exp2((key - 69) / 12.0); }

/// Reads a tone such as "c", "f#" or "bb" from the start of `word` and removes it there. Returns the semitones above c.
std::optional<int> Tone(std::string_view& word, char first) {
  constexpr int STEPS[]{9, 11, 0, 2, 4, 5, 7};
  if (word.empty() || word[0] < first || word[0] > first + 6) return std::nullopt;
  int tone = STEPS[word[0] - first];
  word.remove_prefix(1);
  if (word.starts_with('#') || word.starts_with('b')) {
    tone += word[0] == '#' ? 1 : -1;
    word.remove_prefix(1);
  }
  return tone;
}

int Key(std::string_view word) {
  std::string_view rest = word;
  const auto tone = Tone(rest, 'a');
  if (!tone || rest.size() != 1 || rest[0] < '0' || rest[0] > '9')
    throw std::runtime_error(fmt::format("\"{}\" is no note", word));
  return *tone + (rest[0] - '0' + 1) * 12;
}

// ---- Music

struct Chord {
  int Root = 0, Bass = 0;
  std::vector<int> Tones;  // semitones above the root
};

Chord ReadChord(std::string_view word) {
  static const std::map<std::string_view, std::vector<int>> KINDS{
      {"", {0, 4, 7}},          {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}},  {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}},    {"sus4", {0, 5, 7}},
      {"7sus4", {0, 5, 7, 10}}, {"add9", {0, 2, 4, 7}},   {"madd9", {0, 2, 3, 7}}, {"maj9", {0, 2, 4, 7, 11}},
      {"9", {0, 2, 4, 7, 10}},  {"m9", {0, 2, 3, 7, 10}}, {"dim", {0, 3, 6}},      {"dim7", {0, 3, 6, 9}},
      {"m7b5", {0, 3, 6, 10}},  {"aug", {0, 4, 8}},       {"7b9", {1, 4, 7, 10}}};
  const size_t slash = word.find('/');
  std::string_view kind = word.substr(0, slash);
  const auto root = Tone(kind, 'A');
  const auto tones = KINDS.find(kind);
  if (!root || tones == KINDS.end()) throw std::runtime_error(fmt::format("\"{}\" is no chord", word));
  Chord chord{*root, *root, tones->second};
  if (slash != word.npos) {
    std::string_view bass = word.substr(slash + 1);
    const auto tone = Tone(bass, 'A');
    if (!tone || !bass.empty()) throw std::runtime_error(fmt::format("\"{}\" has no bass", word));
    chord.Bass = *tone;
  }
  return chord;
}

/// Returns the lowest key for this tone that isn't below `from`.
int Above(int from, int tone) { return from + ((tone - from) % 12 + 12) % 12; }

struct Slot {
  double Start, Length;  // in bars
  std::string Word;
};

struct Line {
  std::vector<Slot> Slots;
  int Bars = 0;
};

struct Section {
  std::map<std::string, Line> Lines;
  int Bars() const {
    int bars = 0;
    for (auto& [name, line] : Lines) bars = std::max(bars, line.Bars);
    return bars;
  }
};

struct Voice {
  std::string Instrument;
  double Volume, Pan;
  int From;  // lowest key for the tones of chords
};

/// Divides a span of time equally among words. A bracket counts as one word and divides its part again.
void Share(const Words& words, size_t begin, size_t end, double start, double length, std::vector<Slot>& slots) {
  std::vector<std::pair<size_t, size_t>> places;
  for (size_t i = begin; i < end; ++i) {
    const size_t first = i;
    if (words[i] == "[") {
      for (int depth = 1; depth > 0;) {
        if (++i >= end) throw std::runtime_error("a bracket stays open");
        depth += words[i] == "[" ? 1 : words[i] == "]" ? -1 : 0;
      }
    }
    places.emplace_back(first, i + 1);
  }
  const double each = length / double(places.size());
  for (auto& [first, last] : places) {
    if (words[first] == "[") Share(words, first + 1, last - 1, start, each, slots);
    else if (words[first] == "-" && !slots.empty()) slots.back().Length = start + each - slots.back().Start;
    else slots.push_back({start, each, words[first]});
    start += each;
  }
}

class Score {
 public:
  void Read(const Words& words) {
    const std::string& first = words[0];
    if (first == "tempo") _tempo = Number(At(words, 1));
    else if (first == "beats") _beats = Number(At(words, 1));
    else if (first == "swing") _swing = Number(At(words, 1));
    else if (first == "room") _piece.Reverb = Number(At(words, 1));
    else if (first == "level") _piece.Level = Number(At(words, 1));
    else if (first == "voice") {
      _voices[At(words, 1)] = {At(words, 2), Number(At(words, 3)), Number(At(words, 4)),
                               words.size() > 5 ? Key(words[5]) : 60};
    } else if (first == "section") {
      _section = &_sections[At(words, 1)];
      if (words.size() > 3 && words[2] == "like") *_section = Named(words[3]);
      _new.clear();
    } else if (first == "play") {
      for (size_t i = 1; i < words.size(); ++i) _order.push_back(words[i]);
    } else if (_section && (first == "chords" || _voices.contains(first))) {
      AddLine(first, words);
    } else {
      throw std::runtime_error(fmt::format("\"{}\" is neither a setting nor a voice", first));
    }
  }

  Piece Play() {
    double start = 0;
    for (auto& name : _order) {
      const Section& section = Named(name);
      const int bars = section.Bars();
      for (auto& [voice, line] : section.Lines) {
        if (voice != "chords") PlayLine(section, _voices.at(voice), line, bars, start);
      }
      start += bars;
    }
    if (start == 0) throw std::runtime_error("nothing is played");
    _piece.Length = start * _beats * 60 / _tempo;
    return std::move(_piece);
  }

 private:
  const Section& Named(const std::string& name) const {
    const auto it = _sections.find(name);
    if (it == _sections.end()) throw std::runtime_error(fmt::format("there is no section \"{}\"", name));
    return it->second;
  }

  /// Adds a line to the current section. The first line of a voice replaces what was copied from another section,
  /// further ones continue it.
  void AddLine(const std::string& name, const Words& words) {
    Line& line = _section->Lines[name];
    if (std::find(_new.begin(), _new.end(), name) == _new.end()) {
      line = {};
      _new.push_back(name);
    }
    for (size_t begin = 1; begin <= words.size();) {
      const size_t end = size_t(std::find(words.begin() + long(begin), words.end(), "|") - words.begin());
      if (end > begin) Share(words, begin, end, line.Bars++, 1, line.Slots);
      begin = end + 1;
    }
    if (name == "chords") {
      for (auto& slot : line.Slots) ReadChord(slot.Word);
    }
  }

  void PlayLine(const Section& section, const Voice& voice, const Line& line, int bars, double start) {
    int octave = 5;
    for (int round = 0; round < bars; round += line.Bars) {  // short lines are repeated
      for (auto& slot : line.Slots) {
        if (round + slot.Start >= bars || slot.Word == "." || slot.Word == "-") continue;
        PlaySlot(section, voice, slot, round + slot.Start, start, octave);
      }
    }
  }

  void PlaySlot(const Section& section, const Voice& voice, const Slot& slot, double at, double start, int& octave) {
    std::string_view word = slot.Word;
    double force = 1, held = 0.96;
    for (; !word.empty(); word.remove_suffix(1)) {
      if (word.back() == '!') force *= 1.3;
      else if (word.back() == '?') force *= 0.65;
      else if (word.back() == '\'') held = 0.45;
      else break;
    }
    const double begin = Seconds(start + at), length = (Seconds(start + at + slot.Length) - begin) * held;
    const double beat = at * _beats;
    force *= at == std::floor(at) ? 1.08 : beat == std::floor(beat) ? 1 : 0.92;
    int tones = 0;
    while (!word.empty()) {
      const std::string_view tone = word.substr(0, word.find('+'));
      word.remove_prefix(std::min(word.size(), tone.size() + 1));
      const double pitch = Hertz(ToneKey(section, voice, tone, at, octave));
      // Small random deviations in time and volume, as with human players.
      const double late = _random(0, 0.012) + 0.014 * tones++;
      _piece.Notes.push_back(
          {voice.Instrument, begin + late, length, pitch, pitch, voice.Volume * force * _random(0.9, 1.06), voice.Pan});
    }
  }

  int ToneKey(const Section& section, const Voice& voice, std::string_view word, double at, int& octave) const {
    if (word == "x") return voice.From;
    std::string_view rest = word;
    if (const auto tone = Tone(rest, 'a')) {
      if (rest.size() == 1 && rest[0] >= '0' && rest[0] <= '9') octave = rest[0] - '0';
      else if (!rest.empty()) throw std::runtime_error(fmt::format("\"{}\" is no note", word));
      return *tone + (octave + 1) * 12;
    }
    const Chord chord = ChordAt(section, at);
    if (word == "R") return Above(voice.From, chord.Bass);
    if (word == "V") {
      const auto fifth = std::find_if(chord.Tones.begin(), chord.Tones.end(), [](int tone) { return tone >= 6; });
      return Above(voice.From, chord.Root + (fifth == chord.Tones.end() ? 7 : *fifth));
    }
    const int number = int(Number(word));
    std::vector<int> keys;
    for (int tone : chord.Tones) keys.push_back(Above(voice.From, chord.Root + tone));
    std::sort(keys.begin(), keys.end());
    if (number < 1) throw std::runtime_error(fmt::format("\"{}\" is no tone of a chord", word));
    return keys[size_t(number - 1) % keys.size()] + (number - 1) / int(keys.size()) * 12;
  }

  static Chord ChordAt(const Section& section, double at) {
    const auto it = section.Lines.find("chords");
    if (it == section.Lines.end()) throw std::runtime_error("a voice follows chords that this section lacks");
    const Line& line = it->second;
    const double place = std::fmod(at, line.Bars) + 1e-6;
    const Slot* now = nullptr;
    for (auto& slot : line.Slots) {
      if (slot.Start <= place) now = &slot;
    }
    return ReadChord(now->Word);
  }

  /// Returns the time of a position in bars. Swing delays the second half of each beat.
  double Seconds(double bars) const {
    const double beats = bars * _beats, whole = std::floor(beats + 1e-9), part = std::max(0.0, beats - whole);
    const double middle = 0.5 + _swing / 2;
    const double swung = part < 0.5 ? part * 2 * middle : middle + (part - 0.5) * 2 * (1 - middle);
    return (whole + swung) * 60 / _tempo;
  }

  double _tempo = 100, _beats = 4, _swing = 0;
  std::map<std::string, Voice> _voices;
  std::map<std::string, Section> _sections;
  Section* _section = nullptr;
  Words _new, _order;
  Piece _piece;
  Random _random{1};
};

// ---- Effects

/// Reads "200", "200~900" (random between both) or "200>400" (slides). In "200~900>400", the slide keeps the ratio of
/// 200 to 400.
std::pair<double, double> Slide(std::string_view word, Random& random) {
  const size_t end = word.find('>');
  const std::string_view from = word.substr(0, end);
  const size_t range = from.find('~');
  const double low = Pitch(from.substr(0, range));
  const double pitch = range == from.npos ? low : low * std::pow(Pitch(from.substr(range + 1)) / low, random(0, 1));
  return {pitch, end == word.npos ? pitch : pitch * Pitch(word.substr(end + 1)) / low};
}

void ReadSound(Words words, Piece& piece, Random& random) {
  if (words[0] == "room") return void(piece.Reverb = Number(At(words, 1)));
  if (words[0] == "level") return void(piece.Level = Number(At(words, 1)));
  const std::string time = words[0];
  const size_t range = time.find('~');
  const double start = Number(std::string_view(time).substr(0, range));
  const double end = range == time.npos ? start : Number(std::string_view(time).substr(range + 1));
  int count = 1;
  if (At(words, 1)[0] == 'x') {
    count = int(Number(std::string_view(words[1]).substr(1)));
    words.erase(words.begin() + 1);
  }
  for (int i = 0; i < count; ++i) {
    const auto [pitch, pitchEnd] = Slide(At(words, 2), random);
    const double place = count == 1 ? 0 : (i + random(0, 0.7)) / count;
    const double volume = Number(At(words, 4)) * (count == 1 ? 1 : random(0.6, 1.1));
    const double pan = words.size() > 5 ? Number(words[5]) : count == 1 ? 0 : random(-0.5, 0.5);
    piece.Notes.push_back(
        {words[1], start + (end - start) * place, Number(At(words, 3)), pitch, pitchEnd, volume, pan});
  }
}

}  // namespace

double Pitch(std::string_view word) {
  return !word.empty() && word[0] >= 'a' && word[0] <= 'g' ? Hertz(Key(word)) : Number(word);
}

Piece ReadScore(std::string_view text) {
  Score score;
  EachLine(text, [&](const Words& words) { score.Read(words); });
  return score.Play();
}

Piece ReadEffect(std::string_view text) {
  Piece piece;
  Random random(3);
  EachLine(text, [&](const Words& words) { ReadSound(words, piece, random); });
  if (piece.Notes.empty()) throw std::runtime_error("nothing is played");
  return piece;
}

}  // namespace Sound
