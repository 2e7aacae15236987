#include "game/protocol/Base64Image.h"

#include "engine/base/Strings.h"

namespace Halvo {
namespace {

constexpr size_t MARKS[]{5, 17, 29, 53, 97};  // indices of characters that are repeated at the end

std::string MarksOf(const std::string& text) {
  if (text.size() <= std::ranges::max(MARKS)) throw JsonError("not an image");
  std::string marks;
  for (const size_t place : MARKS) marks += text[place];
  return marks;
}

}  // namespace

void WriteJson(JsonWriter& to, const Base64Image& image) {
  std::string text = Base64::Encode(image.Png);
  const std::string marks = MarksOf(text);
  text.erase(text.find_last_not_of('=') + 1);
  to.Text(text + marks);
}

void ReadJson(const Json& from, Base64Image& image) {
  std::string text;
  ReadJson(from, text);
  const size_t size = text.size() - std::min(text.size(), std::size(MARKS));
  const std::string marks = text.substr(size);
  text.resize(size);
  text.resize((size + 3) / 4 * 4, '=');
  const auto png = Base64::Decode(text);
  if (MarksOf(text) != marks || !png) throw JsonError("unknown format of an image");
  image.Png = *png;
}

}  // namespace Halvo
