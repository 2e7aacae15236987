#pragma once
#include "engine/data/Picture.h"

namespace Engine::Pixels {

/// Colours with their alpha multiplied in, as cards draw them.
void PremultiplyAlpha(const Colour32* from, Colour32* to, int count);
/// Colours as they were before that.
void UnpremultiplyAlpha(Picture& picture);

/// What some pictures say of themselves, in the colours of their last pixels. Counted back from the lower right corner,
/// blue before green before red: "EMB", the text's length in two bytes, the text. None without that mark. Where the
/// picture is too small for the text, that begins with zeros.
std::optional<std::string> EmbeddedText(const Picture& picture);

/// So many pixels a PNG file claims to have; 0 if it is none.
uint64_t PngPixelCount(std::string_view png);

}  // namespace Engine::Pixels
