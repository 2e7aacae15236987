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

void BundleFile::AddSprite(const std::string& name, const Picture& picture, Any::Map facts) {
  Bytes packed;
  PicturePackage(picture, PicturePackage::Effort::Careful).Write(packed);
  Add(name, "sprite", name + ".picture", std::move(packed), std::move(facts));
}

void BundleFile::AddAtlas(const std::string& name, const Picture& sheet, Any::Map sprites) {
  const bool isDivided = std::max(sheet.Width, sheet.Height) > PicturePackage::MAX_ATLAS;
  Bytes packed;
  const auto pack = [&](const Picture& picture) {
    PicturePackage(picture, PicturePackage::Effort::Careful).Write(packed);
  };
  if (!isDivided) pack(sheet);
  for (const auto& [key, facts] : sprites) {
    const auto at = [&, &box = facts["1x"]](size_t i) { return int(box[i].template As<double>()); };
    if (isDivided) pack(sheet.Crop(at(0), at(1), at(2), at(3)));
  }
  Add(name, "atlas", name + (isDivided ? ".pictures" : ".picture"), std::move(packed),
      {{"sprites", std::move(sprites)}});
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
