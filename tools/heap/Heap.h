#pragma once
#include <cstddef>

/// How often this program has taken memory from the heap so far. For tests and measures only.
size_t CountHeapAllocations();
