#include "tools/heap/Heap.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> calls = 0;

size_t CountHeapAllocations() { return calls; }

void* operator new(size_t size) {
  calls.fetch_add(1, std::memory_order_relaxed);
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
  calls.fetch_add(1, std::memory_order_relaxed);
  return std::malloc(size);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
