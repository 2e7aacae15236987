#include <hb.h>

#include "engine/render/text/TextLayout.h"
#include "tools/bench/Bench.h"

using namespace Engine;

namespace {

/// Layout of a thousand different texts, compared with shaping them in HarfBuzz.
const Bench::Row TEXT_SET("text-set", 2, [] {
  const Font& font = Font::Named("house");
  std::vector<std::string> texts;
  for (int i = 0; i < 1000; ++i) texts.push_back("あかるい はるの はな。" + std::to_string(i) + "つの いろが さくよ");

  TextLayout layout;
  float sum = 0;
  const auto ours = [&] {
    for (auto& text : texts) {
      layout.Set(text, font, true);
      sum += layout.PreferredSize({}, 100).y;
    }
  };
  hb_buffer_t* const buffer = hb_buffer_create();
  const auto reference = [&] {
    for (auto& text : texts) {
      hb_buffer_clear_contents(buffer);
      hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, -1);
      hb_buffer_guess_segment_properties(buffer);
      hb_shape(font.Faces.front()->HarfBuzzFont, buffer, nullptr, 0);
    }
  };
  const auto result = Bench::Compare(ours, reference);
  hb_buffer_destroy(buffer);
  return result;
});

}  // namespace
