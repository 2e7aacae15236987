#pragma once
#include "engine/async/AsyncResult.h"
#include "engine/data/Picture.h"
#include "engine/motion/SkeletonData.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Source of the sheets that avatars are composed of. All functions throw on errors.
class IAvatarLoader {
 public:
  virtual ~IAvatarLoader() = default;
  /// Loads the sheet of a part of the body, face or hair.
  virtual Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) = 0;
  /// Loads the sheet of worn eyes or a worn mouth.
  virtual Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) = 0;
  /// Loads the picture of any other worn item. Returns null if it has none.
  virtual Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                                     bool isLowQuality) = 0;

  /// Data of farm animals: high-resolution sheets, actions, colours and the list of all kinds.
  enum class Animal { Sheet, Action, Colour, ColourText, Kinds };
  virtual Task<Bytes> LoadAnimal(Animal what, std::string code) = 0;
  /// Loads the low-resolution sheet of a farm animal.
  virtual Task<std::shared_ptr<const Picture>> LoadAnimalSheet(std::string code) = 0;
  /// Loads a skeleton. `category`: "avatar" for worn effects, "npc" for NPCs. Returns null if there is none.
  virtual Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte) = 0;
  /// Returns the pictures of an NPC: the body, followed by its faces.
  virtual Task<std::vector<std::shared_ptr<const Picture>>> LoadNpc(std::string code, bool isLowQuality) = 0;
};

}  // namespace Halvo
