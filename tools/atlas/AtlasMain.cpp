// atlas TARGET UNITS VIEW LIST: builds one atlas of the SVG files that LIST names, one a line. What the game reads are
// the list and, for each density, a file with the pictures of all sprites one after the other.
#include <iostream>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/data/Json.h"
#include "engine/render/PicturePackage.h"
#include "tools/atlas/Atlas.h"

using namespace Engine;

static void PackPictures(const std::string& target, const std::string& density) {
  const std::string file = target + "@" + density;
  const auto sheet = Picture::FromPng(Files::Read(file + ".png").value_or(""));
  const JsonRef list = Json::Parse(Files::Read(target + ".json").value_or(""));
  if (!sheet || !list) throw std::runtime_error(file + " can't be read again");
  std::vector<Picture> pictures;
  for (const auto& [name, sprite] : (*list)["sprites"].Map()) {
    const auto at = [&](size_t i) { return int(sprite[density].List()[i].Number()); };
    pictures.push_back(sheet->Block(at(0), at(1), at(2), at(3)));
  }
  std::vector<Bytes> packed(pictures.size());
  Atlas::Spread(pictures.size(),
                [&](size_t i) { PicturePackage(pictures[i], PictureSheet::Careful).Write(packed[i]); });
  Files::Write(file + ".pictures", Strings::Join(packed, ""));
  Files::Remove(file + ".png");
}

// Texts are drawn on several threads, for each of which it keeps something.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig.so\n"; }

int main(int count, char** arguments) try {
  if (count != 5) throw std::runtime_error("usage: atlas TARGET UNITS VIEW LIST");
  Atlas::Order order{{}, arguments[1], std::stod(arguments[2]), std::stoi(arguments[3])};
  const Bytes list = Files::Read(arguments[4]).value_or("");
  for (const std::string_view file : Strings::Split(list, '\n')) {
    if (!file.empty()) order.Files.emplace_back(file);
  }
  Atlas::Build(order);
  for (const char* density : {"1x", "2x"}) PackPictures(order.Target, density);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "atlas: " << error.what() << '\n';
  return 1;
}
