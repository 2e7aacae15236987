// atlas TARGET UNITS VIEW LIST: builds an atlas from the SVG files in LIST, which has one path per line.
#include <iostream>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "tools/atlas/Atlas.h"

using namespace Engine;

// Fontconfig keeps some memory for each thread that draws text.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig.so\n"; }

int main(int count, char** arguments) try {
  if (count != 5) throw std::runtime_error("usage: atlas TARGET UNITS VIEW LIST");
  Atlas::Options options{{}, arguments[1], std::stod(arguments[2]), std::stoi(arguments[3])};
  const Bytes list = Files::Read(arguments[4]).value_or("");
  for (const std::string_view file : Strings::Split(list, '\n')) {
    if (!file.empty()) options.Files.emplace_back(file);
  }
  Atlas::Build(options);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "atlas: " << error.what() << '\n';
  return 1;
}
