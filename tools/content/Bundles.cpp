#include "tools/content/Bundles.h"

#include "engine/base/Files.h"
#include "engine/render/PicturePackage.h"

namespace Content {

using namespace Engine;

void BundleFile::Add(const std::string& name, const std::string& type, const std::string& file, Bytes bytes,
                     Any::Map facts) {
  Any::Map asset{{"name", name}, {"type", type}, {"file", file}, {"parts", Any::List()}};
  for (auto& [key, value] : facts) asset[key] = std::move(value);
  _assets.push_back(std::move(asset));
  _files[file] = std::move(bytes);
}

Bytes BundleFile::Pack() const {
  OrderedMap<Bytes> files{{"manifest.json", Any(Any::Map{{"assets", _assets}}).ToString()}};
  for (const auto& [name, bytes] : _files) files[name] = bytes;
  return Archive::Pack(files);
}

Any::Map SpriteFacts(double x, double y, double width, double height, double unitsWide, double unitsHigh, Point pivot) {
  return {{"1x", Any::List{x, y, width, height}},
          {"size", Any::List{unitsWide, unitsHigh}},
          {"pivot", Any::List{pivot.X, pivot.Y}}};
}

Bytes PackSprite(const Picture& picture) {
  Bytes packed;
  PicturePackage(picture).Write(packed);
  return packed;
}

Bytes PackAtlas(const Picture& sheet) {
  constexpr int LARGE = 1024;
  return std::max(sheet.Width, sheet.Height) > LARGE ? sheet.ToPng() : PackSprite(sheet);
}

Picture PackSheet(const std::vector<Picture>& pictures, std::vector<Picture::Frame>& places) {
  constexpr int GAP = 4, MAX_SIZE = 4096;
  places.clear();
  for (const Picture& picture : pictures) places.push_back({0, 0, picture.Width, picture.Height});
  const auto size = Picture::PackFrames(places, GAP, MAX_SIZE);
  Picture sheet(std::max(size.Width, 1), std::max(size.Height, 1));
  for (size_t i = 0; i < pictures.size(); ++i) sheet.Paste(places[i].X, places[i].Y, pictures[i]);
  Bleed(sheet);
  return sheet;
}

}  // namespace Content
