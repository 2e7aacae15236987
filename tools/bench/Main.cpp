// Prints a row for each measure: name, value, reference, ratio and limit. Arguments select measures by name. Exits with
// 1 if any exceeds its limit.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>

#include "engine/data/Resources.h"
#include "tools/bench/Rows.h"

namespace {

/// Measures and prints a row. Returns whether it stays within its limit.
bool Measure(const Bench::NamedRow& row) {
  const Bench::Result result = row.measure();
  const bool isGood = result.Figure() <= row.limit;
  std::printf("%s\t%.6g\t%.6g\t", row.name.c_str(), result.ours, result.reference);
  std::printf(result.reference ? "%.2f\t" : "-\t", result.Figure());
  std::printf("%g%s\n", row.limit, isGood ? "" : "\texceeded");
  std::fflush(stdout);
  return isGood;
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
    bool isGood = true;
    for (const auto* row : files.begin()->second) isGood &= Measure(*row);
    return isGood ? 0 : 1;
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
