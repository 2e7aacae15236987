#include "tools/content/Skeletons.h"

#include "engine/base/Files.h"
#include "tools/atlas/Atlas.h"
#include "tools/content/Bundles.h"
#include "tools/content/IncrementalBuild.h"

namespace Content {

using namespace Engine;

/// Packs drawings on one sheet. The edge of each is repeated around it, and its position is a multiple of 4, so that
/// filtering and smaller copies of the sheet don't mix neighbours.
static Picture OnOneSheet(const std::vector<Picture>& pictures, std::vector<Picture::Frame>& places) {
  constexpr int EDGE = 4, MAX_SIZE = 4096;
  const auto paddedSize = [](int pixels) { return (pixels + 2 * EDGE + 3) / 4 * 4; };
  for (const Picture& picture : pictures)
    places.push_back({0, 0, paddedSize(picture.Width), paddedSize(picture.Height)});
  const auto size = Picture::PackFrames(places, 0, MAX_SIZE);
  Picture sheet(size.Width, size.Height);
  for (size_t i = 0; i < pictures.size(); ++i) {
    const Picture& picture = pictures[i];
    auto& place = places[i] = {places[i].X + EDGE, places[i].Y + EDGE, picture.Width, picture.Height};
    for (int y = -EDGE; y < place.Height + EDGE; ++y) {
      for (int x = -EDGE; x < place.Width + EDGE; ++x) {
        sheet.At(place.X + x, place.Y + y) =
            picture.At(std::clamp(x, 0, place.Width - 1), std::clamp(y, 0, place.Height - 1));
      }
    }
  }
  return sheet;
}

static Bytes Bundle(const std::string& folder, const std::string& name) {
  constexpr int DENSITY = 2;  // pixels per unit
  std::vector<Atlas::Sprite> drawings;
  std::vector<Picture> pictures;
  for (const std::string& file : Files::List(folder, "*.svg")) {
    pictures.push_back(drawings.emplace_back(folder + "/" + file).Draw(DENSITY));
  }
  if (pictures.empty()) throw std::runtime_error(folder + " has no drawings");
  std::vector<Picture::Frame> places;
  const Picture sheet = OnOneSheet(pictures, places);
  Any::Map sprites;
  for (size_t i = 0; i < drawings.size(); ++i) {
    const auto& [x, y, width, height] = places[i];
    const Atlas::Sprite& drawing = drawings[i];
    sprites[drawing.Name] =
        SpriteFacts(x, y, width, height, drawing.Width, drawing.Height, {drawing.PivotX, drawing.PivotY});
  }
  BundleFile bundle;
  bundle.Add(name + "_SkeletonData", "skeleton", "skeleton.json", Files::Read(folder + "/skeleton.json").value());
  bundle.AddAtlas(name, sheet, std::move(sprites));
  return bundle.Pack();
}

/// Returns the category of bundles in which the client looks for the skeleton.
static std::string CategoryOf(const std::string& folder, const std::string& name) {
  if (folder == "people") return "npc";
  if (name.starts_with("fishing_")) return "fishing";
  return folder == "avatar" ? "avatar" : name.starts_with("skinset_") ? "skinui" : "gacha";
}

void MakeSkeletons(const std::string& assets, const std::string& host) {
  std::vector<std::pair<std::string, std::filesystem::path>> found;
  for (const std::string folder : {"people", "avatar", "play"}) {
    for (const auto& entry : std::filesystem::directory_iterator(assets + "/world/" + folder)) {
      if (std::filesystem::exists(entry.path() / "skeleton.json")) found.emplace_back(folder, entry.path());
    }
  }
  IncrementalBuild build(host, "skeletons");
  build.SetCode({THIS_PROGRAM});
  for (const auto& [folder, path] : found) {
    const std::string name = path.filename().string();
    std::vector<std::string> sources;
    for (const std::string& file : Files::List(path.string())) sources.push_back((path / file).string());
    build.Add(name, sources, [name, path, target = "asset/android/" + CategoryOf(folder, name) + "/" + name + ".ab"] {
      return Products{{target, Bundle(path.string(), name)}};
    });
  }
  build.Run();
}

}  // namespace Content
