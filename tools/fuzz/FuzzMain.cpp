#include <cstdio>
#include <cstdlib>
#include <exception>

#include "tools/fuzz/FrameFuzz.h"

/// fuzz [COUNT [SEED]]: sends that many damaged frames to client and server. Build it with -DSANITIZE=ON.
int main(int count, char** words) {
  const size_t frames = count > 1 ? std::strtoull(words[1], nullptr, 10) : 100'000;
  const uint64_t seed = count > 2 ? std::strtoull(words[2], nullptr, 10) : 1;
  try {
    FuzzFrames(frames, seed);
    std::printf("client and server have survived %zu damaged frames each\n", frames);
    return 0;
  } catch (const std::exception& e) {
    std::printf("%s\n", e.what());
    return 1;
  }
}
