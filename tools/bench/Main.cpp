// Prints one row for each measure: name, ours, reference, ratio. Arguments pick some of them.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>

#include "engine/data/Resources.h"
#include "tools/bench/Rows.h"

namespace {

void Measure(const Bench::NamedRow& row) {
  const auto [ours, reference] = row.measure();
  std::printf("%s\t%.6g\t%.6g\t", row.name.c_str(), ours, reference);
  std::printf(reference ? "%.2f\n" : "-\n", ours / reference);
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** names) {
  if (const char* assets = std::getenv("TOBUVESK_ASSETS")) Engine::Resources::SetRoot(assets);
  std::map<std::string, std::vector<const Bench::NamedRow*>> files;
  auto& rows = Bench::Rows();
  std::sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a.name < b.name; });
  for (auto& row : rows) {
    const bool isWanted = std::any_of(names + 1, names + count, [&](const char* one) { return row.name == one; });
    if (count < 2 || isWanted) files[row.file].push_back(&row);
  }
  if (files.empty()) {
    std::fprintf(stderr, "There is no such measure. There are:\n");
    for (auto& row : rows) std::fprintf(stderr, "  %s\n", row.name.c_str());
    return 1;
  }
  if (files.size() == 1) {
    for (const auto* row : files.begin()->second) Measure(*row);
    return 0;
  }
  // Runs each file's measures in a process of their own, since leftovers of one would slow the next.
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  int failed = 0;
  for (auto& [file, some] : files) {
    std::string call = "exec '" + self + "'";
    for (const auto* row : some) call += " " + row->name;
    failed += std::system(call.c_str()) != 0;
  }
  return failed ? 1 : 0;
}
