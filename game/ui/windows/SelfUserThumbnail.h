#pragma once
#include "game/framework/RetryTimer.h"
#include "game/ui/toolkit/YRRichButton.h"

namespace Halvo {

/// A picture of a player in the frame of a skin, which also gives it its shape.
class SelfUserThumbnail final : public BaseUIComponent {
 public:
  InteractiveUIComponent::Handler OnTappedHandler;

  SelfUserThumbnail& Initialize(int size);
  /// Tells whether there is a picture now.
  void LoadUserThumbnail(std::string userCode, WeakRef<ITextureLoader> loader, Callback<void(bool)> complete = {});
  void OnLoadUserThumbnail(SpriteRef sprite);
  /// For lists: who is shown there often is loaded once.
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
  RetryTimer _missing;
};

}  // namespace Halvo
