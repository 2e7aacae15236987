#pragma once
#include "game/content/SkinUIMasta.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/ui/toolkit/YRRichButton.h"
#include "game/ui/windows/SelfUserThumbnail.h"

namespace Halvo {

class ContentLoader;

/// Creates the two controls that depend on the player's skin: the button of the gardening menu and the frame of the
/// player's portrait. Both are created once and change with the skin.
class SkinUIFactory final : public QNKit::ComponentSingleton<SkinUIFactory>, public ISkelLoader {
 public:
  using Masta = std::shared_ptr<const SkinUIMasta>;

  /// Discards the data of the previous skin.
  void Initialize(std::string skinId);
  const std::string& GetSkinId() const { return _skinId; }
  void SetContentLoader(WeakRef<ContentLoader> contentLoader);
  /// Returns null if this skin is already in use, or if another one has been chosen in the meantime.
  Task<Masta> ChangeAllSkin(std::string skinId);
  /// Returns the default data if the skin has none.
  Task<Masta> GetMasta(std::string skinId);
  YRRichButton& CreateGardeningMenuButton();
  Task<SelfUserThumbnail*> CreateUserThumbnail(bool isNotLoadSkel);
  /// Returns the portrait with its frame. Null if it hasn't been created.
  SelfUserThumbnail* GetSelfUserThumbnail() const { return _userThumbnail.Get(); }

  Task<SkeletonRef> LoadSkel(std::string category, std::string key, bool useUpdateAddByte) override;
  Task<SkeletonRef> GetSkel(std::string code, std::string category) override;

 protected:
  /// Makes packaged skeletons available.
  void OnAwake() override { YRSkel::SetContentLoader(*this); }

 private:
  Task<> AttachSkel(bool front, std::string key);
  void ShowThumbnail();
  Node& UnusedControls();
  static void Glitter(Node& node);

  std::string _skinId = "skin_default";
  Masta _masta;
  int _changeCount = 0;      // number of changes, to ignore outdated ones
  bool _isComplete = false;  // if false, the skin is loaded again even if it is the same
  WeakRef<YRRichButton> _gardeningMenuButton;
  WeakRef<SelfUserThumbnail> _userThumbnail;
  WeakRef<Node> _unusedControls;
  WeakRef<ContentLoader> _contentLoader;
  ScopedSubscription _frontSkel, _backSkel;
};

}  // namespace Halvo
