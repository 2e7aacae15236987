#pragma once
#include "game/avatar/animals/AnimalAvatarView.h"
#include "game/avatar/compose/AvatarComposer.h"
#include "game/avatar/compose/IAvatarLoader.h"

namespace Halvo {

/// Sheet with the parts of a farm animal or of something that it wears.
struct AnimalSheet {
  AnimalAvatarTextureMetadata Metadata;
  std::shared_ptr<const Picture> Pixels;

  // Parse a sheet. Throw if the data is invalid.
  static AnimalSheet Read(Bytes file);
  static AnimalSheet FromPicture(const std::string& code, std::shared_ptr<const Picture> picture);
};

/// Creates a farm animal: loads its actions, colours and sheets, and composes its sprites in the background.
class AnimalAvatarCreator {
 public:
  const uint32_t SerialKey = ITimelineActionListener::NextSerialKey();

  /// `avatarObject` must be a copy of the animal template. The animal is visible from its first idle animation on.
  /// Throws if its body can't be loaded, and CancelledError if the node is destroyed meanwhile.
  Task<AnimalAvatarView*> Create(Node& avatarObject, std::shared_ptr<FarmAnimalData> data);
  /// Loads the actions of all kinds of animals into AvatarConfiguration.
  static Task<> LoadActionConfigJson();

  // ---- Steps, public for tests
  using Colours = OrderedMap<SimpleColor>;  // colours by tag; parts with a transparent colour are left out
  static AvatarComposer::Layers AssortTexture(const std::vector<AnimalSheet>& sheets, const Colours& colours);
  /// Returns the images of one rig. `side` is 'f' or 'b'.
  static std::vector<AvatarComposer::LayerImage> MargeTexture(const AvatarComposer::Layers& layers, char side,
                                                              AvatarComposer::Quality quality);

 private:
  Task<> LoadActionJson();
  Task<Colours> LoadFarmAnimalColor() const;
  Task<std::vector<AnimalSheet>> LoadSheets(AvatarComposer::Quality quality) const;

  std::shared_ptr<FarmAnimalData> _data;
};

}  // namespace Halvo
