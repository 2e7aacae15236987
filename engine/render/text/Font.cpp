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

constexpr std::string_view HOUSE = "house";

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("the font library does not start");
    return made;
  }();
  return library;
}

std::shared_ptr<FontFace> LoadFace(std::string_view file) {
  [[maybe_unused]] static const bool known = [] {
    Resources::Register<FontFace>("font", {"ttf", "otf", "ttc"}, [](RawAsset raw) {
      return [raw = std::move(raw)]() mutable {
        auto face = FontFace::From(std::move(raw.Content));
        if (!face) throw std::runtime_error("no font, or a damaged one");
        return face;
      };
    });
    return true;
  }();
  return Resources::Get<FontFace>("fonts/" + std::string(file));
}

/// The entry of a font in the list of names.
Font Read(std::string_view name, const Json& entry) {
  Font font{.Name = std::string(name)};
  for (auto& file : entry["faces"].List()) {
    if (auto face = LoadFace(file.Text())) font.Faces.push_back(std::move(face));
    else Log::Error("the font " + font.Name + " lacks its file " + Strings::OneLine(file.Text()));
  }
  const auto first = [](std::string_view text, size_t at = 0) { return text.empty() ? 0 : Utf8::Next(text, at); };
  for (auto& [from, to] : entry["signs"].Map()) font.Signs.push_back({first(from), first(to.Text())});
  font.Strong = entry["strong"].Bool();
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

}  // namespace

std::shared_ptr<FontFace> FontFace::From(Bytes file) {
  auto face = std::make_shared<FontFace>();
  face->_file = std::move(file);
  const auto* bytes = reinterpret_cast<const FT_Byte*>(face->_file.data());
  if (FT_New_Memory_Face(Library(), bytes, FT_Long(face->_file.size()), 0, &face->Outlines)) return nullptr;
  const FT_Face outlines = face->Outlines;
  if (!FT_IS_SCALABLE(outlines) || outlines->units_per_EM == 0) return nullptr;

  hb_blob_t* blob =
      hb_blob_create(face->_file.data(), unsigned(face->_file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* shapes = hb_face_create(blob, 0);
  face->Shapes = hb_font_create(shapes);
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);

  const auto part = [&](int units) { return float(units) / float(outlines->units_per_EM); };
  face->Unit = 1 / float(hb_face_get_upem(hb_font_get_face(face->Shapes)));
  face->Ascent = part(outlines->ascender);
  face->Descent = part(-outlines->descender);
  face->LineHeight = part(outlines->height);
  return face;
}

FontFace::~FontFace() {
  if (Shapes) hb_font_destroy(Shapes);
  if (Outlines) FT_Done_Face(Outlines);
}

unsigned FontFace::Find(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(Shapes, character, &glyph) ? glyph : 0;
}

const Font& Font::Named(std::string_view name) {
  static auto* const fonts = new std::map<std::string, Font, std::less<>>;  // texts may outlive everything else
  if (const auto found = fonts->find(name); found != fonts->end()) return found->second;

  const auto names = Resources::Get<std::string>("texts/fonts");
  std::string fault = "there is no list of fonts";
  const JsonRef list = names ? Json::Parse(*names, &fault) : nullptr;
  if (!list) Log::Error("texts/fonts: " + fault);

  Font font;
  if (list && !(*list)[name].None()) font = Read(name, (*list)[name]);
  else Log::Warning("no font is called " + Strings::OneLine(name));
  if (font.Faces.empty() && name != HOUSE) font = Named(HOUSE);
  return fonts->emplace(name, std::move(font)).first->second;
}

}  // namespace Engine
