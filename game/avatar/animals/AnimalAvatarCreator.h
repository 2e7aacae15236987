#pragma once
#include "game/avatar/animals/AnimalAvatarView.h"
#include "game/avatar/compose/AvatarComposer.h"
#include "game/avatar/compose/IAvatarLoader.h"

namespace Halvo {

/// A sheet of a farm animal, or of what it wears, on its way into it.
struct AnimalSheet {
  AnimalAvatarTextureMetadata Metadata;
  std::shared_ptr<const Picture> Pixels;

  // Both throw if it is damaged.
  static AnimalSheet Read(Bytes file);
  static AnimalSheet FromPicture(const std::string& code, std::shared_ptr<const Picture> picture);
};

/// Makes one farm animal: loads what it can do, its colours and its sheets, and puts them together on other threads.
class AnimalAvatarCreator {
 public:
  const uint32_t SerialKey = ITimelineActionListener::NextSerialKey();

  /// The node is a copy of the template of animals. It is seen once it has stood for the first time. Ends with a
  /// CancelledError if it goes meanwhile, and throws if its body can't be loaded.
  Task<AnimalAvatarView*> Create(Node& avatarObject, std::shared_ptr<FarmAnimalData> data);
  /// What each kind can do, for all that ask later.
  static Task<> LoadActionConfigJson();

  // ---- steps of it
  using Colours = OrderedMap<SimpleColor>;  // by tag; one that can't be seen takes its parts away
  static AvatarComposer::Layers AssortTexture(const std::vector<AnimalSheet>& sheets, const Colours& colours);
  /// Of one rig: "f" or "b".
  static std::vector<AvatarComposer::LayerImage> MargeTexture(const AvatarComposer::Layers& layers, char side,
                                                              AvatarComposer::Quality quality);

 private:
  Task<> LoadActionJson();
  Task<Colours> LoadFarmAnimalColor() const;
  Task<std::vector<AnimalSheet>> LoadSheets(AvatarComposer::Quality quality) const;

  std::shared_ptr<FarmAnimalData> _data;
};

}  // namespace Halvo
