#pragma once
#include <string>
#include <vector>

#include "tools/bench/Bench.h"

namespace Bench {

struct NamedRow {
  std::string name;
  double limit;
  std::function<Result()> measure;
  std::string file;
};
std::vector<NamedRow>& Rows();

}  // namespace Bench
