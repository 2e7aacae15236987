#pragma once
#include "game/avatar/AvatarView.h"
#include "game/avatar/compose/AvatarComposer.h"
#include "game/avatar/compose/IAvatarLoader.h"

namespace Halvo {

/// Loads an avatar: downloads the sheets of its body and clothes, composes them in the background, and passes the
/// sprites to its view.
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

  /// Null selects the content host. Other loaders must outlive all loading avatars.
  static void SetLoader(IAvatarLoader* loader) { _loader = loader; }
  static IAvatarLoader& Loader();

  /// `avatarObject` must have an AvatarView. Its name is shown immediately.
  AvatarView& CreateView(Node& avatarObject, std::shared_ptr<AvatarData> data, Node* parent, bool showIndicator);
  /// Loads and shows the avatar. Parts that can't be loaded are left out. Throws CancelledError if the view is
  /// destroyed meanwhile.
  ///
  /// Sheets of the player's own avatar are cached on the device. `isUpdate` ignores that cache.
  Task<AvatarView*> SetAvatarTextures(bool isUpdate, bool isSave, bool isImmediateShowAvatar);

  static void SetDefaultBody(AvatarData& data);

 protected:
  using PartSheets = std::vector<PartSheetRef>;
  using BaseSheets = std::map<std::string_view, PartSheetRef>;
  using Quality = AvatarComposer::Quality;

  Task<CreateAvatarStatus> CreateAvatarTexture(bool isUpdate, bool isImmediateShowAvatar);

  /// Loads the sheets of the body and moves each part as the player has chosen. Sheets that fail to load are null.
  Task<BaseSheets> LoadBaseAvatarPartsTexture();
  /// Loads the sheets of all clothes and combines their flags.
  Task<PartSheets> CreateItemPartsTexture(AvatarFlag& flags);
  Task<PartSheetRef> LoadPartsTexture(std::string category, std::string code, int adjustX, int adjustY) const;
  /// Replaces missing sheets of body and face by those that ship with the game.
  Task<> AddDefaultBody(BaseSheets& base) const;
  /// Returns all visible sheets, ordered from back to front.
  virtual PartSheets CreateAvatarPartsTextureList(const BaseSheets& base, const PartSheets& items,
                                                  const AvatarFlag& flags) const;

  /// Composes the sprites of one rig. Throws if the layers don't fit into a texture.
  static Task<SpriteList> CreateAvatarSprite(PartSheets parts, AvatarFlag flags, AvatarBaseView::Config rig,
                                             ColorData color, std::vector<AvatarComposer::LayerImage> more,
                                             Quality quality) {
    return UploadSprites(Draw(std::move(parts), std::move(flags), std::move(rig), color, std::move(more), quality));
  }
  /// Call after each co_await. Throws CancelledError if the view was destroyed.
  AvatarView& View() const;

  std::shared_ptr<AvatarData> _data;
  WeakRef<AvatarView> _view;
  Quality _quality;
  bool _hasAllParts = true;  // whether all sheets were loaded

 private:
  using Pictures = AsyncResult<std::vector<AvatarComposer::SpriteFactory>>;
  static Pictures Draw(PartSheets parts, AvatarFlag flags, AvatarBaseView::Config rig, ColorData color,
                       std::vector<AvatarComposer::LayerImage> more, Quality quality);
  /// Uploads the textures, one per frame.
  static Task<SpriteList> UploadSprites(Pictures pictures);
  /// Loads worn eyes and mouths. For one that fails to load, the sheet of the natural eyes or mouth is added to
  /// `sheets`.
  Task<std::vector<AvatarComposer::LayerImage>> LoadFaceparts(PartSheets& sheets);
  uint32_t _serialKey;
  static inline IAvatarLoader* _loader = nullptr;
};

}  // namespace Halvo
