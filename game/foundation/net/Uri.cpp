#include "game/foundation/net/Uri.h"

#include <charconv>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "game/foundation/collections/Sequence.h"

namespace TobuKit {

static std::string EncodeExcept(std::string_view characters, std::string_view data, bool path) {
  std::string unescaped = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
  unescaped += characters;
  if (path) unescaped += "/:'()!*[]";
  std::string text;
  for (const unsigned char c : data) {
    if (unescaped.find(char(c)) != unescaped.npos) text += char(c);
    else text += '%' + Engine::Format::X(c, 2);
  }
  return text;
}

std::string UriEncode::Encode(std::string_view data, bool path) { return EncodeExcept("-_.~", data, path); }
std::string UriEncode::EncodeRfc1738(std::string_view data, bool path) { return EncodeExcept("-_.", data, path); }

std::string UriEncode::Decode(std::string_view text) {
  std::string data;
  for (size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    const char* const digits = text.data() + i + 1;
    const bool isEscape =
        text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
    data += isEscape ? char(byte) : text[i];
    if (isEscape) i += 2;
  }
  return data;
}

QueryString::Values QueryString::Parse(std::string_view queryString) {
  Values values;
  for (const std::string_view piece : Engine::Strings::Split(queryString.substr(queryString.rfind('?') + 1), '&')) {
    const size_t end = std::min(piece.find('='), piece.size());
    const std::string_view value = piece.substr(std::min(end + 1, piece.size()));
    values[UriEncode::Decode(piece.substr(0, end))].push_back(UriEncode::Decode(value));
  }
  return values;
}

std::vector<std::string> VirtualPath::Split(std::string_view path) {
  std::vector<std::string> components;
  for (const std::string_view piece : Engine::Strings::Split(path, '/')) {
    if (!piece.empty()) components.emplace_back(piece);
  }
  return components;
}

std::string VirtualPath::Combine(const std::vector<std::string>& components) {
  const auto isSome = [](const std::string& component) { return !component.empty(); };
  return IEnumerableExtension::Join(components | std::views::filter(isSome), '/');
}

}  // namespace TobuKit
