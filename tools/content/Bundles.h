#pragma once
// Bundles: several assets in one file.
#include "engine/data/Archive.h"
#include "tools/content/SampleWorld.h"

namespace Content {

using Engine::Picture;

/// A bundle that is being made. `facts` are the asset's further entries in the manifest.
///
/// Pictures are stored as the GPU wants them, so that clients needn't compress them.
class BundleFile {
 public:
  void AddSprite(const std::string& name, const Picture& picture, Any::Map facts = {});
  /// `sprites` describes the parts of the sheet, see SpriteFacts().
  void AddAtlas(const std::string& name, const Picture& sheet, Any::Map sprites);
  void Add(const std::string& name, const std::string& type, const std::string& file, Engine::Bytes bytes,
           Any::Map facts = {});
  Engine::Bytes Pack() const;

 private:
  Any::List _assets;
  Engine::OrderedMap<Engine::Bytes> _files;
};

/// Returns the description of a sprite: its place in the atlas, in pixels from the lower left, and its size in units.
Any::Map SpriteFacts(double x, double y, double width, double height, double unitsWide, double unitsHigh, Point pivot);

/// Packs pictures on one sheet with gaps between them. `places` receives the position of each.
Picture PackSheet(const std::vector<Picture>& pictures, std::vector<Picture::Frame>& places);

}  // namespace Content
