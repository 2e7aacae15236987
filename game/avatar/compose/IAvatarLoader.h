#pragma once
#include "engine/async/AsyncResult.h"
#include "engine/data/Picture.h"
#include "engine/motion/SkeletonData.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Where the sheets of avatars come from. What fails throws.
class IAvatarLoader {
 public:
  virtual ~IAvatarLoader() = default;
  /// Of the body, the face or the hair.
  virtual Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) = 0;
  /// Of eyes or a mouth that are worn.
  virtual Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) = 0;
  /// Of anything else that is worn. Null if there is none.
  virtual Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                                     bool isLowQuality) = 0;

  /// What only farm animals have: fine sheets, actions, colours, and a list of their kinds.
  enum class Animal { Sheet, Action, Colour, ColourText, Kinds };
  virtual Task<Bytes> LoadAnimal(Animal what, std::string code) = 0;
  /// A coarse sheet.
  virtual Task<std::shared_ptr<const Picture>> LoadAnimalSheet(std::string code) = 0;
  /// Of worn effects, "avatar", and of people of the town, "npc". Null if there is none.
  virtual Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte) = 0;
  /// Of somebody of the town: the body, then the faces.
  virtual Task<std::vector<std::shared_ptr<const Picture>>> LoadNpc(std::string code, bool isLowQuality) = 0;
};

}  // namespace Halvo
