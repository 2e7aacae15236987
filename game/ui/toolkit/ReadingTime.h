#pragma once
#include <algorithm>

#include "engine/base/Strings.h"

namespace Halvo {

/// How many seconds children need for these words. They read five signs a second.
inline double ReadingTime(std::string_view words, double least) {
  return std::max(least, double(Utf8::Length(words)) / 5);
}

}  // namespace Halvo
