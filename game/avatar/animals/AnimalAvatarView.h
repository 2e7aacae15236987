#pragma once
#include "game/avatar/AvatarView.h"
#include "game/avatar/animals/AnimalLayerConfiguration.h"
#include "game/protocol/records/FarmAnimalData.h"

namespace Halvo {

/// End of the codes of young animals.
inline constexpr std::string_view CHILD_SUFFIX = "_child";

/// Farm animal seen from the front. Its sheet names the frames for blinking.
class AnimalAvatarFrontView final : public AvatarFrontView {
 protected:
  SpriteList BlinkFrames(const SpriteList& sprites) const override;
};

class AnimalAvatarBackView final : public AvatarBackView {};

/// View of a farm animal. Actions are named after the kind of animal; young ones have their own.
class AnimalAvatarView final : public AvatarView {
 public:
  /// Returns a new copy of the template.
  static Node& Make(Node* parent = nullptr);

  void Create(bool showIndicator) override;
  using AvatarView::Initialize;
  void Initialize(uint32_t serialKey, std::shared_ptr<FarmAnimalData> data, const SpriteList& sprites,
                  const SpriteList& backSprites, const AnimalAvatarFlag& flag);

  void Move() override;
  void Sit() override { StandUp(); }
  void Stand(bool immediate, bool isWait) override;
  AsyncResult<ActionResult> StandUp();
  AsyncResult<ActionResult> PlayAction(const std::string& actionCode, bool isLoop) override;
  void EndAction(const std::string& code) override;

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _animalFrontLeft, _animalFrontRight, _animalBackLeft, _animalBackRight);
  }

 private:
  std::string ActionCode(std::string_view action) const;

  WeakRef<AnimalAvatarFrontView> _animalFrontLeft, _animalFrontRight;
  WeakRef<AnimalAvatarBackView> _animalBackLeft, _animalBackRight;
  std::shared_ptr<AnimalAvatarLayerConfiguration> _front, _back;
};

}  // namespace Halvo
