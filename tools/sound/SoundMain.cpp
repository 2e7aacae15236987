// sound FILE OGG: synthesises a .score or an .effect file.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "tools/sound/Sound.h"

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: sound FILE OGG");
  const std::filesystem::path from = arguments[1];
  std::ifstream file(from);
  const std::string text = (std::ostringstream() << file.rdbuf()).str();
  const auto piece = from.extension() == ".score" ? Sound::ReadScore(text) : Sound::ReadEffect(text);
  std::ofstream to(arguments[2], std::ios::binary);
  to << Sound::ToOgg(Sound::Play(piece)) << std::flush;
  if (!to) throw std::runtime_error("the OGG file cannot be written");
  return 0;
} catch (const std::exception& error) {
  std::cerr << (count > 1 ? arguments[1] : "sound") << ": " << error.what() << '\n';
  return 1;
}
