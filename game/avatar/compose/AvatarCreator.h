#pragma once
#include "game/avatar/AvatarView.h"
#include "game/avatar/compose/AvatarComposer.h"
#include "game/avatar/compose/IAvatarLoader.h"

namespace Halvo {

/// Dresses one avatar: loads the sheets of its body and of all that it wears, puts them together, and gives its view
/// the layers. Most of it happens on other threads.
///
///   AvatarCreator creator;
///   AvatarView& view = creator.CreateView(AvatarView::Make(), data, &parent, true);
///   co_await creator.SetAvatarTextures(false, false, true);
class AvatarCreator {
 public:
  enum class CreateAvatarStatus { Success, Failure, Retry };

  AvatarCreator() : _serialKey(ITimelineActionListener::NextSerialKey()) {}
  virtual ~AvatarCreator() = default;
  uint32_t SerialKey() const { return _serialKey; }

  /// Null is the content host. Another loader must outlive all avatars that are being made.
  static void SetLoader(IAvatarLoader* loader) { _loader = loader; }
  static IAvatarLoader& Loader();

  /// The node has an AvatarView. Its name is shown at once, the avatar when it is dressed.
  AvatarView& CreateView(Node& avatarObject, std::shared_ptr<AvatarData> data, Node* parent, bool showIndicator);
  /// Ends with a CancelledError if the view goes meanwhile. What is missing is not worn.
  ///
  /// Of the player's own avatar the sheets are kept for the next time. An update loads them all the same.
  Task<AvatarView*> SetAvatarTextures(bool isUpdate, bool isSave, bool isImmediateShowAvatar);

  static void SetDefaultBody(AvatarData& data);

 protected:
  using PartSheets = std::vector<PartSheetRef>;
  using BaseSheets = std::map<std::string_view, PartSheetRef>;
  using Quality = AvatarComposer::Quality;

  Task<CreateAvatarStatus> CreateAvatarTexture(bool isUpdate, bool isImmediateShowAvatar);

  /// The sheets of its body, each moved as the player has chosen. One that has not arrived is null.
  Task<BaseSheets> LoadBaseAvatarPartsTexture();
  /// Those of what it wears, and what they do to it.
  Task<PartSheets> CreateItemPartsTexture(AvatarFlag& flags);
  Task<PartSheetRef> LoadPartsTexture(std::string category, std::string code, int adjustX, int adjustY) const;
  /// Gives it the body and the face that ship with the game, as far as its own have not arrived.
  Task<> CompleteBody(BaseSheets& base) const;
  /// All sheets that count, in the order in which their parts lie over each other.
  virtual PartSheets CreateAvatarPartsTextureList(const BaseSheets& base, const PartSheets& items,
                                                  const AvatarFlag& flags) const;

  /// The layers of one rig. Throws if there are too many.
  static Task<SpriteList> CreateAvatarSprite(PartSheets parts, AvatarFlag flags, AvatarBaseView::Config rig,
                                             ColorData color, std::vector<AvatarComposer::LayerImage> more,
                                             Quality quality) {
    return Bring(Draw(std::move(parts), std::move(flags), std::move(rig), color, std::move(more), quality));
  }
  /// After each wait: nobody may have use for it any more.
  AvatarView& View() const;

  std::shared_ptr<AvatarData> _data;
  WeakRef<AvatarView> _view;
  Quality _quality;
  bool _isWhole = true;  // all sheets have arrived

 private:
  using Pictures = AsyncResult<std::vector<AvatarComposer::SpriteFactory>>;
  static Pictures Draw(PartSheets parts, AvatarFlag flags, AvatarBaseView::Config rig, ColorData color,
                       std::vector<AvatarComposer::LayerImage> more, Quality quality);
  /// To the graphics card, one in each frame.
  static Task<SpriteList> Bring(Pictures pictures);
  /// Eyes and a mouth that it wears. The sheet of its own is added for one that has not arrived.
  Task<std::vector<AvatarComposer::LayerImage>> LoadFaceparts(PartSheets& sheets);
  uint32_t _serialKey;
  static inline IAvatarLoader* _loader = nullptr;
};

}  // namespace Halvo
