#pragma once
#include <cstddef>
#include <cstdint>

/// Sends `count` damaged frames to the client and to the server. Throws a std::runtime_error if either stops working.
/// The sanitizers report everything else.
void FuzzFrames(size_t count, uint64_t seed);
