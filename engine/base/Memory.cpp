#include "engine/base/Memory.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <cstdio>

namespace Engine {

void Memory::ConfigureAllocator() {
#ifdef __GLIBC__
  // Large blocks go back at once when they are free. Else the limit would grow with the largest of them, and a tour of
  // gardens leave 160 MB of gaps. Each thread's own heap would keep some more.
  mallopt(M_MMAP_THRESHOLD, 512 << 10);
  mallopt(M_ARENA_MAX, 2);
#endif
}

void Memory::ReleaseFreeMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

size_t Memory::PrivateBytes() {
  FILE* const file = std::fopen("/proc/self/status", "r");
  if (!file) return 0;
  size_t kilobytes = 0;
  for (char line[200]; std::fgets(line, sizeof line, file);) {
    if (std::sscanf(line, "RssAnon: %zu", &kilobytes) == 1) break;
  }
  std::fclose(file);
  return kilobytes << 10;
}

}  // namespace Engine
