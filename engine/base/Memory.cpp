#include "engine/base/Memory.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <cstdio>

namespace Engine {

void Memory::ConfigureAllocator() {
#ifdef __GLIBC__
  // With a fixed threshold, freed large blocks return to the system at once. glibc's adaptive threshold grows with the
  // largest block, which left 160 MB of gaps after a tour of gardens. Separate arenas for all threads would keep more.
  mallopt(M_MMAP_THRESHOLD, 512 << 10);
  mallopt(M_ARENA_MAX, 2);
  // Otherwise each frame might return its buffers to the system and get them anew, page by page.
  mallopt(M_TRIM_THRESHOLD, 16 << 20);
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
