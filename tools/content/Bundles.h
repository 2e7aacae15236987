#pragma once
// Bundles: several assets in one file.
#include "engine/data/Archive.h"
#include "tools/content/SampleWorld.h"

namespace Content {

using Engine::Picture;

/// One bundle on its way. What an asset is besides its file stands in the facts.
class BundleFile {
 public:
  void Add(const std::string& name, const std::string& type, const std::string& file, Engine::Bytes bytes,
           Any::Map facts = {});
  Engine::Bytes Pack() const;

 private:
  Any::List _assets;
  Engine::OrderedMap<Engine::Bytes> _files;
};

/// Where a sprite lies in an atlas: pixels from the lower left, and the size in units that it is shown at.
Any::Map SpriteFacts(double x, double y, double width, double height, double unitsWide, double unitsHigh, Point pivot);

/// Pictures on one sheet, with a gap between them, and the place of each.
Picture Together(const std::vector<Picture>& pictures, std::vector<Picture::Frame>& places);

}  // namespace Content
