#pragma once
#include <cstddef>
#include <cstdint>

/// Throws so many broken frames at the client and at the server. Both must go on as if nothing had happened: an error
/// here is an std::runtime_error, or a word of the sanitizers.
void FuzzFrames(size_t count, uint64_t seed);
