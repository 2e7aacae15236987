#pragma once
#include <cstddef>

/// Returns how many heap allocations this program has made so far. For tests and measures only.
size_t CountHeapAllocations();
