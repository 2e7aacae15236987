#include "engine/render/text/TextLayout.h"

#include <hb.h>

#include "engine/base/Unicode.h"
#include "engine/render/text/LineBreaks.h"

namespace Engine {
namespace {

constexpr float TOLERANCE = 0.01f;  // for rounding errors, so that a text fits into its own PreferredSize()
constexpr float MIN_FONT_SIZE = 6;  // for texts that shrink to fit

}  // namespace

void TextLayout::Set(std::string_view text, const Font& font, bool markup) {
  static StyledText styled;  // static, to reuse its memory
  ReadMarkup(text, markup, styled);
  for (auto& [from, to] : font.Replacements) std::ranges::replace(styled.Characters, from, to);
  _font = &font;
  _styles = styled.Styles;
  _measured.reset();
  _arranged.reset();
  _truncated.clear();
  _glyphs.clear();
  _lineStarts.clear();
  if (styled.Characters.empty() || font.Faces.empty()) return;
  if (SetWithoutShaping(styled)) return;
  _glyphs.clear();
  if (Shape(styled, 0, styled.Characters.size(), 0)) return;

  // The first face lacks some characters. Each part of the text gets the first face that has its characters.
  _glyphs.clear();
  const auto faceOf = [&](char32_t c) {
    const auto has = [&](auto& face) { return c == '\n' || face->Find(c) != 0; };
    const auto found = std::ranges::find_if(font.Faces, has);
    return found == font.Faces.end() ? 0 : size_t(found - font.Faces.begin());
  };
  for (size_t first = 0, last = 0; first < styled.Characters.size(); first = last) {
    const size_t face = faceOf(styled.Characters[first]);
    while (++last < styled.Characters.size() && faceOf(styled.Characters[last]) == face) continue;
    Shape(styled, first, last, face);
  }
}

bool TextLayout::SetWithoutShaping(const StyledText& text) {
  const FontFace& face = *_font->Faces.front();
  _glyphs.reserve(text.Characters.size());
  auto run = text.Runs.begin();
  for (unsigned i = 0; i < text.Characters.size(); ++i) {
    while (run + 1 != text.Runs.end() && run[1].Start <= i) ++run;
    const char32_t character = text.Characters[i];
    const FontFace::SimpleGlyph& letter = face.FindSimpleGlyph(character);
    if (!letter.Index && character != '\n') return false;
    _glyphs.push_back({character, i, letter.Index, 0, uint16_t(run->Style), letter.Advance, 0, 0});
  }
  return true;
}

bool TextLayout::Shape(const StyledText& text, size_t first, size_t last, size_t face) {
  static hb_buffer_t* const buffer = hb_buffer_create();
  const FontFace& used = *_font->Faces[face];
  const std::u32string& characters = text.Characters;
  hb_buffer_clear_contents(buffer);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(characters.data()), int(characters.size()),
                      unsigned(first), int(last - first));
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(used.HarfBuzzFont, buffer, nullptr, 0);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  const size_t start = _glyphs.size();
  _glyphs.resize(start + count);
  bool complete = true;
  auto run = std::ranges::upper_bound(text.Runs, first, {}, &StyledText::Run::Start) - 1;
  for (size_t i = 0; i < count; ++i) {
    const size_t from = infos[i].cluster;
    while (run + 1 != text.Runs.end() && run[1].Start <= from) ++run;
    const char32_t character = i > 0 && infos[i - 1].cluster == from ? 0 : characters[from];
    const bool lineEnd = character == '\n';
    complete &= infos[i].codepoint != 0 || lineEnd;
    _glyphs[start + i] = {character,
                          unsigned(from),
                          infos[i].codepoint,
                          uint16_t(face),
                          uint16_t(run->Style),
                          lineEnd ? 0 : float(places[i].x_advance) * used.HarfBuzzScale,
                          float(places[i].x_offset) * used.HarfBuzzScale,
                          float(places[i].y_offset) * used.HarfBuzzScale};
  }
  return complete;
}

TextLayout::Line TextLayout::Measure(const TextFormat& format, size_t first, size_t last) const {
  Line line{first, last, 0, 0, {}};
  float end = 0, spacing = 0;
  for (size_t i = first; i < last; ++i) {
    const Glyph& glyph = _glyphs[i];
    const float size = SizeOf(glyph, format);
    line.Largest = std::max(line.Largest, size);
    end += Step(glyph, format);
    spacing = format.CharacterSpacing / 100 * size;
    if (!IsSpace(glyph.Character)) line.Width = end - spacing;
  }
  if (first == last) {  // an empty line is as high as its line end, or as what precedes it
    line.Largest = _glyphs.empty() ? format.FontSize : SizeOf(_glyphs[std::min(first, _glyphs.size() - 1)], format);
  }
  return line;
}

bool TextLayout::Break(const TextFormat& format, float width) const {
  _lines.clear();
  const bool wrap = format.Wrap && width > 0;
  bool whole = true;
  size_t first = 0;  // first glyph of the current line
  float end = 0;
  const auto close = [&](size_t last, size_t next) {
    _lines.push_back(Measure(format, first, last));
    first = next;
    end = 0;
  };
  for (size_t i = 0; i < _glyphs.size(); ++i) {
    const Glyph& glyph = _glyphs[i];
    if (glyph.Character == '\n') {
      close(i, i + 1);
      continue;
    }
    if (!wrap) continue;
    const float step = Step(glyph, format), spacing = format.CharacterSpacing / 100 * SizeOf(glyph, format);
    if (wrap && glyph.Character && i > first && end + step - spacing > width + TOLERANCE && !IsSpace(glyph.Character)) {
      const size_t place = LineStartBefore(first, i);
      whole &= place > first;
      if (place > first) i = place;
      close(i, i);
      end = Step(_glyphs[i], format);
    } else {
      end += step;
    }
  }
  close(_glyphs.size(), _glyphs.size());
  return whole;
}

/// Returns the last glyph up to `glyph` with which a line may begin, or `first` if there is none.
size_t TextLayout::LineStartBefore(size_t first, size_t glyph) const {
  if (_lineStarts.empty()) {
    std::u32string text(_glyphs.back().CharacterIndex + 1,
                        U'\u0301');  // characters without a glyph of their own count as accents
    for (auto& one : _glyphs) {
      // An ideographic space allows a line break as other spaces do: not after an opening bracket.
      if (one.Character) text[one.CharacterIndex] = one.Character == 0x3000 ? U' ' : one.Character;
    }
    _lineStarts = Unicode::LineStarts(text);
  }
  while (glyph > first && !(_glyphs[glyph].Character && _lineStarts[_glyphs[glyph].CharacterIndex])) --glyph;
  // Prefers a break after a space, in Japanese text too, unless the line loses more than a third by it.
  for (size_t start = glyph; start > first && start - first > (glyph - first) * 2 / 3; --start) {
    if (IsSpace(_glyphs[start - 1].Character) && _lineStarts[_glyphs[start].CharacterIndex]) return start;
  }
  return glyph;
}

/// Returns the size of the current lines.
Vec2 TextLayout::Size(const TextFormat& format) const {
  Vec2 size{0, _font->Ascent * _lines.front().Largest + _font->Descent * _lines.back().Largest};
  for (auto& line : _lines) {
    size.x = std::max(size.x, line.Width);
    if (&line != &_lines.front()) size.y += line.Largest * _font->LineHeight * format.LineSpacing;
  }
  return size;
}

Vec2 TextLayout::PreferredSize(const TextFormat& format, float width) const {
  if (_glyphs.empty()) return {};
  const Arguments arguments{format, {width, 0}};
  if (_measured == arguments) return _preferred;
  _arranged.reset();
  _fitScale = 1;
  RestoreGlyphs();
  Break(format, 0);
  _preferred = Size(format);
  if (format.Wrap && width > 0 && _preferred.x > width + TOLERANCE) {
    Break(format, width);
    _preferred.y = Size(format).y;
  }
  _measured = arguments;
  return _preferred;
}

void TextLayout::Fit(const TextFormat& format, Vec2 size) const {
  const auto fits = [&](float fontSize) {
    _fitScale = fontSize / format.FontSize;
    const bool whole = Break(format, size.x);
    const Vec2 needed = Size(format);
    return whole && needed.x <= size.x + TOLERANCE && needed.y <= size.y + TOLERANCE;
  };
  if (fits(format.FontSize)) return;
  float tallest = format.FontSize;  // markup may ask for a larger size
  for (auto& style : _styles) tallest = std::max(tallest, style.Size);
  int small = int(std::min(MIN_FONT_SIZE, format.FontSize) * format.FontSize / tallest * 2),
      large = int(format.FontSize * 2);  // in half units
  while (large - small > 1) {
    const int middle = (small + large) / 2;
    (fits(float(middle) / 2) ? small : large) = middle;
  }
  if (fits(std::max(float(small) / 2, 1.f))) return;
  if (size.x > 0 && size.y > 0) Truncate(format, size);
  else _lines = {Measure(format, 0, 0)};  // there is no space at all
}

void TextLayout::Truncate(const TextFormat& format, Vec2 size) const {
  const size_t all = _lines.size();
  float above = _font->Ascent * _lines.front().Largest;
  size_t fitting = 1;
  for (size_t i = 1; i < all && above <= size.y + TOLERANCE; ++i) {
    above += _lines[i].Largest * _font->LineHeight * format.LineSpacing;
    if (above + _font->Descent * _lines[i].Largest <= size.y + TOLERANCE) fitting = i + 1;
  }
  _lines.resize(fitting);
  for (auto& line : _lines) {
    const bool isTruncated = &line == &_lines.back() && _lines.size() < all;
    if (isTruncated || line.Width > size.x + TOLERANCE) TruncateLine(line, format, size.x);
  }
}

void TextLayout::TruncateLine(Line& line, const TextFormat& format, float width) const {
  constexpr char32_t DOTS = U'\u2026';
  const auto face = std::ranges::find_if(_font->Faces, [](auto& one) { return one->Find(DOTS) != 0; });
  if (face == _font->Faces.end() || line.First == line.Last) return;
  Glyph dots{.Character = DOTS, .Index = (*face)->Find(DOTS), .Face = uint16_t(face - _font->Faces.begin())};
  dots.Advance = float(hb_font_get_glyph_h_advance((*face)->HarfBuzzFont, dots.Index)) * (*face)->HarfBuzzScale;

  // The ellipsis replaces the first character that wouldn't fit together with it.
  size_t end = line.First;
  for (float x = 0; end + 1 < line.Last; ++end) {
    x += Step(_glyphs[end], format);
    if (x + dots.Advance * SizeOf(_glyphs[end], format) > width + TOLERANCE) break;
  }
  while (end > line.First && !_glyphs[end].Character) --end;
  dots.CharacterIndex = _glyphs[end].CharacterIndex;
  dots.Style = _glyphs[end].Style;
  _truncated.emplace_back(end, std::exchange(_glyphs[end], dots));
  line = Measure(format, line.First, end + 1);
}

void TextLayout::RestoreGlyphs() const {
  for (auto& [place, glyph] : _truncated) _glyphs[place] = glyph;
  _truncated.clear();
}

const std::vector<TextLayout::Line>& TextLayout::Arrange(const TextFormat& format, Vec2 size) const {
  const Arguments arguments{format, size};
  if (_arranged == arguments) return _lines;
  _fitScale = 1;
  RestoreGlyphs();
  if (format.BestFit && format.FontSize > 0) Fit(format, size);
  else Break(format, size.x);
  _arranged = arguments;

  const int column = int(format.Align) % 3, row = int(format.Align) / 3;
  float y = (size.y - Size(format).y) * float(row) / -2;
  for (auto& line : _lines) {
    const bool first = &line == &_lines.front();
    y -= line.Largest * (first ? _font->Ascent : _font->LineHeight * format.LineSpacing);
    line.Start = {(size.x - line.Width) * float(column) / 2, y};
  }
  return _lines;
}

size_t TextLayout::StartOf(const Line& line) const {
  if (line.First < _glyphs.size()) return _glyphs[line.First].CharacterIndex;
  return _glyphs.empty() ? 0 : _glyphs.back().CharacterIndex + 1;
}

TextLayout::Caret TextLayout::CaretAt(const TextFormat& format, Vec2 size, size_t character) const {
  const auto& lines = Arrange(format, size);
  const auto after =
      std::ranges::find_if(lines.begin() + 1, lines.end(), [&](auto& l) { return StartOf(l) > character; });
  const Line& line = after[-1];
  Caret caret{line.Start, line.Largest};
  for (size_t i = line.First; i < line.Last && _glyphs[i].CharacterIndex < character; ++i)
    caret.Base.x += Step(_glyphs[i], format);
  return caret;
}

std::vector<Box> TextLayout::SelectionBoxes(const TextFormat& format, Vec2 size, size_t first, size_t last) const {
  std::vector<Box> covered;
  for (const Line& line : Arrange(format, size)) {
    Box box{line.Start.x, line.Start.y - _font->Descent * line.Largest, 0, line.Largest};
    for (size_t i = line.First; i < line.Last && _glyphs[i].CharacterIndex < last; ++i) {
      (_glyphs[i].CharacterIndex < first ? box.x : box.w) += Step(_glyphs[i], format);
    }
    if (box.w > 0) covered.push_back(box);
  }
  return covered;
}

size_t TextLayout::CharacterAt(const TextFormat& format, Vec2 size, Vec2 point) const {
  const auto& lines = Arrange(format, size);
  const auto below = [&](auto& l) { return l.Start.y - _font->Descent * l.Largest <= point.y; };
  const auto found = std::ranges::find_if(lines, below);
  const Line& line = found == lines.end() ? lines.back() : *found;
  float x = line.Start.x;
  for (size_t i = line.First; i < line.Last; ++i) {
    const float step = Step(_glyphs[i], format);
    if (point.x < x + step / 2) return _glyphs[i].CharacterIndex;
    x += step;
  }
  if (line.First == line.Last) return StartOf(line);
  // The caret stands after the last character, unless the next line begins there.
  const bool wrapped = line.Last < _glyphs.size() && _glyphs[line.Last].Character != '\n';
  return _glyphs[line.Last - 1].CharacterIndex + (wrapped ? 0 : 1);
}

}  // namespace Engine
