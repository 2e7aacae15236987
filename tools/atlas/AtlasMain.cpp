// atlas TARGET UNITS VIEW LIST: builds one atlas of the SVG files that LIST names, one a line.
#include <fstream>
#include <iostream>

#include "tools/atlas/Atlas.h"

int main(int count, char** arguments) try {
  if (count != 5) throw std::runtime_error("usage: atlas TARGET UNITS VIEW LIST");
  Atlas::Order order{{}, arguments[1], std::stod(arguments[2]), std::stoi(arguments[3])};
  std::ifstream list(arguments[4]);
  for (std::string file; std::getline(list, file);) {
    if (!file.empty()) order.Files.push_back(file);
  }
  Atlas::Build(order);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "atlas: " << error.what() << '\n';
  return 1;
}
