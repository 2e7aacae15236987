#pragma once
#include "game/content/SkinUIMasta.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/ui/toolkit/YRRichButton.h"
#include "game/ui/windows/SelfUserThumbnail.h"

namespace Halvo {

class ContentLoader;

/// Dresses what a skin changes: the button of the gardening menu and the frame of the player's own picture. Both are
/// made once, and change with the skin.
class SkinUIFactory final : public QNKit::ComponentSingleton<SkinUIFactory>, public ISkelLoader {
 public:
  using Masta = std::shared_ptr<const SkinUIMasta>;

  /// Forgets what was made.
  void Initialize(std::string skinId);
  const std::string& GetSkinId() const { return _skinId; }
  void SetContentLoader(WeakRef<ContentLoader> contentLoader);
  /// Null if it was this skin already, or if another one was chosen meanwhile.
  Task<Masta> ChangeAllSkin(std::string skinId);
  /// The built-in one if there is no other.
  Task<Masta> GetMasta(std::string skinId);
  YRRichButton& CreateGardeningMenuButton();
  Task<SelfUserThumbnail*> CreateUserThumbnail(bool isNotLoadSkel);
  /// Null before there is one.
  SelfUserThumbnail* GetSelfUserThumbnail() const { return _userThumbnail.Get(); }

  Task<SkeletonRef> LoadSkel(std::string category, std::string key, bool useUpdateAddByte) override;
  Task<SkeletonRef> GetSkel(std::string code, std::string category) override;

 protected:
  /// What ships with the game can be shown from now on.
  void OnAwake() override { YRSkel::SetContentLoader(*this); }

 private:
  Task<> AttachSkel(bool front, std::string key);
  void ShowThumbnail();
  Node& Shelf();
  static void Glitter(Node& node);

  std::string _skinId = "skin_default";
  Masta _masta;
  int _changes = 0;       // only the last one counts
  bool _isWhole = false;  // else the skin is asked for once more, also if it is the same
  WeakRef<YRRichButton> _gardeningMenuButton;
  WeakRef<SelfUserThumbnail> _userThumbnail;
  WeakRef<Node> _shelf;
  WeakRef<ContentLoader> _contentLoader;
  ScopedSubscription _frontSkel, _backSkel;
};

}  // namespace Halvo
