#include "engine/data/Json.h"

#include <algorithm>
#include <boost/json/basic_parser_impl.hpp>
#include <charconv>
#include <cmath>
#include <memory_resource>
#include <unordered_map>

#include "engine/base/Strings.h"

namespace Engine {
namespace {

using Error = boost::json::error_code;

/// Text with all values parsed from it. Strings without escapes point directly into the text.
struct Document {
  explicit Document(std::string source) : text(std::move(source)), memory(text.size() + 64) {}
  std::string text;
  std::pmr::monotonic_buffer_resource memory;
  Json root;
};

const Json NULL_VALUE{};

}  // namespace

/// Event handler of the parser. Values stay on a stack until the list or object around them ends.
class JsonBuilder {
 public:
  static constexpr size_t max_object_size = UINT32_MAX;
  static constexpr size_t max_array_size = UINT32_MAX;
  static constexpr size_t max_key_size = UINT32_MAX;
  static constexpr size_t max_string_size = UINT32_MAX;

  explicit JsonBuilder(Document& document) : _document(document) { _values.reserve(256); }

  bool on_document_begin(Error&) { return true; }
  bool on_document_end(Error&) {
    _document.root = _values.back();
    return true;
  }

  bool on_array_begin(Error&) { return true; }
  bool on_array_end(size_t size, Error&) {
    Json* const list = Allocate<Json>(size);
    std::copy(_values.end() - size, _values.end(), list);
    _values.resize(_values.size() - size);
    return Add(Json::Kind::List, size, &Json::_list, list);
  }

  bool on_object_begin(Error&) { return true; }
  bool on_object_end(size_t size, Error&) {
    JsonMember* const map = Allocate<JsonMember>(size);
    const Json* from = _values.data() + _values.size() - 2 * size;
    Seen seen(size);
    size_t count = 0;
    for (size_t i = 0; i < size; ++i, from += 2) {
      const std::string_view key = from->Text();
      JsonMember* const before = seen.Find(key, map, count);
      if (before) before->Value = from[1];
      else map[count++] = {key, from[1]};
    }
    _values.resize(_values.size() - 2 * size);
    return Add(Json::Kind::Map, count, &Json::_map, map);
  }

  bool on_key_part(std::string_view part, size_t, Error&) { return AddPart(part); }
  bool on_key(std::string_view rest, size_t, Error&) { return AddText(rest); }
  bool on_string_part(std::string_view part, size_t, Error&) { return AddPart(part); }
  bool on_string(std::string_view rest, size_t, Error&) { return AddText(rest); }

  bool on_number_part(std::string_view, Error&) { return true; }
  bool on_int64(int64_t value, std::string_view, Error&) { return Add(Json::Kind::Integer, 0, &Json::_integer, value); }
  bool on_uint64(uint64_t value, std::string_view, Error&) {
    return Add(Json::Kind::Real, 0, &Json::_real, double(value));
  }
  bool on_double(double near, std::string_view digits, Error& error) {
    double value = near;  // the parser's result can be wrong in the last bit
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (!std::isfinite(value)) {
      error = boost::json::error::exponent_overflow;
      return false;
    }
    return Add(Json::Kind::Real, 0, &Json::_real, value);
  }
  bool on_bool(bool value, Error&) { return Add(Json::Kind::Bool, 0, &Json::_bool, value); }
  bool on_null(Error&) {
    _values.emplace_back();
    return true;
  }
  bool on_comment_part(std::string_view, Error&) { return true; }
  bool on_comment(std::string_view, Error&) { return true; }

 private:
  /// Finds repeated keys: in small objects by a 64-bit Bloom filter, in large ones by a hash table.
  class Seen {
   public:
    explicit Seen(size_t size) : _large(size > 32) {
      if (_large) _places.reserve(size);
    }
    JsonMember* Find(std::string_view key, JsonMember* map, size_t count) {
      if (_large) {
        const auto [place, isNew] = _places.emplace(key, count);
        return isNew ? nullptr : map + place->second;
      }
      const auto at = [&](size_t i) { return key.empty() ? 0 : static_cast<unsigned char>(key[i]); };
      const uint64_t bit =
          uint64_t(1) << ((key.size() * 7 + at(0) * 5 + at(key.size() / 2) * 3 + at(key.size() - 1)) & 63);
      if (!(std::exchange(_bits, _bits | bit) & bit)) return nullptr;
      JsonMember* const found = std::find_if(map, map + count, [&](auto& member) { return member.Key == key; });
      return found == map + count ? nullptr : found;
    }

   private:
    bool _large;
    uint64_t _bits = 0;
    std::unordered_map<std::string_view, size_t> _places;
  };

  template <class T> T* Allocate(size_t count) {
    if (count == 0) return nullptr;
    T* const place = static_cast<T*>(_document.memory.allocate(count * sizeof(T), alignof(T)));
    std::uninitialized_default_construct_n(place, count);
    return place;
  }

  template <class T> bool Add(Json::Kind kind, size_t size, T Json::*field, std::type_identity_t<T> value) {
    Json& json = _values.emplace_back();
    json._kind = kind;
    json._size = uint32_t(size);
    json.*field = value;
    return true;
  }

  bool AddPart(std::string_view part) {
    _parts += part;
    return true;
  }

  bool AddText(std::string_view rest) {
    const std::string& text = _document.text;
    const bool stands = _parts.empty() && rest.data() >= text.data() && rest.data() <= text.data() + text.size();
    if (!stands) {
      _parts += rest;
      char* const copy = Allocate<char>(_parts.size());
      std::copy(_parts.begin(), _parts.end(), copy);
      rest = {copy, _parts.size()};
      _parts.clear();
    }
    return Add(Json::Kind::Text, rest.size(), &Json::_text, rest.data());
  }

  Document& _document;
  std::vector<Json> _values;
  std::string _parts;  // decoded parts of a string with escapes
};

/// Replaces unpaired surrogates, which some programs write ("\ud83d" alone), by U+FFFD. Returns whether there were any.
static bool ReplaceUnpairedSurrogates(std::string& text) {
  const auto unit = [&](size_t at) {
    unsigned value = 0;
    const bool is = text.compare(at, 2, "\\u") == 0 && at + 6 <= text.size() &&
                    std::from_chars(&text[at + 2], &text[at + 6], value, 16).ptr == &text[at + 6];
    return is ? value : 0;
  };
  bool repaired = false;
  for (size_t at = 0; (at = text.find('\\', at)) != text.npos;) {
    const unsigned first = unit(at);
    const bool isHigh = first >= 0xD800 && first < 0xDC00, isLow = first >= 0xDC00 && first < 0xE000;
    const unsigned second = isHigh ? unit(at + 6) : 0;
    const bool isPair = second >= 0xDC00 && second < 0xE000;
    if ((isHigh && !isPair) || isLow) {
      text.replace(at, 6, "\\ufffd");
      repaired = true;
    }
    at += isPair ? 12 : first ? 6 : 2;
  }
  return repaired;
}

JsonRef Json::Parse(std::string text, std::string* fault) {
  const auto document = std::make_shared<Document>(std::move(text));
  const std::string& source = document->text;
  boost::json::parse_options options;
  options.allow_trailing_commas = true;
  options.max_depth = MAX_DEPTH;
  boost::json::basic_parser<JsonBuilder> parser(options, *document);
  Error error;
  const size_t read = parser.write_some(false, source.data(), source.size(), error);
  if (!error && read < source.size()) error = boost::json::error::extra_data;
  if (!error) return {document, &document->root};
  if (std::string repaired = source; ReplaceUnpairedSurrogates(repaired)) return Parse(std::move(repaired), fault);
  if (fault) {
    const auto line = std::count(source.begin(), source.begin() + read, '\n') + 1;
    *fault = "line " + std::to_string(line) + ": " + error.message();
  }
  return nullptr;
}

const Json& Json::operator[](size_t place) const {
  const auto list = List();
  return place < list.size() ? list[place] : NULL_VALUE;
}

const Json& Json::operator[](std::string_view key) const {
  const Json* const value = JsonFields(*this).Find(key);
  return value ? *value : NULL_VALUE;
}

// ---- Writing

void JsonWriter::Separate() {
  if (_text.empty()) return;
  const char last = _text.back();
  if (last != '[' && last != '{' && last != ':') _text += ',';
}

void JsonWriter::Open(char bracket) {
  Separate();
  _text += bracket;
}

void JsonWriter::Value(std::string_view text) {
  Separate();
  _text += text;
}

void JsonWriter::Integer(int64_t value) {
  char text[24];
  Value({text, std::to_chars(text, text + sizeof text, value).ptr});
}
void JsonWriter::Integer(uint64_t value) {
  char text[24];
  Value({text, std::to_chars(text, text + sizeof text, value).ptr});
}

/// Formats with `few` digits, or with two more if needed to read back exactly.
template <class T> static std::string Exact(T value, int few) {
  char text[32];
  const auto write = [&](int digits) {
    return std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits).ptr;
  };
  char* end = write(few);
  T back = 0;
  std::from_chars(text, end, back);
  if (back != value) end = write(few + 2);
  std::replace(text, end, 'e', 'E');
  return {text, end};
}

void JsonWriter::Number(double value) { std::isfinite(value) ? Value(Exact(value + 0, 15)) : Null(); }
void JsonWriter::Number(float value) { std::isfinite(value) ? Value(Exact(value + 0, 7)) : Null(); }

void JsonWriter::Text(std::string_view value) {
  Separate();
  Quote(value);
}

void JsonWriter::Key(std::string_view key) {
  Text(key);
  _text += ':';
}

void JsonWriter::Quote(std::string_view text) {
  constexpr char HEX[] = "0123456789abcdef";
  const auto unit = [&](char32_t u) {
    _text += {'\\', 'u', HEX[u >> 12 & 15], HEX[u >> 8 & 15], HEX[u >> 4 & 15], HEX[u & 15]};
  };
  _text += '"';
  for (size_t at = 0; at < text.size();) {
    size_t end = at;
    while (end < text.size() && text[end] >= ' ' && text[end] <= '~' && text[end] != '"' && text[end] != '\\') ++end;
    _text.append(text, at, end - at);
    at = end;
    if (at == text.size()) break;
    const char32_t c = Utf8::Next(text, at);
    constexpr std::string_view SHORT = "\"\\\b\f\n\r\t", NAMES = "\"\\bfnrt";
    const size_t name = c < 127 ? SHORT.find(char(c)) : SHORT.npos;
    if (name != SHORT.npos) _text += {'\\', NAMES[name]};
    else if (c > 0xFFFF) unit(0xD7C0 + (c >> 10)), unit(0xDC00 | (c & 0x3FF));
    else unit(c);
  }
  _text += '"';
}

}  // namespace Engine
