// Prints one row for each measure: name, ours, reference, ratio. Arguments pick some of them.
#include <cstdio>
#include <cstdlib>

#include "engine/data/Resources.h"
#include "tools/bench/Rows.h"

int main(int count, char** names) {
  if (const char* assets = std::getenv("TOBUVESK_ASSETS")) Engine::Resources::SetRoot(assets);
  const auto wanted = [&](const std::string& name) {
    return count < 2 || std::any_of(names + 1, names + count, [&](const char* one) { return name == one; });
  };
  auto& rows = Bench::Rows();
  std::sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a.name < b.name; });
  int measured = 0;
  for (auto& row : rows) {
    if (!wanted(row.name)) continue;
    const auto [ours, reference] = row.measure();
    std::printf("%s\t%.6g\t%.6g\t", row.name.c_str(), ours, reference);
    std::printf(reference ? "%.2f\n" : "-\n", ours / reference);
    std::fflush(stdout);
    ++measured;
  }
  if (measured) return 0;
  std::fprintf(stderr, "There is no such measure. There are:\n");
  for (auto& row : rows) std::fprintf(stderr, "  %s\n", row.name.c_str());
  return 1;
}
