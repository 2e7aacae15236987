#include "engine/render/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>

#include <map>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/data/Resources.h"

namespace Engine {
namespace {

constexpr std::string_view DEFAULT = "house";

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType can't be initialised");
    return made;
  }();
  return library;
}

std::shared_ptr<FontFace> LoadFace(std::string_view file) {
  [[maybe_unused]] static const bool known = [] {
    Resources::Register<FontFace>("font", {"ttf", "otf", "ttc"}, [](RawAsset raw) {
      return [raw = std::move(raw)]() mutable {
        auto face = FontFace::From(std::move(raw.Content));
        if (!face) throw std::runtime_error("this is no font, or it is damaged");
        return face;
      };
    });
    return true;
  }();
  return Resources::Get<FontFace>("fonts/" + std::string(file));
}

/// Reads the entry of a font in "texts/fonts".
Font Read(std::string_view name, const Json& entry) {
  Font font{.Name = std::string(name)};
  for (auto& file : entry["faces"].List()) {
    if (auto face = LoadFace(file.Text())) font.Faces.push_back(std::move(face));
    else Log::Error("the font " + font.Name + " lacks its file " + Strings::OneLine(file.Text()));
  }
  const auto first = [](std::string_view text, size_t at = 0) { return text.empty() ? 0 : Utf8::Next(text, at); };
  for (auto& [from, to] : entry["signs"].Map()) font.Replacements.push_back({first(from), first(to.Text())});
  font.Bold = entry["strong"].Bool();
  font.Effects = entry["effects"].Bool();
  if (!font.Faces.empty()) {
    const FontFace& face = *font.Faces.front();
    font.Ascent = face.Ascent;
    font.Descent = face.Descent;
    font.LineHeight = face.LineHeight;
  }
  font.LineHeight = float(entry["line"].Number(font.LineHeight));
  return font;
}

/// Returns whether a face has no rules that change or move glyphs in horizontal text. Most Japanese fonts of a single
/// width have none.
bool NeedsNoShaping(hb_face_t* face) {
  const auto has = [&](const char* table) {
    hb_blob_t* const content = hb_face_reference_table(face, hb_tag_from_string(table, 4));
    const unsigned size = hb_blob_get_length(content);
    hb_blob_destroy(content);
    return size > 0;
  };
  if (has("kern") || has("kerx") || has("morx")) return false;

  // Features that are on by default. All others are for vertical text or have to be enabled.
  std::vector<hb_tag_t> usual;
  for (const char* feature : {"abvm", "blwm", "calt", "ccmp", "clig", "curs", "dist", "frac", "kern", "liga", "locl",
                              "ltra", "ltrm", "mark", "mkmk", "rand", "rclt", "rlig", "rvrn"}) {
    usual.push_back(hb_tag_from_string(feature, 4));
  }
  usual.push_back(HB_TAG_NONE);
  hb_set_t* const rules = hb_set_create();
  for (const hb_tag_t table : {HB_OT_TAG_GSUB, HB_OT_TAG_GPOS}) {
    hb_ot_layout_collect_lookups(face, table, nullptr, nullptr, usual.data(), rules);
  }
  const bool steady = hb_set_is_empty(rules);
  hb_set_destroy(rules);
  return steady;
}

/// Returns whether a character's glyph is independent of its neighbours in every font: it is no accent, joiner or
/// variation selector.
bool IsIndependent(char32_t c) {
  hb_unicode_funcs_t* const facts = hb_unicode_funcs_get_default();
  const hb_script_t script = hb_unicode_script(facts, c);
  const hb_script_t plain[]{HB_SCRIPT_COMMON, HB_SCRIPT_LATIN, HB_SCRIPT_HIRAGANA, HB_SCRIPT_KATAKANA, HB_SCRIPT_HAN};
  if (std::ranges::find(plain, script) == std::end(plain)) return false;
  if (c == 0xFF9E || c == 0xFF9F) return false;  // half-width voicing marks combine with the kana before them
  switch (hb_unicode_general_category(facts, c)) {
    case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
    case HB_UNICODE_GENERAL_CATEGORY_PRIVATE_USE:
    case HB_UNICODE_GENERAL_CATEGORY_SURROGATE:
    case HB_UNICODE_GENERAL_CATEGORY_UNASSIGNED:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK: return false;
    default: return true;
  }
}

}  // namespace

std::shared_ptr<FontFace> FontFace::From(Bytes file) {
  auto face = std::make_shared<FontFace>();
  face->_file = std::move(file);
  const auto* bytes = reinterpret_cast<const FT_Byte*>(face->_file.data());
  if (FT_New_Memory_Face(Library(), bytes, FT_Long(face->_file.size()), 0, &face->FreeTypeFace)) return nullptr;
  const FT_Face outlines = face->FreeTypeFace;
  if (!FT_IS_SCALABLE(outlines) || outlines->units_per_EM == 0) return nullptr;

  hb_blob_t* blob =
      hb_blob_create(face->_file.data(), unsigned(face->_file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* shapes = hb_face_create(blob, 0);
  face->HarfBuzzFont = hb_font_create(shapes);
  face->_needsNoShaping = NeedsNoShaping(shapes);
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);

  const auto part = [&](int units) { return float(units) / float(outlines->units_per_EM); };
  face->HarfBuzzScale = 1 / float(hb_face_get_upem(hb_font_get_face(face->HarfBuzzFont)));
  face->Ascent = part(outlines->ascender);
  face->Descent = part(-outlines->descender);
  face->LineHeight = part(outlines->height);
  return face;
}

FontFace::~FontFace() {
  if (HarfBuzzFont) hb_font_destroy(HarfBuzzFont);
  if (FreeTypeFace) FT_Done_Face(FreeTypeFace);
}

unsigned FontFace::Find(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(HarfBuzzFont, character, &glyph) ? glyph : 0;
}

const FontFace::SimpleGlyph& FontFace::FindSimpleGlyph(char32_t character) const {
  static constexpr SimpleGlyph NONE;
  const size_t page = character / PAGE;
  if (page >= _simpleGlyphs.size()) return NONE;
  const auto& glyphs = _simpleGlyphs[page];
  return (glyphs ? *glyphs : MakeSimpleGlyphs(page))[character % PAGE];
}

const FontFace::SimpleGlyphPage& FontFace::MakeSimpleGlyphs(size_t page) const {
  auto glyphs = std::make_unique<SimpleGlyphPage>();
  for (size_t i = 0; _needsNoShaping && i < PAGE; ++i) {
    const char32_t character = char32_t(page * PAGE + i);
    const unsigned index = IsIndependent(character) ? Find(character) : 0;
    if (index) (*glyphs)[i] = {index, float(hb_font_get_glyph_h_advance(HarfBuzzFont, index)) * HarfBuzzScale};
  }
  return *(_simpleGlyphs[page] = std::move(glyphs));
}

const Font& Font::Named(std::string_view name) {
  // Never destroyed: texts may outlive static objects.
  static auto* const fonts = new std::map<std::string, Font, std::less<>>;
  if (const auto found = fonts->find(name); found != fonts->end()) return found->second;

  const auto names = Resources::Get<std::string>("texts/fonts");
  std::string fault = "there is no list of fonts";
  const JsonRef list = names ? Json::Parse(*names, &fault) : nullptr;
  if (!list) Log::Error("texts/fonts: " + fault);

  Font font;
  if (list && !(*list)[name].IsNull()) font = Read(name, (*list)[name]);
  else Log::Warning("there is no font " + Strings::OneLine(name));
  if (font.Faces.empty() && name != DEFAULT) font = Named(DEFAULT);
  return fonts->emplace(name, std::move(font)).first->second;
}

}  // namespace Engine
