#pragma once
#include "engine/data/Picture.h"

namespace Engine::Pixels {

/// Converts straight to premultiplied alpha.
void PremultiplyAlpha(const Colour32* from, Colour32* to, int count);
void UnpremultiplyAlpha(Picture& picture);

/// Returns the text that some pictures carry in the colours of their last pixels, or null if there is none.
///
/// Read backwards from the lower right corner, blue before green before red, these are: "EMB", the length in two bytes,
/// and the text. If the picture is too small for the text, the text begins with zeros.
std::optional<std::string> EmbeddedText(const Picture& picture);

/// Returns the number of pixels according to the header of a PNG file, or 0 if it isn't one.
uint64_t PngPixelCount(std::string_view png);

}  // namespace Engine::Pixels
