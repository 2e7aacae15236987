#pragma once
#include <string>
#include <vector>

#include "tools/bench/Bench.h"

namespace Bench {

struct NamedRow {
  std::string name;
  std::function<Result()> measure;
  std::string file;
};
std::vector<NamedRow>& Rows();

}  // namespace Bench
