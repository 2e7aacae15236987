#pragma once
#include "game/framework/RetryTimer.h"
#include "game/ui/toolkit/YRRichButton.h"

namespace Halvo {

/// Portrait of a player in the frame of a skin, whose shape also masks the picture.
class SelfUserThumbnail final : public BaseUIComponent {
 public:
  InteractiveUIComponent::Handler OnTappedHandler;

  SelfUserThumbnail& Initialize(int size);
  /// `complete` receives whether there is a picture now.
  void LoadUserThumbnail(std::string userCode, WeakRef<ITextureLoader> loader, Callback<void(bool)> complete = {});
  void OnLoadUserThumbnail(SpriteRef sprite);
  /// For lists: loads the portrait of each player only once.
  void LoadSharedThumbnail(std::string userCode, WeakRef<ITextureLoader> loader);
  void SetBackSkel(YRSkel* skel);
  void SetFrontSkel(YRSkel* skel) { _button->SetFrontSkel(skel); }
  void ShowAnime() { _button->Show(); }
  void AdjustThumbnailPosition();

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _emptyThumbnailImage);
  }

 private:
  Task<> Load(std::string url, WeakRef<ITextureLoader> loader, Callback<void(bool)> complete);
  void ShowEmpty();
  void ShowAt(Vec2 pixels);

  SpriteRef _emptyThumbnailImage;
  WeakRef<YRImage> _mask, _thumbnail;
  WeakRef<YRRichButton> _button;
  std::string _userCode;
  bool _isEmpty = true;
  ScopedSubscription _loading;
  RetryTimer _retry;
};

}  // namespace Halvo
